import { traitsOf } from '@/core/trade/art-lines'
import { minus, sum } from '@/core/texts/format'
import { is } from '@/core/user'
import { row, some, takenOff, type BillRow } from '@/ui/bill-rows'
import { billOf, type OrderDetail, type Surcharge } from './order-detail'

// What an order costs.

export interface DetailRow extends BillRow {
  /** A popup that tells how the amount came about. */
  explanation?: 'artPaint' | 'contract'
}

export function costRows(order: OrderDetail): DetailRow[] {
  const bill = billOf(order)
  const { totalPrice, totalActualPriceDiscount: discount } = bill
  const surcharges = (order.orderSurchargeInfoVOList ?? []).map(surchargeRow)
  const others = [
    ...some(row('上楼费', bill.upstairsFee)),
    ...some(row('辅料/其他运费/调色费', order.extraCharge)),
    ...some(row('购买优惠券', order.buyCashCouponMoney)),
  ]
  const hasTax = sum([order.taxAmount]) || sum([order.taxRate])
  return [
    ...(sum([discount]) ? [row('商品原价', totalPrice), takenOff('产品优惠', discount)] : []),
    {
      ...row('商品总额', minus(totalPrice, discount)),
      explanation: order.trialTotalInfoMap ? 'artPaint' : undefined,
    },
    ...some(row('加工序总额', bill.addProcedure)),
    ...some(takenOff('减工序总额', bill.subtractProcedure)),
    { ...row('运费', bill.freight), parts: freightRows(order) },
    takenOff('冲账户余额', bill.memberDiscount),
    ...some(takenOff('冲工程款余额', bill.contractPrice)),
    takenOff('促销抵扣', bill.promotionDiscount),
    takenOff('产品券抵扣', bill.productCouponDiscount),
    takenOff('优惠券抵扣', bill.couponDiscount),
    ...some(row('补差金额', bill.buchaMoney)),
    ...some({ ...totalOf('附加费', surcharges), parts: surcharges }),
    ...some({ ...totalOf('其他费用', others), parts: others }),
    {
      ...row('订单总价', minus(bill.orderAmountSubtotal, order.taxAmount)),
      isTotal: true,
      explanation: order.contractOrderDetailList?.length ? 'contract' : undefined,
    },
    ...(hasTax ? [row(`税额（税率：${order.taxRate ?? 0}%）`, order.taxAmount)] : []),
    ...(is('seller') ? [row('客户经理填写代收款', bill.collectionAmount)] : []),
  ]
}

const totalOf = (label: string, rows: BillRow[]) => row(label, sum(rows.map(({ amount }) => amount)))

function freightRows({ freightChange, freightChanges = [] }: OrderDetail) {
  const first = freightChange && row('初始运费', freightChange.changeAmount ?? freightChange.freight)
  const changes = freightChanges.map(({ changeType = '其他运费', changeAmount }) =>
    row(changeType, changeAmount),
  )
  return [...(first ? [first] : []), ...changes]
}

function surchargeRow({ companyFlag, surchargeType, totalPrice, ...counted }: Surcharge): DetailRow {
  const { shortName } = traitsOf(companyFlag)
  return {
    ...row((shortName ? `${shortName}｜` : '') + surchargeType, totalPrice),
    note: `¥${counted.unitPrice || 0}${counted.unit ?? ''}*${counted.qty || 0} =`,
  }
}
