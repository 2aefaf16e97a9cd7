import type { Asker } from '@/platform/use-view'
import type { EntryKind, Entry } from './list-picker/choices'
import type { Person, Worker } from './list-picker/workers'
import type { NamedItem } from './names/items'

// Choices from a list that rises over the screen that asks.

export type ListQuestion =
  | EntryQuestion
  | (WorkerQuestion & { itemType: 'do-employees' })
  | (DispatcherQuestion & { itemType: 'changeDispatcher' })
  | { itemType: 'ZKZY'; titleName: string; info: PrepaidActivity }

export interface EntryQuestion {
  itemType: EntryKind
  titleName: string
  /** Regions and sizes of sample boards have entries of their own. */
  list?: Entry[]
  /** The name chosen now. */
  selectItemName?: string
}

/** One entry, chosen with a tap or, for some kinds, typed by the user. */
export const pickEntry = (view: Asker, question: EntryQuestion) => ask<Entry>(view, question)

export interface WorkerQuestion {
  titleName: string
  list: Worker[]
  selectItemList?: Worker[]
  /** The codes of the lines that need workers. */
  brandTypeList: string[]
  orderStatus?: string
  /** The first tap answers. */
  single?: boolean
}

/** The workers of one or several lines of art paint. */
export const pickWorkers = (view: Asker, question: WorkerQuestion) =>
  ask<Worker[]>(view, { ...question, itemType: 'do-employees' })

export interface DispatcherQuestion {
  titleName: string
  list: Person[]
  selectItemList?: Person[]
  fwOrderNo?: string
  depositOrderNo?: string
}

/** Hands an art-paint order over to other dispatchers, and answers them once the server has done so. */
export const changeDispatchers = (view: Asker, question: DispatcherQuestion) =>
  ask<Person[]>(view, { ...question, itemType: 'changeDispatcher' })

/** An activity for which customers pay in advance; a `ListQuestion` of its own shows it. */
export interface PrepaidActivity {
  title?: string
  actNumber?: string
  partakeObjectDesc?: string
  minAmount1?: string
  remarks?: string
  remarksList?: string[]
  goodsDOList?: { coverImageUri?: string; skuName?: string; sku?: string }[]
}

/** Of the caller's own records, one or several whose names the user knows; `title` says what they are. */
export const pickByName = <Item extends NamedItem>(
  view: Asker,
  question: { title: string; list: Item[]; chosen?: Item[]; several?: boolean },
) => view.ask({ view: 'page/sortItemList', extrasobj: question }) as Promise<Item[] | undefined>

/** One of any records, by the name that `name` gives it. */
export async function pickOneByName<One>(
  view: Asker,
  { title, list, name, chosen }: { title: string; list: One[]; name: (one: One) => string; chosen?: One },
) {
  const entries = list.map((one, id) => ({ id, name: name(one) }))
  const marked = entries.filter(({ id }) => list[id] === chosen)
  const [picked] = (await pickByName(view, { title, list: entries, chosen: marked })) ?? []
  return picked && list[picked.id]
}

const ask = <Answer>(view: Asker, extrasobj: ListQuestion) =>
  view.ask({ view: 'qdrCommonView', extrasobj }) as Promise<Answer | undefined>
