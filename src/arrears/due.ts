import { yuan, type Amount } from '@/core/texts/format'
import type { PayMethod } from '@/core/money/online-payment'
import { allowedPayWays, canPayDebtsOnCredit } from '@/core/rules'
import { settings } from '@/core/app/settings'
import { isStoreStaff } from '@/core/user'
import type { Payable } from '@/payment/payable'
import {
  balanceRow,
  friendRow,
  isPayableOnlyAtCashier,
  paymentAppRows,
  advanceReceiptPayRow,
  type PayRow,
} from '@/payment/rows'

// The data for RepaymentSheet.vue, and the ways to pay that the sheet offers.

/** The credit limit of the customer manager, or that of a small decoration company. */
export type CreditLimitKind = 'EMP_CREDIT' | 'STORE_CREDIT_MONEY'

/** A debt, or the bill of a franchise store, that the user repays. */
export interface RepaymentDue extends Pick<Payable, 'advOrderList' | 'isZKZY'> {
  /**
   * `wholeDebt` is a debt on the screen `debateQuery`. It can't be repaid in parts, so the request names no amount. The
   * store's limits on the ways to pay don't apply.
   */
  kind: 'debt' | 'bill' | 'wholeDebt'
  number: string
  /** The amount that the user pays. */
  amount: number
  /** The amount that is owed. It can be left out if the user pays all of it. */
  owed?: number
  /** The part of a bill that was paid before. */
  paid?: number
  /** The credit limits that may pay this. The store must allow such payments, too. */
  limits?: CreditLimitKind[]
  /** The balances that are known. The sheet shows them beside the ways to pay. */
  balances?: Partial<Record<CreditLimitKind | 'SELLER_PREPAY', Amount>>
}

export type RepaymentWay = PayMethod | CreditLimitKind | 'friend' | 'SELLER_PREPAY' | 'advanceReceipts'

/** Returns the ways in which the signed-in user can pay, from the top of the sheet down. */
export function repaymentRows(due: RepaymentDue): PayRow<RepaymentWay>[] {
  const { kind, limits = [], balances = {} } = due
  const balance = (label: string, way: CreditLimitKind | 'SELLER_PREPAY') =>
    balanceRow(label, way, balances[way] === undefined ? undefined : yuan(balances[way]))
  const online = paymentAppRows(kind === 'bill' ? 'storeBill' : 'debt')
  const ofSeller = balance('客户经理预存款', 'SELLER_PREPAY')
  if (kind === 'wholeDebt') return [...online, ofSeller]
  if (isPayableOnlyAtCashier(due)) return []

  const open = allowedPayWays(kind === 'bill' ? 'bill' : 'arrears')
  const takesLimit = (limit: CreditLimitKind) =>
    isStoreStaff() && canPayDebtsOnCredit() && limits.includes(limit)
  const rows: (PayRow<RepaymentWay> | false)[] = [
    ...(open.online ? online : []),
    takesLimit('EMP_CREDIT') && balance('信用额度', 'EMP_CREDIT'),
    takesLimit('STORE_CREDIT_MONEY') && balance('小装额度', 'STORE_CREDIT_MONEY'),
    // The friend pays in a mini program. Without `settings.cashier`, there is none.
    open.friend && Boolean(settings.cashier) && friendRow,
    open.sellerDeposit && ofSeller,
    open.advanceReceipts && advanceReceiptPayRow(due),
  ]
  return rows.filter(row => typeof row === 'object')
}

const debtRequest = {
  online: '/repayment/pay',
  atOnce: '/app/seller/arrearsAudit/repayment/pay',
  warning: '您的支付超时了，为了避免重复支付，请到【还款记录】查看是否已还款！',
}

/**
 * Returns the request for a repayment: `online` is the path for payment apps, `atOnce` the path for balances. `warning`
 * is shown if no answer comes.
 */
export function repaymentRequest({ kind, number, amount }: RepaymentDue) {
  if (kind === 'debt') return { ...debtRequest, document: { orderNumber: number, payAmount: amount } }
  if (kind === 'wholeDebt') return { ...debtRequest, document: { orderNumber: number } }
  return {
    online: '/stBill/pay',
    atOnce: '/app/stBill/handle/payPrepay',
    warning: '您的支付超时了，为了避免重复支付，请先核对账单的未还金额！',
    document: { billNo: number, totalFeeParse: amount },
  }
}
