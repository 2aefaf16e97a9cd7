import { alert } from '@/platform/dialogs'
import {
  payChannels,
  payInMiniProgram,
  payWithAlipay,
  payWithWeChat,
  type WeChatOrder,
} from '@/platform/payment'
import { store } from '@/platform/store'
import { post, Refusal } from './request'
import { settings } from './settings'

/** By the names that the back-end gives them. */
const methods = {
  ZFBAPP: { app: '支付宝', channel: 'alipay', processor: 'alipay' },
  WXAPP: { app: '微信', channel: 'wxpay', processor: 'wechatpay' },
} as const

export type PayMethod = keyof typeof methods

/**
 * Whether payments pass through the Allinpay processor, as they always do on the release server. For the other servers
 * the settings screen offers the direct way.
 */
export const isPayMethodWithTL = () => settings.isReleaseServer || store.get('isPayMethodWithTL') !== 'YS'

/** What the back-end prepares: a text for Alipay, a record for WeChat, which may refuse. */
type Prepared = string | (WeChatOrder & { result_code?: string; err_code_des?: string })

const unprepared = '支付异常，请关闭弹窗，刷新订单重试！'

/**
 * Pays a document of the back-end, named by the path ("/order/pay") and its fields, in the app of Alipay or WeChat.
 * Answers whether it is paid; when it is not, the user has read why. Throws a `TransportFailure` when the back-end did
 * not answer.
 */
export async function payOnline(path: string, payMethod: PayMethod, fields: object) {
  const { app, channel, processor } = methods[payMethod]
  const channels = await payChannels().catch(() => undefined)
  if (!channels) return refuse('支付失败，请重试')
  if (!channels.includes(channel)) return refuse(`您尚未安装${app}客户端`)

  let order: Prepared
  try {
    const request = `/app/${isPayMethodWithTL() ? 'tonglianPay' : processor}${path}`
    order = await post<Prepared>(request, fields)
  } catch (error) {
    if (error instanceof Refusal) return refuse(error.message || '支付失败,请重试！')
    throw error
  }
  if (!order) return refuse(unprepared)
  if (typeof order === 'object' && order.result_code === 'FAIL')
    return refuse(order.err_code_des || unprepared)

  const { outcome, message } = await payPrepared(order)
  if (outcome === 'unknown') return refuse('没有收到支付结果，请先刷新订单，以免重复支付！')
  return outcome === 'paid' || refuse(message || '支付失败')
}

function payPrepared(order: string | WeChatOrder) {
  if (typeof order === 'string') return payWithAlipay(order)
  const { cashier } = settings
  return cashier && isPayMethodWithTL() ? payInMiniProgram(cashier, order) : payWithWeChat(order)
}

function refuse(reason: string) {
  void alert(reason)
  return false
}
