import type { PayMethod } from '@/core/online-payment'
import { yuan, type Amount } from '@/core/format'

/** A way to pay that a page offers, by the name that the page's payment knows. */
export interface PanelWay<Way extends string = string> {
  way: Way
  label: string
  icon: string
  note?: string
  /** Why it can't be chosen now: said at a tap. */
  refusal?: string
}

export const onlineWays: PanelWay<PayMethod>[] = [
  { way: 'WXAPP', label: '微信', icon: 'wechat-pay' },
  { way: 'ZFBAPP', label: '支付宝', icon: 'alipay' },
]

export const isOnline = (way: string): way is PayMethod => way === 'WXAPP' || way === 'ZFBAPP'

/** Money that the company holds. */
export const balanceWay = <Way extends string>(
  way: Way,
  label: string,
  balance: Amount,
  refusal: string | false,
): PanelWay<Way> => ({
  way,
  label,
  icon: 'balance-o',
  note: `余额 ${yuan(balance)}`,
  refusal: refusal || undefined,
})
