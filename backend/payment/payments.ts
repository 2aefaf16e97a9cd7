import type { DirectPayment, ProcessorPayment } from '../../src/web/order/payment'
import type { WeChatPayment } from '../../src/web/order/wechat'
import { checkBossAmount } from '../artpaint/receipts'
import { preparePaymentFromBalance, type BalancePayment } from '../wallet/balances'
import { findUnpaidOrder, markPaid } from '../orders/orders'
import { callerOf } from '../company/people'
import { refuse, type Area, type Call, type World } from '../world'
import { bankForm } from './bank'
import { weChatBrowserPayment, payApps, type PayApp } from './phone-payments'

// The payments of orders.

/**
 * Finds the order that a request pays, and checks the amount. If the boss of a store pays for art paint, the boss
 * chooses the amount within limits.
 */
function findOrderToPay(call: Call) {
  const { orderNumber, amountPayable, payableAmount, payAmount } = call.fields
  const order = findUnpaidOrder(call.world, orderNumber)
  const asked = amountPayable ?? payableAmount ?? payAmount
  if (order.artPayment?.leftTo) return { order, amount: checkBossAmount(call, Number(asked)) }
  const amount = order.amountPayable
  if (asked !== undefined && Number(asked) !== amount) refuse('付款金额错误！')
  return { order, amount }
}

const payFromBalance = (call: Call) => {
  const { world, fields } = call
  const { order, amount } = findOrderToPay(call)
  const customer = { customerId: order.customer?.userId }
  const from = fields as BalancePayment
  const take = preparePaymentFromBalance(world, callerOf(call), customer, from, amount)
  markPaid(world, order, take(order.orderNumber))
}

/** Prepares an online payment. The order is paid once the payment channel confirms it. */
function payOnline<Prepared>(
  payType: string,
  prepare: (world: World, paid: () => void, amount: number) => Prepared,
  call: Call,
) {
  const { world } = call
  const { order, amount } = findOrderToPay(call)
  return prepare(
    world,
    () => {
      // Two people may have prepared a payment for this order. Only the first payment counts.
      const unpaid = findUnpaidOrder(world, order.orderNumber)
      markPaid(world, unpaid, { payType, amount, time: world.now().getTime() })
    },
    amount,
  )
}

const payIn = (app: PayApp) => (call: Call) => payOnline(app.payType, app.order, call)

const payInWeChatBrowser = (call: Call) =>
  payOnline('WECHAT', (world, paid) => weChatBrowserPayment(world, paid, call.fields.openid), call)

export const main: Area = server => {
  const fields = ['userId', 'identityType', 'orderNumber']

  server.route('/app/order/handle/cashDelivery', { fields }, call => {
    const { order } = findOrderToPay(call)
    if (order.delivery.deliveryType !== 'HOUSE_DELIVERY') refuse('该订单不支持货到付款！')
    markPaid(call.world, order)
  })

  const balance = [...fields, 'payType', 'advOrderNo?', 'accountType?', 'payAmount?']
  server.route('/app/order/handle/payCredit', { fields: balance }, payFromBalance)
  server.route('/app/order/handle/payForAnother', { fields: balance }, payFromBalance)

  const online = [...fields, 'amountPayable']
  // Web pages leave the amount out if they don't know it.
  const inBrowser = [...fields, 'openid', 'amountPayable?']
  // Web pages get JSON in a text, and in it `payInfo` as another JSON text.
  const text = (payInfo: string) => JSON.stringify({ payInfo } satisfies ProcessorPayment)
  const ofProcessor: Record<string, { sent: string[]; pay: (call: Call) => unknown }> = {
    ...Object.fromEntries(
      Object.entries(payApps).map(([name, app]) => [name, { sent: online, pay: payIn(app) }]),
    ),
    WXJS: {
      sent: inBrowser,
      pay: call =>
        text(JSON.stringify({ ...payInWeChatBrowser(call), paySign: 'example' } satisfies WeChatPayment)),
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
          ? ({ result_code: 'SUCCESS', ...payInWeChatBrowser(call), sign: 'example' } satisfies DirectPayment)
          : payIn(app)(call),
    )
  }
  server.route('/app/unionpay/order/pay/html', { fields: [...fields, 'payableAmount'] }, call =>
    payOnline('UNIONPAY', bankForm, call),
  )
}
