import type { Amount } from '@/core/texts/format'
import { toast } from '@/platform/dialogs'
import type { Asker } from '@/platform/use-view'
import { pickOneRecord } from '@/popups/lists'
import { expenseKinds, type ExpenseKind } from './kinds'

// Dialogs in which the user chooses something for a filing or a claim.

interface NameQuestion<Item> {
  title: string
  list: Item[]
  read: (item: Item) => { id: number | string; name?: string }
  /** The id of the current choice. */
  chosen?: number | string
}

export const toastNothingToChoose = (kind: ExpenseKind, title: string) =>
  toast(`${expenseKinds[kind].none}${title}信息列表！`)

/**
 * Lets the user choose another item of a list by its name. Returns nothing if the user keeps the current item. An empty
 * list only shows a message.
 */
export async function pickAnotherItem<Item>(view: Asker, kind: ExpenseKind, question: NameQuestion<Item>) {
  const { title, list, read, chosen } = question
  if (!list.length) {
    toastNothingToChoose(kind, title)
    return undefined
  }
  const now = list.find(item => read(item).id === chosen)
  const picked = await pickOneRecord(view, { title, list, name: item => read(item).name ?? '', chosen: now })
  return picked === now ? undefined : picked
}

export const onlyItem = <Item>(list: Item[] = []) => (list.length === 1 ? list[0] : undefined)

export interface ExpenseChoice {
  id: number | string
  name: string
  /** The text below the name. */
  note?: string
  /** Why the user can't choose this item. Shown after a tap. */
  refusal?: string
  /** The amount that the user has typed for this item. */
  money?: string
}

export interface ChoiceQuestion {
  title: '活动名称' | '二级项目' | '参与客户' | '报销客户'
  list: ExpenseChoice[]
  /** The ids of the items that are chosen at first. */
  chosen?: ExpenseChoice['id'][]
  /** Lets the user choose several items. By default, the first tap chooses one item and closes the list. */
  several?: boolean
  /** The most that all amounts together may reach. With this field, the user types an amount for each item. */
  maxMoney?: Amount
}

/** Returns the chosen items in the order of the list. */
export const pickOneOrSeveralItems = (
  view: Asker,
  question: ChoiceQuestion,
): Promise<ExpenseChoice[] | undefined> =>
  view.ask({ view: 'page/Audit/selectedAuditItem', extrasobj: question })
