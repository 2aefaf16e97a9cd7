import { yuan, type Amount } from '@/core/texts/format'
import { isPaymentApp, payWithApp, allinpayFields, type PayMethod } from '@/core/money/online-payment'
import { payWithoutApp } from '@/core/money/payments'
import { me } from '@/core/user'
import { balanceRow, paymentAppRows, type PayRow } from '@/payment/rows'
import { repairAmounts, type Repair } from './repair'

// The user who has ordered a repair pays for it, in one payment or in several.

export type RepairPayWay = PayMethod | 'STORE_CREDIT_MONEY' | 'SELLER_PREPAY' | 'finance'

/** A balance must cover the price of the whole repair, even if the user pays only a part. */
export function repairPayRows(repair: Repair): PayRow<RepairPayWay>[] {
  const { storeCreditMoney, sellerPreDeposit, fwRepairInfoDO } = repair
  const { price = 0 } = repairAmounts(repair)
  const balance = (label: string, way: RepairPayWay, amount: Amount) => {
    const isShort = !Number(amount) || price > Number(amount)
    return balanceRow(label, way, yuan(amount), isShort && `${label}余额不够了哦，请更换支付方式！`)
  }
  const isOfFirm = fwRepairInfoDO.cusType === 'DZ' && storeCreditMoney !== undefined
  return [
    ...paymentAppRows('repair'),
    ...(isOfFirm ? [balance('装饰公司信用金', 'STORE_CREDIT_MONEY', storeCreditMoney)] : []),
    balance('客户经理预存款', 'SELLER_PREPAY', sellerPreDeposit),
    financePayRow,
  ]
}

/** Leaves the payment to finance. This is the only way to get money back. */
export const financePayRow: PayRow<RepairPayWay> = {
  way: 'finance',
  label: '财务代收款',
  icon: 'cash-back-record-o',
  note: '财务未处理时，可取消本次支付',
}

/** A negative amount is a refund. `onMessage` gets the server's message. */
export function payRepair(
  repair: Repair,
  way: RepairPayWay,
  payAmount: string,
  onMessage: (message?: string) => void,
) {
  const { repairOrderNo, fwOrderNo } = repair.fwRepairInfoDO
  const fields = { ...me(), repairOrderNo, payAmount }
  const refused = '付款失败，请重试！'
  // WeChat shows the user the price of the whole repair.
  if (isPaymentApp(way))
    return payWithApp('/repair/pay', way, { ...fields, ...allinpayFields(way, repairAmounts(repair).price) })
  if (way === 'finance') return payWithoutApp('/app/artLacquer/repairFinance', fields, refused, onMessage)
  const means = { payType: way, advOrderNo: fwOrderNo }
  return payWithoutApp('/app/artLacquer/repairPayCredit', { ...fields, ...means }, refused, onMessage)
}
