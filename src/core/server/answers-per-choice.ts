import { effectScope, onScopeDispose, shallowRef, watch, type EffectScope, type ShallowRef } from 'vue'

/**
 * Returns what `create` makes for the user's present choice, such as the answers to its requests. When the choice
 * changes, `create` runs again. So the screen never shows answers to an earlier choice, not even late ones.
 */
export function useAnswersToCurrentChoice<Choice, Answers>(
  choice: () => Choice,
  create: (choice: Choice) => Answers,
) {
  const answers = shallowRef() as ShallowRef<Answers>
  let scope: EffectScope | undefined
  watch(
    () => JSON.stringify(choice()),
    () => {
      scope?.stop()
      scope = effectScope(true)
      answers.value = scope.run(() => create(choice()))!
    },
    { immediate: true },
  )
  onScopeDispose(() => scope?.stop())
  return answers
}
