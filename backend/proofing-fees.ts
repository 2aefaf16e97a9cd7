import { proofingSpecList } from '../src/core/constants'
import { sum } from './catalogue'
import type { Proofing } from './proofing-records'
import { refuse } from './world'

// What sample boards cost.

const urgentPrice = 80

/** The fees as they are before the auditor waives one of them. */
export const feesOf = ({ boards }: Proofing) => ({
  totalGoodsPrice: sum(boards.map(({ retailPrice }) => retailPrice)),
  urgentPrice: boards.length * urgentPrice,
})

export function dueFor(request: Proofing) {
  const fees = feesOf(request)
  return sum(
    [request.base.isPay && fees.totalGoodsPrice, request.base.isUrgent && fees.urgentPrice].map(Number),
  )
}

export const pricesOf = (specification: string) => ({
  retailPrice: Number(
    (proofingSpecList.find(({ desc }) => desc === specification) ?? refuse('请选择打样规格！')).price,
  ),
  urgentPrice,
})
