import { getCurrentInstance, getCurrentScope, nextTick, onMounted, onScopeDispose, ref, watch } from 'vue'
import { onResume } from '@/platform/device'
import { toast } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { onConnected } from '@/platform/network'
import { isViewVisible } from '@/platform/views'
import { mayConcernSameRecord, outdatedKinds, onChange, type Change, type FollowedRecords } from './changes'
import { getToken, loadFailureText, Refusal, TransportFailure, readWithFreshToken } from './request'
import { renewOutdated, enclosingView, makeActionsWaitFor, type ShownContent } from './steps'
import { noteSuccessSeen, toastUnseenSuccess } from './success'
import { LoginRefused, openStaffOrCustomerLogin } from '../user/sign-in'

// Loads what a screen shows from the server, for `useLoad` and `usePagedList`. After changes, the data is loaded again,
// and the user's next action waits for the new state of its record.

export interface ServerDataOptions extends Partial<FollowedRecords> {
  /** What the user reads when the server names no reason. */
  fallback?: string
  /** The screen itself shows `failure`, so no toast is needed. */
  showsFailure?: boolean
  /**
   * Returns what the request depends on, such as the search text. If the user repeats the same request, the first
   * answer is shown until the newest one comes.
   */
  question?: () => unknown
  /** No action waits for this data: it stands beside the record that the user changes, or each action loads it anew. */
  isSecondary?: boolean
}

/**
 * Keeps the reason why data could not be loaded. A toast shows it, unless LoadFailure.vue or the screen itself does. If
 * the login is invalid, the user reads this first; the next try opens the choice between staff and customer login.
 */
export function useLoadFailure({ fallback, showsFailure = false }: ServerDataOptions = {}) {
  const failure = ref('')
  const isFailureShown = ref(showsFailure)
  /** True if the next try opens the choice between staff and customer login. */
  const mustSignIn = ref(false)
  // An answer can come before the page is drawn. Only the drawn page tells whether it shows the failure itself.
  const drawn = getCurrentInstance() && new Promise<void>(resolve => onMounted(resolve))

  function fail(error: unknown, isHeard: boolean) {
    failure.value = loadFailureText(error, fallback)
    if (!isHeard) return
    const hasReadWhy = error instanceof LoginRefused && mustSignIn.value
    if (hasReadWhy) openStaffOrCustomerLogin(error.envelope)
    mustSignIn.value = error instanceof LoginRefused
    const text = failure.value
    void Promise.resolve(drawn)
      .then(() => nextTick())
      .then(() => hasReadWhy || isFailureShown.value || toast(text))
  }

  return { failure, isFailureShown, mustSignIn, fail }
}

type Take<Answer> = (answer: Answer, isCurrent: () => boolean) => unknown

interface Content extends Pick<ShownContent, 'follow'> {
  /** Loads everything again that is shown, and tells whether an answer has come. */
  askAgain: () => Promise<boolean>
  isEmpty: () => boolean
  missed?: (error: unknown) => unknown
  /** Returns the data on which an action with these arguments depends. In a list, this is mostly one line. */
  seen: (args: unknown[]) => unknown
  /** It takes several requests to load everything again. */
  isLong?: boolean
}

