import {
  getCurrentInstance,
  getCurrentScope,
  nextTick,
  onMounted,
  onScopeDispose,
  ref,
  shallowRef,
} from 'vue'
import { alert, questions, toast, whileWaiting } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import {
  failureText,
  ignoreFailure,
  loadFailureText,
  Refusal,
  TokenRenewed,
  TransportFailure,
  withFreshToken,
} from './request'
import { LoginRefused, openIdentify } from '../user/sign-in'
import { mustHold, useRenewals, viewAround } from './renewals'

interface WorkOptions {
  /** Covers the app with the waiting indicator meanwhile, and with a text if one is given. */
  waiting?: boolean | string
  /** What the user reads when the server names no reason. */
  fallback?: string
}

interface FailureOptions {
  /** What the user reads when the server names no reason. */
  fallback?: string
  /** The screen shows `failure` in its own way. */
  showsFailure?: boolean
}

/**
 * Why nothing could be loaded. A toast tells it, unless the page does: LoadFailure.vue, or the screen in its own way.
 * Whoever has read that his login no longer holds, and asks again, is led to the choice of logins.
 */
export function useFailure({ fallback, showsFailure = false }: FailureOptions = {}) {
  const failure = ref('')
  const isFailureShown = ref(showsFailure)
  /** To ask again leads to the choice of logins. */
  const mustSignIn = ref(false)
  // An answer can be there before the page is.
  const drawn = getCurrentInstance() && new Promise<void>(resolve => onMounted(resolve))

  /** What nobody has asked for fails in silence. */
  function fail(error: unknown, isQuiet = false) {
    failure.value = loadFailureText(error, fallback)
    if (isQuiet) return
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

interface LoadOptions<T> {
  later?: boolean
  isAside?: boolean
  seen?: (content?: T) => unknown
}

export type Load<T> = ReturnType<typeof useLoad<T>>

/**
 * What a screen shows from the server; Loaded.vue draws it. `load` asks again, because the user wants it; `renew` does so by
 * itself, after a change or at news from elsewhere, and fails in silence. Only the newest answer counts, for which also
 * those wait who asked before, and none once the component has ended. One that says the same as before changes nothing.
 * `isAside` is for figures beside what the user acts on: no step of his waits for them. `seen` is what his steps stand on, if
 * not all.
 */
export function useLoad<T>(
  ask: () => Promise<T>,
  options: WorkOptions & FailureOptions & LoadOptions<NoInfer<T>> = {},
) {
  const data = shallowRef<T>()
  const loading = ref(false)
  const { failure, isFailureShown, mustSignIn, fail } = useFailure(options)
  let newest = 0
  if (getCurrentScope()) onScopeDispose(() => void (newest = -1))

  let said: string | undefined
  let taken: T | undefined
  function take(content: T) {
    renewals.holds()
    const text = JSON.stringify(content)
    // The screen may have changed what it shows since.
    if (text === said && data.value === taken) return
    said = text
    data.value = taken = content
  }

  let running: Promise<void> = Promise.resolve()
  /** The user has asked for it, and reads why it fails. */
  let isAwaited = false
  function load() {
    isAwaited = true
    return (running = askAnew())
  }
  /** Tells whether what is shown holds. */
  function renew() {
    running = askAnew()
    return renewals.during(running.then(() => !failure.value))
  }
  const renewals = useRenewals({
    load,
    renew,
    hasFailed: () => failure.value !== '',
    isEmpty: () => data.value === undefined,
    seen: () => (options.seen ? options.seen(data.value) : data.value),
    isAside: options.isAside,
  })

  async function askAnew(): Promise<void> {
    if (newest < 0) return
    const question = ++newest
    loading.value = true
    failure.value = ''
    try {
      const answer = withFreshToken(ask)
      const isCovered = options.waiting && isAwaited
      const content = await (isCovered ? whileWaiting(answer, textOf(options.waiting!)) : answer)
      if (question === newest) take(content)
    } catch (error) {
      if (question === newest && !(error instanceof Ended)) fail(error, !renewals.isHeard(error, isAwaited))
    } finally {
      if (question === newest) loading.value = isAwaited = false
    }
    if (question < newest) await running
  }

  /** For a tap that needs what is still on its way. */
  const settled = () => running

  if (!options.later) void load()
  return { data, loading, failure, isFailureShown, mustSignIn, load, renew, settled }
}

interface ActionOptions<Args extends unknown[]> extends WorkOptions {
  /**
   * Loads anew what the action changes. A change without an answer may have happened all the same: the user reads so, and
   * can't try again before he sees what is true. It gets what the action was called with. Such an action begins once what
   * the view shows has been renewed.
   */
  reload?: (...args: Args) => unknown
  /** The action itself looks how the record stands by now: it need not wait until the view shows that. */
  catchesUp?: boolean
}

/**
 * Something the user sets off. While it runs the app is covered, except when the user has his turn: one tap is one
 * order, and nobody changes what is being saved. `waiting: false` leaves the app open, for what runs beside the user;
 * further calls do nothing until it has ended. He reads what went wrong; the result tells whether all went well.
 */
export function useAction<Args extends unknown[]>(
  action: (...args: Args) => Promise<unknown>,
  { waiting = true, fallback, reload, catchesUp }: ActionOptions<Args> = {},
) {
  const busy = ref(false)
  const view = reload && !catchesUp ? viewAround() : undefined

  async function attempt(args: Args) {
    try {
      await mustHold(view, args)
      await action(...args)
      return true
    } catch (error) {
      if (reload && mayHaveHappened(error)) {
        void alert('没有收到服务器的确认，操作可能已经成功，请核对后再试！')
        const isQuiet = (failure: unknown) => failure instanceof Ended || ignoreFailure(failure)
        await withFreshToken(async () => reload(...args)).catch(isQuiet)
      } else complain(error, fallback)
      return false
    }
  }

  async function run(...args: Args) {
    if (busy.value) return false
    busy.value = true
    // The cover comes first: what the action asks the user right away lies above it.
    const covered = () =>
      whileWaiting(
        Promise.resolve().then(() => attempt(args)),
        textOf(waiting),
      )
    try {
      return await (waiting ? covered() : attempt(args))
    } finally {
      busy.value = false
    }
  }

  return { busy, run }
}

const textOf = (waiting: boolean | string) => (typeof waiting === 'string' ? waiting : undefined)

/** Whether the server may have done what it was asked, though no answer came. */
export const mayHaveHappened = (error: unknown) =>
  error instanceof Refusal
    ? error.mayHaveHappened
    : error instanceof TransportFailure && (error.kind !== 'error' || error.status >= 500)

/** Tells the user that what he wanted did not happen. */
function complain(error: unknown, fallback?: string) {
  if (error instanceof Ended) return
  if (error instanceof TokenRenewed) {
    if (!questions.some(({ text }) => text === error.message)) void alert(error.message)
  } else if (error instanceof LoginRefused && error.isKnown) openIdentify(error.envelope)
  else toast(failureText(error, fallback))
}
