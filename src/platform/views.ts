import { computed, shallowReactive, shallowRef } from 'vue'
import { deepCopy, isSameData } from './copy'
import { dismissDialog, questions, toast, uncoverAppWhile } from './dialogs'
import { areAllScreensKnown, findScreen } from './screens'
import { acceptNextTap } from './taps'

type Handler = (detail: never) => void
type ExtrasData = Record<string, unknown>

/** All screens by their paths. Each area adds its own in `screens.ts`. */
// oxlint-disable-next-line typescript/no-empty-object-type
export interface Views {}
export type ScreenPath = keyof Views
type TypesOf<P extends ScreenPath> = Views[P] extends { types?: infer Types } ? NonNullable<Types> : never
export type ExtrasOf<P extends ScreenPath> = TypesOf<P> extends { extras: infer Extras } ? Extras : never
export type AnswerOf<P extends ScreenPath> = TypesOf<P> extends { answer: infer Answer } ? Answer : never

/** All events by their names, with their data. Each area adds its own in `screens.ts`. */
export interface Events {
  refresh: undefined
  /** Sent to an open view that a screen opens again: it has come to the front, and no second view has opened. */
  openedAgain: undefined
  updateData: UpdateData
}
/** The data of the event `updateData`. Each listener declares the fields that it reads. */
// oxlint-disable-next-line typescript/no-empty-object-type
export interface UpdateData {}
export type EventName = keyof Events
export type EventAndData = {
  [Name in EventName]: Events[Name] extends undefined ? [event: Name] : [event: Name, detail: Events[Name]]
}[EventName]

interface ViewOptions {
  /** Without it, the id is the last part of the path. */
  id?: string
  /**
   * Restarts the view if it is open, even if the extras are the same. If it has unsaved entries, opens a second view
   * instead.
   */
  reOpen?: boolean
  /** Always opens another view, with an id of its own. */
  create?: boolean
}

/** The options for opening a screen. `extrasobj` may be missing if the screen needs no extras. */
export type OpenOptions<P extends ScreenPath = ScreenPath> = ViewOptions & { view: P } & (Partial<
    ExtrasOf<P>
  > extends ExtrasOf<P>
    ? { extrasobj?: ExtrasOf<P> }
    : { extrasobj: ExtrasOf<P> })

/**
 * The options for a path that comes from the server, a push message or a stored shortcut. The type check doesn't know
 * the extras of such a screen.
 */
export interface PathOptions extends ViewOptions {
  /** The path from the root, with or without a leading slash. A query such as `?type=1` becomes extras. */
  view: string
  extrasobj?: object
}

/** What the user reads if a screen doesn't exist. */
export const notAvailableText = '暂未开通此功能,敬请期待'

/** A form in a view that may have unsaved entries. */
interface WatchedForm {
  isUnsaved: () => boolean
  /** Asks whether the user gives up the entries, and calls `end` after a yes. */
  ask: (end: () => unknown) => unknown
}

let lastKey = 0

/**
 * An open screen. `restartView` replaces the `View` by a new one: events that the old one hasn't received yet are lost.
 */
export class View {
  readonly key = ++lastKey
  ended = false
  /** Missing if no screen waits for this view's answer. */
  resolveAnswer?: (answer?: unknown) => void
  /** True if `restartView` has created this view. What the opener has passed to it may be out of date. */
  isReloaded = false
  readonly watchedForms = new Set<WatchedForm>()
  private listening = false
  private waiting: [EventName, unknown][] = []
  private handlers = new Map<EventName, Set<Handler>>()
  private backHandlers: { answer: () => void; isOn?: () => boolean }[] = []

  constructor(
    readonly id: string,
    readonly path: string,
    readonly extras: ExtrasData,
    public opener: string | undefined,
  ) {}

  /** The declaration of this screen. Missing until the app has loaded the table that contains it. */
  get screen() {
    return findScreen(this.path)
  }

  on<Name extends EventName>(event: Name, handler: (detail: Events[Name]) => void) {
    const handlers = this.handlers.get(event) ?? new Set()
    this.handlers.set(event, handlers.add(handler))
    return () => void handlers.delete(handler)
  }

