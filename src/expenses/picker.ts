import type { Amount } from '@/core/format'
import type { Asker } from '@/platform/use-view'

// Choices that show more than a name; for a name alone there is `pickByName`.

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
