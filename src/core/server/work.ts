import { ref, shallowRef } from 'vue'
import { alert, questions, toast, whileWaiting } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { watchButtons } from '@/platform/taps'
import { countTransfers } from '@/platform/transfer'
import { changeOf, tell, type Changed, type Id } from './changes'
import { failureText, ignoreFailure, Refusal, TokenRenewed, TransportFailure } from './request'
import { useSource, type SourceOptions } from './source'
import { beginStep, renewChanged, untilShown, viewAround } from './steps'
import { LoginRefused, openIdentify } from '../user/sign-in'

interface WorkOptions {
  /** Covers the app with the waiting indicator meanwhile, and with a text if one is given. */
  waiting?: boolean | string
  /** What the user reads when the server names no reason. */
  fallback?: string
}

interface LoadOptions<T> extends WorkOptions, Omit<SourceOptions, 'only'> {
  /** Of the kinds that it `follows`, only the records with these numbers. */
  only?: Id | ((content?: Partial<T & {}>) => Id[])
  /** Nothing is asked for until `load` is called. */
  later?: boolean
  /** What of it the user's steps stand on, if not all. */
  seen?: (content?: T) => unknown
}

export type Load<T> = ReturnType<typeof useLoad<T>>

/**
 * Loads what a screen shows from the server; Loaded.vue draws it. `load` asks again for a user who waits; `renew` does so in
 * silence. An answer that says the same as before changes nothing.
 */
export function useLoad<T>(ask: () => Promise<T>, options: LoadOptions<NoInfer<T>> = {}) {
  const { waiting, later, only, seen = (content?: T): unknown => content } = options
  const data = shallowRef<T>()

  let said: string | undefined
  let taken: T | undefined
  function take(content: T) {
    const text = JSON.stringify(content)
    // The screen may have changed what it shows since.
    if (text === said && data.value === taken) return
    said = text
    data.value = taken = content
  }

  const followed = typeof only === 'function' ? () => only(data.value ?? undefined) : only
  const source = useSource(
    { ...options, only: followed },
    {
      askAgain: () => source.ask(ask, take),
      isEmpty: () => data.value === undefined,
      seen: () => seen(data.value),
      follow() {
        const before = data.value
        return arg => (arg === before && data.value !== undefined ? (data.value as typeof arg) : arg)
      },
    },
  )
  const load = () => (waiting ? whileWaiting(source.load()) : source.load())

  if (!later) void load()
  return { ...source, data, load }
}

interface ActionOptions<Args extends unknown[]> extends WorkOptions {
  /**
   * The record that the action changes: every screen then shows how it is, also when no answer came, and the user's next
   * step with it waits for that. An action that only opens, asks or shares something names none.
   */
  changes?: Changed | ((...args: Args) => Changed | undefined)
  /** What else follows when no answer came: the change may have happened. */
  unanswered?: (...args: Args) => unknown
}

/** No answer came to what must not exist twice. */
export class Unanswered extends Error {
  /** `show` lets the user see what there is. */
  constructor(readonly show: () => unknown) {
    super()
  }
}

/**
 * Runs what the user sets off. The app is covered meanwhile, except while he has his turn: one tap is one order, and nobody
 * changes what is being saved. `waiting: false` leaves the app open; further calls do nothing until the action has ended. The
 * user reads what went wrong; the result tells whether all went well.
 */
export function useAction<Args extends unknown[]>(
  action: (...args: Args) => Promise<unknown>,
  { waiting = true, fallback, changes, unanswered }: ActionOptions<Args> = {},
) {
  const busy = ref(false)
  const view = viewAround()
  watchButtons()

  async function attempt(args: Args) {
    const changed = typeof changes === 'function' ? changes(...args) : changes
    let before = Infinity
    const hasSent = () => countTransfers() > before
    try {
      const current = changed ? await untilShown(view, changed, args) : args
      before = countTransfers()
      await action(...current)
      if (changed && hasSent()) tell(changeOf(changed))
      return true
    } catch (error) {
      // A refusal, too, can mean that others have gone on with the record.
      const isNews = hasSent() || error instanceof Refusal
      if (changed && isNews) tell(changeOf(changed, true))
      const isKnownToChange = changed || unanswered || error instanceof Unanswered
      if (isKnownToChange && mayHaveHappened(error)) await showWhatIsTrue(error, args)
      // The fallback names the change, which was not tried yet.
      else complain(error, isKnownToChange && hasOnlyRead(error) ? undefined : fallback)
      return false
    }
  }

  /** The user can't try again before he sees it. */
  async function showWhatIsTrue(error: unknown, args: Args) {
    void alert('没有收到服务器的确认，操作可能已经成功，请核对后再试！')
    try {
      await unanswered?.(...args)
      if (error instanceof Unanswered) await error.show()
    } catch (failure) {
      if (!(failure instanceof Ended)) ignoreFailure(failure)
    }
    await renewChanged(view)
  }

  async function run(...args: Args) {
    if (busy.value) return false
    busy.value = true
    // With the app open, other steps begin and end meanwhile.
    const endStep = waiting ? beginStep(view) : () => {}
    try {
      if (!waiting) return await attempt(args)
      // The cover comes first: what the action asks the user right away lies above it.
      const done = Promise.resolve().then(() => attempt(args))
      return await whileWaiting(done, typeof waiting === 'string' ? waiting : undefined)
    } finally {
      endStep()
      busy.value = false
    }
  }

  return { busy, run }
}

const hasOnlyRead = (error: unknown) => error instanceof TransportFailure && error.hasOnlyRead

/** Tells whether the server may have done what it was asked, though no answer came. */
export const mayHaveHappened = (error: unknown) =>
  error instanceof Unanswered ||
  (error instanceof Refusal
    ? error.mayHaveHappened
    : error instanceof TransportFailure &&
      !error.hasOnlyRead &&
      (error.kind !== 'error' || error.status >= 500))

/** Tells the user that what he wanted did not happen. */
function complain(error: unknown, fallback?: string) {
  if (error instanceof Ended) return
  if (error instanceof TokenRenewed) {
    if (!questions.some(({ text }) => text === error.message)) void alert(error.message)
  } else if (error instanceof LoginRefused && error.isKnown) openIdentify(error.envelope)
  else toast(failureText(error, fallback))
}
