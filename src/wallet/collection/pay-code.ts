import { isThroughAllinpay } from '@/core/money/online-payment'
import { Refusal, postAllowingRefusal, readWithFreshToken, type Envelope } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { me } from '@/core/user'
import { readJson } from '@/platform/json'
import { pageAddressOnCurrentServer } from '@/popups/sharing'

// Another person pays by scanning a code on this phone. The phone only learns whether the payment has succeeded by
// asking the server.

export const codeKinds = {
  WXQRCODE: { app: '微信', icon: 'wechat-pay', processor: 'wechatpay', hours: 1 },
  ZFBQRCODE: { app: '支付宝', icon: 'alipay', processor: 'alipay', hours: 1 },
  /** Opens Allinpay's payment page, which takes payments from both apps. */
  H5_CASHIER_VSP_ORG: { app: '微信/支付宝', icon: '', processor: 'tonglianPay', hours: 24 },
} as const

export type CodeKind = keyof typeof codeKinds

/**
 * Returns the kinds of codes that the app offers. The code of Allinpay works in both payment apps; without Allinpay,
 * each app needs its own code.
 */
export const offeredCodeKinds = (): CodeKind[] =>
  isThroughAllinpay() ? ['H5_CASHIER_VSP_ORG'] : ['ZFBQRCODE', 'WXQRCODE']

export interface PayCode {
  kind: CodeKind
  /** The number of the payment. The server needs it to tell how the payment has ended. */
  orderNumber: string
  /** The content of the code: a link, or a text for the payment app. */
  text: string
}

/** A payment by code. The app asks the server about it until the end is known. */
export interface CodePayment extends Pick<PayCode, 'kind' | 'orderNumber'> {
  /** When the code expires. After this time, the server may not know the payment any more. */
  endsAt?: number
}

/** Something that another person pays by scanning a code. */
export interface Charge {
  /** Tells the codes of this charge from the codes of others, even after a restart of the app. */
  owner: string
  createCode: (kind: CodeKind) => Promise<PayCode>
  /**
   * The payer's name and the amount. Set if the same person may pay several times: after a payment, the app asks the
   * seller before it creates another code. If missing, one payment settles the charge.
   */
  again?: { payer: string; amount: string }
}

/** What the server sends about a payment. Allinpay, WeChat and Alipay have different fields. */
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

/** Some payment channels send the record as JSON text. */
const parseChannelRecord = ({ content }: Envelope) =>
  ((typeof content === 'string' ? readJson(content) : content) ?? {}) as ChannelRecord

export const processorForCode = (kind: CodeKind) =>
  isThroughAllinpay() ? 'tonglianPay' : codeKinds[kind].processor

/**
 * Creates a payment with a code. `path` ("/recharge/pay") and `fields` tell what is paid. The first person who scans
 * the code can pay.
 */
export async function createPayCode(path: string, kind: CodeKind, fields: object): Promise<PayCode> {
  const request = { ...fields, payMethod: kind }
  const { envelope } = await postAllowingRefusal(`/app/${processorForCode(kind)}${path}`, request)
  return parsePayCode(kind, envelope)
}

interface Reading {
  /** The kind of code that the server was asked for, if it isn't `kind`. */
  payMethod?: CodeKind
  /** What the user reads if the server gives no reason. */
  fallback?: string
}

/** Throws if the answer has no code. */
export function parsePayCode(
  kind: CodeKind,
  envelope: Envelope,
  { payMethod = kind, fallback }: Reading = {},
): PayCode {
  const record = parseChannelRecord(envelope)
  const alipay = record.alipay_trade_precreate_response
  const orderNumber = record.bizOrderNo || record.outTradeNo || alipay?.out_trade_no
  const link = payMethod === 'H5_CASHIER_VSP_ORG' && orderNumber && payLink(orderNumber)
  const given = record.payInfo || record.codeUrl || alipay?.qr_code
  // A code for both payment apps always contains the link to the payment page.
  const text = kind === payMethod ? link || given : given || link
  if (envelope.code === 0 && orderNumber && text) return { kind, orderNumber, text }
  // If the server sends no code but reports a success, hide its message: the user must not read about a success.
  const reason = envelope.code === 0 ? undefined : envelope.message
  throw new Refusal({ ...envelope, message: reason || alipay?.msg || fallback })
}

const payLink = (orderNumber: string) =>
  `${pageAddressOnCurrentServer(settings.paymentPageUrl)}?bizOrderNo=${encodeURIComponent(orderNumber)}`

/** How a payment has ended, with the text that the user reads. */
export interface PaymentResult {
  isPaid: boolean
  text: string
}

const paid = '支付成功'

/** The states in which a payment has ended. In all other states, also unknown ones, the payer can still pay. */
const resultTexts: Partial<Record<string, string>> = {
  // The states of Allinpay. 4: paid. 5: paid, and later refunded. 8: paid, but stopped on the way to the company.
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

/**
 * Asks the server how a payment has ended. Returns nothing while the payer can still pay. Throws if the server doesn't
 * know the payment or doesn't answer.
 */
export async function findPaymentResult({
  kind,
  orderNumber,
  endsAt = Infinity,
}: CodePayment): Promise<PaymentResult | undefined> {
  const path = isThroughAllinpay() ? 'getOrderStatus' : 'orderquery'
  const { envelope } = await readWithFreshToken(() =>
    postAllowingRefusal(`/app/${processorForCode(kind)}/${path}`, { ...me(), outTradeNo: orderNumber }),
  )
  if (envelope.code !== 0) {
    if (Date.now() > endsAt) return { isPaid: false, text: '付款码已失效！' }
    throw new Refusal(envelope)
  }
  const { orderStatus, trade_state, alipay_trade_query_response } = parseChannelRecord(envelope)
  // The message of the answer is about the request: it can report a success although the payment has failed.
  const text = resultTexts[orderStatus ?? trade_state ?? alipay_trade_query_response?.trade_status ?? '']
  return text ? { isPaid: text === paid, text } : undefined
}