  onBack(answer: () => void, isOn?: () => boolean) {
    const handler = { answer, isOn }
    this.backHandlers.push(handler)
    return () => void (this.backHandlers = this.backHandlers.filter(known => known !== handler))
  }

  /** What the back key calls: the handler of an open sheet or menu, otherwise the handler of the screen. */
  get backHandler() {
    const handlers = this.backHandlers
    return handlers.findLast(({ isOn }) => isOn?.()) ?? handlers.findLast(({ isOn }) => !isOn)
  }

  get unsavedForm() {
    return [...this.watchedForms].find(({ isUnsaved }) => isUnsaved())
  }

  /** Call this when the screen is mounted: delivers the events that have come before. */
  listen() {
    this.listening = true
    for (const [event, detail] of this.waiting.splice(0)) this.receive(event, detail)
  }

  receive(event: EventName, detail: unknown) {
    if (this.ended) return
    if (!this.listening) this.waiting.push([event, detail])
    else Array.from(this.handlers.get(event) ?? []).forEach(handler => handler(detail as never))
  }
}

/** Views that stay open as long as the app runs: the launch view and its tabs. Only one of them is shown. */
export const permanentViews = shallowReactive<View[]>([])
export const shownPermanentId = shallowRef('')
/** Views that were opened above the permanent ones. The last one is on top. */
export const viewStack = shallowReactive<View[]>([])

export const topView = computed(
  () => viewStack.at(-1) ?? permanentViews.find(view => view.id === shownPermanentId.value),
)

export const allOpenViews = () => [...permanentViews, ...viewStack]
export const findView = (id: string | undefined) => allOpenViews().find(view => view.id === id)

/** The views that the user can see: no page covers them. */
export const visibleViews = computed(() => {
  const lowest = viewStack.findLastIndex(view => view.screen?.popup === false)
  return new Set(
    lowest < 0
      ? [...permanentViews.filter(view => view.id === shownPermanentId.value), ...viewStack]
      : viewStack.slice(lowest),
  )
})
export const isViewVisible = (id: string) => [...visibleViews.value].some(view => view.id === id)

/**
 * Opens a screen. If it is open already with the same extras, brings it to the front and sends it the event
 * `openedAgain`. With other extras, restarts it, or opens a second view if the open one has unsaved entries.
 */
export const openView = <P extends ScreenPath>(options: OpenOptions<P>, opener?: string) =>
  openByPath(options as PathOptions, opener)

/**
 * Opens a popup, and returns its answer. Returns nothing if the popup closes without an answer, or if another screen
 * opens the same popup meanwhile. The popup can still answer after a restart.
 */
export function askPopup<P extends ScreenPath>(options: OpenOptions<P>, opener?: string) {
  const answer = new Promise<AnswerOf<P> | undefined>(resolve => {
    const view = openView({ ...options, reOpen: true }, opener)
    if (view) view.resolveAnswer = resolve as View['resolveAnswer']
    else resolve(undefined)
  })
  return uncoverAppWhile(answer)
}

export function replyAndClose(view: View | undefined, answer: unknown) {
  view?.resolveAnswer?.(deepCopy(answer))
  closeView(view)
}

/**
 * Opens a screen whose path the type check doesn't know. Tells the user if there is no such screen, and returns
 * nothing.
 */
export function openByPath(options: PathOptions, opener = topView.value?.id): View | undefined {
  const [path = '', query] = options.view.replace(/^(\.{0,2}\/)+/, '').split('?')
  if (!findScreen(path) && areAllScreensKnown()) {
    toast(notAvailableText)
    return
  }
  const extras: ExtrasData = {
    ...Object.fromEntries(new URLSearchParams(query)),
    ...copyOfExtras(options.extrasobj),
  }
  const name = options.id || path.slice(path.lastIndexOf('/') + 1)
  const hasOtherContent = (view: View) => view.path !== path || !isSameData(view.extras, extras)
  /**
   * Returns whether a second view must open beside this one: because the opener wants it (`create`), or because this
   * view would lose unsaved entries.
   */
  const hasToStay = (view: View) =>
    options.create || (view.unsavedForm && (options.reOpen || hasOtherContent(view)))
  let id = name
  let open = findView(id)
  for (let number = 2; open && hasToStay(open); number++) {
    id = `${name}-${number}`
    open = findView(id)
  }
  if (!open) {
    const view = new View(id, path, extras, opener)
    viewStack.push(view)
    return view
  }
  const mustRestart = options.reOpen || hasOtherContent(open)
  const view = mustRestart ? new View(id, path, extras, opener) : open
  view.opener = opener
  open.resolveAnswer?.()
  if (mustRestart) replace(open, view)
  else sendEvent(id, 'openedAgain')
  bringToFront(view)
  return view
}

