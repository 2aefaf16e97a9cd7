import { inject, onScopeDispose, toValue, type MaybeRefOrGetter } from 'vue'
import { askYesOrNo } from '@/platform/dialogs'
import { viewKey } from '@/platform/use-view'
import { askBeforeLosingEntries } from '@/platform/views'

/**
 * Asks the user before a view with unsaved entries closes. If another record is opened on the same screen meanwhile, it
 * gets a view of its own. For forms, use `useUnsavedForm`.
 */
export function useUnsavedWarning(isUnsaved: () => boolean) {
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
  useUnsavedWarning(isUnsaved)

  const taps = ['pointerdown', 'click', 'input']
  const stopWaiting = () => taps.forEach(tap => removeEventListener(tap, begin, true))
  function begin({ type, target }: Event) {
    // Steppers need `pointerdown`, because a button that is held down causes no click. Elsewhere it doesn't count: the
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
 * Use this if a form is replaced by another one, or if a sheet closes, while the view stays open. Returns functions
 * that tell whether the view has unsaved entries, and that ask the user before these are lost.
 */
export function useUnsavedEntriesOfView() {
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
