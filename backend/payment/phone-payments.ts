import type { PayMethod } from '../../src/core/money/online-payment'
import type { WeChatPayOrder } from '../../src/platform/payment'
import type { WeChatPayment } from '../../src/web/order/wechat'
import { decide, addToOutbox, type Letter } from '../outbox'
import { records, refuse, type Area, type Call, type World } from '../world'

// Payments through WeChat and Alipay on the phone, in the app or in WeChat's browser. `paid` is called when the payment
// channel reports that the user has paid.

interface PhonePayment {
  /** The channel's report that the user has paid. A tester can also send it from the outbox, as late as needed. */
  notice: Letter
  /** The WeChat id of the only user who can pay. Missing for payments in the app. */
  openid?: string
}

const phonePayments = records(() => new Map<string, PhonePayment>())

function preparePhonePayment(world: World, paid: () => void, openid?: string) {
  const number = `pay${world.nextId()}`
  phonePayments(world).set(number, {
    notice: addToOutbox(world, `手机支付 ${number}`, { 已到账: paid }),
    openid,
  })
  return number
}

const seconds = (world: World) => Math.trunc(world.now().getTime() / 1000)

export const weChatAppPayment = (world: World, paid: () => void): WeChatPayOrder => ({
  appid: 'wx0000000000000000',
  partnerid: '1000000000',
  prepayid: preparePhonePayment(world, paid),
  noncestr: 'example',
  timestamp: String(seconds(world)),
  sign: 'example',
})

/**
 * Returns what WeChat's browser needs to take a payment. The caller must add the signature: each payment channel has
 * another field for it.
 */
export const weChatBrowserPayment = (world: World, paid: () => void, openid = ''): WeChatPayment => ({
  appId: 'wx0000000000000000',
  timeStamp: seconds(world),
  nonceStr: 'example',
  package: `prepay_id=${preparePhonePayment(world, paid, openid || refuse('openid不能为空！'))}`,
  signType: 'RSA',
})

export const alipayAppPayment = (world: World, paid: () => void) =>
  `app_id=example&out_trade_no=${preparePhonePayment(world, paid)}`

export interface PayApp {
  /** The name of the payment channel in the path of a request, if the payment doesn't go through Allinpay. */
  processor: string
  text: string
  /** The code of this app in the records of payments. */
  payType: string
  /** The code of this app in the records of top-ups. `T_` before it stands for a payment through Allinpay. */
  topUpType: string
  /** The field in which a request sends the price of an order. */
  orderAmount: 'amountPayable' | 'payableAmount'
  /** Prepares a payment, and returns what the app needs to open it. */
  order: (world: World, paid: () => void) => unknown
}

export const payApps: Record<PayMethod, PayApp> = {
  WXAPP: {
    processor: 'wechatpay',
    text: '微信',
    payType: 'WECHAT',
    topUpType: 'WE_CHAT',
    orderAmount: 'amountPayable',
    order: weChatAppPayment,
  },
  ZFBAPP: {
    processor: 'alipay',
    text: '支付宝',
    payType: 'ALIPAY',
    topUpType: 'ALIPAY',
    orderAmount: 'payableAmount',
    order: alipayAppPayment,
  },
}

/** The names of online payments, by their code in accounts and requisitions. */
export const onlinePaymentNames = Object.fromEntries(
  Object.values(payApps).flatMap(({ topUpType, text }) => [
    [topUpType, text],
    [`T_${topUpType}`, `${text}(通联)`],
  ]),
)

/** Finds the app in which a payment through Allinpay is made. */
export const findPayApp = ({ payMethod = '' }: Call['fields']): PayApp | undefined =>
  payApps[payMethod as PayMethod]

const payAppOf = (fields: Call['fields']) => findPayApp(fields) ?? refuse('付款方式错误！')

/**
 * Adds the paths on which users pay one kind of document, such as a bill, in an app. The payment goes directly to the
 * app, or through Allinpay. `prepare` checks the request, and returns what happens after the payment.
 */
export function addPaymentPaths(
  server: Parameters<Area>[0],
  document: string,
  fields: { direct: string[]; allinpay: string[] },
  prepare: (call: Call, kinds: { payType: string; topUpType: string }) => () => void,
) {
  for (const app of Object.values(payApps))
    server.route(`/app/${app.processor}/${document}/pay`, { fields: fields.direct }, call => {
      if (call.fields.payMethod && payAppOf(call.fields) !== app) refuse('付款方式错误！')
      return app.order(call.world, prepare(call, app))
    })
  server.route(`/app/tonglianPay/${document}/pay`, { fields: fields.allinpay }, call => {
    const app = payAppOf(call.fields)
    return app.order(call.world, prepare(call, { ...app, topUpType: `T_${app.topUpType}` }))
  })
}

export const services: Area = server =>
  server.route('/phone-payments/paid', { fields: ['number', 'openid?'], open: true }, ({ world, fields }) => {
    const { notice, openid } = phonePayments(world).get(fields.number!) ?? refuse('没有这笔支付')
    if (openid !== fields.openid) refuse('该支付属于其他用户')
    if (!decide(notice, '已到账')) refuse('没有这笔支付')
  })
