import { minus, sum, times, type Amount } from '@/core/texts/format'
import { row, some, takenOff, type BillRow } from '@/ui/bill-rows'
import { freightName } from './delivery/freight-names'
import { buysCoupons, type EnteredOrder, type OrderDraft } from './order-draft'
import { amountsOf, balancesOf, freightOf, seesCouponDiscount, totalsOf } from './totals'

/** By how much the customer pays less for the goods than the store marks them with. */
const storeDiscount = ({ totalGoodsInfo = [] }: EnteredOrder) =>
  Math.max(
    0,
    sum(
      totalGoodsInfo.map(({ markPrice, retailPrice, goodsQty }) =>
        markPrice && retailPrice ? times(minus(markPrice, retailPrice), goodsQty) : 0,
      ),
    ),
  )

export const freightRow = ({ delivery: { freight, problem } }: OrderDraft) =>
  row('运费', freightOf(freight), {
    unknown: problem && !freight.length ? '¥--' : undefined,
    parts: freight.map(line => row(freightName(line), Number(line.changeAmount) || 0)),
  })

export const upstairsRow = (fee?: Amount) =>
  row('上楼费', fee, { unknown: sum([fee]) ? undefined : '依现实情况收取' })

/** What the order costs, up to its subtotal. The goods stand at the store's list prices. */
export function billRows(draft: OrderDraft): BillRow[] {
  const { order } = draft
  const totals = totalsOf(draft)
  const discount = storeDiscount(order)
  return [
    row('商品金额', sum([totals.goods, discount])),
    ...some(takenOff('门店优惠', discount)),
    takenOff('冲账户余额', totals.memberDiscount),
    takenOff('订单优惠', totals.orderDiscount),
    ...(seesCouponDiscount(draft) ? [takenOff('产品券优惠', totals.productCouponDiscount)] : []),
    ...some(takenOff('优惠券', totals.couponDiscount)),
    ...some(takenOff('优惠券定金', totals.couponDeposit)),
    ...some(takenOff('Quencoin', totals.coins)),
    ...(buysCoupons(draft) ? some(row('运费', totals.freight)) : [freightRow(draft)]),
    ...(buysCoupons(draft) ? [] : some(row('上楼费', order.upstairsFee ?? 0))),
  ]
}

/** What has paid a part of the order, or all of it, before the customer does. */
export function paidBefore(draft: OrderDraft): BillRow[] {
  const amounts = amountsOf(draft)
  const { promotionMoney, fromContract, fromReceipt } = totalsOf(draft)
  return [
    takenOff('冲工程款', fromContract),
    takenOff('预存款促销', promotionMoney),
    takenOff('预收款', fromReceipt),
    ...balancesOf(draft).map(({ label, field }) => takenOff(label, amounts[field])),
  ].flatMap(some)
}
