import { hasInjectionContext, inject, onScopeDispose, watch } from 'vue'
import { onResume } from '@/platform/device'
import { toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { onConnected } from '@/platform/network'
import { viewKey } from '@/platform/use-view'
import { isOnScreen, type View } from '@/platform/views'

// What the app loads anew by itself, after a change or at news from elsewhere. Nobody waits for it, so nobody hears that it
// fails: what is shown stays, is asked for again, and is not relied on before an answer has come.

/** What a screen shows of the server. */
interface Shown {
  /** For a user who waits: he reads why it fails. */
  load: () => Promise<unknown>
  /** Without a word. */
  renew: () => Promise<unknown>
  hasFailed: () => boolean
  /** What of it an action stands on that gets these arguments: of a list it is mostly one line. */
  seen: (args: unknown[]) => unknown
  /** Figures beside what the user acts on: no step waits for them. */
  isAside?: boolean
}

/** What each view shows and may not hold any more, with what is on its way. */
const outdated = new WeakMap<View, Map<Shown, Promise<boolean>>>()

/** The view that the component stands in; pages outside the app have none. */
export const viewAround = () => (hasInjectionContext() ? inject(viewKey, undefined) : undefined)

let isUntold = false

/** After a change for which there are no words: the new state tells of it, and where that does not come, the app does. */
export const toldByState = () => void (isUntold = true)

/** For what a screen shows: a renewal that brings no answer is tried again by itself. */
export function useRenewals(shown: Shown) {
  const view = viewAround()
  const due = (view && outdated.get(view)) ?? new Map<Shown, Promise<boolean>>()
  if (view) outdated.set(view, due)

  const stops: (() => void)[] = []
  /** An answer has come, however it was asked for. */
  function holds() {
    if (view && !shown.isAside && isOnScreen(view.id)) isUntold = false
    due.delete(shown)
    for (const stop of stops.splice(0)) stop()
  }
  if (view) onScopeDispose(holds)

  function tryAgainLater({ id }: View) {
    if (stops.length) return
    const again = () => void (isOnScreen(id) && shown.hasFailed() && shown.renew())
    stops.push(
      onConnected(again),
      onResume(again),
      watch(() => isOnScreen(id), again),
    )
  }

  /** The answer tells whether what is shown holds. */
  async function during(answer: Promise<boolean>) {
    due.set(shown, answer)
    const isThere = await answer
    // Another answer has come since, or is on its way.
    if (isThere || !view || view.ended || due.get(shown) !== answer) return isThere
    tryAgainLater(view)
    if (isUntold && isOnScreen(view.id)) toast('操作成功')
    isUntold = false
    return false
  }

  /** Whether the user can read why it fails. Where he has left the screen, it is asked for again when he comes back. */
  function isSeen() {
    const isCovered = view && !isOnScreen(view.id)
    if (isCovered) tryAgainLater(view)
    return !isCovered
  }

  return { holds, during, isSeen }
}

/**
 * Before the user's next change: what the view could not renew is loaded first. Where what he acts on is not as he saw it,
 * or nobody knows, he looks again.
 */
export async function mustHold(view: View | undefined, args: unknown[]) {
  isUntold = false
  const due = [...((view && outdated.get(view)) ?? [])].filter(([{ isAside }]) => !isAside)
  const seen = () => JSON.stringify(due.map(([shown]) => shown.seen(args)))
  const before = seen()
  const hasCome = await Promise.all(due.map(([, answer]) => answer))
  await Promise.all(due.map(([shown], place) => hasCome[place] || shown.load()))
  if (due.some(([shown]) => shown.hasFailed())) throw new Ended()
  if (seen() === before) return
  // Who was quicker than the answer sees what has become of his last step.
  if (hasCome.includes(false)) toast('内容已更新，请核对后再操作！')
  throw new Ended()
}
