import { Refusal } from '@/core/server/exchange'
import type { PayRow } from '@/payment/rows'
import { readJson } from '@/platform/json'
import { askBackEnd } from '../back-end'
import { isBrowserOf } from '../browser'
import { webSettings } from '../settings'
import { payLinkFields, type PayLink, type PayableOrder } from './order'
import { weChatPayerId, type WeChatPayment } from './wechat'

export type PayWay = 'WX' | 'ALI'

const ways: PayRow<PayWay>[] = [
  { way: 'WX', label: '微信支付', icon: 'wechat-pay' },
  { way: 'ALI', label: '支付宝支付', icon: 'alipay' },
]

/** Returns the ways to pay. In WeChat's browser, this is only WeChat, and in Alipay's browser only Alipay. */
export function offeredPayWays() {
  const [isWeChat, isAlipay] = [isBrowserOf('micromessenger'), isBrowserOf('alipayclient')]
  if (isWeChat === isAlipay) return ways
  return ways.filter(({ way }) => way === (isWeChat ? 'WX' : 'ALI'))
}

export const unpreparedText = '支付异常，请关闭弹窗，刷新订单重试！'

/**
 * The fields of a payment directly through WeChat, without the processor. `result_code` tells whether WeChat has
 * accepted it.
 */
export type DirectPayment = WeChatPayment & { result_code?: string; err_code_des?: string }

/**
 * Asks the back-end to prepare the payment of an order, and returns what WeChat needs to ask the payer. Throws if that
 * fails, and always for Alipay, which web pages can't use.
 */
export async function preparePayment(link: PayLink, { amountPayable }: PayableOrder, way: PayWay) {
  const amount = amountPayable || undefined
  const fields = {
    ...payLinkFields(link),
    ...(way === 'WX' ? { openid: weChatPayerId(), amountPayable: amount } : { payableAmount: amount }),
  }
  const prepare = webSettings.isPayMethodWithTL ? prepareAtProcessor : prepareDirectly
  return (await prepare(way, fields)) ?? refuse('不支持当前方式支付哦！')
}

/** The answer of the processor. `payInfo` is the payment for WeChat, as JSON. */
export interface ProcessorPayment {
  payInfo?: string
}

async function prepareAtProcessor(way: PayWay, fields: object) {
  const payMethod = way === 'WX' ? 'WXJS' : ''
  const answer = await askBackEnd<string>('/app/tonglianPay/order/pay', { ...fields, payMethod }, 'test')
  const { payInfo } = readJson<ProcessorPayment>(answer) ?? {}
  if (payInfo && way === 'ALI') return undefined
  return readJson<WeChatPayment>(payInfo) ?? refuse('支付异常，刷新订单重试！')
}

async function prepareDirectly(way: PayWay, fields: object) {
  if (way === 'ALI') {
    await askBackEnd('/app/alipay/order/pay', fields, 'test')
    return undefined
  }
  const payment = await askBackEnd<DirectPayment>('/app/wechatpay/order/pay', fields, 'test')
  if (payment.result_code === 'FAIL') refuse(payment.err_code_des || unpreparedText)
  return payment.result_code ? payment : refuse(unpreparedText)
}

function refuse(message: string): never {
  throw new Refusal({ code: 0, message })
}
