import { getCurrentScope, inject, onScopeDispose, type InjectionKey } from 'vue'
import { onResume } from './device'
import { ActionEnded } from './ended'
import {
  askPopup,
  closeView,
  sendEvent,
  leaveView,
  openView,
  restartView,
  replyAndClose,
  type AnswerOf,
  type EventName,
  type Events,
  type ExtrasOf,
  type OpenOptions,
  type ScreenPath,
  type EventAndData,
  type View,
} from './views'

export const viewKey: InjectionKey<View> = Symbol('view')

/** Lets a function check that a view is still open, before the function signs in or stores the user's choice. */
export type ClosableView = Pick<ReturnType<typeof useView>, 'mustBeOpen'>

export type Asker = Pick<ReturnType<typeof useView>, 'ask'>

export type Opener = Pick<ReturnType<typeof useView>, 'open'>

/**
 * Returns the view of the calling component. `useView<'page/mailList'>()` also knows the types of this screen's extras
 * and answer. Listeners and timers of the view end with the component.
 */
export function useView<P extends ScreenPath = never>() {
  const view = inject(viewKey)
  if (!view) throw new Error('useView is for components inside a view')
  const scope = getCurrentScope()
  /**
   * Calls `end` when the component is unmounted. Calls it at once if that has happened already, for example while an
   * answer was awaited.
   */
  const onComponentEnd = (end: () => void) => (scope?.active ? scope.run(() => onScopeDispose(end)) : end())

  /** Ends the calling action if the view has closed. */
  const mustBeOpen = () => {
    if (view.ended) throw new ActionEnded()
  }

  /** Waits for an answer. Ends the calling action if the view has closed meanwhile. */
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
    /** True after the view has closed or restarted. */
    get ended() {
      return view.ended
    },
    isReloaded: view.isReloaded,
    mustBeOpen,
    still,
    on: <Name extends EventName>(event: Name, handler: (detail: Events[Name]) => void) =>
      onComponentEnd(view.on(event, handler)),
    /**
     * Calls `handler` instead of closing the view when the user goes back. If there are unsaved entries, the user is
     * asked first. To close only a sheet or a menu, without this question: `view.onBack(close, () => isOpen.value)`.
     */
    onBack: (handler: () => void, isOn?: () => boolean) => onComponentEnd(view.onBack(handler, isOn)),
    open: <Target extends ScreenPath>(options: OpenOptions<Target>) =>
      view.ended ? undefined : openView(options, view.id),
    /**
     * Opens a popup and waits for its answer. Returns nothing if the user closes the popup without an answer. Ends the
     * calling action if this view has closed meanwhile.
     */
    ask: <Target extends ScreenPath>(options: OpenOptions<Target>) =>
      still(view.ended ? Promise.resolve(undefined) : askPopup(options, view.id)),
    /** True if another screen waits for this screen's answer. */
    get isAsked() {
      return view.resolveAnswer !== undefined
    },
    /** Sends the answer to the screen that has asked, then closes this popup. */
    reply: (answer: AnswerOf<P>) => replyAndClose(view, answer),
    send: sendEvent,
    close: () => closeView(view),
    /**
     * Goes back, as with the back key: the user is asked about unsaved entries, and a handler of `onBack` is called.
     */
    leave: () => void leaveView(view),
    /** Sends an event to the opener, then closes this view. */
    answer(...event: EventAndData) {
      if (view.ended) return
      sendEvent(view.opener, ...event)
      closeView(view)
    },
    reload: () => restartView(view),
    /**
     * Calls `action` whenever the app comes back to the foreground: after days in a pocket, but also after the camera
     * or a payment.
     */
    onReturn: (action: () => void) => onComponentEnd(onResume(action)),
    every(milliseconds: number, action: () => void) {
      const timer = setInterval(action, milliseconds)
      const stop = () => clearInterval(timer)
      onComponentEnd(stop)
      return stop
    },
    after(milliseconds: number, action: () => void) {
      const timer = setTimeout(action, milliseconds)
      const stop = () => clearTimeout(timer)
      onComponentEnd(stop)
      return stop
    },
  }
}