/** Returns a copy of the extras without `null`, which the server sends for missing values. */
const copyOfExtras = (extras: object = {}) =>
  Object.fromEntries(Object.entries(deepCopy(extras)).filter(([, value]) => value !== null))

function replace(old: View, view: View) {
  old.ended = true
  const list = permanentViews.includes(old) ? permanentViews : viewStack
  list.splice(list.indexOf(old), 1, view)
}

function bringToFront(view: View) {
  if (permanentViews.includes(view)) shownPermanentId.value = view.id
  else if (viewStack.at(-1) !== view) viewStack.push(...viewStack.splice(viewStack.indexOf(view), 1))
}

/** Does nothing if a view with this id is open. */
export function addPermanentView(path: string, id: string) {
  if (!findView(id)) permanentViews.push(new View(id, path, {}, undefined))
}

export const showPermanentView = (id: string) => void (shownPermanentId.value = id)

export function closeView(target: string | View | undefined) {
  const view = typeof target === 'string' ? findView(target) : target
  if (!view || view.ended) return
  const list = viewStack.includes(view) ? viewStack : permanentViews
  view.ended = true
  list.splice(list.indexOf(view), 1)
  view.resolveAnswer?.()
}

/** Replaces a view by a new one with the same id, extras and opener. */
export function restartView(target: string | View | undefined) {
  const old = typeof target === 'string' ? findView(target) : target
  if (!old || old.ended) return
  const view = new View(old.id, old.path, old.extras, old.opener)
  view.resolveAnswer = old.resolveAnswer
  view.isReloaded = true
  replace(old, view)
}

/**
 * Sends an event to the view with this id. The view gets the event after the running code has finished, or once its
 * screen is mounted. If there is no such view, the event is lost.
 */
export function sendEvent(id: string | undefined, ...event: EventAndData): void
export function sendEvent(id: string | undefined, event: EventName, detail?: unknown) {
  const view = id === undefined ? undefined : findView(id)
  if (!view) return
  const own = deepCopy(detail)
  setTimeout(() => view.receive(event, own))
}

/**
 * Closes the top dialog or the top view, for the back key, a swipe or the browser's back button. Returns false if
 * nothing was left to close.
 */
export function handleBackKey() {
  acceptNextTap()
  return dismissDialog() || goBack()
}

/**
 * Leaves the top view, for the arrow in the header. Doesn't look for dialogs: while one is open, the user can't tap
 * this arrow.
 */
export const goBack = () => leaveView(topView.value)

/**
 * Closes a view, or calls its handler for the back key. If there are unsaved entries, the user is asked first. Returns
 * false if there is nothing to leave.
 */
export function leaveView(view: View | undefined) {
  // Takes the focus from the field, so that the typed text counts. If this opens an alert, the view stays open, and the
  // user reads the alert.
  const { length } = questions
  ;(document.activeElement as HTMLElement | null)?.blur()
  if (questions.length > length) return true
  const handler = view?.backHandler
  if (!view || !(handler || viewStack.includes(view))) return false
  const close = handler?.answer ?? (() => closeView(view))
  // A handler with `isOn` closes only a sheet or a menu. The screen keeps its entries, so the user isn't asked.
  if (handler?.isOn) close()
  else askBeforeLosingEntries([view], close)
  return true
}

/**
 * Calls `end`, which closes the views. If any of them have unsaved entries, the user is asked first, in one question
 * for all views.
 */
export function askBeforeLosingEntries(views: View[], end: () => unknown) {
  const keeper = views.find(view => view.unsavedForm)?.unsavedForm
  return keeper ? keeper.ask(end) : end()
}
