import { whileWaiting } from '@/platform/dialogs'
import { payWithAlipay, payWithWeChat, type WeChatOrder } from '@/platform/payment'
import { store } from '@/platform/store'
import { post } from './request'
import { settings } from './settings'

/** Alipay or WeChat Pay, as the back-end calls them. */
export type PayMethod = 'ZFBAPP' | 'WXAPP'

/**
 * Whether payments pass through the Allinpay processor, as they always do on the release server. For the other servers
 * the settings screen offers the direct way.
 */
export const isPayMethodWithTL = () => settings.isReleaseServer || store.get('isPayMethodWithTL') !== 'YS'

/** WeChat may refuse to prepare a payment. */
interface Refusable {
  result_code?: string
  err_code_des?: string
}

const unprepared = '支付异常，请关闭弹窗，刷新订单重试！'

/**
 * Pays a document of the back-end, named by the path ("/order/pay") and its fields, in the app of Alipay or WeChat.
 * Gives the reason when it was not paid, and nothing once it is.
 */
export async function payOnline(path: string, payMethod: PayMethod, fields: object) {
  const channel = payMethod === 'WXAPP' ? 'wechatpay' : 'alipay'
  const processor = isPayMethodWithTL() ? 'tonglianPay' : channel
  const request = post<string | (WeChatOrder & Refusable) | null>(`/app/${processor}${path}`, fields)
  const order = await whileWaiting(request)
  if (!order) return unprepared
  if (typeof order === 'object' && order.result_code === 'FAIL') return order.err_code_des || unprepared
  const { outcome } = await (typeof order === 'string' ? payWithAlipay(order) : payWithWeChat(order))
  return outcome === 'paid' ? undefined : '支付失败'
}
