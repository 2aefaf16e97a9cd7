import { alert } from '@/platform/dialogs'
import {
  installedPaymentApps,
  payInMiniProgram,
  payWithAlipay,
  payWithWeChat,
  type PaymentApp,
  type PayResult,
  type WeChatPayOrder,
} from '@/platform/payment'
import { store } from '@/platform/store'
import type { Amount } from '../texts/format'
import { orNothing, postAllowingRefusal } from '../server/request'
import { settings } from '../app/settings'

/**
 * What the server prepares for the payment app: a text for Alipay, a record for WeChat. The record can also be a
 * refusal.
 */
type PreparedPayment = string | (WeChatPayOrder & { result_code?: string; err_code_des?: string })

/** The places where users pay in another app, with the app that is listed first there. */
export const firstPayApp = {
  order: 'ZFBAPP',
  artPaint: 'ZFBAPP',
  /** A payment for art paint that the seller has left to the boss of a franchise store. */
  bossPays: 'ZFBAPP',
  repair: 'WXAPP',
  proofing: 'WXAPP',
  requisition: 'WXAPP',
  debt: 'ZFBAPP',
  /** The bill of a franchise store. */
  storeBill: 'ZFBAPP',
  /** The monthly bill of a decoration company. */
  firmBill: 'ZFBAPP',
  topUp: 'ZFBAPP',
  sellerTopUp: 'WXAPP',
} as const

export type PayPlace = keyof typeof firstPayApp
const everywhere = Object.keys(firstPayApp) as PayPlace[]

interface Method {
  app: string
  icon: string
  /** The code of the app in payment records. It begins with "T_" if the payment passed through Allinpay. */
  payType: string
  channel: PaymentApp
  processor: string
  offered: PayPlace[]
  /**
   * Lets the user pay. Returns `undefined` if the server has prepared the payment for the other app: Alipay takes a
   * text, WeChat a record.
   */
  pay: (order: PreparedPayment) => Promise<PayResult> | undefined
}

/** The payment apps, by their codes on the server, and the places where each is offered. */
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

export const appNameByPayType: Record<string, string> = Object.fromEntries(
  Object.values(payMethods).flatMap(({ app, payType }) => [
    [payType, app],
    [`T_${payType}`, `${app}(通联)`],
  ]),
)

export const isPaymentApp = (way: string): way is PayMethod => way in payMethods

declare module '@/platform/store' {
  interface Stored {
    /** "TL": payments pass through Allinpay. "YS": they go directly to Alipay or WeChat. */
    isPayMethodWithTL: 'TL' | 'YS'
  }
}

/**
 * On the release server, payments always pass through Allinpay. For other servers, the settings screen also offers the
 * direct way.
 */
export const isThroughAllinpay = () => settings.isReleaseServer || store.get('isPayMethodWithTL') !== 'YS'

/**
 * Returns the fields that Allinpay needs in a payment request. The cashier mini program of WeChat shows `amountPayable`
 * to the user.
 */
export function allinpayFields(payMethod: PayMethod, amountPayable?: Amount) {
  if (!isThroughAllinpay()) return {}
  return payMethod === 'WXAPP' && settings.cashier ? { payMethod, amountPayable } : { payMethod }
}

const unpreparedText = '支付异常，请关闭弹窗，刷新订单重试！'

/** "unpaid": the user has read why, and can try again. "unanswered": the user may have paid. */
export type PaymentEnd = 'paid' | 'unpaid' | 'unanswered'

/**
 * Lets the user pay in Alipay or WeChat. `path` ("/order/pay") and `fields` tell the server what is paid. Throws if the
 * payment couldn't begin.
 */
export async function payWithApp(path: string, payMethod: PayMethod, fields: object): Promise<PaymentEnd> {
  const { app, channel, processor, pay } = payMethods[payMethod]
  const channels = await orNothing(installedPaymentApps)
  if (!channels) return endUnpaid('支付失败，请重试', '提示')
  if (!channels.includes(channel)) return endUnpaid(`您尚未安装${app}客户端`)

  const request = `/app/${isThroughAllinpay() ? 'tonglianPay' : processor}${path}`
  const { envelope } = await postAllowingRefusal<PreparedPayment>(request, fields)
  const { code, message, content: order } = envelope
  if (code !== 0) return endUnpaid(message || '支付失败,请重试！')
  if (!order) return endUnpaid(unpreparedText)
  if (typeof order === 'object' && order.result_code === 'FAIL')
    return endUnpaid(order.err_code_des || unpreparedText)

  const result = await pay(order)
  if (!result) return endUnpaid(unpreparedText)
  if (result.outcome === 'paid') return 'paid'
  return result.outcome === 'unknown' ? 'unanswered' : endUnpaid(result.message || '支付失败')
}

function payInWeChat(order: WeChatPayOrder) {
  const { cashier } = settings
  return cashier && isThroughAllinpay() ? payInMiniProgram(cashier, order) : payWithWeChat(order)
}

function endUnpaid(reason: string, title?: string) {
  void alert(reason, { title })
  return 'unpaid' as const
}
