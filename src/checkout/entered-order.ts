import { amountIn, listIn, namedIn, withFlags, withLists, withNumbers } from '@/core/server/answers'
import type { Envelope } from '@/core/server/request'
import type { CashCoupon, EnteredLine, EnteredOrder } from './order-draft'

// The priced order as the server sends it: amounts can be texts. One that can't be read is a failure; a balance that
// isn't there means that the buyer has none of the kind.

/** What the buyer has to pay with. */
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
] as const satisfies (keyof EnteredOrder)[]

const amounts = [
  'totalPrice',
  'totalOrderAmount',
  'memberDiscount',
  'orderDiscount',
  'proCouponDiscount',
  'freight',
  'upstairsFee',
  ...funds,
] as const satisfies (keyof EnteredOrder)[]

const lists = [
  'totalGoodsInfo',
  'promotionInfo',
  'cashCouponList',
  'advOrderList',
  'deliveryTypeList',
  'deliveryAddressResponse',
] as const satisfies (keyof EnteredOrder)[]

/** Of the order, its goods and its coupons. */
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
] as const satisfies (keyof EnteredOrder | keyof EnteredLine | keyof CashCoupon)[]

/** Gifts and what a coupon pays for add nothing to the total, whatever they cost otherwise. */
const isPriced = ({ goodsLineType, markPrice, vipPrice, retailPrice }: EnteredLine) =>
  !['PRESENT', 'PRODUCT_COUPON'].includes(goodsLineType) &&
  [markPrice, vipPrice, retailPrice].some(price => Number(price))

export function readEntered<Order extends EnteredOrder>(envelope: Envelope<Order>): Envelope<Order> {
  const { code, content } = envelope
  if (code !== 0 || !content) return envelope
  const read = <Key extends keyof EnteredOrder>(keys: readonly Key[], reader: (value: never) => unknown) =>
    Object.fromEntries(
      // An empty text says nothing, either.
      keys.map(key => [key, (content[key] ?? '') === '' ? undefined : reader(content[key] as never)]),
    )
  const order = { ...withLists(content, ['presentInfo']), ...read(amounts, amountIn), ...read(lists, listIn) }
  // Without it goods would cost nothing.
  if (order.totalGoodsInfo?.some(isPriced)) amountIn(order.totalPrice)
  const choices = {
    cashCouponList: namedIn(order.cashCouponList, 'id'),
    advOrderList: namedIn(order.advOrderList, 'advOrderNo'),
  }
  const prices = ['markPrice', 'vipPrice', 'retailPrice']
  return { ...envelope, content: withFlags(withNumbers({ ...order, ...choices }, prices), flags) }
}
