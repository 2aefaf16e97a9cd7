import type { Asker } from '@/platform/use-view'
import type { PickerKind, PickerEntry } from './list-picker/choices'
import type { StaffMember, Worker } from './list-picker/workers'
import type { NamedItem } from './names/items'

// Functions that let the user choose from a list, which opens over the screen.

export type ListPickerQuestion =
  | EntryQuestion
  | (WorkerQuestion & { itemType: 'do-employees' })
  | (DispatcherQuestion & { itemType: 'changeDispatcher' })
  | { itemType: 'ZKZY'; titleName: string; info: PrepaidActivity }

export interface EntryQuestion {
  itemType: PickerKind
  titleName: string
  /** The entries to choose from. Regions and sizes of sample boards don't need them: their entries are fixed. */
  list?: PickerEntry[]
  /** The name of the entry that is chosen when the list opens. */
  selectItemName?: string
}

/** Lets the user choose an entry from a list. For colours and regions, the user can also type an entry. */
export const pickEntry = (view: Asker, question: EntryQuestion) => askListPicker<PickerEntry>(view, question)

export interface WorkerQuestion {
  titleName: string
  list: Worker[]
  selectItemList?: Worker[]
  /** The codes of the art-paint lines that need workers. */
  brandTypeList: string[]
  orderStatus?: string
  /** The user chooses only one worker: the first tap closes the list. */
  single?: boolean
}

export const pickWorkers = (view: Asker, question: WorkerQuestion) =>
  askListPicker<Worker[]>(view, { ...question, itemType: 'do-employees' })

export interface DispatcherQuestion {
  titleName: string
  list: StaffMember[]
  selectItemList?: StaffMember[]
  fwOrderNo?: string
  depositOrderNo?: string
}

/** Returns the new dispatchers after the server has saved the change. */
export const changeDispatchers = (view: Asker, question: DispatcherQuestion) =>
  askListPicker<StaffMember[]>(view, { ...question, itemType: 'changeDispatcher' })

/** A promotion for which customers pay in advance. The popup shows it if the `itemType` is "ZKZY". */
export interface PrepaidActivity {
  title?: string
  actNumber?: string
  partakeObjectDesc?: string
  minAmount1?: string
  remarks?: string
  remarksList?: string[]
  goodsDOList?: { coverImageUri?: string; skuName?: string; sku?: string }[]
}

/** Lets the user choose one or several records by their names. `title` is the word for these records on the page. */
export const pickNamedItems = <Item extends NamedItem>(
  view: Asker,
  question: { title: string; list: Item[]; chosen?: Item[]; several?: boolean },
) => view.ask({ view: 'page/sortItemList', extrasobj: question }) as Promise<Item[] | undefined>

/**
 * Lets the user choose one record. The records need no field for a name: `name` returns the text to show for a record.
 */
export async function pickOneRecord<One>(
  view: Asker,
  { title, list, name, chosen }: { title: string; list: One[]; name: (one: One) => string; chosen?: One },
) {
  const entries = list.map((one, id) => ({ id, name: name(one) }))
  const marked = entries.filter(({ id }) => list[id] === chosen)
  const [picked] = (await pickNamedItems(view, { title, list: entries, chosen: marked })) ?? []
  return picked && list[picked.id]
}

const askListPicker = <Answer>(view: Asker, extrasobj: ListPickerQuestion) =>
  view.ask({ view: 'qdrCommonView', extrasobj }) as Promise<Answer | undefined>
