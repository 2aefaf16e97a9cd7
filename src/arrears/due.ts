import { yuan, type Amount } from '@/core/texts/format'
import type { PayMethod } from '@/core/money/online-payment'
import { payChoices, paysDebtsFromLimit } from '@/core/rules'
import { settings } from '@/core/app/settings'
import { isStoreStaff } from '@/core/user'
import type { Payable } from '@/payment/payable'
import { balanceRow, friendRow, isForCashier, onlineRows, receiptsRow, type PayRow } from '@/payment/rows'

// What RepaymentSheet.vue takes, and the ways to pay that it offers.

/** Credit limits, of the customer manager and of a small firm. */
export type Limit = 'EMP_CREDIT' | 'STORE_CREDIT_MONEY'

/** A debt, or the bill of a franchise store. */
export interface Due extends Pick<Payable, 'advOrderList' | 'isZKZY'> {
  /** "wholeDebt": its requests name no amount, and none of the rules for pay sheets hold. */
  kind: 'debt' | 'bill' | 'wholeDebt'
  number: string
  /** What is paid now. */
  amount: number
  /** What is owed, where that is more. */
  owed?: number
  /** What was paid of a bill before. */
  paid?: number
  /** The limits that may pay it, where the store pays from limits at all. */
  limits?: Limit[]
  /** As far as they are known. */
  balances?: Partial<Record<Limit | 'SELLER_PREPAY', Amount>>
}

export type RepaymentWay = PayMethod | Limit | 'friend' | 'SELLER_PREPAY' | 'advanceReceipts'

/** The ways in which the signed-in user can pay, from the top of the sheet down. */
export function repaymentRows(due: Due): PayRow<RepaymentWay>[] {
  const { kind, limits = [], balances = {} } = due
  const balance = (label: string, way: Limit | 'SELLER_PREPAY') =>
    balanceRow(label, way, balances[way] === undefined ? undefined : yuan(balances[way]))
  const online = onlineRows(kind === 'bill' ? 'storeBill' : 'debt')
  const ofSeller = balance('客户经理预存款', 'SELLER_PREPAY')
  if (kind === 'wholeDebt') return [...online, ofSeller]
  if (isForCashier(due)) return []

  const open = payChoices(kind === 'bill' ? 'bill' : 'arrears')
  const takesLimit = (limit: Limit) => isStoreStaff() && paysDebtsFromLimit() && limits.includes(limit)
  const rows: (PayRow<RepaymentWay> | false)[] = [
    ...(open.online ? online : []),
    takesLimit('EMP_CREDIT') && balance('信用额度', 'EMP_CREDIT'),
    takesLimit('STORE_CREDIT_MONEY') && balance('小装额度', 'STORE_CREDIT_MONEY'),
    // It is paid in the cashier's mini program.
    open.friend && Boolean(settings.cashier) && friendRow,
    open.sellerDeposit && ofSeller,
    open.advanceReceipts && receiptsRow(due),
  ]
  return rows.filter(row => typeof row === 'object')
}

const debt = {
  online: '/repayment/pay',
  atOnce: '/app/seller/arrearsAudit/repayment/pay',
  warning: '您的支付超时了，为了避免重复支付，请到【还款记录】查看是否已还款！',
}

/** How the back-end is paid: in another app, or by a single request. The user is warned where no answer has come. */
export function termsOf({ kind, number, amount }: Due) {
  if (kind === 'debt') return { ...debt, document: { orderNumber: number, payAmount: amount } }
  if (kind === 'wholeDebt') return { ...debt, document: { orderNumber: number } }
  return {
    online: '/stBill/pay',
    atOnce: '/app/stBill/handle/payPrepay',
    warning: '您的支付超时了，为了避免重复支付，请先核对账单的未还金额！',
    document: { billNo: number, totalFeeParse: amount },
  }
}
