import { ref, watch } from 'vue'
import { confirm } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import { isOnScreen } from '@/platform/views'
import { changed, type Kind } from './changes'
import { Refusal } from './request'
import { me } from '../user'
import { mayHaveHappened } from './work'

// What was created without an answer may exist. Until the user has seen what is true he is asked before he creates the
// next one, wherever he does so, even after the app has ended.

declare module '@/platform/store' {
  interface Stored {
    unanswered: string[]
  }
}

const unanswered = () => store.list('unanswered')

/** Marks of what does exist: only the screen has not shown it yet. */
const created = new Set<string>()
/** The newest of each kind, as long as no list has shown it. */
const newest = new Map<Kind, string>()

/** Whose it is: the user's own, and that of the customer, contract or order for which he creates it. */
const markOf = (kind: Kind, owner: string | number = '') => [kind, me().userId, owner].join()

function remember(mark: string) {
  if (!unanswered().includes(mark)) store.set('unanswered', [...unanswered(), mark])
}
function forget(mark: string) {
  created.delete(mark)
  const left = unanswered().filter(other => other !== mark)
  if (left.length < unanswered().length) store.set('unanswered', left)
}

/** A list has shown the user which of these records exist, of one owner or of all. */
export function hasSeen(kind: Kind, owner?: string | number) {
  const seen = markOf(kind, owner)
  for (const mark of unanswered())
    if (owner === undefined ? mark.startsWith(seen) : mark === seen) forget(mark)
  newest.delete(kind)
}

/** He is asked before the next one. */
function isHidden(mark: string) {
  remember(mark)
  created.add(mark)
}

/**
 * The same for a list that may lie under other screens: what has come counts once it is in sight. `arrived` tells that an
 * answer is there, each time by another value or after it was false; `owner` says whose the list is, if not everybody's.
 * A list that fails hides what was just created.
 */
export function useSeen(
  kind: Kind,
  arrived: () => unknown,
  owner?: () => string | number | undefined,
  hasFailed?: () => boolean,
) {
  const view = useView()
  const isNew = ref(false)
  view.on('changed', change => {
    if (change.kind === kind) isNew.value = false
  })
  watch(arrived, answer => (isNew.value = Boolean(answer)))
  watch(
    () => isNew.value && isOnScreen(view.id),
    isSeen => isSeen && hasSeen(kind, owner?.()),
  )
  watch(
    () => hasFailed?.() && newest.get(kind),
    mark => mark && isHidden(mark),
  )
}

interface SecondTry {
  /** To whom or what it belongs: nothing stands in the way of creating one for somebody else. */
  owner?: () => string | number | undefined
  /** Asked before the next one. Without it `show` looks, and is true when there is one already. */
  question?: string
  /** The same after one that was confirmed, while the screen could not show it yet. */
  questionAfterSuccess?: string
  yes?: string
  /** Without it, "no" leaves him where he is; else it leads to what there is. */
  no?: string
  /** Shows the user what there is, after a try without an answer. */
  show: () => unknown
}

/**
 * For a screen that creates something which must not exist twice:
 * `if (!(await secondTry.isWanted())) return`, then `await secondTry.send(() => post(…))`, and
 * `useAction(create, { reload: secondTry.leaveOpen })`.
 */
export function useSecondTry(
  kind: Kind,
  { owner, question, questionAfterSuccess, yes, no, show }: SecondTry,
) {
  const view = useView()
  /** What was sent from here: sent again, it asks in any case. */
  const tried = new Set<string>()
  /** What was created here, and could not be shown yet. */
  const unseen = new Set<string>()
  const mark = () => markOf(kind, owner?.())

  /** No answer came: from now on he is asked. */
  function mayExist() {
    tried.add(mark())
    remember(mark())
    changed(kind)
  }

  /** While it is on its way it may exist, even if the user or the phone ends the app. */
  async function send<T>(request: () => Promise<T>) {
    const sent = mark()
    remember(sent)
    try {
      const answer = await request()
      if (questionAfterSuccess) newest.set(kind, sent)
      return answer
    } finally {
      forget(sent)
    }
  }

  return {
    mayExist,
    send,

    /**
     * After a success, with the renewal of what the view shows: should it fail, he sees what there is now before the next
     * one, and is asked wherever else he creates that.
     */
    async untilShown(renewal: Promise<boolean>) {
      const done = mark()
      isHidden(done)
      if (await renewal) forget(done)
      else unseen.add(done)
    },

    /** The same for pictures. A server that breaks down over large ones says so: the user reads it beside them. */
    async sendPictures<T>(request: () => Promise<T>) {
      try {
        return await send(request)
      } catch (error) {
        if (mayHaveHappened(error)) mayExist()
        throw error instanceof Refusal && error.code ? new Refusal(error.envelope) : error
      }
    },

    leaveOpen() {
      mayExist()
      return view.ended ? undefined : show()
    },

    /** What the user enters from now on is another one: he is asked until he has seen whether the last one exists. */
    beginAnother: () => tried.clear(),

    /** `reason`: what he is asked because there may be one that was not sent from here. */
    async isWanted(reason?: string) {
      // An action with a `reload` begins once the view has been renewed.
      if (unseen.delete(mark())) forget(mark())
      if (!reason && !tried.has(mark()) && !unanswered().includes(mark())) return true
      if (!question) return !(await show())
      const asked = reason || (created.has(mark()) && questionAfterSuccess) || question
      const answer = await confirm(asked, { yes, no })
      view.mustBeOpen()
      if (answer === 'no' && no) show()
      if (answer !== 'yes') return false
      tried.delete(mark())
      forget(mark())
      return true
    },
  }
}
