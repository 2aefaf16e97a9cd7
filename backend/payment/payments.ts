import type { DirectPayment, ProcessorPayment } from '../../src/web/order/payment'
import type { WeChatPayment } from '../../src/web/order/wechat'
import { bossAmount } from '../artpaint/receipts'
import { preparePayment, type BalancePayment } from '../wallet/balances'
import { findUnpaid, markPaid } from '../orders/orders'
import { callerOf } from '../company/people'
import { refuse, type Area, type Call, type World } from '../world'
import { bankForm } from './bank'
import { browserOrder, payApps, type PayApp } from './phone-payments'

// Everything that pays an order.

/** The order that a payment names, with the right amount. A boss chooses what he pays of a step of art paint. */
function unpaidOrder(call: Call) {
  const { orderNumber, amountPayable, payableAmount, payAmount } = call.fields
  const order = findUnpaid(call.world, orderNumber)
  const asked = amountPayable ?? payableAmount ?? payAmount
  if (order.artPayment?.leftTo) return { order, amount: bossAmount(call, Number(asked)) }
  const amount = order.amountPayable
  if (asked !== undefined && Number(asked) !== amount) refuse('付款金额错误！')
  return { order, amount }
}

const payFromBalance = (call: Call) => {
  const { world, fields } = call
  const { order, amount } = unpaidOrder(call)
  const customer = { customerId: order.customer?.userId }
  const from = fields as BalancePayment
  const take = preparePayment(world, callerOf(call), customer, from, amount)
  markPaid(world, order, take(order.orderNumber))
}

/** The order is paid once the channel says so. */
function payThrough<Prepared>(
  payType: string,
  prepare: (world: World, paid: () => void, amount: number) => Prepared,
  call: Call,
) {
  const { world } = call
  const { order, amount } = unpaidOrder(call)
  return prepare(
    world,
    () => {
      // Two people can have prepared a payment; the channel takes one.
      const unpaid = findUnpaid(world, order.orderNumber)
      markPaid(world, unpaid, { payType, amount, time: world.now().getTime() })
    },
    amount,
  )
}

const payIn = (app: PayApp) => (call: Call) => payThrough(app.payType, app.order, call)

/** The same for a web page in WeChat's browser. */
const payInBrowser = (call: Call) =>
  payThrough('WECHAT', (world, paid) => browserOrder(world, paid, call.fields.openid), call)

export const main: Area = server => {
  const fields = ['userId', 'identityType', 'orderNumber']

  server.route('/app/order/handle/cashDelivery', { fields }, call => {
    const { order } = unpaidOrder(call)
    if (order.delivery.deliveryType !== 'HOUSE_DELIVERY') refuse('该订单不支持货到付款！')
    markPaid(call.world, order)
  })

  const balance = [...fields, 'payType', 'advOrderNo?', 'accountType?', 'payAmount?']
  server.route('/app/order/handle/payCredit', { fields: balance }, payFromBalance)
  server.route('/app/order/handle/payForAnother', { fields: balance }, payFromBalance)

  const online = [...fields, 'amountPayable']
  // Web pages leave out an amount that they don't know. For them the processor's answer is a text within a text.
  const inBrowser = [...fields, 'openid', 'amountPayable?']
  const text = (payInfo: string) => JSON.stringify({ payInfo } satisfies ProcessorPayment)
  const ofProcessor: Record<string, { sent: string[]; pay: (call: Call) => unknown }> = {
    ...Object.fromEntries(
      Object.entries(payApps).map(([name, app]) => [name, { sent: online, pay: payIn(app) }]),
    ),
    WXJS: {
      sent: inBrowser,
      pay: call =>
        text(JSON.stringify({ ...payInBrowser(call), paySign: 'example' } satisfies WeChatPayment)),
    },
    '': { sent: [...fields, 'payableAmount?'], pay: call => text(payIn(payApps.ZFBAPP)(call) as string) },
  }
  const wayOf = ({ payMethod = '' }: Call['fields']) => ofProcessor[payMethod] ?? refuse('付款方式错误！')
  server.route(
    '/app/tonglianPay/order/pay',
    { fields: sent => [...wayOf(sent).sent, 'payMethod'], forPages: true },
    call => wayOf(call.fields).pay(call),
  )
  for (const app of Object.values(payApps)) {
    const isInBrowser = (sent: Call['fields']) => app === payApps.WXAPP && 'openid' in sent
    server.route(
      `/app/${app.processor}/order/pay`,
      { fields: sent => (isInBrowser(sent) ? inBrowser : [...fields, app.orderAmount]), forPages: true },
      call =>
        isInBrowser(call.fields)
          ? ({ result_code: 'SUCCESS', ...payInBrowser(call), sign: 'example' } satisfies DirectPayment)
          : payIn(app)(call),
    )
  }
  server.route('/app/unionpay/order/pay/html', { fields: [...fields, 'payableAmount'] }, call =>
    payThrough('UNIONPAY', bankForm, call),
  )
}
