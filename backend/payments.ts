/*
 * Registers the paths on which an order is paid: cash on delivery, a balance, or an online
 * channel. Each path first finds the unpaid order and compares the price that was sent with the
 * order's own. Cash and balance payments mark the order as paid within the request, while online
 * ones hand the channel a callback that does so later.
 */
import { preparePayment, type BalancePayment } from './balances'
import { bankForm } from './bank'
import { findUnpaid, markPaid } from './orders'
import { callerOf } from './people'
import { alipayOrder, wechatOrder } from './phone-payments'
import { refuse, type Area, type Call, type Fields, type World } from './world'

// Everything that pays an order.

/** The order that a payment names, with the right amount. */
function unpaidOrder(world: World, { orderNumber, amountPayable, payableAmount }: Fields) {
  const order = findUnpaid(world, orderNumber)
  // The paths name the price differently, so both fields are read. Cash and balance requests
  // declare neither, and then the comparison is skipped.
  const amount = amountPayable ?? payableAmount
  // Fields may arrive as text, so '99.5' is turned into 99.5 before it is compared with the
  // order's price.
  if (amount !== undefined && Number(amount) !== order.amountPayable) refuse('付款金额错误！')
  return order
}

const payFromBalance = (call: Call) => {
  const { world, fields } = call
  const order = unpaidOrder(world, fields)
  const customer = { customerId: order.customer?.userId }
  const from = fields as BalancePayment
  // `preparePayment` only returns `take`. Calling `take` with the order number gives the payment
  // that `markPaid` records.
  const take = preparePayment(world, callerOf(call), customer, from, order.amountPayable)
  markPaid(world, order, take(order.orderNumber))
}

/** The order is paid once the channel says so. */
function payThrough(
  payType: string,
  prepare: (world: World, paid: () => void, amount: number) => unknown,
  { world, fields }: Call,
) {
  const order = unpaidOrder(world, fields)
  const amount = order.amountPayable
  // The callback keeps the amount from the time of preparation, but reads the clock when the
  // channel calls it, so `time` is when the payment was confirmed.
  return prepare(
    world,
    () => markPaid(world, order, { payType, amount, time: world.now().getTime() }),
    amount,
  )
}

export const main: Area = server => {
  const fields = ['userId', 'identityType', 'orderNumber']

  server.route('/app/order/handle/cashDelivery', { fields }, ({ world, fields }) => {
    const order = unpaidOrder(world, fields)
    if (order.delivery.deliveryType !== 'HOUSE_DELIVERY') refuse('该订单不支持货到付款！')
    // No payment is passed here, unlike on the other paths, because the money is still to be
    // collected.
    markPaid(world, order)
  })

  const balance = [...fields, 'payType', 'advOrderNo?', 'accountType?']
  server.route('/app/order/handle/payCredit', { fields: balance }, payFromBalance)
  server.route('/app/order/handle/payForAnother', { fields: balance }, payFromBalance)

  const online = [...fields, 'amountPayable']
  // `WXAPP` selects WeChat, and any other `payMethod` goes to Alipay.
  server.route('/app/tonglianPay/order/pay', { fields: [...online, 'payMethod'] }, call =>
    call.fields.payMethod === 'WXAPP'
      ? payThrough('WECHAT', wechatOrder, call)
      : payThrough('ALIPAY', alipayOrder, call),
  )
  server.route('/app/wechatpay/order/pay', { fields: online }, call =>
    payThrough('WECHAT', wechatOrder, call),
  )
  const payable = [...fields, 'payableAmount']
  server.route('/app/alipay/order/pay', { fields: payable }, call => payThrough('ALIPAY', alipayOrder, call))
  server.route('/app/unionpay/order/pay/html', { fields: payable }, call =>
    payThrough('UNIONPAY', bankForm, call),
  )
}
