import type { Board, RequestFacts } from '../../src/proofing/request'
import { sum } from '../company/catalogue'
import { refuse } from '../world'
import type { Proofing } from './request'

// What sample boards cost.

/** By size and material. */
const prices: Partial<Record<string, number>> = {
  '290mm*420mm(柔性样板)': 40,
  '280mm*205mm*85mm(精装板)': 45,
  '290mm*420mm(雪弗板)': 45,
  '600mm*800mm*13mm(雪弗板)': 60,
}
const urgentPrice = 80

export const pricesOf = (specification = '') =>
  ({
    retailPrice: prices[specification] ?? refuse('请选择打样规格！'),
    urgentPrice,
  }) satisfies Partial<Board>

/** The fees, whether or not they are charged. */
export const feesOf = ({ boards }: Proofing) =>
  ({
    totalGoodsPrice: sum(boards.map(({ retailPrice }) => retailPrice)),
    urgentPrice: boards.length * urgentPrice,
  }) satisfies Partial<RequestFacts>

export function dueFor(request: Proofing) {
  const { isPay, isUrgent } = request.base
  const fees = feesOf(request)
  return (isPay ? fees.totalGoodsPrice : 0) + (isUrgent ? fees.urgentPrice : 0)
}
