import { inject, onScopeDispose, toValue, type MaybeRefOrGetter } from 'vue'
import { askYesOrNo } from '@/platform/dialogs'
import { viewKey } from '@/platform/use-view'
import { askBeforeLosingEntries } from '@/platform/views'

/**
 * Protects what the user has entered in a view: the user is asked before the view closes, and another record
 * opens in a view of its own. For forms, use `useUnsavedForm`.
 */
export function useUnsaved(isUnsaved: () => boolean) {
  const { watchedForms } = inject(viewKey)!
  const form = {
    isUnsaved,
    async ask(end: () => unknown) {
      if ((await askYesOrNo('您已编辑信息，关闭后数据将会丢失！', { yes: '关闭' })) === 'yes') end()
    },
  }
  watchedForms.add(form)
  onScopeDispose(() => watchedForms.delete(form))
}

/**
 * Asks the user before the entry of a form is lost. `entry` is everything that the user can enter.
 * Fields that the app fills in before the user's first tap don't count as an entry. Later, the app must fill
 * them in with `fill`. Call `saved` if the form stays open after it was sent or saved.
 */
export function useUnsavedForm(entry: MaybeRefOrGetter<unknown>) {
  const now = () => comparableText(toValue(entry))
  /** The entry at the user's first tap. Missing before that. */
  let before: string | undefined
  const isUnsaved = () => before !== undefined && now() !== before
  useUnsaved(isUnsaved)

  const taps = ['pointerdown', 'click', 'input']
  const stopWaiting = () => taps.forEach(tap => removeEventListener(tap, begin, true))
  function begin({ type, target }: Event) {
    // Only steppers need `pointerdown`, because a button that is held down causes no click. Elsewhere the
    // finger may only scroll.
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
 * Returns functions for a screen on which one form replaces another, or a sheet closes: they tell whether the user has
 * unsaved entries, and ask the user before these are lost.
 */
export function useUnsavedEntryCheck() {
  const view = inject(viewKey)!
  return {
    areUnsaved: () => view.unsavedForm !== undefined,
    /** Calls `next` when the user agrees to lose the entries, or at once if there are none. */
    giveUp: (next: () => unknown) => askBeforeLosingEntries([view], next),
  }
}

export const isSameEntry = (one: unknown, other: unknown) => comparableText(one) === comparableText(other)

/**
 * Returns the same text for entries that mean the same: an empty text or list is like none, and the text "5"
 * is like the number 5.
 */
const comparableText = (entry: unknown) =>
  JSON.stringify([entry], (_, item: unknown) => {
    if (typeof item === 'string') return item.trim() || undefined
    if (typeof item === 'number') return String(item)
    if (item instanceof Map || item instanceof Set) return [...item]
    return item === null || (Array.isArray(item) && !item.length) ? undefined : item
  })
