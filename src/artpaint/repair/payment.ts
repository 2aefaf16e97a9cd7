import { yuan, type Amount } from '@/core/texts/format'
import { isOnline, payOnline, processorFields, type PayMethod } from '@/core/money/online-payment'
import { payAtOnce } from '@/core/money/payments'
import { me } from '@/core/user'
import { balanceRow, onlineRows, type PayRow } from '@/payment/rows'
import { amountsOf, type Repair } from './repair'

// Whoever has ordered a repair pays it, in one payment or in several.

export type RepairWay = PayMethod | 'STORE_CREDIT_MONEY' | 'SELLER_PREPAY' | 'finance'

/** A balance must cover the whole repair, however little is paid from it. */
export function waysToPay(repair: Repair): PayRow<RepairWay>[] {
  const { storeCreditMoney, sellerPreDeposit, fwRepairInfoDO } = repair
  const { price = 0 } = amountsOf(repair)
  const balance = (label: string, way: RepairWay, amount: Amount) => {
    const isShort = !Number(amount) || price > Number(amount)
    return balanceRow(label, way, yuan(amount), isShort && `${label}余额不够了哦，请更换支付方式！`)
  }
  const isOfFirm = fwRepairInfoDO.cusType === 'DZ' && storeCreditMoney !== undefined
  return [
    ...onlineRows('repair'),
    ...(isOfFirm ? [balance('装饰公司信用金', 'STORE_CREDIT_MONEY', storeCreditMoney)] : []),
    balance('客户经理预存款', 'SELLER_PREPAY', sellerPreDeposit),
    toFinance,
  ]
}

/** The only way to get money back. */
export const toFinance: PayRow<RepairWay> = {
  way: 'finance',
  label: '财务代收款',
  icon: 'cash-back-record-o',
  note: '财务未处理时，可取消本次支付',
}

/** Below zero it is paid back. `hear` gets what the server says of it. */
export function payRepair(
  repair: Repair,
  way: RepairWay,
  payAmount: string,
  hear: (message?: string) => void,
) {
  const { repairOrderNo, fwOrderNo } = repair.fwRepairInfoDO
  const fields = { ...me(), repairOrderNo, payAmount }
  const refused = '付款失败，请重试！'
  // WeChat's cashier shows what the whole repair costs.
  if (isOnline(way))
    return payOnline('/repair/pay', way, { ...fields, ...processorFields(way, amountsOf(repair).price) })
  if (way === 'finance') return payAtOnce('/app/artLacquer/repairFinance', fields, refused, hear)
  const means = { payType: way, advOrderNo: fwOrderNo }
  return payAtOnce('/app/artLacquer/repairPayCredit', { ...fields, ...means }, refused, hear)
}
