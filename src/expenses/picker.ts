import type { Amount } from '@/core/texts/format'
import { toast } from '@/platform/dialogs'
import type { Asker } from '@/platform/use-view'
import { pickOneByName } from '@/popups/lists'
import { kinds, type RecordKind } from './kinds'

// What the user chooses for a filing or a claim: by its name alone, or by what else he has to know of it.

interface NameQuestion<Item> {
  title: string
  list: Item[]
  read: (item: Item) => { id: number | string; name?: string }
  /** The id of the one chosen now. */
  chosen?: number | string
}

/** Says that there is nothing to choose from. */
export const sayNone = (kind: RecordKind, title: string) => toast(`${kinds[kind].none}${title}信息列表！`)

/** One of several by its name. Nothing when the user stays with what he has, or when there is none: he is told so. */
export async function pickOther<Item>(view: Asker, kind: RecordKind, question: NameQuestion<Item>) {
  const { title, list, read, chosen } = question
  if (!list.length) {
    sayNone(kind, title)
    return undefined
  }
  const now = list.find(item => read(item).id === chosen)
  const picked = await pickOneByName(view, { title, list, name: item => read(item).name ?? '', chosen: now })
  return picked === now ? undefined : picked
}

/** The only one there is. */
export const soleOf = <Item>(list: Item[] = []) => (list.length === 1 ? list[0] : undefined)

export interface Choice {
  id: number | string
  name: string
  /** A second line. */
  note?: string
  /** It can't be chosen: what the user reads who tries. */
  refusal?: string
  /** What he has typed for it. */
  money?: string
}

export interface ChoiceQuestion {
  title: '活动名称' | '二级项目' | '参与客户' | '报销客户'
  list: Choice[]
  /** The ids of those chosen now. */
  chosen?: Choice['id'][]
  /** Several, or all at once. Else the first tap answers. */
  several?: boolean
  /** Each gets an amount, together up to this one. */
  maxMoney?: Amount
}

/** Gives the chosen ones in the order of the list. */
export const pickChoices = (view: Asker, question: ChoiceQuestion): Promise<Choice[] | undefined> =>
  view.ask({ view: 'page/Audit/selectedAuditItem', extrasobj: question })
