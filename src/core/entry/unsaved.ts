import { inject, onScopeDispose, toValue, type MaybeRefOrGetter } from 'vue'
import { confirm } from '@/platform/dialogs'
import { viewKey } from '@/platform/use-view'
import { endByUser } from '@/platform/views'

/**
 * Whoever would end the view is asked first while he would lose what he has entered, and another record opens beside it.
 * Forms have `useUnsavedForm`.
 */
export function useUnsaved(isUnsaved: () => boolean) {
  const { keepers } = inject(viewKey)!
  const keeper = {
    isUnsaved,
    async ask(end: () => unknown) {
      if ((await confirm('您已编辑信息，关闭后数据将会丢失！', { yes: '关闭' })) === 'yes') end()
    },
  }
  keepers.add(keeper)
  onScopeDispose(() => keepers.delete(keeper))
}

/**
 * The same for a form, given all that can be entered there. What the app has filled in by the user's first tap is no
 * entry; what it fills in later goes through `fill`. `saved` is for a form that stays open after it was sent or saved.
 */
export function useUnsavedForm(entry: MaybeRefOrGetter<unknown>) {
  const now = () => textOf(toValue(entry))
  /** Nothing before the first tap. */
  let before: string | undefined
  const isUnsaved = () => before !== undefined && now() !== before
  useUnsaved(isUnsaved)

  const taps = ['pointerdown', 'click', 'input']
  const stopWaiting = () => taps.forEach(tap => removeEventListener(tap, begin, true))
  function begin({ type, target }: Event) {
    // A stepper's button that is held down brings no click. Other fingers may only scroll.
    if (type === 'pointerdown' && !(target as Element).closest('.van-stepper')) return
    before = now()
    stopWaiting()
  }
  for (const tap of taps) addEventListener(tap, begin, true)
  onScopeDispose(stopWaiting)

  const saved = () => void (before &&= now())

  return {
    fill<T>(change: () => T) {
      const hasEntered = isUnsaved()
      const result = change()
      if (!hasEntered) saved()
      return result
    },
    saved,
  }
}

/**
 * For a screen on which one form takes the place of another, or a sheet closes: whether the user would lose entries, and
 * whether he may.
 */
export function useEntries() {
  const view = inject(viewKey)!
  return {
    areUnsaved: () => view.keeper !== undefined,
    /** Goes on once the user gives up what he has entered, at once if there is nothing. */
    giveUp: (next: () => unknown) => endByUser([view], next),
  }
}

/** Whether a form would say the same with either of them. */
export const isSameEntry = (one: unknown, other: unknown) => textOf(one) === textOf(other)

/** Whoever has deleted what he typed has entered nothing, nor has he who typed the number that was there. */
const textOf = (entry: unknown) =>
  JSON.stringify([entry], (_, item: unknown) => {
    if (typeof item === 'string') return item.trim() || undefined
    if (typeof item === 'number') return String(item)
    if (item instanceof Map || item instanceof Set) return [...item]
    return item === null || (Array.isArray(item) && !item.length) ? undefined : item
  })
