import { reactive } from 'vue'
import type { VisitCounts } from '@/popups/input-dialogs'
import type { VisitTarget } from '../targets'
import type { VisitAnswers } from '../visit'
import type { Way } from '../ways'

/** What a customer is, and how the server calls it. */
export const customerTypes = { 零售: '零售', 新开: '新开客户', 普通: '普通客户', VIP: 'VIP客户' } as const

/** What the user has entered of a visit. */
export interface VisitDraft {
  targets: VisitTarget[]
  way: Way
  /** Empty until he has chosen one: then it is that of the photo, or today. */
  day: string
  customerType: keyof typeof customerTypes | ''
  counts: VisitCounts
}

export const waysOf = (hasResults: boolean): Way[] =>
  hasResults ? ['工地', '上门', '到店'] : ['工地', '上门', '电话', '微信']

/** `customer` is whom the user came to visit. */
export function useDraft(customer: VisitTarget | undefined) {
  const fresh = (): Omit<VisitDraft, 'way'> => ({
    targets: customer ? [customer] : [],
    day: '',
    customerType: '',
    counts: { attribute4: '0', attribute5: '0', attribute6: '0' },
  })
  const draft = reactive<VisitDraft>({ ...fresh(), way: '工地' })
  return { draft, beginNext: () => void Object.assign(draft, fresh()) }
}

export const answersIn = ({ customerType, counts }: VisitDraft): VisitAnswers => ({
  attribute3: customerType && customerTypes[customerType],
  ...counts,
})
