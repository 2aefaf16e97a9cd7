import { ref, watch } from 'vue'
import { confirm } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import { isOnScreen } from '@/platform/views'
import { hiddenKinds, onChange, tellChange, type Kind } from './changes'
import { Refusal } from './request'
import { me } from '../user'
import { mayHaveHappened, Unanswered } from './work'

// What was created without an answer may exist. Until the user has seen what is true he is asked before he creates the
// next one, on every screen, even after the app has ended.

declare module '@/platform/store' {
  interface Stored {
    unanswered: string[]
  }
}

const unanswered = () => store.list('unanswered')
/** Marks of what was created since the start of the app. */
const created = new Set<string>()

/** Names the user, and the customer, contract or order for which he creates something. */
const markOf = (kind: Kind, owner: string | number = '') => [kind, me().userId, owner].join()

function remember(mark: string) {
  if (!unanswered().includes(mark)) store.set('unanswered', [...unanswered(), mark])
}
function forget(mark: string) {
  created.delete(mark)
  const left = unanswered().filter(other => other !== mark)
  if (left.length < unanswered().length) store.set('unanswered', left)
}

/** Notes that the user has read which of these records exist, of one owner or of all. */
export function noteSeen(kind: Kind, owner?: string | number) {
  const seen = markOf(kind, owner)
  for (const mark of [...unanswered(), ...created])
    if (owner === undefined ? mark.startsWith(seen) : mark === seen) forget(mark)
}

/**
 * Calls `noteSeen` for a list once its answer is in sight. `arrived` tells that an answer is there, each time by another value
 * or after it was false; `owner` says whose the list is, if not everybody's.
 */
export function useSeen(kind: Kind, arrived: () => unknown, owner?: () => string | number | undefined) {
  const view = useView()
  const isNew = ref(false)
  onChange(kind, () => (isNew.value = false))
  watch(arrived, answer => (isNew.value = Boolean(answer)))
  watch(
    () => isNew.value && isOnScreen(view.id),
    isSeen => isSeen && noteSeen(kind, owner?.()),
  )
}

interface Creation {
  /** To whom or what it belongs: nothing stands in the way of creating one for somebody else. */
  owner?: () => string | number | undefined
  /** Asked before the next one. Without it `show(true)` looks, and is true when there shall be no other. */
  question?: string
  /** The same after one that was confirmed, while no screen could show it. */
  questionAfterSuccess?: string
  yes?: string
  /** Without it, "no" leaves the user where he is; else it leads to what there is. */
  no?: string
  /** Shows the user what there is, after a try without an answer. */
  show: (isBeforeNext?: boolean) => unknown
}

/** For what must not exist twice: `await orders.create(() => post(…))` in an action asks, sends and tells all screens. */
export function useCreation(kind: Kind, creation: Creation) {
  const { owner, question, questionAfterSuccess, yes, no, show } = creation
  const view = useView()
  /** What was sent from here without an answer: sent again, it asks in any case. */
  const tried = new Set<string>()
  const mark = () => markOf(kind, owner?.())

  /** Notes that there may be one. */
  function mayExist(sent = mark()) {
    tried.add(sent)
    remember(sent)
  }

  /** Ends the action unless the user wants another one. `reason`: what he is asked because of one not sent from here. */
  async function mustBeWanted(reason?: string) {
    const isHidden = created.has(mark()) && hiddenKinds.has(kind) && questionAfterSuccess
    if (!reason && !isHidden && !tried.has(mark()) && !unanswered().includes(mark())) return
    if (!question) {
      if (await show(true)) throw new Ended()
      return
    }
    const answer = await confirm(reason || isHidden || question, { yes, no })
    view.mustBeOpen()
    if (answer === 'no' && no) show()
    if (answer !== 'yes') throw new Ended()
    tried.delete(mark())
    forget(mark())
  }

  /**
   * Asks whether there may be one already, then sends the request, with the pictures that belong to it. Throws what the
   * request throws, and `Unanswered` when it may have arrived.
   */
  async function create<T>(request: () => Promise<T>) {
    await mustBeWanted()
    const sent = mark()
    // While it is on its way it may exist, even if the user or the phone ends the app.
    remember(sent)
    try {
      const answer = await request()
      forget(sent)
      created.add(sent)
      return answer
    } catch (error) {
      if (!mayHaveHappened(error)) {
        forget(sent)
        throw error
      }
      mayExist(sent)
      // A server that breaks down over large pictures says so: the user reads it beside them.
      if (error instanceof Refusal && error.code) throw new Refusal(error.envelope)
      throw new Unanswered(() => (view.ended ? undefined : show()))
    } finally {
      tellChange(kind)
    }
  }

  return {
    create,
    mustBeWanted,
    mayExist,
    /** What the user enters from now on is another one: he is asked until he has seen whether the last one exists. */
    beginAnother: () => tried.clear(),
  }
}
