import { sum, yuan } from '../company/catalogue'
import type { Payment } from '../wallet/balances'
import type { Order } from './order'

// What customers owe for their orders: what was lent to them, and what was taken from a credit limit.

type Limit = 'EMP_CREDIT' | 'STORE_CREDIT_MONEY'
const limits: string[] = ['EMP_CREDIT', 'STORE_CREDIT_MONEY'] satisfies Limit[]

const left = ({ amount, returned = 0, billedTo }: Payment) => (billedTo ? 0 : yuan(amount - returned))

/** What an order has taken from a credit limit and nobody has repaid. */
export const takenFrom = ({ payments }: Order, limit: Limit) =>
  sum(payments.filter(({ payType }) => payType === limit).map(left))

/** What nothing has paid yet. Only coupons, and goods that a driver had to leave for less, are handed out before. */
export function unpaidOf(order: Order) {
  const { buysCoupons, shortfall, repayments = [] } = order
  if (buysCoupons) return priceLeft(order)
  return shortfall?.state === 'PASSED' ? lessPaid(shortfall.missing, repayments) : 0
}

const lessPaid = (amount: number, paid: { amount: number }[]) =>
  Math.max(0, yuan(amount - sum(paid.map(one => one.amount))))

/** What is left of the price. */
const priceLeft = ({ total, payments }: Order) => lessPaid(total, payments)

/** What a driver shall collect: what the staff have noted, or else what is left of the price. */
export const collectionOf = (order: Order) => order.costs.collectionAmount || priceLeft(order)

/** What he shall collect beyond that was lent before, and no longer is. */
export const settleCollected = (order: Order) =>
  repayLimits(order, yuan(collectionOf(order) - priceLeft(order)))

/** What the customer owes beside that: the staff have only a part of the price collected. */
export const notCollected = (order: Order) => Math.max(0, yuan(priceLeft(order) - collectionOf(order)))

export const debtOf = (order: Order) =>
  ['UNPAID', 'CANCELED', 'REJECTED'].includes(order.status)
    ? 0
    : sum([unpaidOf(order), takenFrom(order, 'EMP_CREDIT'), takenFrom(order, 'STORE_CREDIT_MONEY')])

/** A payment of a debt. What it pays beyond the unpaid part goes back to the limits. */
export function payDebt(order: Order, payment: Payment) {
  repayLimits(order, yuan(payment.amount - unpaidOf(order)))
  order.payments.push(payment)
}

function repayLimits(order: Order, amount: number) {
  let rest = amount
  for (const taken of order.payments.filter(({ payType }) => limits.includes(payType))) {
    const part = Math.min(rest, left(taken))
    if (part <= 0) continue
    taken.giveBack?.(part, { type: '信用还款' })
    taken.amount = yuan(taken.amount - part)
    rest = yuan(rest - part)
  }
  order.payments = order.payments.filter(one => one.amount)
}
