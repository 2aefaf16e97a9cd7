/*
 * Starts payments by code, lets them be decided, and reports their state. startCodePayment puts a
 * letter with the possible decisions in the outbox and files the payment under a new number. A
 * decision, made in the outbox or through a link on the cashier's page, changes the state from
 * `open` to `paid` or `failed`. The query routes read that state by the number and translate it
 * for their channel.
 */
import { getContext } from 'hono/context-storage'
import type { ChannelRecord, CodeKind } from '../../src/wallet/collection/pay-code'
import { htmlPage } from '../html-page'
import { decide, addToOutbox, escapeHtml, type Letter } from '../outbox'
import { records, refuse, type Area, type Call } from '../world'

// Payments by code. The customer scans the code and pays at the cashier, or a tester pays in the outbox.

interface CodePayment {
  kind: CodeKind
  state: 'open' | 'paid' | 'failed'
  letter: Letter
}

/** Some payment channels send their answer as a text. */
const asText = (record: ChannelRecord) => JSON.stringify(record)

const codePayments = records(() => new Map<string, CodePayment>())

/**
 * The labels also name the decisions in the outbox and the links at the cashier, while `paid` gets
 * the codes.
 */
const channels = { 微信支付: 'T_WE_CHAT', 支付宝支付: 'T_ALIPAY' } as const
type Channel = (typeof channels)[keyof typeof channels]

/**
 * Starts a payment by code. Returns what the app needs to show the code: each payment channel has its own form. `paid`
 * is called after the payment.
 */
export function startCodePayment(
  call: Call,
  amount: number,
  text: string,
  paid: (channel: Channel, number: string) => void,
) {
  const { world, fields } = call
  // Put this way round, the test refuses NaN as well as zero and negative amounts.
  if (!(amount > 0)) refuse('付款金额必须大于0！')
  const { origin, pathname } = new URL(getContext().req.url)
  // Some requests don't name the way to pay: their path tells it.
  const ofPath = pathname.includes('/wechatpay/') ? 'WXQRCODE' : 'ZFBQRCODE'
  // `payMethod` goes before the path. It isn't checked here: an unknown one, such as `CASH`, is
  // refused when the decisions are built.
  const kind = (fields.payMethod ?? ofPath) as CodeKind
  const number = `QR${world.nextId()}`
  const ways = {
    WXQRCODE: ['微信支付'],
    ZFBQRCODE: ['支付宝支付'],
    H5_CASHIER_VSP_ORG: ['微信支付', '支付宝支付'],
  } as const
  // The decisions change `payment`, which is created further down, because it needs the letter and
  // the letter needs the decisions. None of them may run before that.
  const pay = (way: keyof typeof channels) => () => {
    payment.state = 'paid'
    paid(channels[way], number)
  }
  const decisions = Object.fromEntries((ways[kind] ?? refuse('付款方式错误！')).map(way => [way, pay(way)]))
  const letter = addToOutbox(world, `付款码 ${number}：${text}，¥${amount}`, {
    ...decisions,
    // A refusal changes the state and doesn't call `paid`.
    拒绝支付: () => (payment.state = 'failed'),
  })
  const payment: CodePayment = { kind, state: 'open', letter }
  codePayments(world).set(number, payment)

  const isCashier = kind === 'H5_CASHIER_VSP_ORG'
  const link = `${origin}/servers/services/productPromotion/qdrPay?bizOrderNo=${number}`
  if (pathname.includes('/wechatpay/')) return { codeUrl: link, outTradeNo: number } satisfies ChannelRecord
  // For the cashier, `payInfo` is undefined and JSON.stringify leaves it out. The address of the
  // cashier comes from payBySMS instead.
  if (pathname.includes('/tonglianPay/'))
    return asText({ bizOrderNo: number, payInfo: isCashier ? undefined : link })
  return asText({ alipay_trade_precreate_response: { msg: 'Success', out_trade_no: number, qr_code: link } })
}

/**
 * Three queries share this and put the state in their channel's words: `paid` becomes 4, SUCCESS
 * or TRADE_SUCCESS.
 */
const paymentState = ({ world, fields }: Call) =>
  (codePayments(world).get(fields.outTradeNo!) ?? refuse('付款单不存在！')).state

export const main: Area = server => {
  const fields = ['userId', 'identityType', 'outTradeNo']
  server.route('/app/tonglianPay/getOrderStatus', { fields }, call =>
    asText({ orderStatus: { open: 1, paid: 4, failed: 3 }[paymentState(call)] }),
  )
  server.route('/app/wechatpay/orderquery', { fields }, (call): ChannelRecord => ({
    trade_state: { open: 'NOTPAY', paid: 'SUCCESS', failed: 'PAYERROR' }[paymentState(call)],
  }))
  server.route('/app/alipay/orderquery', { fields }, call => {
    const trade_status = { open: 'WAIT_BUYER_PAY', paid: 'TRADE_SUCCESS', failed: 'TRADE_CLOSED' }[
      paymentState(call)
    ]
    return asText({ alipay_trade_query_response: { trade_status } })
  })

  server.route(
    '/app/tonglianPay/getOrderDetail',
    { fields: ['outTradeNo'], takes: 'query', open: true },
    ({ world, fields }) => ({
      payerId: codePayments(world).has(fields.outTradeNo!) ? 'QDR0000000001' : undefined,
    }),
  )
  server.route(
    '/app/tonglianPay/payBySMS',
    { fields: ['bizUserId', 'bizOrderNo'], open: true },
    ({ world, fields }) => {
      // An unknown number has no state, so this one test refuses it together with payments that
      // are paid or failed.
      if (codePayments(world).get(fields.bizOrderNo!)?.state !== 'open') refuse('付款单不存在或已支付！')
      const { origin } = new URL(getContext().req.url)
      return `${origin}/servers/services/cashier?bizOrderNo=${fields.bizOrderNo}`
    },
  )
}

/** The cashier's page, which opens after a code was scanned. */
export const services: Area = ({ app, world }) =>
  app.get('/cashier', context => {
    const { bizOrderNo = '', way } = context.req.query()
    const letter = codePayments(world).get(bizOrderNo)?.letter
    // The decision comes before the links are read, so the page shows the letter as the decision
    // leaves it. Without `way`, the page only offers the choices.
    if (letter && way) decide(letter, way)
    const links = Object.keys(letter?.decisions ?? {}).map(
      name => `<p><a href="?bizOrderNo=${bizOrderNo}&way=${name}">${name}</a></p>`,
    )
    const style = 'body { text-align: center }'
    return context.html(
      htmlPage('收银台', style, `<p>${escapeHtml(letter?.text ?? '付款单不存在')}</p>${links.join('')}`),
    )
  })
