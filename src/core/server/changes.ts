import { shallowRef, watch, type Ref } from 'vue'
import { useView } from '@/platform/use-view'
import { fire, isOnScreen, openViews } from '@/platform/views'
import { getToken, Refusal } from './request'

/** What users create and change, and what several screens show. */
export type Kind =
  | 'order'
  | 'return'
  | 'photoOrder'
  | 'artOrder'
  | 'repair'
  | 'board'
  | 'requisition'
  | 'clockIn'
  | 'attendance'
  | 'visit'
  | 'prospect'
  | 'contract'
  | 'account'
  | 'withdrawal'
  | 'exchange'
  | 'address'
  | 'customer'
  | 'companyApplication'
  | 'serviceRecord'
  | 'materialList'
  | 'budget'
  | 'audit'

/** What changes along with others: an order that is paid or cancelled moves money. Whoever shows these follows, too. */
const followers: Partial<Record<Kind, Kind[]>> = {
  order: ['return', 'contract', 'account', 'artOrder'],
  return: ['order', 'contract', 'account'],
  artOrder: ['order', 'account', 'repair'],
  repair: ['artOrder', 'account'],
  board: ['artOrder', 'account'],
  requisition: ['account'],
  clockIn: ['artOrder'],
  withdrawal: ['account'],
  exchange: ['account'],
}

interface Change {
  kind: Kind
  id?: string
}

declare module '@/platform/views' {
  interface Events {
    changed: Change
    found: Found
  }
}

/** How many changes were told of. */
let told = 0

/**
 * Said once by whoever has changed a record, or may have: every screen that shows it follows, but for the view `by` which
 * loads it anew itself.
 */
export function changed(kind: Kind, id?: string | number, by?: string) {
  const change: Change = { kind, id: id === undefined ? undefined : String(id) }
  told++
  for (const view of openViews()) if (view.id !== by) fire(view.id, 'changed', change)
}

/** Answers on their way, by what was asked. */
const underWay = new Map<string, Promise<unknown>>()

/**
 * For what an impatient user asks for again and again, as by a tap on a tab. A new question can be luckier, but on a slow line
 * the last one would never have its turn: whichever answer comes first counts, unless something has changed since.
 */
export function firstAnswer<Answer>(question: unknown, ask: () => Promise<Answer>): Promise<Answer> {
  // After another login the same question can have another answer: the user may have moved to another store.
  const key = JSON.stringify([told, getToken(), question])
  const earlier = underWay.get(key) as Promise<Answer> | undefined
  const newest = ask()
  const first = new Promise<Answer>((resolve, reject) => {
    earlier?.then(resolve, () => {})
    newest.then(resolve, reject)
  })
  underWay.set(key, first)
  const end = () => void (underWay.get(key) === first && underWay.delete(key))
  first.then(end, end)
  return first
}

/** A change that is sent. Others may have gone on with the record: who is refused sees it as it is now. */
export const shownIfRefused = <Answer>(sent: Promise<Answer>, kind: Kind, id?: string | number) =>
  sent.catch(error => {
    if (error instanceof Refusal) changed(kind, id)
    throw error
  })

type Shown = string | number | undefined

/**
 * Loads anew what the screen shows of such records once one has changed; with `shown`, only for these. So it does when
 * the open screen is opened again.
 */
export function useChanges(kinds: Kind | Kind[], load: () => unknown, shown?: Shown | (() => Shown[])) {
  const view = useView()
  let isAsked = false
  // One step of the user may change several records.
  function loadOnce() {
    if (isAsked) return
    isAsked = true
    view.after(0, () => {
      isAsked = false
      load()
    })
  }

  view.on('changed', ({ kind, id }) => {
    const own = typeof shown === 'function' ? shown() : [shown]
    const isShown = id === undefined || shown === undefined || own.some(known => String(known) === id)
    const wanted = [kinds].flat()
    const follows = followers[kind]?.some(one => wanted.includes(one))
    if (follows || (wanted.includes(kind) && isShown)) loadOnce()
  })
  view.on('openedAgain', loadOnce)
}

/**
 * For lists, which ask for page after page: whatever changes while other screens cover them, they load once, when the user
 * sees them again.
 */
export function whenSeen(load: () => unknown) {
  const view = useView()
  let isDue = false
  function loadIfDue() {
    if (!isDue) return
    isDue = false
    load()
  }
  // A tap on a tab has it load anew by this event, which comes just after the tab has come into sight.
  view.on('refresh', () => void (isDue = false))
  watch(
    () => isOnScreen(view.id),
    isSeen => isSeen && view.after(0, loadIfDue),
  )
  return () => {
    isDue = true
    if (isOnScreen(view.id)) loadIfDue()
  }
}

interface Found {
  id: string
  state: string
}

/** For the details of a record: others may have taken it further since the list that led here was loaded. */
export function tellList(id: string, state: () => string | undefined) {
  const { opener } = useView()
  watch(state, now => now && fire(opener, 'found', { id, state: now }))
}

interface FollowingList {
  state: Readonly<Ref<string>>
  renew: () => unknown
}

/** For such a list: it follows when the details of a record name another state, in words, than it shows. */
export function useFound({ state, renew }: FollowingList, shownState: (id: string) => string | undefined) {
  const found = shallowRef<Found>()
  useView().on('found', news => void (found.value = news))
  watch([found, state], () => {
    // After a change of the user's own the list is on its way, too.
    if (!found.value || state.value === 'loading') return
    const shown = shownState(found.value.id)
    if (shown && shown !== found.value.state) renew()
    found.value = undefined
  })
}
