import type { Context } from 'hono'
import { getContext } from 'hono/context-storage'
import { preparePayment, type BalancePayment } from './balances'
import { htmlPage } from './html-page'
import { findUnpaid, markPaid } from './orders'
import { callerOf } from './people'
import { alipayOrder, wechatOrder } from './phone-payments'
import { records, refuse, type Area, type Call, type Fields, type World } from './world'

// Everything that pays an order.

/** The order that a payment names, with the right amount. */
function unpaidOrder(world: World, { orderNumber, amountPayable, payableAmount }: Fields) {
  const order = findUnpaid(world, orderNumber)
  const amount = amountPayable ?? payableAmount
  if (amount !== undefined && Number(amount) !== order.amountPayable) refuse('付款金额错误！')
  return order
}

const payFromBalance = (call: Call) => {
  const { world, fields } = call
  const order = unpaidOrder(world, fields)
  const customer = { customerId: order.customer?.userId }
  const from = fields as BalancePayment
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
    markPaid(world, order)
  })

  const balance = [...fields, 'payType', 'advOrderNo?', 'accountType?']
  server.route('/app/order/handle/payCredit', { fields: balance }, payFromBalance)
  server.route('/app/order/handle/payForAnother', { fields: balance }, payFromBalance)

  const online = [...fields, 'amountPayable']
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

// The bank

const bankOrders = records(() => new Map<string, { amount: number; paid: () => void }>())

const page = (content: string) =>
  getContext().html(htmlPage('测试银行', 'body { text-align: center }', content))

/** The form that leads to the bank, as its own software makes it. */
function bankForm(world: World, paid: () => void, amount: number) {
  const number = `bank${world.nextId()}`
  bankOrders(world).set(number, { amount, paid })
  const action = new URL('/servers/services/bank/pay', getContext().req.url).href
  return page(`<form action="${action}" method="post"><input type="hidden" name="number" value="${number}"></form>
<script>document.forms[0].submit()</script>`)
}

export const services: Area = ({ app, world }) => {
  const asked = async (context: Context) => {
    const { number } = await context.req.parseBody()
    return { number, order: bankOrders(world).get(String(number)) }
  }
  app.post('/bank/pay', async context => {
    const { number, order } = await asked(context)
    if (!order) return page('<p>订单不存在</p>')
    return page(`<p>应付 ¥${order.amount}</p>
<form action="paid" method="post"><input type="hidden" name="number" value="${String(number)}"><button>确认支付</button></form>`)
  })
  app.post('/bank/paid', async context => {
    const { order } = await asked(context)
    order?.paid()
    return page(`<p>${order ? '支付成功' : '订单不存在'}</p>`)
  })
}
