import {
  getCurrentInstance,
  getCurrentScope,
  hasInjectionContext,
  inject,
  nextTick,
  onMounted,
  onScopeDispose,
  ref,
  watch,
} from 'vue'
import { onResume } from '@/platform/device'
import { toast, toasts } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { onConnected } from '@/platform/network'
import { rememberButton } from '@/platform/taps'
import { viewKey } from '@/platform/use-view'
import { isOnScreen, type View } from '@/platform/views'
import {
  canConcernSame,
  changeOf,
  onChange,
  type Change,
  type Changed,
  type Followed,
  type Kind,
} from './changes'
import { getToken, loadFailureText, Refusal, withFreshToken } from './request'
import { LoginRefused, openIdentify } from '../user/sign-in'

// What a screen shows of the server, under `useLoad` and `usePagedList`: it follows changes, and the user's next step waits
// for the record that the step concerns.

export interface FailureOptions {
  /** What the user reads when the server names no reason. */
  fallback?: string
  /** The screen shows `failure` in its own way. */
  showsFailure?: boolean
}

export interface SourceOptions extends FailureOptions, Partial<Followed> {
  /** What the question says. With it an older answer to the same question is shown until the newest comes. */
  question?: () => unknown
  /** The content stands beside the records that the user acts on: no step waits for it. */
  isAside?: boolean
  /** Every step reads it anew by itself, and waits for no earlier answer. */
  isReadFirst?: boolean
}

/** The view that the component stands in; pages outside the app have none. */
export const viewAround = () => (hasInjectionContext() ? inject(viewKey, undefined) : undefined)

/**
 * Keeps why nothing could be loaded. A toast tells it, unless the page does: LoadFailure.vue, or the screen in its own way.
 * A user who has read that his login no longer holds, and asks again, is led to the choice of logins.
 */
export function useFailure({ fallback, showsFailure = false }: FailureOptions = {}) {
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

let isSuccessUntold = false

/** Says "操作成功" after a change without words of its own, unless the screen soon shows the new state. */
export function tellByState() {
  isSuccessUntold = true
  const before = toasts[0]
  setTimeout(() => {
    // What the user reads since is about a newer step.
    if (toasts[0] && toasts[0] !== before) isSuccessUntold = false
    tellSuccess()
  }, 1500)
}

function tellSuccess() {
  const isTold = isSuccessUntold
  isSuccessUntold = false
  if (isTold) toast('操作成功')
  return isTold
}

/** Kinds of records that were changed, while no screen could show how they are since. */
export const hiddenKinds = new Set<Kind>()

type Take<Answer> = (answer: Answer, isCurrent: () => boolean) => unknown

/** What an action needs of each source in its view. */
interface Shown {
  /** Waits for an answer newer than all changes to such a record; undefined if there is one. True: the user must look first. */
  catchUp: (step: Change, args: unknown[]) => Promise<boolean> | undefined
  /** Asks again if what is shown may not hold any more. */
  renewIfDue: () => Promise<boolean> | undefined
  /** Gives a function that finds the present record for one that is shown now. */
  follow: () => <Arg>(arg: Arg) => Arg
}
const shownIn = new WeakMap<View, Set<Shown>>()

interface Content {
  /** Asks for all that is shown. */
  askAgain: () => Promise<boolean>
  isEmpty: () => boolean
  missed?: (error: unknown) => unknown
  /** What of it an action stands on that gets these arguments: of a list it is mostly one line. */
  seen: (args: unknown[]) => unknown
  follow: Shown['follow']
  /** Takes several requests. */
  isLong?: boolean
}

/** Asks the server for what a component shows, in the order of the questions, and again after changes. */
export function useSource(
  { isAside, isReadFirst, follows, only, ...options }: SourceOptions,
  content: Content,
) {
  const view = viewAround()
  const isSeen = () => !view || isOnScreen(view.id)
  /** Long lists, and what stands beside the records, are renewed once the user sees them. */
  const isSeenOrShort = () => isSeen() || !(content.isLong || isAside)
  const loading = ref(false)
  const { fail, ...failed } = useFailure(options)
  const { failure } = failed

  /** Changes that what is shown may lack, the oldest first, and how many of them the newest question knows. */
  const due: Change[] = []
  let known = 0
  /** A user waits for the answer, and reads why it fails. */
  let isAwaited = false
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
    if (view && !isAside && isSeen()) isSuccessUntold = false
  }

  function missed(error: unknown) {
    known = 0
    content.missed?.(error)
    // Some lists without lines are refused: nothing is outdated then.
    if (error instanceof Refusal && content.isEmpty()) due.length = 0
    hasMissed ||= due.length > 0
    for (const { kind } of due) if (kind && !isAside) hiddenKinds.add(kind)
    if (!isSeen()) return fail(error, false)
    // A screen that opens to show what was done says itself why it can't.
    fail(error, !tellSuccess() && isAwaited)
    isAwaited = false
    if (due.length) tryLater()
  }

  /** A failure that the user has not read is told when he comes back, as he asked for the content. */
  const isDue = () => known < due.length || (isAwaited && !loading.value)
  const renewIfDue = () => (isDue() ? content.askAgain() : due.length ? running : undefined)

  const stops: (() => void)[] = []
  const stopTrying = () => stops.splice(0).forEach(stop => stop())
  function tryLater() {
    if (!view || stops.length) return
    const again = () => isSeen() && renewIfDue()
    stops.push(onConnected(again), onResume(again))
  }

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
    if (isAside || isReadFirst || !changes.length) return undefined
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
    const shown = { catchUp, renewIfDue, follow: content.follow }
    const all = shownIn.get(view) ?? new Set()
    shownIn.set(view, all.add(shown))
    onScopeDispose(() => void all.delete(shown))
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
      return question()
    },
    /** Waits for what is on its way, and tells whether it has come. */
    settled: () => running,
    /** Asks because something may have changed: fails in silence, and is tried again. */
    renew,
  }
}

