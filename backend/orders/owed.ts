import { sum, yuan } from '../company/catalogue'
import type { StoredPayment } from '../wallet/balances'
import type { Order } from './order'

// The debts for orders: the unpaid part of the price, and what was paid from a credit limit.

type Limit = 'EMP_CREDIT' | 'STORE_CREDIT_MONEY'
const limits: string[] = ['EMP_CREDIT', 'STORE_CREDIT_MONEY'] satisfies Limit[]

const unreturned = ({ amount, returned = 0, billedTo }: StoredPayment) =>
  billedTo ? 0 : yuan(amount - returned)

/** Returns how much of a credit limit the order has used and nobody has repaid yet. */
export const creditOwed = ({ payments }: Order, limit: Limit) =>
  sum(payments.filter(({ payType }) => payType === limit).map(unreturned))

/**
 * Returns the unpaid part of the price of product coupons, or of goods for which a driver got too little. All other
 * goods are paid when the customer gets them, or earlier.
 */
export function unpaidPrice(order: Order) {
  const { buysCoupons, shortfall, repayments = [] } = order
  if (buysCoupons) return priceLeft(order)
  return shortfall?.state === 'PASSED' ? lessPaid(shortfall.missing, repayments) : 0
}

const lessPaid = (amount: number, paid: { amount: number }[]) =>
  Math.max(0, yuan(amount - sum(paid.map(one => one.amount))))

const priceLeft = ({ total, payments }: Order) => lessPaid(total, payments)

/** Returns the amount that the driver collects: what the staff have entered, or else what is left of the price. */
export const amountToCollect = (order: Order) => order.costs.collectionAmount || priceLeft(order)

/** If the driver collects more than the unpaid price, the rest repays the credit limits that the order has used. */
export const repayLimitsOnCollection = (order: Order) =>
  repayLimits(order, yuan(amountToCollect(order) - priceLeft(order)))

/** Returns what the customer still owes if the driver collects only a part of the price. */
export const leftAfterCollection = (order: Order) =>
  Math.max(0, yuan(priceLeft(order) - amountToCollect(order)))

export const debtOf = (order: Order) =>
  ['UNPAID', 'CANCELED', 'REJECTED'].includes(order.status)
    ? 0
    : sum([unpaidPrice(order), creditOwed(order, 'EMP_CREDIT'), creditOwed(order, 'STORE_CREDIT_MONEY')])

/** Adds a payment to an order. What goes beyond the unpaid price repays the credit limits. */
export function payDebt(order: Order, payment: StoredPayment) {
  repayLimits(order, yuan(payment.amount - unpaidPrice(order)))
  order.payments.push(payment)
}

function repayLimits(order: Order, amount: number) {
  let rest = amount
  for (const taken of order.payments.filter(({ payType }) => limits.includes(payType))) {
    const part = Math.min(rest, unreturned(taken))
    if (part <= 0) continue
    taken.giveBack?.(part, { type: '信用还款' })
    taken.amount = yuan(taken.amount - part)
    rest = yuan(rest - part)
  }
  order.payments = order.payments.filter(one => one.amount)
}
