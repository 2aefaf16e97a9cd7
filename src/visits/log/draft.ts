import { reactive } from 'vue'
import type { VisitCounts } from '@/popups/input-dialogs'
import type { VisitTarget } from '../targets'
import type { VisitAnswers } from '../visit'
import type { VisitWay } from '../ways'

/** The customer types to choose from, each with the server's name for it. */
export const customerTypes = { 零售: '零售', 新开: '新开客户', 普通: '普通客户', VIP: 'VIP客户' } as const

export interface VisitDraft {
  targets: VisitTarget[]
  way: VisitWay
  /** Empty until the user chooses a day. The visit then has the day of the photo, or today. */
  day: string
  customerType: keyof typeof customerTypes | ''
  counts: VisitCounts
}

export const offeredVisitWays = (hasResults: boolean): VisitWay[] =>
  hasResults ? ['工地', '上门', '到店'] : ['工地', '上门', '电话', '微信']

/**
 * Returns the draft of a visit, and a function that begins the next one. If `customer` is set, each draft begins with
 * this person.
 */
export function useVisitDraft(customer: VisitTarget | undefined) {
  const emptyDraft = (): Omit<VisitDraft, 'way'> => ({
    targets: customer ? [customer] : [],
    day: '',
    customerType: '',
    counts: { attribute4: '0', attribute5: '0', attribute6: '0' },
  })
  const draft = reactive<VisitDraft>({ ...emptyDraft(), way: '工地' })
  return { draft, beginNext: () => void Object.assign(draft, emptyDraft()) }
}

export const visitResultFields = ({ customerType, counts }: VisitDraft): VisitAnswers => ({
  attribute3: customerType && customerTypes[customerType],
  ...counts,
})
