import { effectScope, onScopeDispose, shallowRef, watch, type EffectScope, type ShallowRef } from 'vue'

/**
 * What belongs to a question, such as the answers to it: made anew, and empty, when the question changes. So nothing is
 * shown under another question than it was asked for, and what comes late is dropped.
 */
export function usePerQuestion<Question, Asked>(
  question: () => Question,
  make: (question: Question) => Asked,
): Readonly<ShallowRef<Asked>> {
  const asked = shallowRef<Asked>()
  let scope: EffectScope | undefined
  watch(
    () => JSON.stringify(question()),
    () => {
      scope?.stop()
      scope = effectScope(true)
      asked.value = scope.run(() => make(question()))
    },
    { immediate: true },
  )
  onScopeDispose(() => scope?.stop())
  return asked as ShallowRef<Asked>
}
