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
export const unpaidOf = ({ buysCoupons, shortfall, total, payments }: Order) =>
  buysCoupons || shortfall?.state === 'PASSED'
    ? Math.max(0, yuan(total - sum(payments.map(({ amount }) => amount))))
    : 0

export const debtOf = (order: Order) =>
  order.status === 'UNPAID' || order.status === 'CANCELED'
    ? 0
    : sum([unpaidOf(order), takenFrom(order, 'EMP_CREDIT'), takenFrom(order, 'STORE_CREDIT_MONEY')])

/** A payment of a debt. What it pays beyond the unpaid part goes back to the limits. */
export function payDebt(order: Order, payment: Payment) {
  let rest = yuan(payment.amount - unpaidOf(order))
  for (const taken of order.payments.filter(({ payType }) => limits.includes(payType))) {
    const part = Math.min(rest, left(taken))
    if (part <= 0) continue
    taken.giveBack?.(part, { type: '信用还款' })
    taken.amount = yuan(taken.amount - part)
    rest = yuan(rest - part)
  }
  order.payments = [...order.payments.filter(({ amount }) => amount), payment]
}
