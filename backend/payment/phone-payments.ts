import type { PayMethod } from '../../src/core/money/online-payment'
import type { WeChatOrder } from '../../src/platform/payment'
import type { WeChatPayment } from '../../src/web/order/wechat'
import { decide, notify, type Letter } from '../outbox'
import { records, refuse, type Area, type Call, type World } from '../world'

// Payments through WeChat and Alipay on the phone. An area prepares one for the app, or for a web page in WeChat's browser,
// and says what follows once the user has paid; the channel reports that by itself.

interface Prepared {
  /** The channel reports by itself that it was paid: a tester can have it do so late. */
  notice: Letter
  /** The only one who can pay, by his WeChat. */
  openid?: string
}

const prepared = records(() => new Map<string, Prepared>())

function prepare(world: World, paid: () => void, openid?: string) {
  const number = `pay${world.nextId()}`
  prepared(world).set(number, { notice: notify(world, `手机支付 ${number}`, { 已到账: paid }), openid })
  return number
}

const seconds = (world: World) => Math.trunc(world.now().getTime() / 1000)

export const wechatOrder = (world: World, paid: () => void): WeChatOrder => ({
  appid: 'wx0000000000000000',
  partnerid: '1000000000',
  prepayid: prepare(world, paid),
  noncestr: 'example',
  timestamp: String(seconds(world)),
  sign: 'example',
})

/** What WeChat's browser needs to take a payment; each channel names the signature in its own way. */
export const browserOrder = (world: World, paid: () => void, openid = ''): WeChatPayment => ({
  appId: 'wx0000000000000000',
  timeStamp: seconds(world),
  nonceStr: 'example',
  package: `prepay_id=${prepare(world, paid, openid || refuse('openid不能为空！'))}`,
  signType: 'RSA',
})

export const alipayOrder = (world: World, paid: () => void) =>
  `app_id=example&out_trade_no=${prepare(world, paid)}`

export interface PayApp {
  /** Who is asked for a payment that doesn't pass through Allinpay. */
  processor: string
  text: string
  /** What the records of a payment call it, and those of a top-up, where Allinpay's begin with "T_". */
  payType: string
  topUpType: string
  /** In this field it reads what an order costs. */
  orderAmount: 'amountPayable' | 'payableAmount'
  /** What the app needs to take the payment. */
  order: (world: World, paid: () => void) => unknown
}

export const payApps: Record<PayMethod, PayApp> = {
  WXAPP: {
    processor: 'wechatpay',
    text: '微信',
    payType: 'WECHAT',
    topUpType: 'WE_CHAT',
    orderAmount: 'amountPayable',
    order: wechatOrder,
  },
  ZFBAPP: {
    processor: 'alipay',
    text: '支付宝',
    payType: 'ALIPAY',
    topUpType: 'ALIPAY',
    orderAmount: 'payableAmount',
    order: alipayOrder,
  },
}

/** The kinds of payment as accounts and requisitions have them, each with its name. */
export const onlineKinds = Object.fromEntries(
  Object.values(payApps).flatMap(({ topUpType, text }) => [
    [topUpType, text],
    [`T_${topUpType}`, `${text}(通联)`],
  ]),
)

/** The app in which a payment through Allinpay is to be made. */
export const findApp = ({ payMethod = '' }: Call['fields']): PayApp | undefined =>
  payApps[payMethod as PayMethod]

const appOf = (fields: Call['fields']) => findApp(fields) ?? refuse('付款方式错误！')

/**
 * Lets one kind of document be paid in an app: asked directly, or through Allinpay, which is told in which. `prepare` gives
 * what follows once the user has paid.
 */
export function takePayments(
  server: Parameters<Area>[0],
  document: string,
  fields: { direct: string[]; allinpay: string[] },
  prepare: (call: Call, kinds: { payType: string; topUpType: string }) => () => void,
) {
  for (const app of Object.values(payApps))
    server.route(`/app/${app.processor}/${document}/pay`, { fields: fields.direct }, call => {
      if (call.fields.payMethod && appOf(call.fields) !== app) refuse('付款方式错误！')
      return app.order(call.world, prepare(call, app))
    })
  server.route(`/app/tonglianPay/${document}/pay`, { fields: fields.allinpay }, call => {
    const app = appOf(call.fields)
    return app.order(call.world, prepare(call, { ...app, topUpType: `T_${app.topUpType}` }))
  })
}

export const services: Area = server =>
  server.route('/phone-payments/paid', { fields: ['number', 'openid?'], open: true }, ({ world, fields }) => {
    const { notice, openid } = prepared(world).get(fields.number!) ?? refuse('没有这笔支付')
    if (openid !== fields.openid) refuse('该支付属于其他用户')
    if (!decide(notice, '已到账')) refuse('没有这笔支付')
  })
