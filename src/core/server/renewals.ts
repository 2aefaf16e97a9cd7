import { hasInjectionContext, inject, onScopeDispose, watch } from 'vue'
import { onResume } from '@/platform/device'
import { toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { onConnected } from '@/platform/network'
import { viewKey } from '@/platform/use-view'
import { isOnScreen, type View } from '@/platform/views'
import { Refusal } from './exchange'

// What the app loads anew by itself, after a change or at news from elsewhere. Nobody waits for it, so nobody hears that it
// fails: what is shown stays, is asked for again, and is not relied on before an answer has come.

/** What a screen shows of the server. */
interface Shown {
  /** For a user who waits: he reads why it fails. */
  load: () => Promise<unknown>
  /** Without a word. */
  renew: () => Promise<unknown>
  hasFailed: () => boolean
  /** Nothing has come yet, or there is nothing. */
  isEmpty: () => boolean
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

/**
 * After a change for which there are no words: the new state tells of it, and where that does not come soon, the app does.
 */
export function toldByState() {
  isUntold = true
  setTimeout(tellUntold, 1500)
}

/** The state that should have told of the last change has not come. */
function tellUntold() {
  if (isUntold) toast('操作成功')
  const hasTold = isUntold
  isUntold = false
  return hasTold
}

/** For what a screen shows: a renewal that brings no answer is tried again by itself. */
export function useRenewals(shown: Shown) {
  const view = viewAround()
  const due = (view && outdated.get(view)) ?? new Map<Shown, Promise<boolean>>()
  if (view) outdated.set(view, due)

  const stops: (() => void)[] = []
  const stopTrying = () => stops.splice(0).forEach(stop => stop())
  /** No step waits for it. */
  function settle() {
    due.delete(shown)
    stopTrying()
  }
  /** An answer has come, however it was asked for. */
  function holds() {
    if (view && !shown.isAside && isOnScreen(view.id)) isUntold = false
    settle()
  }
  if (view) onScopeDispose(settle)

  /** Once: what fails again says by itself how it goes on. */
  function tryAgainLater({ id }: View, ask: () => unknown) {
    if (stops.length) return
    function again() {
      if (!isOnScreen(id) || !shown.hasFailed()) return
      stopTrying()
      void ask()
    }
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
    tryAgainLater(view, shown.renew)
    return false
  }

  /**
   * Tells whether the user hears of a failure: he does if he waits for the answer, and where he has left the screen, when he
   * comes back.
   */
  function isHeard(error: unknown, isAwaited: boolean) {
    // Some lists without lines are refused: nothing is outdated then.
    if (error instanceof Refusal && shown.isEmpty()) settle()
    if (view && !isOnScreen(view.id)) {
      if (isAwaited) tryAgainLater(view, shown.load)
      return false
    }
    // A screen that opens to show what was done says itself why it can't.
    return !tellUntold() && isAwaited
  }

  return { holds, during, isHeard }
}

/**
 * Before the user's next change: what the view could not renew is loaded first. Where what he acts on is not as he saw it,
 * or nobody knows, he looks again.
 */
export async function mustHold(view: View | undefined, args: unknown[]) {
  isUntold = false
  const all = view && outdated.get(view)
  const due = [...(all ?? [])].filter(([{ isAside }]) => !isAside)
  const seen = () => JSON.stringify(due.map(([shown]) => shown.seen(args)))
  const before = seen()
  await Promise.all(due.map(([, answer]) => answer))
  const missing = due.flatMap(([shown]) => (all!.has(shown) ? shown : []))
  await Promise.all(missing.map(shown => shown.load()))
  if (missing.some(shown => shown.hasFailed())) throw new Ended()
  if (seen() === before) return
  toast('内容已更新，请核对后再操作！')
  throw new Ended()
}
