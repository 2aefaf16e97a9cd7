import type { Board, RequestFacts } from '../../src/proofing/request'
import { sum } from '../company/catalogue'
import { refuse } from '../world'
import type { Proofing } from './request'

// What sample boards cost.

/** The price of a sample board in yuan, by size and material. */
const prices: Partial<Record<string, number>> = {
  '290mm*420mm(柔性样板)': 40,
  '280mm*205mm*85mm(精装板)': 45,
  '290mm*420mm(雪弗板)': 45,
  '600mm*800mm*13mm(雪弗板)': 60,
}
const urgentPrice = 80

export const boardPrices = (specification = '') =>
  ({
    retailPrice: prices[specification] ?? refuse('请选择打样规格！'),
    urgentPrice,
  }) satisfies Partial<Board>

/** Returns the full fees. `proofingAmountDue` leaves out those that the customer doesn't have to pay. */
export const proofingFees = ({ boards }: Proofing) =>
  ({
    totalGoodsPrice: sum(boards.map(({ retailPrice }) => retailPrice)),
    urgentPrice: boards.length * urgentPrice,
  }) satisfies Partial<RequestFacts>

export function proofingAmountDue(request: Proofing) {
  const { isPay, isUrgent } = request.base
  const fees = proofingFees(request)
  return (isPay ? fees.totalGoodsPrice : 0) + (isUrgent ? fees.urgentPrice : 0)
}
