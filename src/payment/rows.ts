import { unique } from '@/core/format'
import { isOnline, payMethods, type PayMethod } from '@/core/online-payment'

/** A way to pay, as a sheet or a page offers it. */
export interface PayRow<Way extends string = string> {
  /** By this name its payment knows it. */
  way: Way
  label: string
  icon: string
  note?: string
  /** Why it can't be chosen now. */
  refusal?: string
}

export function onlineRow(way: PayMethod): PayRow<PayMethod> {
  const { app: label, icon } = payMethods[way]
  return { way, label, icon }
}

/** All apps that take payments; which one stands first is up to the page. */
export const onlineRows = ({ first }: { first: PayMethod }) =>
  unique([first, ...Object.keys(payMethods).filter(isOnline)]).map(onlineRow)

export const bankCardRow: PayRow<'bankCard'> = { way: 'bankCard', label: '银联支付', icon: 'card' }

/** Money that the company holds. How its amount is written is up to the page. */
export const balanceRow = <Way extends string>(
  label: string,
  way: Way,
  amount: string,
  refusal?: string | false,
): PayRow<Way> => ({
  way,
  label,
  icon: 'balance-o',
  note: `余额 ${amount}`,
  refusal: refusal || undefined,
})
