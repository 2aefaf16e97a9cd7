import { onScopeDispose, shallowRef, watch, type Ref } from 'vue'
import { useView } from '@/platform/use-view'
import { fire, type Events } from '@/platform/views'

/** What users create and change, and the kinds that change along: an order that is paid or cancelled also moves money. */
const affected = {
  order: ['return', 'contract', 'account', 'artOrder'],
  return: ['order', 'contract', 'account'],
  photoOrder: [],
  artOrder: ['order', 'account', 'repair'],
  repair: ['artOrder', 'account'],
  board: ['artOrder', 'account'],
  requisition: ['account'],
  clockIn: ['artOrder'],
  attendance: [],
  visit: [],
  interview: [],
  prospect: [],
  contract: [],
  account: [],
  topUp: ['account'],
  withdrawal: ['account'],
  exchange: ['account'],
  address: [],
  customer: [],
  companyApplication: [],
  serviceRecord: [],
  materialList: [],
  budget: [],
  audit: [],
} satisfies Record<string, string[]>
export type Kind = keyof typeof affected

/** Kinds of records that were changed, while no screen could show how they are since. */
export const hiddenKinds = new Set<Kind>()

export type Id = string | number | undefined

/** One record, or all of its kind. */
export type Changed = Kind | readonly [kind: Kind, id?: Id]

/** A change of one record, of all of its kind, or of whatever a screen shows. */
export interface Change {
  kind?: Kind
  id?: string
  /** The user has not made the change himself, and reads of it before his next step. */
  isNews: boolean
}

export function changeOf(changed: Changed, isNews = false): Change {
  const [kind, id] = typeof changed === 'string' ? [changed] : changed
  return { kind, id: id === undefined ? undefined : String(id), isNews }
}

/** Tells whether two changes can concern the same record. Records of different kinds can belong together. */
export const canConcernSame = (one: Change, other: Change) =>
  one.kind !== other.kind || !one.id || !other.id || one.id === other.id

const listeners = new Set<(change: Change) => void>()

/** Calls `listener` with every change, until the function that comes back is called. */
export function hearAll(listener: (change: Change) => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** Tells all screens of a change. `useAction` does so by itself. */
export const tell = (change: Change) => listeners.forEach(listener => listener(change))
/** Tells all screens that the user has changed a record, or may have. */
export const tellChange = (...changed: [Kind, Id?]) => tell(changeOf(changed))
/** Tells all screens that somebody else has changed a record. */
export const tellNews = (...changed: [Kind, Id?]) => tell(changeOf(changed, true))

type Kinds = Kind | Kind[]
/** The records that a screen shows: of some kinds, all or only those with these numbers. */
export interface Followed {
  follows: Kinds
  only?: Id | (() => Id[])
}

/** Calls `hear` at once with each change that concerns such records. */
export function onChange(follows: Kinds, hear: (change: Change) => void, only?: Followed['only']) {
  const kinds = [follows].flat()
  const isShown = ({ kind, id }: Change) => {
    if (!kind) return false
    if (affected[kind].some(one => kinds.includes(one as Kind))) return true
    const ids = typeof only === 'function' ? only() : [only]
    return kinds.includes(kind) && (!id || only === undefined || ids.some(known => String(known) === id))
  }
  onScopeDispose(hearAll(change => isShown(change) && hear(change)))
}

/** Calls `renew` once after such changes, and when the open screen is opened again. For what `follows` of `useLoad` can't say. */
export function useChanges(follows: Kinds, renew: () => unknown) {
  const view = useView()
  let cancel = () => {}
  // One step of the user may change several records.
  function renewOnce() {
    cancel()
    cancel = view.after(0, renew)
  }
  onChange(follows, renewOnce)
  view.on('openedAgain', renewOnce)
}

declare module '@/platform/views' {
  interface Events {
    found: { id: string; state: string }
  }
}

/** Tells the list that led to a record's details which state the record has by now. */
export function tellList(id: string, state: () => string | undefined) {
  const { opener } = useView()
  watch(state, now => now && fire(opener, 'found', { id, state: now }))
}

/** Renews a list when the details of a record name another state, in words, than the list shows. */
export function useFound(
  { state, renew }: { state: Readonly<Ref<string>>; renew: () => unknown },
  shownState: (id: string) => string | undefined,
) {
  const found = shallowRef<Events['found']>()
  useView().on('found', news => void (found.value = news))
  watch([found, state], () => {
    // After a change of the user's own the list is on its way, too.
    if (!found.value || state.value === 'loading') return
    const shown = shownState(found.value.id)
    if (shown && shown !== found.value.state) renew()
    found.value = undefined
  })
}
