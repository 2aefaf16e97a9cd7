import { alert } from '@/platform/dialogs'
import {
  payChannels,
  payInMiniProgram,
  payWithAlipay,
  payWithWeChat,
  type PayChannel,
  type PayResult,
  type WeChatOrder,
} from '@/platform/payment'
import { store } from '@/platform/store'
import type { Amount } from '../texts/format'
import { orNothing, send } from '../server/request'
import { settings } from '../app/settings'

/** What the back-end prepares: a text for Alipay, a record for WeChat, which may refuse. */
type Prepared = string | (WeChatOrder & { result_code?: string; err_code_des?: string })

/** Where users pay in another app, with the one that stands first there. */
export const firstApp = {
  order: 'ZFBAPP',
  artPaint: 'ZFBAPP',
  /** A payment for art paint that was left to the boss of a franchise store. */
  bossPays: 'ZFBAPP',
  repair: 'WXAPP',
  proofing: 'WXAPP',
  requisition: 'WXAPP',
  debt: 'ZFBAPP',
  /** What a franchise store owes. */
  storeBill: 'ZFBAPP',
  /** What a decoration firm owes for the month. */
  firmBill: 'ZFBAPP',
  topUp: 'ZFBAPP',
  sellerTopUp: 'WXAPP',
} as const

export type PayPlace = keyof typeof firstApp
const everywhere = Object.keys(firstApp) as PayPlace[]

interface Method {
  app: string
  icon: string
  /** What records of a payment call it; "T_" stands before it where that passed through Allinpay. */
  payType: string
  channel: PayChannel
  processor: string
  offered: PayPlace[]
  /** Nothing for what was not prepared for this app. */
  pay: (order: Prepared) => Promise<PayResult> | undefined
}

/** The apps that take payments, by the names that the back-end gives them, and where each is offered. */
const methods = {
  ZFBAPP: {
    app: '支付宝',
    icon: 'alipay',
    payType: 'ALIPAY',
    channel: 'alipay',
    processor: 'alipay',
    offered: everywhere,
    pay: order => (typeof order === 'string' ? payWithAlipay(order) : undefined),
  },
  WXAPP: {
    app: '微信',
    icon: 'wechat-pay',
    payType: 'WE_CHAT',
    channel: 'wxpay',
    processor: 'wechatpay',
    offered: everywhere,
    pay: order => (typeof order === 'object' ? payInWeChat(order) : undefined),
  },
} satisfies Record<string, Method>

export type PayMethod = keyof typeof methods

export const payMethods: Record<PayMethod, Method> = methods

/** The apps by what records call them. */
export const appsPaidWith: Record<string, string> = Object.fromEntries(
  Object.values(payMethods).flatMap(({ app, payType }) => [
    [payType, app],
    [`T_${payType}`, `${app}(通联)`],
  ]),
)

export const isOnline = (way: string): way is PayMethod => way in payMethods

declare module '@/platform/store' {
  interface Stored {
    /** Through Allinpay, or directly. */
    isPayMethodWithTL: 'TL' | 'YS'
  }
}

/**
 * Whether payments pass through the Allinpay processor, as they always do on the release server. For the other servers
 * the settings screen offers the direct way.
 */
export const isPayMethodWithTL = () => settings.isReleaseServer || store.get('isPayMethodWithTL') !== 'YS'

/** What the processor asks for beside the document; WeChat's cashier shows the amount, if it is given. */
export function processorFields(payMethod: PayMethod, amountPayable?: Amount) {
  if (!isPayMethodWithTL()) return {}
  return payMethod === 'WXAPP' && settings.cashier ? { payMethod, amountPayable } : { payMethod }
}

const unprepared = '支付异常，请关闭弹窗，刷新订单重试！'

/** "unpaid": the user has read why, and can try again. "unanswered": he may have paid. */
export type PaymentEnd = 'paid' | 'unpaid' | 'unanswered'

/**
 * Pays a document of the back-end, named by the path ("/order/pay") and its fields, in the app of Alipay or WeChat.
 * Throws when the payment could not begin.
 */
export async function payOnline(path: string, payMethod: PayMethod, fields: object): Promise<PaymentEnd> {
  const { app, channel, processor, pay } = payMethods[payMethod]
  const channels = await orNothing(payChannels)
  if (!channels) return refuse('支付失败，请重试', '提示')
  if (!channels.includes(channel)) return refuse(`您尚未安装${app}客户端`)

  const request = `/app/${isPayMethodWithTL() ? 'tonglianPay' : processor}${path}`
  const { envelope } = await send<Prepared>(request, fields)
  const { code, message, content: order } = envelope
  if (code !== 0) return refuse(message || '支付失败,请重试！')
  if (!order) return refuse(unprepared)
  if (typeof order === 'object' && order.result_code === 'FAIL')
    return refuse(order.err_code_des || unprepared)

  const result = await pay(order)
  if (!result) return refuse(unprepared)
  if (result.outcome === 'paid') return 'paid'
  return result.outcome === 'unknown' ? 'unanswered' : refuse(result.message || '支付失败')
}

function payInWeChat(order: WeChatOrder) {
  const { cashier } = settings
  return cashier && isPayMethodWithTL() ? payInMiniProgram(cashier, order) : payWithWeChat(order)
}

function refuse(reason: string, title?: string) {
  void alert(reason, { title })
  return 'unpaid' as const
}
