import { computed, shallowReactive, shallowRef } from 'vue'
import { copy, sameData } from './copy'
import { dismissDialog, questions, toast, whileUserActs } from './dialogs'
import { areAllKnown, findScreen } from './screens'
import { forgetTap } from './taps'

type Handler = (detail: never) => void
type Data = Record<string, unknown>

/** Every screen by its path; each area's `screens.ts` adds its own. */
// oxlint-disable-next-line typescript/no-empty-object-type
export interface Views {}
export type Path = keyof Views
type TypesOf<P extends Path> = Views[P] extends { types?: infer Types } ? NonNullable<Types> : never
/** What a screen takes from whoever opens it. */
export type ExtrasOf<P extends Path> = TypesOf<P> extends { extras: infer Extras } ? Extras : never
/** What a screen answers whoever asks it. */
export type AnswerOf<P extends Path> = TypesOf<P> extends { answer: infer Answer } ? Answer : never

/** Every event by its name, with what it tells; each area's `screens.ts` adds its own. */
export interface Events {
  /** The view shows everything anew. */
  refresh: undefined
  /** The view came to the front in place of opening once more. */
  openedAgain: undefined
  updateData: Updated
}
/** What "updateData" tells depends on who hears it: each hearer adds the fields that he reads. */
// oxlint-disable-next-line typescript/no-empty-object-type
export interface Updated {}
export type EventName = keyof Events
/** An event as it is sent: its name, and its detail if it has one. */
export type Told = {
  [Name in EventName]: Events[Name] extends undefined ? [event: Name] : [event: Name, detail: Events[Name]]
}[EventName]

interface HowToOpen {
  /** Without it the last part of the path is the id. */
  id?: string
  /** Starts the view anew, even with the extras it has; beside it where it holds entries. */
  reOpen?: boolean
  /** Always adds a view, under an id of its own. */
  create?: boolean
}

/** What opens a screen: its path, and the extras that it takes. */
export type OpenOptions<P extends Path = Path> = HowToOpen & { view: P } & (Partial<
    ExtrasOf<P>
  > extends ExtrasOf<P>
    ? { extrasobj?: ExtrasOf<P> }
    : { extrasobj: ExtrasOf<P> })

/** The same for a screen that the server, a push message or a stored shortcut names. */
export interface NamedOptions extends HowToOpen {
  /** The path from the root, with or without a leading slash; a query becomes extras. */
  view: string
  extrasobj?: object
}

/** What the user reads in place of a screen that does not exist yet. */
export const notOpenYet = '暂未开通此功能,敬请期待'

/** Looks after what the user enters in a view. */
interface Keeper {
  isUnsaved: () => boolean
  /** Ends the view once the user has said that he gives it up. */
  ask: (end: () => unknown) => unknown
}

let lastKey = 0

/** One opening of a screen. A reload puts a new one in its place, so what was meant for the old one is lost. */
export class View {
  readonly key = ++lastKey
  ended = false
  /** Whoever waits for this view's answer. */
  asker?: (answer?: unknown) => void
  /** It has begun anew: what its opener knew at the time may no longer hold. */
  isReloaded = false
  readonly keepers = new Set<Keeper>()
  private listening = false
  private waiting: [EventName, unknown][] = []
  private handlers = new Map<EventName, Set<Handler>>()
  private backHandlers: { answer: () => void; isOn?: () => boolean }[] = []

  constructor(
    readonly id: string,
    readonly path: string,
    readonly extras: Data,
    /** The id of the view that opened it. */
    public opener: string | undefined,
  ) {}

  /** Not there yet while its table is on its way. */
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

  /** What is open over the screen answers before the screen itself. */
  get backHandler() {
    const handlers = this.backHandlers
    return handlers.findLast(({ isOn }) => isOn?.()) ?? handlers.findLast(({ isOn }) => !isOn)
  }

  /** There while the user would lose entries with the view. */
  get keeper() {
    return [...this.keepers].find(({ isUnsaved }) => isUnsaved())
  }

