/*
 * Turns a payment step into the rows of its bill. New orders read the top-level fields of the
 * settlement, later payments the nested orderBillingDetails, so each has its own builder and
 * stepBillRows picks between them. Rows passed through rowUnlessZero drop out at zero, while the
 * others stay even then. The goods total under the list and the surcharge rows are separate
 * exports that follow the same settlement.
 */
import { upstairsFeeRow } from '@/checkout/bill'
import { minus, sum } from '@/core/texts/format'
import { billRow, rowUnlessZero, deductionRow, type BillRow } from '@/ui/bill-rows'
import { shortProductLineName } from '../lines'
import type { ArtSurcharge } from '../order'
import { couponDependentAmounts, goodsTotal, intentDeposits, paidAmount } from './amounts'
import { newOrderGoodsDiscount } from './goods'
import { isLaterPayment, type PaymentStep } from './step'

// Returns the rows of the bill for one payment of an art-paint order.

export const stepBillRows = (step: PaymentStep) =>
  isLaterPayment(step) ? laterPaymentRows(step) : newOrderRows(step)

/** Shown beside the total of the goods if added working steps (加工序) have a row of their own. */
const goodsOnlyNote = '(仅含商品)'

function newOrderRows(step: PaymentStep): BillRow[] {
  const { settlement, trial, kind } = step
  const discount = newOrderGoodsDiscount(step)
  // A settled total that is missing or 0 falls back to the total of the trial.
  const goods = sum([settlement.totalPrice]) || sum([trial?.totalPrice])
  const note = sum([settlement.addProcedure]) ? goodsOnlyNote : undefined
  // The discount is added to the goods and then deducted in a row of its own. Goods of 950 with a
  // discount of 50 show as 1000 and 50 off.
  return [
    billRow('商品总额', sum([goods, discount]), { note }),
    ...rowUnlessZero(deductionRow('商品折扣', discount)),
    ...rowUnlessZero(billRow('加工序总额', settlement.addProcedure)),
    ...rowUnlessZero(deductionRow('减工序总额', settlement.subtractProcedure)),
    ...rowUnlessZero(billRow('补差金额', settlement.buchaMoney)),
    deductionRow('冲帐户余额', settlement.memberDiscount),
    deductionRow('订单折扣', settlement.orderDiscount),
    ...(kind === 'update' ? rowUnlessZero(deductionRow('定金', intentDeposits(step).at(-1))) : []),
  ]
}

function laterPaymentRows(step: PaymentStep): BillRow[] {
  const { orderBillingDetails: bill = {} } = step.settlement
  const { totalGoodsPrice, addProcedure, totalActualPriceDiscount: changed, upstairsFee } = bill
  const note = sum([addProcedure]) ? goodsOnlyNote : undefined
  const { topUp, discount } = couponDependentAmounts(step)
  // A price change turns the first row into the original price and adds two more: 5000, then 60
  // off, then 4940 as the new total. Without a change, the first row itself is the total.
  return [
    billRow(sum([changed]) ? '商品原价' : '商品总额', totalGoodsPrice, { note }),
    ...(sum([changed])
      ? [deductionRow('产品优惠', changed), billRow('商品总额', minus(totalGoodsPrice, changed))]
      : []),
    ...rowUnlessZero(billRow('加工序总额', addProcedure)),
    ...rowUnlessZero(deductionRow('减工序总额', bill.subtractProcedure)),
    ...rowUnlessZero(billRow('补差金额', topUp)),
    deductionRow('冲帐户余额', bill.memberDiscount),
    deductionRow('订单折扣', bill.promotionDiscount),
    ...rowUnlessZero(deductionRow('优惠券', discount)),
    deductionRow('定金', paidAmount(step, 'DEPOSIT_ORDER')),
    ...(step.kind === 'tail' ? [deductionRow('首款金额', paidAmount(step, 'FIRST_ORDER'))] : []),
    upstairsFeeRow(upstairsFee),
  ]
}

/** Returns the price of all goods (商品总金额), as the screen shows it under their list. */
export function displayedGoodsTotal(step: PaymentStep) {
  const { settlement, trial } = step
  if (isLaterPayment(step)) {
    const { orderBillingDetails: bill = {} } = settlement
    // The trial's price stands in only if the bill has no goods price. Otherwise added and omitted
    // working steps are counted in.
    return sum([bill.totalGoodsPrice]) ? goodsTotal(bill) : sum([trial?.totalPrice])
  }
  const { totalPrice, addProcedure, subtractProcedure } = settlement
  // The goods discount is added back, so this total is the price before it, like the first row of
  // a new order's bill.
  return minus(sum([totalPrice, addProcedure, newOrderGoodsDiscount(step)]), subtractProcedure)
}

/** The customer pays surcharges with the last payment. */
export const surchargeRows = ({ settlement: { orderSurchargeInfoVOList = [] } }: PaymentStep): BillRow[] =>
  orderSurchargeInfoVOList.filter(({ totalPrice }) => sum([totalPrice]) > 0).map(surchargeRow)

function surchargeRow(surcharge: ArtSurcharge) {
  const { companyFlag, surchargeType = '', unitPrice, unit = '', qty, totalPrice } = surcharge
  const line = shortProductLineName(companyFlag)
  // An empty short name adds no brackets. A price of 20, the unit '元' and a quantity of 3 give the
  // note '20元 * 3', and a missing price or quantity shows as 0.
  return billRow((line && `(${line})`) + surchargeType, totalPrice, {
    note: `${unitPrice || 0}${unit} * ${qty ?? 0}`,
  })
}
