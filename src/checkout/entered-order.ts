import { amountIn, listIn } from '@/core/answers'
import type { Envelope } from '@/core/request'
import type { EnteredOrder } from './order-draft'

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
] as const satisfies (keyof EnteredOrder)[]

export function readEntered<Order extends EnteredOrder>(envelope: Envelope<Order>): Envelope<Order> {
  const { code, content } = envelope
  if (code !== 0 || !content) return envelope
  const read = <Key extends keyof EnteredOrder>(keys: readonly Key[], reader: (value: never) => unknown) =>
    Object.fromEntries(
      keys.flatMap(key => (content[key] === undefined ? [] : [[key, reader(content[key] as never)]])),
    )
  return { ...envelope, content: { ...content, ...read(amounts, amountIn), ...read(lists, listIn) } }
}

const spendable = [
  ...funds,
  'totalCusUnCashPreDeposit',
  'totalCusDonationBalance',
  'advOrderList',
  'cashCouponList',
  'quenCoin',
] as const satisfies (keyof EnteredOrder)[]

/** The order as it was, with what the buyer has by now. */
export const withFunds = (order: EnteredOrder, now: EnteredOrder): EnteredOrder => ({
  ...order,
  ...Object.fromEntries(spendable.map(field => [field, now[field]])),
})
