import { isPayMethodWithTL } from '@/core/money/online-payment'
import { Refusal, send, withFreshToken, type Envelope } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { me } from '@/core/user'
import { readJson } from '@/platform/json'
import { sharedPage } from '@/popups/sharing'

// Somebody else pays by scanning a code. The phone that shows it learns the end only by asking.

export const codeKinds = {
  WXQRCODE: { app: '微信', icon: 'wechat-pay', processor: 'wechatpay', hours: 1 },
  ZFBQRCODE: { app: '支付宝', icon: 'alipay', processor: 'alipay', hours: 1 },
  /** Leads to the processor's cashier, where either app pays. */
  H5_CASHIER_VSP_ORG: { app: '微信/支付宝', icon: '', processor: 'tonglianPay', hours: 24 },
} as const

export type CodeKind = keyof typeof codeKinds

/** Allinpay's cashier takes either app; without it each needs a code of its own. */
export const offeredKinds = (): CodeKind[] =>
  isPayMethodWithTL() ? ['H5_CASHIER_VSP_ORG'] : ['ZFBQRCODE', 'WXQRCODE']

export interface PayCode {
  kind: CodeKind
  /** Names the payment when its end is asked for. */
  orderNumber: string
  /** What the code says: a link, or a text for the app that pays. */
  text: string
}

/** What is asked about until its end is known. */
export interface Payment extends Pick<PayCode, 'kind' | 'orderNumber'> {
  /** When its code can no longer be paid: from then on the server may not know it any more. */
  endsAt?: number
}

/** What somebody is to pay by scanning a code. */
export interface Charge {
  /** Tells its codes from those of others, also when the app was closed meanwhile. */
  owner: string
  createCode: (kind: CodeKind) => Promise<PayCode>
  /**
   * Who pays and how much, if he may do so several times: each code stands for itself, and the seller decides about the
   * next one. Anything else is paid once, by whichever of its codes.
   */
  again?: { payer: string; amount: string }
}

/** What a payment channel sends, each in fields of its own. */
export interface ChannelRecord {
  bizOrderNo?: string
  payInfo?: string
  orderStatus?: number | string
  outTradeNo?: string
  codeUrl?: string
  trade_state?: string
  alipay_trade_precreate_response?: { out_trade_no?: string; qr_code?: string; msg?: string }
  alipay_trade_query_response?: { trade_status?: string }
}

/** Some channels' records come as JSON text. */
const recordOf = ({ content }: Envelope) =>
  ((typeof content === 'string' ? readJson(content) : content) ?? {}) as ChannelRecord

export const processorOf = (kind: CodeKind) =>
  isPayMethodWithTL() ? 'tonglianPay' : codeKinds[kind].processor

/** Creates a payment, named by its path ("/recharge/pay") and fields, that the first who scans its code can pay. */
export async function createPayCode(path: string, kind: CodeKind, fields: object): Promise<PayCode> {
  const request = { ...fields, payMethod: kind }
  const { envelope } = await send(`/app/${processorOf(kind)}${path}`, request)
  return readPayCode(kind, envelope)
}

interface Reading {
  /** What the processor was asked for, if not for a code of this kind. */
  payMethod?: CodeKind
  /** What the user reads when nobody names a reason. */
  fallback?: string
}

export function readPayCode(
  kind: CodeKind,
  envelope: Envelope,
  { payMethod = kind, fallback }: Reading = {},
): PayCode {
  const record = recordOf(envelope)
  const alipay = record.alipay_trade_precreate_response
  const orderNumber = record.bizOrderNo || record.outTradeNo || alipay?.out_trade_no
  const link = payMethod === 'H5_CASHIER_VSP_ORG' && orderNumber && payLink(orderNumber)
  const given = record.payInfo || record.codeUrl || alipay?.qr_code
  // A code that either app can pay is always the link.
  const text = kind === payMethod ? link || given : given || link
  if (envelope.code === 0 && orderNumber && text) return { kind, orderNumber, text }
  // An answer without a code can say that all went well.
  const reason = envelope.code === 0 ? undefined : envelope.message
  throw new Refusal({ ...envelope, message: reason || alipay?.msg || fallback })
}

const payLink = (orderNumber: string) =>
  `${sharedPage(settings.qdrPayURL)}?bizOrderNo=${encodeURIComponent(orderNumber)}`

/** What became of a payment. */
export interface PaymentResult {
  isPaid: boolean
  text: string
}

const paid = '支付成功'

/** The states that end a payment. In all others, also unknown ones, it can still be paid. */
const results: Partial<Record<string, string>> = {
  // Allinpay: paid; paid and later returned; paid, and stopped on its way to the company.
  4: paid,
  5: paid,
  8: paid,
  3: '交易失败',
  6: '交易关闭',
  // Alipay
  TRADE_SUCCESS: paid,
  TRADE_CLOSED: '交易关闭，支付失败！',
  TRADE_FINISHED: '交易结束！',
  // WeChat
  SUCCESS: paid,
  REFUND: '交易失败！',
  CLOSED: '交易已关闭！',
  REVOKED: '交易已撤销！',
  PAYERROR: '支付失败！',
}

/** Asks what became of a payment: nothing as long as it can be paid. Throws when that could not be learnt. */
export async function findPaymentResult({
  kind,
  orderNumber,
  endsAt = Infinity,
}: Payment): Promise<PaymentResult | undefined> {
  const path = isPayMethodWithTL() ? 'getOrderStatus' : 'orderquery'
  const { envelope } = await withFreshToken(() =>
    send(`/app/${processorOf(kind)}/${path}`, { ...me(), outTradeNo: orderNumber }),
  )
  if (envelope.code !== 0) {
    if (Date.now() > endsAt) return { isPaid: false, text: '付款码已失效！' }
    throw new Refusal(envelope)
  }
  const { orderStatus, trade_state, alipay_trade_query_response } = recordOf(envelope)
  // The answer's own message is about the question: it can say that all went well when the payment has failed.
  const text = results[orderStatus ?? trade_state ?? alipay_trade_query_response?.trade_status ?? '']
  return text ? { isPaid: text === paid, text } : undefined
}
