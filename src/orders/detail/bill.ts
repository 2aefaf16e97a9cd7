/*
 * Turns an order into its price rows, from the goods through freight, deductions and surcharges
 * down to the total and the tax. Amounts come partly from the bill that `orderBill` picks and
 * partly from the order itself. Rows wrapped in `rowUnlessZero` disappear at 0, while freight and
 * the main deductions stay. Combined rows carry the single rows behind them as `parts`.
 */
import { artLineTraits } from '@/core/trade/art-lines'
import { minus, sum } from '@/core/texts/format'
import { is } from '@/core/user'
import { billRow, rowUnlessZero, deductionRow, type BillRow } from '@/ui/bill-rows'
import { orderBill, type OrderDetail, type OrderSurcharge } from './order-detail'

// The rows that show the price of an order.

export interface CostRow extends BillRow {
  /** The popup that explains how the amount was calculated. */
  explanation?: 'artPaint' | 'contract'
}

export function orderCostRows(order: OrderDetail): CostRow[] {
  const bill = orderBill(order)
  const { totalPrice, totalActualPriceDiscount: discount } = bill
  const surcharges = (order.orderSurchargeInfoVOList ?? []).map(surchargeRow)
  const others = [
    ...rowUnlessZero(billRow('上楼费', bill.upstairsFee)),
    ...rowUnlessZero(billRow('辅料/其他运费/调色费', order.extraCharge)),
    ...rowUnlessZero(billRow('购买优惠券', order.buyCashCouponMoney)),
  ]
  // Either value is enough for the tax row: an amount without a rate shows as 0%.
  const hasTax = sum([order.taxAmount]) || sum([order.taxRate])
  // The tax is taken out of the total because it has its own row: 3224.6 with 60 of tax gives
  // 3164.6.
  return [
    ...(sum([discount]) ? [billRow('商品原价', totalPrice), deductionRow('产品优惠', discount)] : []),
    {
      ...billRow('商品总额', minus(totalPrice, discount)),
      explanation: order.trialTotalInfoMap ? 'artPaint' : undefined,
    },
    ...rowUnlessZero(billRow('加工序总额', bill.addProcedure)),
    ...rowUnlessZero(deductionRow('减工序总额', bill.subtractProcedure)),
    { ...billRow('运费', bill.freight), parts: freightRows(order) },
    deductionRow('冲账户余额', bill.memberDiscount),
    ...rowUnlessZero(deductionRow('冲工程款余额', bill.contractPrice)),
    deductionRow('促销抵扣', bill.promotionDiscount),
    deductionRow('产品券抵扣', bill.productCouponDiscount),
    deductionRow('优惠券抵扣', bill.couponDiscount),
    ...rowUnlessZero(billRow('补差金额', bill.buchaMoney)),
    ...rowUnlessZero({ ...totalRow('附加费', surcharges), parts: surcharges }),
    ...rowUnlessZero({ ...totalRow('其他费用', others), parts: others }),
    {
      ...billRow('订单总价', minus(bill.orderAmountSubtotal, order.taxAmount)),
      isTotal: true,
      explanation: order.contractOrderDetailList?.length ? 'contract' : undefined,
    },
    ...(hasTax ? [billRow(`税额（税率：${order.taxRate ?? 0}%）`, order.taxAmount)] : []),
    ...(is('seller') ? [billRow('客户经理填写代收款', bill.collectionAmount)] : []),
  ]
}

/**
 * Adds up the finished rows, so the total matches its parts: 180 and 1054.5 give 1234.5.
 */
const totalRow = (label: string, rows: BillRow[]) => billRow(label, sum(rows.map(({ amount }) => amount)))

/**
 * These parts only explain the freight row, whose amount comes from the bill and not from their
 * sum. A `changeAmount` of 0 still wins over `freight`.
 */
function freightRows({ freightChange, freightChanges = [] }: OrderDetail) {
  const first = freightChange && billRow('初始运费', freightChange.changeAmount ?? freightChange.freight)
  const changes = freightChanges.map(({ changeType = '其他运费', changeAmount }) =>
    billRow(changeType, changeAmount),
  )
  return [...(first ? [first] : []), ...changes]
}

function surchargeRow({ companyFlag, surchargeType, totalPrice, ...counted }: OrderSurcharge): CostRow {
  const { shortName } = artLineTraits(companyFlag)
  // The amount is the given `totalPrice`; the note only shows the calculation, such as ¥60平米*3 for
  // 180.
  return {
    ...billRow((shortName ? `${shortName}｜` : '') + surchargeType, totalPrice),
    note: `¥${counted.unitPrice || 0}${counted.unit ?? ''}*${counted.qty || 0} =`,
  }
}
