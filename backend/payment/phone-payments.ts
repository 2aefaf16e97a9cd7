import { notify } from '../outbox'
import { records, refuse, type Area, type World } from '../world'

// Payments through WeChat's and Alipay's apps on the phone. An area prepares one for the app and says what follows once
// the user has paid; the channel reports that by itself.

const prepared = records(() => new Map<string, () => void>())

function prepare(world: World, paid: () => void) {
  const number = `pay${world.nextId()}`
  prepared(world).set(number, paid)
  return number
}

/** The content of `/app/wechatpay/…`. */
export const wechatOrder = (world: World, paid: () => void) => ({
  appid: 'wx0000000000000000',
  partnerid: '1000000000',
  prepayid: prepare(world, paid),
  noncestr: 'example',
  timestamp: String(Math.trunc(world.now().getTime() / 1000)),
  sign: 'example',
})

/** The content of `/app/alipay/…`. */
export const alipayOrder = (world: World, paid: () => void) =>
  `app_id=example&out_trade_no=${prepare(world, paid)}`

export const services: Area = server =>
  server.route('/phone-payments/paid', { fields: ['number'], open: true }, ({ world, fields }) => {
    const paid = prepared(world).get(fields.number!) ?? refuse('没有这笔支付')
    prepared(world).delete(fields.number!)
    paid()
    notify(world, `手机支付 ${fields.number} 已完成`)
  })
