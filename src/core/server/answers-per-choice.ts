import { effectScope, onScopeDispose, shallowRef, watch, type EffectScope, type ShallowRef } from 'vue'

/**
 * Calls `create` for the user's present choice, and again after each change of the choice. Returns the latest result,
 * such as loaded data. So the screen never shows answers to an earlier choice, not even late ones.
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
