import { upstairsRow } from '@/checkout/bill'
import { minus, sum } from '@/core/texts/format'
import { row, some, takenOff, type BillRow } from '@/ui/bill-rows'
import { shortLineName } from '../lines'
import type { Surcharge } from '../order'
import { couponEffects, goodsTotal, intentDeposits, paidFor } from './amounts'
import { goodsDiscount } from './goods'
import { isLater, type Step } from './step'

// What a step costs, row by row.

export const billRows = (step: Step) => (isLater(step) ? laterBill(step) : newBill(step))

/** Working steps that were added stand in a row of their own. */
const onlyGoods = '(仅含商品)'

function newBill(step: Step): BillRow[] {
  const { settlement, trial, kind } = step
  const discount = goodsDiscount(step)
  const goods = sum([settlement.totalPrice]) || sum([trial?.totalPrice])
  const note = sum([settlement.addProcedure]) ? onlyGoods : undefined
  return [
    row('商品总额', sum([goods, discount]), { note }),
    ...some(takenOff('商品折扣', discount)),
    ...some(row('加工序总额', settlement.addProcedure)),
    ...some(takenOff('减工序总额', settlement.subtractProcedure)),
    ...some(row('补差金额', settlement.buchaMoney)),
    takenOff('冲帐户余额', settlement.memberDiscount),
    takenOff('订单折扣', settlement.orderDiscount),
    ...(kind === 'update' ? some(takenOff('定金', intentDeposits(step).at(-1))) : []),
  ]
}

function laterBill(step: Step): BillRow[] {
  const { orderBillingDetails: bill = {} } = step.settlement
  const { totalGoodsPrice, addProcedure, totalActualPriceDiscount: changed, upstairsFee } = bill
  const note = sum([addProcedure]) ? onlyGoods : undefined
  const { topUp, discount } = couponEffects(step)
  return [
    row(sum([changed]) ? '商品原价' : '商品总额', totalGoodsPrice, { note }),
    ...(sum([changed])
      ? [takenOff('产品优惠', changed), row('商品总额', minus(totalGoodsPrice, changed))]
      : []),
    ...some(row('加工序总额', addProcedure)),
    ...some(takenOff('减工序总额', bill.subtractProcedure)),
    ...some(row('补差金额', topUp)),
    takenOff('冲帐户余额', bill.memberDiscount),
    takenOff('订单折扣', bill.promotionDiscount),
    ...some(takenOff('优惠券', discount)),
    takenOff('定金', paidFor(step, 'DEPOSIT_ORDER')),
    ...(step.kind === 'tail' ? [takenOff('首款金额', paidFor(step, 'FIRST_ORDER'))] : []),
    upstairsRow(upstairsFee),
  ]
}

/** What the goods cost, above their list. */
export function goodsAmount(step: Step) {
  const { settlement, trial } = step
  if (isLater(step)) {
    const { orderBillingDetails: bill = {} } = settlement
    return sum([bill.totalGoodsPrice]) ? goodsTotal(bill) : sum([trial?.totalPrice])
  }
  const { totalPrice, addProcedure, subtractProcedure } = settlement
  return minus(sum([totalPrice, addProcedure, goodsDiscount(step)]), subtractProcedure)
}

/** What the work costs beside the paint. A first payment leaves it to the tail. */
export const surchargeRows = ({ settlement: { orderSurchargeInfoVOList = [] } }: Step): BillRow[] =>
  orderSurchargeInfoVOList.filter(({ totalPrice }) => sum([totalPrice]) > 0).map(surchargeRow)

function surchargeRow(surcharge: Surcharge) {
  const { companyFlag, surchargeType = '', unitPrice, unit = '', qty, totalPrice } = surcharge
  const line = shortLineName(companyFlag)
  return row((line && `(${line})`) + surchargeType, totalPrice, {
    note: `${unitPrice || 0}${unit} * ${qty ?? 0}`,
  })
}
