import { unique } from '@/core/texts/format'
import { firstApp, isOnline, payMethods, type PayMethod, type PayPlace } from '@/core/money/online-payment'
import { is, isStoreStaff } from '@/core/user'
import type { Payable } from './payable'

/** A way to pay, as a sheet or a page offers it. */
export interface PayRow<Way extends string = string> {
  /** By this name its payment knows it. */
  way: Way
  label: string
  icon: string
  note?: string
  /** A tap has paid, without another app or a further choice. */
  atOnce?: boolean
  /** Why it can't be chosen now. */
  refusal?: string
}

export function onlineRow(way: PayMethod): PayRow<PayMethod> {
  const { app: label, icon } = payMethods[way]
  return { way, label, icon }
}

/** The apps in which users pay there. */
export const onlineRows = (place: PayPlace) =>
  unique([firstApp[place], ...Object.keys(payMethods).filter(isOnline)])
    .filter(way => payMethods[way].offered.includes(place))
    .map(onlineRow)

export const bankCardRow: PayRow<'bankCard'> = { way: 'bankCard', label: '银联支付', icon: 'card' }

export const friendRow: PayRow<'friend'> = { way: 'friend', label: '好友代付', icon: 'friends-o' }

/** Of what the user chooses from, in a further step. */
export const countOf = (list: unknown[]) => `余额 （合计：${list.length}笔）`

/** What can pay for something beside the user's own money. */
type Paid = Pick<Payable, 'advOrderList' | 'isZKZY'>

/** Earmarked goods are settled by the cashier, except for members. */
export const isForCashier = ({ isZKZY }: Paid) => Boolean(isZKZY) && (isStoreStaff() || is('projectManager'))

export function receiptsRow({ advOrderList = [], isZKZY }: Paid): PayRow<'advanceReceipts'> | false {
  if (!advOrderList.length || isZKZY) return false
  return { way: 'advanceReceipts', label: '预收款', icon: 'bill-o', note: countOf(advOrderList) }
}

/** Whose money it is. */
const accountIcons: Record<string, string> = {
  EMP_CREDIT: 'credit-pay',
  STORE_CREDIT_MONEY: 'gold-coin-o',
  ST_PREPAY: 'shop-o',
  SELLER_PREPAY: 'manager-o',
  CUS_PREPAY: 'user-o',
  CASH_COMPANY_PREPAY: 'hotel-o',
}

/** Money that the company holds. How its amount is written is up to the page; one that is not known is left out. */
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
