/*
 * Arranges the amounts of a checkout draft as rows of a bill: first those that lead to the
 * subtotal, then those that are already paid. The sums come from checkoutTotals and typedAmounts;
 * only the store discount is worked out here. Rows wrapped in rowUnlessZero are spread into the
 * list, so they can drop out, while the others stay even at zero.
 */
import { minus, sum, times, type Amount } from '@/core/texts/format'
import { billRow, rowUnlessZero, deductionRow, type BillRow } from '@/ui/bill-rows'
import { freightName } from './delivery/freight-names'
import { isProductCouponOrder, type CheckoutOrder, type CheckoutDraft } from './order-draft'
import {
  typedAmounts,
  offeredBalances,
  freightTotal,
  showsProductCouponDiscount,
  checkoutTotals,
} from './totals'

/** Returns how much the customer saves compared to the store's list prices. */
const storeDiscount = ({ totalGoodsInfo = [] }: CheckoutOrder) =>
  Math.max(
    0,
    sum(
      totalGoodsInfo.map(({ markPrice, retailPrice, goodsQty }) =>
        markPrice && retailPrice ? times(minus(markPrice, retailPrice), goodsQty) : 0,
      ),
    ),
  )

/**
 * The placeholder needs both a problem and an empty freight list; with lines present, their total
 * stands despite the problem.
 */
export const freightRow = ({ delivery: { freight, problem } }: CheckoutDraft) =>
  billRow('运费', freightTotal(freight), {
    unknown: problem && !freight.length ? '¥--' : undefined,
    parts: freight.map(line => billRow(freightName(line), Number(line.changeAmount) || 0)),
  })

export const upstairsFeeRow = (fee?: Amount) =>
  billRow('上楼费', fee, { unknown: sum([fee]) ? undefined : '依现实情况收取' })

/** Returns the rows of the bill up to the subtotal. The first row shows the goods at the store's list prices. */
export function checkoutBillRows(draft: CheckoutDraft): BillRow[] {
  const { order } = draft
  const totals = checkoutTotals(draft)
  // Floored at 0 for the order as a whole, so a line sold above its list price reduces the saving
  // on the others.
  const discount = storeDiscount(order)
  // The discount is added to the goods and deducted again: goods of 80 with a saving of 20 start
  // at 100, then lose 20.
  return [
    billRow('商品金额', sum([totals.goods, discount])),
    ...rowUnlessZero(deductionRow('门店优惠', discount)),
    deductionRow('冲账户余额', totals.memberDiscount),
    deductionRow('订单优惠', totals.orderDiscount),
    ...(showsProductCouponDiscount(draft) ? [deductionRow('产品券优惠', totals.productCouponDiscount)] : []),
    ...rowUnlessZero(deductionRow('优惠券', totals.couponDiscount)),
    ...rowUnlessZero(deductionRow('优惠券定金', totals.couponDeposit)),
    ...rowUnlessZero(deductionRow('Quencoin', totals.coins)),
    ...(isProductCouponOrder(draft) ? rowUnlessZero(billRow('运费', totals.freight)) : [freightRow(draft)]),
    ...(isProductCouponOrder(draft) ? [] : rowUnlessZero(billRow('上楼费', order.upstairsFee ?? 0))),
  ]
}

/** Returns a row for each balance or receipt that pays for the order. */
export function prepaidRows(draft: CheckoutDraft): BillRow[] {
  // The balances show what the user typed, not what they hold.
  const amounts = typedAmounts(draft)
  const { promotionMoney, fromContract, fromReceipt } = checkoutTotals(draft)
  return [
    deductionRow('冲工程款', fromContract),
    deductionRow('预存款促销', promotionMoney),
    deductionRow('预收款', fromReceipt),
    ...offeredBalances(draft).map(({ label, field }) => deductionRow(label, amounts[field])),
  ].flatMap(rowUnlessZero)
}
