import { onScopeDispose, shallowRef, watch, type Ref } from 'vue'
import { useView } from '@/platform/use-view'
import { sendEvent, type Events } from '@/platform/views'

/**
 * The kinds of records that users change. Each lists the other kinds that change with it: an order that is paid or
 * cancelled also moves money.
 */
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

/** Kinds of records that have changed, but whose new state no screen could load yet. */
export const outdatedKinds = new Set<Kind>()

export type RecordId = string | number | undefined

/** One record, or all records of a kind. */
export type ChangedRecords = Kind | readonly [kind: Kind, id?: RecordId]

/**
 * A change of one record or of all records of a kind. Without a kind, anything that a screen shows may have changed.
 */
export interface Change {
  kind?: Kind
  id?: string
  /**
   * The user may not know of this change. If it altered what the user sees, the next action stops and asks the user to
   * check.
   */
  isNewToUser: boolean
}

export function createChange(changed: ChangedRecords, isNewToUser = false): Change {
  const [kind, id] = typeof changed === 'string' ? [changed] : changed
  return { kind, id: id === undefined ? undefined : String(id), isNewToUser }
}

/**
 * Tells whether two changes can concern the same record. Changes of different kinds always can, because their records
 * may belong together.
 */
export const mayConcernSameRecord = (one: Change, other: Change) =>
  one.kind !== other.kind || !one.id || !other.id || one.id === other.id

const listeners = new Set<(change: Change) => void>()

/** Returns a function that removes the listener. */
export function listenToChanges(listener: (change: Change) => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** Tells all screens of a change. `useAction` does this by itself for the record in its option `changes`. */
export const tellScreens = (change: Change) => listeners.forEach(listener => listener(change))
/** Tells all screens that the user has changed a record, or may have. */
export const tellChange = (...changed: [Kind, RecordId?]) => tellScreens(createChange(changed))
export const tellChangeByOthers = (...changed: [Kind, RecordId?]) => tellScreens(createChange(changed, true))

type Kinds = Kind | Kind[]
/** The records that a screen shows: of these kinds, either all records or only those with these ids. */
export interface FollowedRecords {
  follows: Kinds
  only?: RecordId | (() => RecordId[])
}

/**
 * Calls `hear` at once after each change that can concern records of these kinds. `only` names the ids, if not all
 * records count.
 */
export function onChange(follows: Kinds, hear: (change: Change) => void, only?: FollowedRecords['only']) {
  const kinds = [follows].flat()
  const isShown = ({ kind, id }: Change) => {
    if (!kind) return false
    if (affected[kind].some(one => kinds.includes(one as Kind))) return true
    const ids = typeof only === 'function' ? only() : [only]
    return kinds.includes(kind) && (!id || only === undefined || ids.some(known => String(known) === id))
  }
  onScopeDispose(listenToChanges(change => isShown(change) && hear(change)))
}

/**
 * Calls `renew` after changes that can concern records of these kinds, and when the open screen is opened again. Only
 * for what the option `follows` of `useLoad` can't do.
 */
export function renewAfterChanges(follows: Kinds, renew: () => unknown) {
  const view = useView()
  let cancel = () => {}
  // One action can change several records, but one renewal is enough.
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

/** Reports the state of a record to the list from which the record was opened. */
export function reportStateToList(id: string, state: () => string | undefined) {
  const { opener } = useView()
  watch(state, now => now && sendEvent(opener, 'found', { id, state: now }))
}

/**
 * Renews a list if it shows another state of a record than the record's own screen has reported. `shownState` returns
 * the state in the list, as the user reads it.
 */
export function renewListIfStateDiffers(
  { state, renew }: { state: Readonly<Ref<string>>; renew: () => unknown },
  shownState: (id: string) => string | undefined,
) {
  const found = shallowRef<Events['found']>()
  useView().on('found', news => void (found.value = news))
  watch([found, state], () => {
    // Wait while the list loads: it may get the new state by itself.
    if (!found.value || state.value === 'loading') return
    const shown = shownState(found.value.id)
    if (shown && shown !== found.value.state) renew()
    found.value = undefined
  })
}
