import { ref, watch } from 'vue'
import { askYesOrNo } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import { isViewVisible } from '@/platform/views'
import { outdatedKinds, onChange, tellChange, type Kind } from './changes'
import { Refusal } from './request'
import { me } from '../user'
import { mayHaveHappened, UnansweredCreation } from './work'

// If the server hasn't answered, the new record may exist. Until the user has seen whether it does, every screen asks
// before it creates another one, even after a restart of the app.

declare module '@/platform/store' {
  interface Stored {
    unanswered: string[]
  }
}

const unanswered = () => store.list('unanswered')
/** The keys of records that were created since the start of the app. */
const created = new Set<string>()

/** `owner` is the customer, contract or order for which the record is created. */
const creationKey = (kind: Kind, owner: string | number = '') => [kind, me().userId, owner].join()

function rememberUnanswered(mark: string) {
  if (!unanswered().includes(mark)) store.set('unanswered', [...unanswered(), mark])
}
function forgetUnanswered(mark: string) {
  created.delete(mark)
  const left = unanswered().filter(other => other !== mark)
  if (left.length < unanswered().length) store.set('unanswered', left)
}

/**
 * Notes that the user has seen which records of this kind exist, so that `useCreationWithoutDuplicates` doesn't ask
 * about them. Without an owner, this goes for the records of all owners.
 */
export function stopAskingAboutDuplicates(kind: Kind, owner?: string | number) {
  const seen = creationKey(kind, owner)
  for (const mark of [...unanswered(), ...created])
    if (owner === undefined ? mark.startsWith(seen) : mark === seen) forgetUnanswered(mark)
}

/**
 * Calls `stopAskingAboutDuplicates` when the user sees a list after it was loaded. `arrived` returns a new value for
 * each answer, or turns from false to true. `owner` returns whose records the list shows; leave it out if it shows
 * everybody's.
 */
export function stopAskingAboutDuplicatesOnceSeen(
  kind: Kind,
  arrived: () => unknown,
  owner?: () => string | number | undefined,
) {
  const view = useView()
  const isNew = ref(false)
  onChange(kind, () => (isNew.value = false))
  watch(arrived, answer => (isNew.value = Boolean(answer)))
  watch(
    () => isNew.value && isViewVisible(view.id),
    isSeen => isSeen && stopAskingAboutDuplicates(kind, owner?.()),
  )
}

interface Creation {
  /** For whom or what the record is created. The user is only asked about earlier records of the same owner. */
  owner?: () => string | number | undefined
  /**
   * The question before the next record, if an earlier one may exist. Without this text, `show(true)` looks for the
   * earlier record. If it returns true, no other record is created.
   */
  question?: string
  /**
   * The question before the next record, if the server has confirmed the earlier one, but no screen has shown it yet.
   */
  questionAfterSuccess?: string
  yes?: string
  /**
   * The text of a second button, which leads to the existing records. Without it, "no" leaves the user on this screen.
   */
  no?: string
  /** Shows the user which records exist, after the server has not answered. */
  show: (isBeforeNext?: boolean) => unknown
}

/**
 * Creates records that must not exist twice. In an action, `await orders.create(() => post(…))` asks the user if
 * necessary, sends the request and tells all screens.
 */
export function useCreationWithoutDuplicates(kind: Kind, creation: Creation) {
  const { owner, question, questionAfterSuccess, yes, no, show } = creation
  const view = useView()
  /**
   * The keys of records that this screen has sent without an answer. Before it sends them again, the user is asked in
   * any case.
   */
  const tried = new Set<string>()
  const currentKey = () => creationKey(kind, owner?.())

  /** Notes that the record may exist already. */
  function noteUnanswered(sent = currentKey()) {
    tried.add(sent)
    rememberUnanswered(sent)
  }

  /**
   * Asks the user before another record is created, if an earlier one may exist already. Ends the action unless the
   * user agrees. `reason` is the question if the caller has found signs of an earlier record, such as one from another
   * phone.
   */
  async function mustBeWanted(reason?: string) {
    const isHidden = created.has(currentKey()) && outdatedKinds.has(kind) && questionAfterSuccess
    if (!reason && !isHidden && !tried.has(currentKey()) && !unanswered().includes(currentKey())) return
    if (!question) {
      if (await show(true)) throw new ActionEnded()
      return
    }
    const answer = await askYesOrNo(reason || isHidden || question, { yes, no })
    view.mustBeOpen()
    if (answer === 'no' && no) show()
    if (answer !== 'yes') throw new ActionEnded()
    tried.delete(currentKey())
    forgetUnanswered(currentKey())
  }

  /**
   * Asks the user first if the record may exist already. Then calls `request`, which also sends the record's pictures.
   * Throws what `request` throws, or `UnansweredCreation` if the server may have created the record.
   */
  async function create<T>(request: () => Promise<T>) {
    await mustBeWanted()
    const sent = currentKey()
    // From now on the record may exist, even if the user or the phone ends the app.
    rememberUnanswered(sent)
    try {
      const answer = await request()
      forgetUnanswered(sent)
      created.add(sent)
      return answer
    } catch (error) {
      if (!mayHaveHappened(error)) {
        forgetUnanswered(sent)
        throw error
      }
      noteUnanswered(sent)
      // After an HTTP error of an upload, the user reads the reason, for example that the pictures are too large.
      if (error instanceof Refusal && error.code) throw new Refusal(error.envelope)
      throw new UnansweredCreation(() => (view.ended ? undefined : show()))
    } finally {
      tellChange(kind)
    }
  }

  return {
    create,
    mustBeWanted,
    noteUnanswered,
    /**
     * Call this when the user begins to enter another record. If the user has already seen whether the last record
     * exists, the app then doesn't ask about it.
     */
    beginAnother: () => tried.clear(),
  }
}
