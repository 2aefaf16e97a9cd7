import { getCurrentScope, inject, onScopeDispose, type InjectionKey } from 'vue'
import { onResume } from './device'
import { Ended } from './ended'
import {
  ask,
  closeView,
  fire,
  leave,
  openview,
  reload,
  reply,
  type AnswerOf,
  type EventName,
  type Events,
  type ExtrasOf,
  type OpenOptions,
  type Path,
  type Told,
  type View,
} from './views'

export const viewKey: InjectionKey<View> = Symbol('view')

/** For functions that sign in, or store what the user has chosen, on a screen's behalf: a closed one does neither. */
export type Chooser = Pick<ReturnType<typeof useView>, 'mustBeOpen'>

/** For functions that ask the user something on a screen's behalf. */
export type Asker = Pick<ReturnType<typeof useView>, 'ask'>

/** For functions that open a screen from another one. */
export type Opener = Pick<ReturnType<typeof useView>, 'open'>

/**
 * The view that the calling component stands in; `useView<'page/mailList'>()` knows what this screen takes and answers.
 * What is set up through it ends with the component.
 */
export function useView<P extends Path = never>() {
  const view = inject(viewKey)
  if (!view) throw new Error('useView is for components inside a view')
  const scope = getCurrentScope()
  /** Also for what is set up later, when an answer has come: the component may have ended meanwhile. */
  const untilEnd = (end: () => void) => (scope?.active ? scope.run(() => onScopeDispose(end)) : end())

  /** Ends the action that calls it when the view has closed meanwhile. */
  const mustBeOpen = () => {
    if (view.ended) throw new Ended()
  }

  /** Waits for an answer, and ends the action that waits when the view has closed meanwhile. */
  const still = async <T>(answer: Promise<T>) => {
    await Promise.allSettled([answer])
    mustBeOpen()
    return answer
  }

  return {
    id: view.id,
    extras: view.extras as Readonly<ExtrasOf<P>>,
    get opener() {
      return view.opener
    },
    /** True after the view was closed or started anew. */
    get ended() {
      return view.ended
    },
    isReloaded: view.isReloaded,
    mustBeOpen,
    still,
    on: <Name extends EventName>(event: Name, handler: (detail: Events[Name]) => void) =>
      untilEnd(view.on(event, handler)),
    /**
     * Takes the back key, the swipe and the header's arrow in place of closing the view, once the user gives up what he has
     * entered. While a sheet or a menu is open over the screen, they close that: `view.onBack(close, () => isOpen.value)`.
     */
    onBack: (handler: () => void, isOn?: () => boolean) => untilEnd(view.onBack(handler, isOn)),
    open: <Target extends Path>(options: OpenOptions<Target>) =>
      view.ended ? undefined : openview(options, view.id),
    /** Opens a popup and waits for its answer, as `still` does; nothing when the user closes it without one. */
    ask: <Target extends Path>(options: OpenOptions<Target>) =>
      still(view.ended ? Promise.resolve(undefined) : ask(options, view.id)),
    /** Whether somebody waits for this screen's answer. */
    get isAsked() {
      return view.asker !== undefined
    },
    /** Answers whoever asked this popup, then closes it. */
    reply: (answer: AnswerOf<P>) => reply(view, answer),
    send: fire,
    close: () => closeView(view),
    /** The user turns back, as with the back key: `onBack` decides what comes of it. */
    leave: () => void leave(view),
    /** Sends the opener an event, then closes. */
    answer(...told: Told) {
      if (view.ended) return
      fire(view.opener, ...told)
      closeView(view)
    },
    reload: () => reload(view),
    /** Whenever the app comes back to the foreground: after days in a pocket, and also after the camera or a payment. */
    onReturn: (action: () => void) => untilEnd(onResume(action)),
    every(milliseconds: number, action: () => void) {
      const timer = setInterval(action, milliseconds)
      const stop = () => clearInterval(timer)
      untilEnd(stop)
      return stop
    },
    after(milliseconds: number, action: () => void) {
      const timer = setTimeout(action, milliseconds)
      const stop = () => clearTimeout(timer)
      untilEnd(stop)
      return stop
    },
  }
}