/** Loads what a component shows, and loads it again after changes. An older answer never replaces a newer one. */
export function useServerData(
  { isSecondary, follows, only, ...options }: ServerDataOptions,
  content: Content,
) {
  const view = enclosingView()
  const isSeen = () => !view || isViewVisible(view.id)
  /** Long lists are loaded again only when the user sees them. */
  const isSeenOrShort = () => isSeen() || !content.isLong
  const loading = ref(false)
  const { fail, ...failed } = useLoadFailure(options)
  const { failure } = failed

  /** Changes that were made since the shown data was loaded, the oldest first. */
  const due: Change[] = []
  // How many of the changes in `due` were made before the newest request was sent. Its answer includes them.
  let known = 0
  /** True if a user waits for the answer. This user reads why the request fails. */
  let isAwaited = false
  /** True if the last request got no readable answer. */
  let isUnanswered = false
  /** True if the data could not be loaded again after a change. */
  let hasMissed = false
  /**
   * The number of the newest request; -1 after the component has ended. `shown` is the number of the request whose
   * answer is shown.
   */
  let newest = 0
  let shown = 0
  let running = Promise.resolve(true)

  const questionNow = () => options.question && JSON.stringify([options.question(), getToken()])

  /** Sends a request and tells whether an answer has come. Earlier callers get the newest request's result, too. */
  const ask = <Answer>(question: () => Promise<Answer>, take: Take<Answer>, isPart = false) =>
    (running = attempt(question, take, isPart))

  async function attempt<Answer>(question: () => Promise<Answer>, take: Take<Answer>, isPart: boolean) {
    if (newest < 0) return false
    const number = ++newest
    const isNewest = () => number === newest
    const asked = questionNow()
    const told = (known = isPart ? known : due.length)
    if (!isPart) clearTimeout(soon)
    /**
     * Tells whether to show this answer. It can belong to an earlier request: if the user has only repeated that
     * request, and no record has changed since, the user needn't wait for the newest answer.
     */
    const isCurrent = () =>
      isNewest() || (asked !== undefined && asked === questionNow() && number > shown && told === due.length)
    loading.value = true
    failure.value = ''
    isUnanswered = false
    try {
      const answer = await readWithFreshToken(question)
      if (isCurrent()) {
        await take(answer, isCurrent)
        shown = Math.max(shown, number)
      }
      if (isNewest()) {
        if (!isPart) arrived()
        loading.value = isAwaited = false
        return true
      }
    } catch (error) {
      if (isNewest()) {
        if (!(error instanceof ActionEnded)) missed(error)
        loading.value = false
        return false
      }
    }
    return newest > 0 && running
  }

  function arrived() {
    for (const { kind } of due.splice(0, known)) if (kind && !isSecondary) outdatedKinds.delete(kind)
    known = 0
    hasMissed = false
    stopTrying()
    if (view && !isSecondary && isSeen()) noteSuccessSeen()
  }

  function missed(error: unknown) {
    known = 0
    isUnanswered = error instanceof TransportFailure
    content.missed?.(error)
    // For some empty lists, the server sends a refusal. Then nothing is outdated.
    if (error instanceof Refusal && content.isEmpty()) due.length = 0
    hasMissed ||= due.length > 0
    for (const { kind } of due) if (kind && !isSecondary) outdatedKinds.add(kind)
    // After a success that no screen has shown, the user reads "操作成功" in place of this failure. A user who has left the
    // screen reads the failure after coming back.
    fail(error, isSeen() && !toastUnseenSuccess() && isAwaited)
    isAwaited &&= !isSeen()
    if (!stops.length) stops.push(onConnected(tryAgain), onResume(tryAgain))
  }

  /**
   * Tells whether to ask again when the phone is connected or the user comes back. A refusal would only be repeated,
   * and LoadFailure.vue asks again by itself.
   */
  const hasFailed = () =>
    isAwaited || (isUnanswered && (options.showsFailure || !failed.isFailureShown.value))
  const isDue = () => known < due.length || (!loading.value && hasFailed())
  const renewIfDue = () => (isDue() ? content.askAgain() : due.length ? running : undefined)

  const stops: (() => void)[] = []
  const stopTrying = () => stops.splice(0).forEach(stop => stop())
  const tryAgain = () => isSeen() && renewIfDue()

  let soon: ReturnType<typeof setTimeout> | undefined
  /** Asks only once, though one action can change several records and close several screens. */
  function renewSoon() {
    clearTimeout(soon)
    soon = setTimeout(() => isSeenOrShort() && renewIfDue())
  }
  function hear(change: Change) {
    // Nothing was loaded yet.
    if (!newest) return
    due.push(change)
    renewSoon()
  }
  function renew() {
    due.push({ isNewToUser: true })
    return isSeenOrShort() ? content.askAgain() : running
  }

  function catchUp(planned: Change, args: unknown[]) {
    // If the data could not be loaded after a change, every action waits for it, whatever record the action concerns.
    const changes = hasMissed ? due : due.filter(change => mayConcernSameRecord(change, planned))
    if (isSecondary || !changes.length) return undefined
    // The user expects the result of an own change, so it needs no check. After a failed reload it does: the user has
    // read that the new state can't be shown.
    const isNewToUser = hasMissed || changes.every(change => change.isNewToUser)
    const before = JSON.stringify(content.seen(args))
    isAwaited = true
    return renewIfDue()!.then(hasCome => {
      if (!hasCome) throw new ActionEnded()
      return isNewToUser && JSON.stringify(content.seen(args)) !== before
    })
  }

  if (getCurrentScope())
    onScopeDispose(() => {
      newest = -1
      stopTrying()
    })
  if (view) {
    makeActionsWaitFor({ catchUp, renewIfDue, follow: content.follow }, view)
    watch(isSeen, isSeen => isSeen && renewSoon())
    if (follows) {
      onChange(follows, hear, only)
      onScopeDispose(view.on('openedAgain', () => hear({ isNewToUser: true })))
    }
  }

  return {
    loading,
    ...failed,
    ask,
    load(question = content.askAgain) {
      isAwaited = true
      // Also loads the other outdated data of this view. Wait one tick, so that the screen can send its own requests
      // first: otherwise they would be sent twice.
      if (failure.value) void nextTick().then(() => renewOutdated(view))
      return question()
    },
    /** Waits for the running request, and tells whether an answer has come. */
    settled: () => running,
    renew,
  }
}
