import { proofingSpecList } from '../../src/core/constants'
import { sum } from '../company/catalogue'
import { refuse } from '../world'
import type { Proofing } from './request'

// What sample boards cost.

const urgentPrice = 80

export const pricesOf = (specification?: string) => ({
  retailPrice: Number(
    (proofingSpecList.find(({ desc }) => desc === specification) ?? refuse('请选择打样规格！')).price,
  ),
  urgentPrice,
})

/** The fees, whether or not they are charged. */
export const feesOf = ({ boards }: Proofing) => ({
  totalGoodsPrice: sum(boards.map(({ retailPrice }) => retailPrice)),
  urgentPrice: boards.length * urgentPrice,
})

export function dueFor(request: Proofing) {
  const { isPay, isUrgent } = request.base
  const fees = feesOf(request)
  return (isPay ? fees.totalGoodsPrice : 0) + (isUrgent ? fees.urgentPrice : 0)
}