  /** Called once the screen stands and has named its listeners. */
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

/** Views that stay for the app's whole life: the launch view and its tabs. One of them is shown. */
export const baseViews = shallowReactive<View[]>([])
export const shownBase = shallowRef('')
/** Views opened on top of them, the last one uppermost. */
export const stack = shallowReactive<View[]>([])

export const topView = computed(() => stack.at(-1) ?? baseViews.find(view => view.id === shownBase.value))

export const openViews = () => [...baseViews, ...stack]
export const findView = (id: string | undefined) => openViews().find(view => view.id === id)

/** The views that nothing opaque covers. */
export const visibleViews = computed(() => {
  const lowest = stack.findLastIndex(view => view.screen?.popup === false)
  return new Set(
    lowest < 0 ? [...baseViews.filter(view => view.id === shownBase.value), ...stack] : stack.slice(lowest),
  )
})
export const isOnScreen = (id: string) => [...visibleViews.value].some(view => view.id === id)

/** Opens a screen, or brings it to the front, where it hears `openedAgain`. */
export const openview = <P extends Path>(options: OpenOptions<P>, opener?: string) =>
  openByName(options as NamedOptions, opener)

/**
 * Opens a popup and gives its answer; nothing when it is closed without one, or another screen asks it meanwhile. The
 * answer outlasts a reload of the popup.
 */
export function ask<P extends Path>(options: OpenOptions<P>, opener?: string) {
  const answer = new Promise<AnswerOf<P> | undefined>(resolve => {
    const view = openview({ ...options, reOpen: true }, opener)
    if (view) view.asker = resolve as View['asker']
    else resolve(undefined)
  })
  return whileUserActs(answer)
}

/** Answers whoever asked a popup, then closes it. */
export function reply(view: View | undefined, answer: unknown) {
  view?.asker?.(copy(answer))
  closeView(view)
}

export function openByName(options: NamedOptions, opener = topView.value?.id): View | undefined {
  const [path = '', query] = options.view.replace(/^(\.{0,2}\/)+/, '').split('?')
  if (!findScreen(path) && areAllKnown()) {
    toast(notOpenYet)
    return
  }
  const extras: Data = { ...Object.fromEntries(new URLSearchParams(query)), ...given(options.extrasobj) }
  const name = options.id || path.slice(path.lastIndexOf('/') + 1)
  const isOther = (view: View) => view.path !== path || !sameData(view.extras, extras)
  /** Entries stay: what would take their place opens beside them. */
  const mustStay = (view: View) => options.create || (view.keeper && (options.reOpen || isOther(view)))
  let id = name
  let open = findView(id)
  for (let n = 2; open && mustStay(open); n++) {
    id = `${name}-${n}`
    open = findView(id)
  }
  if (!open) {
    const view = new View(id, path, extras, opener)
    stack.push(view)
    return view
  }
  const anew = options.reOpen || isOther(open)
  const view = anew ? new View(id, path, extras, opener) : open
  view.opener = opener
  open.asker?.()
  if (anew) replace(open, view)
  else fire(id, 'openedAgain')
  bringToFront(view)
  return view
}

/** A copy of the extras. Null, as the server sends it for what a record lacks, counts as not given. */
const given = (extras: object = {}) =>
  Object.fromEntries(Object.entries(copy(extras)).filter(([, value]) => value !== null))

function replace(old: View, view: View) {
  old.ended = true
  const list = baseViews.includes(old) ? baseViews : stack
  list.splice(list.indexOf(old), 1, view)
}

function bringToFront(view: View) {
  if (baseViews.includes(view)) shownBase.value = view.id
  else if (stack.at(-1) !== view) stack.push(...stack.splice(stack.indexOf(view), 1))
}

/** Adds a view that stays, unless one with this id is open. */
export function openBase(path: string, id: string) {
  if (!findView(id)) baseViews.push(new View(id, path, {}, undefined))
}

export const showBase = (id: string) => void (shownBase.value = id)

export function closeView(target: string | View | undefined) {
  const view = typeof target === 'string' ? findView(target) : target
  if (!view || view.ended) return
  const list = stack.includes(view) ? stack : baseViews
  view.ended = true
  list.splice(list.indexOf(view), 1)
  view.asker?.()
}

/** Starts a view anew with the same extras and opener, where it stands. */
export function reload(target: string | View | undefined) {
  const old = typeof target === 'string' ? findView(target) : target
  if (!old || old.ended) return
  const view = new View(old.id, old.path, old.extras, old.opener)
  view.asker = old.asker
  view.isReloaded = true
  replace(old, view)
}

/**
 * Sends an event to the view that has this id now. It arrives after the sender's current step has ended,
 * or once the view listens; without such a view it is lost.
 */
export function fire(id: string | undefined, ...told: Told): void
export function fire(id: string | undefined, event: EventName, detail?: unknown) {
  const view = id === undefined ? undefined : findView(id)
  if (!view) return
  const own = copy(detail)
  setTimeout(() => view.receive(event, own))
}

/** The back key, a swipe, the browser's back button. False: nothing was left to close. */
export function pressBack() {
  forgetTap()
  return dismissDialog() || goBack()
}

/** The header's arrow, which no dialog covers. */
export const goBack = () => leave(topView.value)

/** The user turns back from a view, which may answer that itself. */
export function leave(view: View | undefined) {
  // What he is typing counts once he has left the field. Should that bring an alert, he stays to read it.
  const { length } = questions
  ;(document.activeElement as HTMLElement | null)?.blur()
  if (questions.length > length) return true
  const handler = view?.backHandler
  if (!view || !(handler || stack.includes(view))) return false
  const close = handler?.answer ?? (() => closeView(view))
  // A sheet or a menu closes, and the screen stays.
  if (handler?.isOn) close()
  else endByUser([view], close)
  return true
}

/** The user ends these views: he is asked first, once, while he would lose entries with them. */
export function endByUser(views: View[], end: () => unknown) {
  const keeper = views.find(view => view.keeper)?.keeper
  return keeper ? keeper.ask(end) : end()
}
