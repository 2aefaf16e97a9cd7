import { unique } from '@/core/texts/format'
import {
  firstPayApp,
  isPaymentApp,
  payMethods,
  type PayMethod,
  type PayPlace,
} from '@/core/money/online-payment'
import { is, isStoreStaff } from '@/core/user'
import type { Payable } from './payable'

/** A way to pay, as a row of a sheet or a page. */
export interface PayRow<Way extends string = string> {
  way: Way
  label: string
  icon: string
  note?: string
  /** A tap pays at once, without another app or a further choice. */
  atOnce?: boolean
  /** Why the user can't choose this way to pay at present. */
  refusal?: string
}

export function paymentAppRow(way: PayMethod): PayRow<PayMethod> {
  const { app: label, icon } = payMethods[way]
  return { way, label, icon }
}

/** Returns the payment apps that a part of this app offers, such as the pay sheet of orders. */
export const paymentAppRows = (place: PayPlace) =>
  unique([firstPayApp[place], ...Object.keys(payMethods).filter(isPaymentApp)])
    .filter(way => payMethods[way].offered.includes(place))
    .map(paymentAppRow)

export const bankCardRow: PayRow<'bankCard'> = { way: 'bankCard', label: '银联支付', icon: 'card' }

export const friendRow: PayRow<'friend'> = { way: 'friend', label: '好友代付', icon: 'friends-o' }

/**
 * Returns the note of a way to pay that has several receipts or accounts: the user chooses one of them in the next
 * step.
 */
export const choiceCountText = (list: unknown[]) => `余额 （合计：${list.length}笔）`

/** The fields of an order or a debt that decide whether advance receipts can pay it. */
type PaidRecord = Pick<Payable, 'advOrderList' | 'isZKZY'>

/** True for goods with 专款专用, unless a member pays. */
export const isPayableOnlyAtCashier = ({ isZKZY }: PaidRecord) =>
  Boolean(isZKZY) && (isStoreStaff() || is('projectManager'))

export function advanceReceiptPayRow({
  advOrderList = [],
  isZKZY,
}: PaidRecord): PayRow<'advanceReceipts'> | false {
  if (!advOrderList.length || isZKZY) return false
  return { way: 'advanceReceipts', label: '预收款', icon: 'bill-o', note: choiceCountText(advOrderList) }
}

/** The icon of each balance shows whose money it is. */
const accountIcons: Record<string, string> = {
  EMP_CREDIT: 'credit-pay',
  STORE_CREDIT_MONEY: 'gold-coin-o',
  ST_PREPAY: 'shop-o',
  SELLER_PREPAY: 'manager-o',
  CUS_PREPAY: 'user-o',
  CASH_COMPANY_PREPAY: 'hotel-o',
}

/** `amount` is the text that the user reads; leave it out if the balance isn't known. */
export const balanceRow = <Way extends string>(
  label: string,
  way: Way,
  amount?: string,
  refusal?: string | false,
): PayRow<Way> => ({
  way,
  label,
  icon: accountIcons[way] ?? 'balance-o',
  atOnce: true,
  note: amount && `余额 ${amount}`,
  refusal: refusal || undefined,
})
