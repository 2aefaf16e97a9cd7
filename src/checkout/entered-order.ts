import {
  requiredAmount,
  parseList,
  recordsWithId,
  withBooleans,
  withLists,
  withNumbers,
} from '@/core/server/answers'
import type { Envelope } from '@/core/server/request'
import type { CashCoupon, CheckoutLine, CheckoutOrder } from './order-draft'

// Reads the priced order that the server sends. Amounts can be texts, and an unreadable amount is an error.
// If a balance is missing, the customer has no such account.

/** The fields for balances that can pay the order. */
const funds = [
  'preDeposit',
  'storePreDeposit',
  'storeCreditMoney',
  'creditMoney',
  'storeSubvention',
  'maxSubvention',
  'contractPrice',
  'cusUnCashPreDeposit',
  'cusDonationPreDeposit',
] as const satisfies (keyof CheckoutOrder)[]

const amounts = [
  'totalPrice',
  'totalOrderAmount',
  'memberDiscount',
  'orderDiscount',
  'proCouponDiscount',
  'freight',
  'upstairsFee',
  ...funds,
] as const satisfies (keyof CheckoutOrder)[]

const lists = [
  'totalGoodsInfo',
  'promotionInfo',
  'cashCouponList',
  'advOrderList',
  'deliveryTypeList',
  'deliveryAddressResponse',
] as const satisfies (keyof CheckoutOrder)[]

/** The yes-or-no fields of the order, its goods and its coupons. */
const flags = [
  'isZKZY',
  'isGaoduan',
  'isSpecialSelfTake',
  'isShowNumber',
  'ascriptionSeller',
  'isGuobu',
  'enable',
  'isWarrant',
  'isRebate',
] as const satisfies (keyof CheckoutOrder | keyof CheckoutLine | keyof CashCoupon)[]

/** Returns whether the line adds to the total. Gifts and goods paid by a coupon never do, even if they have a price. */
const isPriced = ({ goodsLineType, markPrice, vipPrice, retailPrice }: CheckoutLine) =>
  !['PRESENT', 'PRODUCT_COUPON'].includes(goodsLineType) &&
  [markPrice, vipPrice, retailPrice].some(price => Number(price))

/** Converts the fields of a priced order to numbers, lists and booleans. Throws if an amount can't be read. */
export function parseCheckoutOrder<Order extends CheckoutOrder>(envelope: Envelope<Order>): Envelope<Order> {
  const { code, content } = envelope
  if (code !== 0 || !content) return envelope
  const read = <Key extends keyof CheckoutOrder>(keys: readonly Key[], reader: (value: never) => unknown) =>
    Object.fromEntries(
      // An empty text counts as a missing value.
      keys.map(key => [key, (content[key] ?? '') === '' ? undefined : reader(content[key] as never)]),
    )
  const order = {
    ...withLists(content, ['presentInfo']),
    ...read(amounts, requiredAmount),
    ...read(lists, parseList),
  }
  // Throws if the total is missing: otherwise the goods would cost nothing.
  if (order.totalGoodsInfo?.some(isPriced)) requiredAmount(order.totalPrice)
  const choices = {
    cashCouponList: recordsWithId(order.cashCouponList, 'id'),
    advOrderList: recordsWithId(order.advOrderList, 'advOrderNo'),
  }
  const prices = ['markPrice', 'vipPrice', 'retailPrice']
  return { ...envelope, content: withBooleans(withNumbers({ ...order, ...choices }, prices), flags) }
}
