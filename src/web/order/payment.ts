import { Refusal } from '@/core/server/exchange'
import type { PayRow } from '@/payment/rows'
import { readJson } from '@/platform/json'
import { askFor } from '../back-end'
import { isIn } from '../browser'
import { webSettings } from '../settings'
import { orderFields, type OrderLink, type PayableOrder } from './order'
import { payerId, type WeChatPayment } from './wechat'

export type PayWay = 'WX' | 'ALI'

const ways: PayRow<PayWay>[] = [
  { way: 'WX', label: '微信支付', icon: 'wechat-pay' },
  { way: 'ALI', label: '支付宝支付', icon: 'alipay' },
]

/** In the browser of WeChat or Alipay only its own. */
export function payWays() {
  const [isWeChat, isAlipay] = [isIn('micromessenger'), isIn('alipayclient')]
  if (isWeChat === isAlipay) return ways
  return ways.filter(({ way }) => way === (isWeChat ? 'WX' : 'ALI'))
}

export const unprepared = '支付异常，请关闭弹窗，刷新订单重试！'

/** What WeChat has answered the company, where no processor stands between them. */
export type DirectPayment = WeChatPayment & { result_code?: string; err_code_des?: string }

/**
 * Has the back-end prepare the payment of an order, for which WeChat then asks the payer. Throws where none comes of it:
 * a web page can't pay by Alipay yet.
 */
export async function preparePayment(link: OrderLink, { amountPayable }: PayableOrder, way: PayWay) {
  const amount = amountPayable || undefined
  const fields = {
    ...orderFields(link),
    ...(way === 'WX' ? { openid: payerId(), amountPayable: amount } : { payableAmount: amount }),
  }
  const prepare = webSettings.isPayMethodWithTL ? prepareAtProcessor : prepareDirectly
  return (await prepare(way, fields)) ?? refuse('不支持当前方式支付哦！')
}

/** The same from the processor: a text. */
export interface ProcessorPayment {
  payInfo?: string
}

async function prepareAtProcessor(way: PayWay, fields: object) {
  const payMethod = way === 'WX' ? 'WXJS' : ''
  const answer = await askFor<string>('/app/tonglianPay/order/pay', { ...fields, payMethod }, 'test')
  const { payInfo } = readJson<ProcessorPayment>(answer) ?? {}
  if (payInfo && way === 'ALI') return undefined
  return readJson<WeChatPayment>(payInfo) ?? refuse('支付异常，刷新订单重试！')
}

async function prepareDirectly(way: PayWay, fields: object) {
  if (way === 'ALI') {
    await askFor('/app/alipay/order/pay', fields, 'test')
    return undefined
  }
  const payment = await askFor<DirectPayment>('/app/wechatpay/order/pay', fields, 'test')
  if (payment.result_code === 'FAIL') refuse(payment.err_code_des || unprepared)
  return payment.result_code ? payment : refuse(unprepared)
}

function refuse(message: string): never {
  throw new Refusal({ code: 0, message })
}
