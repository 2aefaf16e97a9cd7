import { payOnline, processorFields, type PayMethod } from '@/core/online-payment'
import { me } from '@/core/user'
import { balanceWay, isOnline, onlineWays, type PanelWay } from '@/payment/panel'
import { payAtOnce } from '@/payment/use-payment'
import { amountsOf, type Repair } from './repair'

// Whoever has ordered a repair pays it, in one payment or in several.

export type RepairWay = PayMethod | 'STORE_CREDIT_MONEY' | 'SELLER_PREPAY' | 'finance'

/** A balance must cover the whole repair, however little is paid from it. */
export function waysToPay(repair: Repair): PanelWay<RepairWay>[] {
  const { storeCreditMoney, sellerPreDeposit, fwRepairInfoDO } = repair
  const { price } = amountsOf(repair)
  const balance = (way: RepairWay, label: string, amount: typeof sellerPreDeposit) => {
    const isShort = !Number(amount) || price > Number(amount)
    return balanceWay(way, label, amount, isShort && `${label}余额不够了哦，请更换支付方式！`)
  }
  const isOfFirm = fwRepairInfoDO.cusType === 'DZ' && storeCreditMoney !== undefined
  return [
    ...onlineWays,
    ...(isOfFirm ? [balance('STORE_CREDIT_MONEY', '装饰公司信用金', storeCreditMoney)] : []),
    balance('SELLER_PREPAY', '客户经理预存款', sellerPreDeposit),
    toFinance,
  ]
}

/** The only way to get money back. */
export const toFinance: PanelWay<RepairWay> = {
  way: 'finance',
  label: '财务代收款',
  icon: 'cash-back-record-o',
  note: '财务未处理时，可取消本次支付',
}

/** Below zero it is paid back. */
export function payRepair(repair: Repair, way: RepairWay, payAmount: string) {
  const { repairOrderNo, fwOrderNo } = repair.fwRepairInfoDO
  const fields = { ...me(), repairOrderNo, payAmount }
  // WeChat's cashier shows what the whole repair costs.
  if (isOnline(way))
    return payOnline('/repair/pay', way, { ...fields, ...processorFields(way, amountsOf(repair).price) })
  if (way === 'finance') return payAtOnce('/app/artLacquer/repairFinance', fields)
  return payAtOnce('/app/artLacquer/repairPayCredit', { ...fields, payType: way, advOrderNo: fwOrderNo })
}