/** Ends an action because others have changed its record. All screens are told. */
export class ChangedByOthers extends Ended {}

/** Ends an action because the user has to look at the screen again. */
export function mustLookAgain(): never {
  toast('内容已更新，请核对后再操作！')
  throw new Ended()
}

interface Steps {
  notes: Set<() => void>
  /** Actions that run: several, where one follows from another. */
  running: number
  /** Whether the button still stands that the user has tapped. */
  isTappedThere: () => boolean
}
const steps = new WeakMap<View, Steps>()
function stepsIn(view: View) {
  const known = steps.get(view) ?? { notes: new Set(), running: 0, isTappedThere: () => true }
  steps.set(view, known)
  return known
}

/** Calls `note` whenever the user takes a step in this view, before anything comes of it. */
export function beforeStep(note: () => void) {
  const view = viewAround()
  if (!view) return
  const { notes } = stepsIn(view)
  notes.add(note)
  onScopeDispose(() => void notes.delete(note))
}

/** Notes what the user sees at a step, unless the step follows from another one, as after a question. Ends it when called. */
export function beginStep(view: View | undefined) {
  if (!view) return () => {}
  const known = stepsIn(view)
  if (!known.running++) {
    known.isTappedThere = rememberButton()
    known.notes.forEach(note => note())
  }
  return () => void known.running--
}

/**
 * Waits before a user's change until the view shows the record as it is, and gives the action's arguments as they are by
 * then. Ends the action when others have changed the record, or when the line or the tapped button has gone.
 */
export async function untilShown<Args extends unknown[]>(view: View | undefined, step: Changed, args: Args) {
  isSuccessUntold = false
  const sources = [...((view && shownIn.get(view)) ?? [])]
  const follow = sources.map(source => source.follow())
  const waits = sources.flatMap(source => source.catchUp(changeOf(step), args) ?? [])
  if (!waits.length) return args
  const areOther = await Promise.all(waits)
  await nextTick()
  if (areOther.includes(true) || !stepsIn(view!).isTappedThere()) mustLookAgain()
  return args.map(arg => follow.reduce((now, find) => find(now), arg)) as Args
}

/** Renews in silence what the view shows of changed records, and tells whether it has come. */
export const renewChanged = async (view: View | undefined) =>
  !(await Promise.all([...((view && shownIn.get(view)) ?? [])].map(source => source.renewIfDue()))).includes(
    false,
  )
