import { hasInjectionContext, inject, nextTick, onScopeDispose } from 'vue'
import { toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { rememberButton } from '@/platform/taps'
import { viewKey } from '@/platform/use-view'
import type { View } from '@/platform/views'
import { changeOf, type Change, type Changed } from './changes'
import { noteSuccess } from './success'

// The user's next step stands on what its view shows. If an earlier change of the same record is not shown yet, the step waits.

/** Something that a view shows of the server. */
export interface Shown {
  /** Called at each tap. Gives a function that later finds the present record for one that was shown then. */
  follow: () => <Arg>(arg: Arg) => Arg
  /** Waits for an answer newer than all changes to a record; undefined if there is one. True: the user must look first. */
  catchUp?: (step: Change, args: unknown[]) => Promise<boolean> | undefined
  /** Asks again if the content may not hold any more, and tells whether an answer has come. */
  renewIfDue?: () => Promise<boolean> | undefined
}

interface Steps {
  shown: Set<Shown>
  /** Actions that run: several, where one follows from another, as after a question. */
  running: number
  /** What was noted at the tap that they follow from. */
  isTappedThere: () => boolean
  found: ReturnType<Shown['follow']>[]
}
const steps = new WeakMap<View, Steps>()
function stepsIn(view: View) {
  const known = steps.get(view) ?? { shown: new Set(), running: 0, isTappedThere: () => true, found: [] }
  steps.set(view, known)
  return known
}

/** Gives the view that the component stands in. Pages outside the app have none. */
export const viewAround = () => (hasInjectionContext() ? inject(viewKey, undefined) : undefined)

/** Has the steps in a view wait for some content, as long as its component stands. */
export function waitFor(content: Shown, view = viewAround()) {
  if (!view) return
  const { shown } = stepsIn(view)
  shown.add(content)
  onScopeDispose(() => void shown.delete(content))
}

/** Notes what the user sees as he taps. Gives the function that ends the step. */
export function beginStep(view: View | undefined) {
  if (!view) return () => {}
  const step = stepsIn(view)
  if (!step.running++) {
    step.isTappedThere = rememberButton()
    step.found = Array.from(step.shown, content => content.follow())
  }
  return () => void step.running--
}

/** Ends an action because the user has to look at the screen again. */
export function mustLookAgain(): never {
  toast('内容已更新，请核对后再操作！')
  throw new Ended()
}

/**
 * Waits before a change until the view shows the record as it is, and gives the action's arguments as they are by then. Ends
 * the action when others have changed the record, or when the line or the tapped button has gone.
 */
export async function untilShown<Args extends unknown[]>(view: View | undefined, step: Changed, args: Args) {
  noteSuccess()
  if (!view) return args
  const { shown, isTappedThere, found } = stepsIn(view)
  const waits = [...shown].flatMap(content => content.catchUp?.(changeOf(step), args) ?? [])
  if (!waits.length) return args
  const areOther = await Promise.all(waits)
  await nextTick()
  if (areOther.includes(true) || !isTappedThere()) mustLookAgain()
  return args.map(arg => found.reduce((now, find) => find(now), arg)) as Args
}

/** Renews in silence what the view shows of changed records. */
export const renewChanged = (view: View | undefined) =>
  Promise.all(view ? Array.from(stepsIn(view).shown, content => content.renewIfDue?.()) : [])
