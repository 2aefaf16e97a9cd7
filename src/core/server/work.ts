import { ref, shallowRef } from 'vue'
import { alert, questions, toast, coverAppWhile } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { trackTappedButton } from '@/platform/taps'
import { sentChangeCount } from '@/platform/transfer'
import { createChange, tellScreens, type ChangedRecords, type RecordId } from './changes'
import { failureText, ignoreFailure, Refusal, TokenRenewed, TransportFailure } from './request'
import { useServerData, type ServerDataOptions } from './source'
import { rememberScreenAtTap, renewOutdated, waitUntilDataIsCurrent, enclosingView } from './steps'
import { LoginRefused, openStaffOrCustomerLogin } from '../user/sign-in'

interface WorkOptions {
  /** Covers the app with the waiting indicator while this runs. A text is shown there, too. */
  waiting?: boolean | string
  /** What the user reads when the server names no reason. */
  fallback?: string
}

interface LoadOptions<T> extends WorkOptions, Omit<ServerDataOptions, 'only'> {
  /** The ids of the records to follow. Without them, all records of the kinds in `follows` count. */
  only?: RecordId | ((content?: Partial<T & {}>) => RecordId[])
  /** Nothing is loaded until the screen calls `load`. */
  later?: boolean
  /** Returns the part of the data on which the user's actions depend. Without it, this is all of the data. */
  seen?: (content?: T) => unknown
}

export type Load<T> = ReturnType<typeof useLoad<T>>

/**
 * Loads what a screen shows from the server; Loaded.vue draws it. `load` loads it again for a user who waits; `renew`
 * does this in the background. An answer that equals the last one changes nothing.
 */
export function useLoad<T>(ask: () => Promise<T>, options: LoadOptions<NoInfer<T>> = {}) {
  const { waiting, later, only, seen = (content?: T): unknown => content } = options
  const data = shallowRef<T>()

  let said: string | undefined
  let taken: T | undefined
  function take(content: T) {
    const text = JSON.stringify(content)
    // Skip an answer that equals the last one, unless the screen has changed `data` meanwhile.
    if (text === said && data.value === taken) return
    said = text
    data.value = taken = content
  }

  const followed = typeof only === 'function' ? () => only(data.value ?? undefined) : only
  const source = useServerData(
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
  const load = () => (waiting ? coverAppWhile(source.load()) : source.load())

  if (!later) void load()
  return { ...source, data, load }
}

interface ActionOptions<Args extends unknown[]> extends WorkOptions {
  /**
   * The record that the action changes. All screens then load its new state, even if no answer came, and the user's
   * next action with this record waits for that. Leave it out if the action only opens, asks or shares something.
   */
  changes?: ChangedRecords | ((...args: Args) => ChangedRecords | undefined)
  /** Called if no answer came, as the change may have happened. */
  unanswered?: (...args: Args) => unknown
}

/** Thrown if no answer came to a request that creates a record which must not exist twice. */
export class UnansweredCreation extends Error {
  /** `show` shows the user which records exist. */
  constructor(readonly show: () => unknown) {
    super()
  }
}

/**
 * Runs what the user starts with a tap. The app is covered meanwhile, except while the user answers a question: so one
 * tap sends one order, and nobody changes what is being saved. `waiting: false` leaves the app open. Further calls do
 * nothing until the action has ended. The user reads what went wrong. `run` returns whether all went well.
 */
export function useAction<Args extends unknown[]>(
  action: (...args: Args) => Promise<unknown>,
  { waiting = true, fallback, changes, unanswered }: ActionOptions<Args> = {},
) {
  const busy = ref(false)
  const view = enclosingView()
  trackTappedButton()

  async function attempt(args: Args) {
    const changed = typeof changes === 'function' ? changes(...args) : changes
    let before = Infinity
    const hasSent = () => sentChangeCount() > before
    try {
      const current = changed ? await waitUntilDataIsCurrent(view, changed, args) : args
      before = sentChangeCount()
      await action(...current)
      if (changed && hasSent()) tellScreens(createChange(changed))
      return true
    } catch (error) {
      // A refusal can also mean that others have changed the record.
      const isNewToUser = hasSent() || error instanceof Refusal
      if (changed && isNewToUser) tellScreens(createChange(changed, true))
      const isKnownToChange = changed || unanswered || error instanceof UnansweredCreation
      if (isKnownToChange && mayHaveHappened(error)) await showPresentState(error, args)
      // `fallback` says that the change has failed. If only reading failed, the change was not tried yet.
      else showFailure(error, isKnownToChange && hasOnlyRead(error) ? undefined : fallback)
      return false
    }
  }

  /** Shows the user whether the change has happened, before the user can try again. */
  async function showPresentState(error: unknown, args: Args) {
    void alert('没有收到服务器的确认，操作可能已经成功，请核对后再试！')
    try {
      await unanswered?.(...args)
      if (error instanceof UnansweredCreation) await error.show()
    } catch (failure) {
      if (!(failure instanceof ActionEnded)) ignoreFailure(failure)
    }
    await renewOutdated(view)
  }

  async function run(...args: Args) {
    if (busy.value) return false
    busy.value = true
    // If the action doesn't cover the app, it isn't counted here: the user can begin and end other actions meanwhile.
    const endAction = waiting ? rememberScreenAtTap(view) : () => {}
    try {
      if (!waiting) return await attempt(args)
      // Cover the app first, so that a question which the action asks at once lies above the cover.
      const done = Promise.resolve().then(() => attempt(args))
      return await coverAppWhile(done, typeof waiting === 'string' ? waiting : undefined)
    } finally {
      endAction()
      busy.value = false
    }
  }

  return { busy, run }
}

const hasOnlyRead = (error: unknown) => error instanceof TransportFailure && error.hasOnlyRead

/** Tells whether the server may have done what was asked, though no answer came. */
export const mayHaveHappened = (error: unknown) =>
  error instanceof UnansweredCreation ||
  (error instanceof Refusal
    ? error.mayHaveHappened
    : error instanceof TransportFailure &&
      !error.hasOnlyRead &&
      (error.kind !== 'error' || error.status >= 500))

function showFailure(error: unknown, fallback?: string) {
  if (error instanceof ActionEnded) return
  if (error instanceof TokenRenewed) {
    if (!questions.some(({ text }) => text === error.message)) void alert(error.message)
  } else if (error instanceof LoginRefused && error.isKnown) openStaffOrCustomerLogin(error.envelope)
  else toast(failureText(error, fallback))
}
