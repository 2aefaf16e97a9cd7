import { effectScope, onScopeDispose, shallowRef, watch, type EffectScope, type ShallowRef } from 'vue'

/**
 * What belongs to a question, such as the answers to it: made anew, and empty, when the question changes. So nothing is
 * shown under another question than it was asked for, and what comes late is dropped.
 */
export function usePerQuestion<Question, Asked>(question: () => Question, make: (about: Question) => Asked) {
  const asked = shallowRef() as ShallowRef<Asked>
  let scope: EffectScope | undefined
  watch(
    () => JSON.stringify(question()),
    () => {
      scope?.stop()
      scope = effectScope(true)
      asked.value = scope.run(() => make(question()))!
    },
    { immediate: true },
  )
  onScopeDispose(() => scope?.stop())
  return asked
}
