import { hasInjectionContext, inject, nextTick, onScopeDispose } from 'vue'
import { toast } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { tappedButtonUnchangedCheck } from '@/platform/taps'
import { viewKey } from '@/platform/use-view'
import type { View } from '@/platform/views'
import { createChange, type Change, type ChangedRecords } from './changes'
import { noteSuccessSeen } from './success'

// An action relies on what its view shows. If an earlier change of the same record is not shown yet, the action waits.

export interface ShownContent {
  /**
   * Called at each tap. Returns a function that gets a record as it was shown at the tap, and returns the same record
   * as it is now.
   */
  follow: () => <Arg>(arg: Arg) => Arg
  /**
   * Waits until the view shows all changes of the record that an action is about to change. Returns `undefined` if it
   * shows them already. The promise gives `true` if the user must check the screen first.
   */
  catchUp?: (change: Change, args: unknown[]) => Promise<boolean> | undefined
  /** Loads the data again if it may be outdated, and tells whether an answer has come. */
  renewIfDue?: () => Promise<boolean> | undefined
}

interface ViewActions {
  shown: Set<ShownContent>
  /** The number of running actions. An action can start another one, for example after a question. */
  running: number
  /** Tells whether the button that the user tapped is still there. */
  isTappedThere: () => boolean
  /** The functions that `follow` returned at the tap. */
  finders: ReturnType<ShownContent['follow']>[]
}
const actionsByView = new WeakMap<View, ViewActions>()
function actionsIn(view: View) {
  const known = actionsByView.get(view) ?? {
    shown: new Set(),
    running: 0,
    isTappedThere: () => true,
    finders: [],
  }
  actionsByView.set(view, known)
  return known
}

/** Web pages outside the app have no view. */
export const enclosingView = () => (hasInjectionContext() ? inject(viewKey, undefined) : undefined)

/** Makes all actions in a view wait until this data is up to date. Ends with the component. */
export function makeActionsWaitFor(content: ShownContent, view = enclosingView()) {
  if (!view) return
  const { shown } = actionsIn(view)
  shown.add(content)
  onScopeDispose(() => void shown.delete(content))
}

/** Remembers what the user sees at the tap. Returns the function to call when the action has ended. */
export function rememberScreenAtTap(view: View | undefined) {
  if (!view) return () => {}
  const actions = actionsIn(view)
  if (!actions.running++) {
    actions.isTappedThere = tappedButtonUnchangedCheck()
    actions.finders = Array.from(actions.shown, content => content.follow())
  }
  return () => void actions.running--
}

/** Ends an action and asks the user to check the screen, because it has changed. */
export function endBecauseChanged(): never {
  toast('内容已更新，请核对后再操作！')
  throw new ActionEnded()
}

/**
 * Waits until the view shows the present state of the record that an action changes. Returns the action's arguments
 * with the present data. Ends the action if others have changed the record, or if its line or the tapped button has
 * gone.
 */
export async function waitUntilDataIsCurrent<Args extends unknown[]>(
  view: View | undefined,
  changed: ChangedRecords,
  args: Args,
) {
  noteSuccessSeen()
  if (!view) return args
  const { shown, isTappedThere, finders } = actionsIn(view)
  const waits = [...shown].flatMap(content => content.catchUp?.(createChange(changed), args) ?? [])
  if (!waits.length) return args
  const areOther = await Promise.all(waits)
  await nextTick()
  if (areOther.includes(true) || !isTappedThere()) endBecauseChanged()
  return args.map(arg => finders.reduce((now, find) => find(now), arg)) as Args
}

export const renewOutdated = (view: View | undefined) =>
  Promise.all(view ? Array.from(actionsIn(view).shown, content => content.renewIfDue?.()) : [])
