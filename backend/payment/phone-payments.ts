import type { WeChatOrder } from '../../src/platform/payment'
import type { WeChatPayment } from '../../src/web/order/wechat'
import { decide, notify, type Letter } from '../outbox'
import { records, refuse, type Area, type World } from '../world'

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

/** The content of `/app/wechatpay/…`. */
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

/** The content of `/app/alipay/…`. */
export const alipayOrder = (world: World, paid: () => void) =>
  `app_id=example&out_trade_no=${prepare(world, paid)}`

export const services: Area = server =>
  server.route('/phone-payments/paid', { fields: ['number', 'openid?'], open: true }, ({ world, fields }) => {
    const { notice, openid } = prepared(world).get(fields.number!) ?? refuse('没有这笔支付')
    if (openid !== fields.openid) refuse('该支付属于其他用户')
    if (!decide(notice, '已到账')) refuse('没有这笔支付')
  })
