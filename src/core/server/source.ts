import { getCurrentInstance, getCurrentScope, nextTick, onMounted, onScopeDispose, ref, watch } from 'vue'
import { onResume } from '@/platform/device'
import { toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { onConnected } from '@/platform/network'
import { isOnScreen } from '@/platform/views'
import { canConcernSame, hiddenKinds, onChange, type Change, type Followed } from './changes'
import { getToken, loadFailureText, Refusal, TransportFailure, withFreshToken } from './request'
import { renewChanged, viewAround, waitFor, type Shown } from './steps'
import { noteSuccess, tellSuccess } from './success'
import { LoginRefused, openIdentify } from '../user/sign-in'

// What a screen shows of the server, under `useLoad` and `usePagedList`: it follows changes, and the user's next step waits
// for the record that the step concerns.

export interface SourceOptions extends Partial<Followed> {
  /** What the user reads when the server names no reason. */
  fallback?: string
  /** The screen shows `failure` in its own way. */
  showsFailure?: boolean
  /** What the question says. With it an older answer to the same question is shown until the newest comes. */
  question?: () => unknown
  /** No step waits for it: it stands beside the record that the user acts on, or each step reads it anew. */
  isAside?: boolean
}

/**
 * Keeps why nothing could be loaded. A toast tells it, unless the page does: LoadFailure.vue, or the screen in its own way.
 * A user who has read that his login no longer holds, and asks again, is led to the choice of logins.
 */
export function useFailure({ fallback, showsFailure = false }: SourceOptions = {}) {
  const failure = ref('')
  const isFailureShown = ref(showsFailure)
  /** To ask again leads to the choice of logins. */
  const mustSignIn = ref(false)
  // An answer can be there before the page is.
  const drawn = getCurrentInstance() && new Promise<void>(resolve => onMounted(resolve))

  function fail(error: unknown, isHeard: boolean) {
    failure.value = loadFailureText(error, fallback)
    if (!isHeard) return
    const hasReadWhy = error instanceof LoginRefused && mustSignIn.value
    if (hasReadWhy) openIdentify(error.envelope)
    mustSignIn.value = error instanceof LoginRefused
    const text = failure.value
    void Promise.resolve(drawn)
      .then(() => nextTick())
      .then(() => hasReadWhy || isFailureShown.value || toast(text))
  }

  return { failure, isFailureShown, mustSignIn, fail }
}

type Take<Answer> = (answer: Answer, isCurrent: () => boolean) => unknown

interface Content extends Pick<Shown, 'follow'> {
  /** Asks for all that is shown. */
  askAgain: () => Promise<boolean>
  isEmpty: () => boolean
  missed?: (error: unknown) => unknown
  /** What of it an action stands on that gets these arguments: of a list it is mostly one line. */
  seen: (args: unknown[]) => unknown
  /** Takes several requests. */
  isLong?: boolean
}

/** Asks the server for what a component shows, and again after changes. An older answer never replaces a newer one. */
export function useSource({ isAside, follows, only, ...options }: SourceOptions, content: Content) {
  const view = viewAround()
  const isSeen = () => !view || isOnScreen(view.id)
  /** Long lists are renewed once the user sees them. */
  const isSeenOrShort = () => isSeen() || !content.isLong
  const loading = ref(false)
  const { fail, ...failed } = useFailure(options)
  const { failure } = failed

  /** Changes that what is shown may lack, the oldest first, and how many of them the newest question knows. */
  const due: Change[] = []
  let known = 0
  /** A user waits for the answer, and reads why it fails. */
  let isAwaited = false
  /** The server has given no readable answer. */
  let isUnanswered = false
  /** Changes were made since, and could not be shown. */
  let hasMissed = false
  /** The numbers of the newest question, -1 once the component has ended, and of the one whose answer is shown. */
  let newest = 0
  let shown = 0
  let running = Promise.resolve(true)

  const questionNow = () => options.question && JSON.stringify([options.question(), getToken()])

  /** Asks, and tells whether an answer has come. Earlier callers get the newest question's result, too. */
  const ask = <Answer>(question: () => Promise<Answer>, take: Take<Answer>, isPart = false) =>
    (running = attempt(question, take, isPart))

  async function attempt<Answer>(question: () => Promise<Answer>, take: Take<Answer>, isPart: boolean) {
    if (newest < 0) return false
    const number = ++newest
    const isNewest = () => number === newest
    const asked = questionNow()
    const told = (known = isPart ? known : due.length)
    if (!isPart) clearTimeout(soon)
    /** An impatient user asks again and again: the first answer to the same question stands until a newer one comes. */
    const isCurrent = () =>
      isNewest() || (asked !== undefined && asked === questionNow() && number > shown && told === due.length)
    loading.value = true
    failure.value = ''
    isUnanswered = false
    try {
      const answer = await withFreshToken(question)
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
        if (!(error instanceof Ended)) missed(error)
        loading.value = false
        return false
      }
    }
    return newest > 0 && running
  }

  function arrived() {
    for (const { kind } of due.splice(0, known)) if (kind && !isAside) hiddenKinds.delete(kind)
    known = 0
    hasMissed = false
    stopTrying()
    if (view && !isAside && isSeen()) noteSuccess()
  }

  function missed(error: unknown) {
    known = 0
    isUnanswered = error instanceof TransportFailure
    content.missed?.(error)
    // Some lists without lines are refused: nothing is outdated then.
    if (error instanceof Refusal && content.isEmpty()) due.length = 0
    hasMissed ||= due.length > 0
    for (const { kind } of due) if (kind && !isAside) hiddenKinds.add(kind)
    // A screen that opens to show what was done says itself why it can't. Who has left it reads why when he comes back.
    fail(error, isSeen() && !tellSuccess() && isAwaited)
    isAwaited &&= !isSeen()
    if (!stops.length) stops.push(onConnected(tryAgain), onResume(tryAgain))
  }

  /** A refusal would only come again. What shows a failure with a way to ask again does so by itself. */
  const hasFailed = () =>
    isAwaited || (isUnanswered && (options.showsFailure || !failed.isFailureShown.value))
  const isDue = () => known < due.length || (!loading.value && hasFailed())
  const renewIfDue = () => (isDue() ? content.askAgain() : due.length ? running : undefined)

  const stops: (() => void)[] = []
  const stopTrying = () => stops.splice(0).forEach(stop => stop())
  const tryAgain = () => isSeen() && renewIfDue()

  let soon: ReturnType<typeof setTimeout> | undefined
  /** Asks once, though one step of the user may change several records and end several screens. */
  function renewSoon() {
    clearTimeout(soon)
    soon = setTimeout(() => isSeenOrShort() && renewIfDue())
  }
  function hear(change: Change) {
    // Nothing was asked for yet.
    if (!newest) return
    due.push(change)
    renewSoon()
  }
  function renew() {
    due.push({ isNews: true })
    return isSeenOrShort() ? content.askAgain() : running
  }

  function catchUp(step: Change, args: unknown[]) {
    // What could not be shown comes first, whatever it concerns.
    const changes = hasMissed ? due : due.filter(change => canConcernSame(change, step))
    if (isAside || !changes.length) return undefined
    // What follows from the user's own change is no news to him, unless he has read since that it can't be shown.
    const isNews = hasMissed || changes.every(change => change.isNews)
    const before = JSON.stringify(content.seen(args))
    isAwaited = true
    return renewIfDue()!.then(hasCome => {
      if (!hasCome) throw new Ended()
      return isNews && JSON.stringify(content.seen(args)) !== before
    })
  }

  if (getCurrentScope())
    onScopeDispose(() => {
      newest = -1
      stopTrying()
    })
  if (view) {
    waitFor({ catchUp, renewIfDue, follow: content.follow }, view)
    watch(isSeen, isSeen => isSeen && renewSoon())
    if (follows) {
      onChange(follows, hear, only)
      onScopeDispose(view.on('openedAgain', () => hear({ isNews: true })))
    }
  }

  return {
    loading,
    ...failed,
    ask,
    /** Asks for a user who waits: he reads why it fails. */
    load(question = content.askAgain) {
      isAwaited = true
      // The user also gets what else is missing. What the screen asks for itself in the same step is on its way by then.
      if (failure.value) void nextTick().then(() => renewChanged(view))
      return question()
    },
    /** Waits for what is on its way, and tells whether it has come. */
    settled: () => running,
    /** Asks because something may have changed: fails in silence, and is tried again. */
    renew,
  }
}
