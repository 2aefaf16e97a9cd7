import type { Collected } from '../../src/delivery/job'
import type { PaymentMethod } from '../../src/delivery/receipt/receipt'
import { debtorOf } from '../arrears/accounts'
import { storeIdOf } from '../cart/material-list'
import { yuan } from '../company/catalogue'
import { deliveryNoteStore } from '../company/company'
import { keepUpload } from '../drawings'
import type { Order } from '../orders/order'
import { endRefused, findOrder, markDelivered, orders, pickUpCodeOf } from '../orders/orders'
import { collectionOf, notCollected, settleCollected } from '../orders/owed'
import { finish, findReturn } from '../orders/returns'
import { notify } from '../outbox'
import { openPayment } from '../payment/pay-codes'
import { dayText, isBetween, momentText, pageOf, refuse, type Area, type Call } from '../world'
import { canHandOver, driverOf, isFetched, sellerOf } from './jobs'

// What a delivery man does at the customer's door: each job is done once.

/** The ways to pay him, and how the order's bill names them. */
const methods: Record<string, string> = {
  现金: 'DELIVERY_CASH',
  POS: 'DELIVERY_POS',
  微信: 'DELIVERY_WECHAT',
  支付宝: 'DELIVERY_ALIPAY',
}

function openOrder(call: Call, number?: string) {
  const order = findOrder(call.world, number)
  return canHandOver(order) ? order : refuse('该订单已处理，请刷新后查看！')
}

/** What was typed: the fields of the form have a blank for nothing. */
const amountOf = (text = '') => {
  const amount = Number(text.trim() || 0)
  return amount >= 0 ? yuan(amount) : refuse('金额错误！')
}

/** Checks a receipt. The function that comes back makes it count, with the way in which the customer has paid. */
function readReceipt(call: Call, order: Order, received: number) {
  const { world, fields, files } = call
  const driver = driverOf(call)
  const { pickUpCode, upstairsFee, remarks: remark } = fields
  if (pickUpCode !== pickUpCodeOf(order)) refuse('提货码错误，请向客户核对！')
  if (received > collectionOf(order)) refuse('实收金额不能超过代收金额！')
  const fee = amountOf(upstairsFee)
  const isPartners = storeIdOf(world, order.customer ?? order.creator) === deliveryNoteStore
  if (isPartners && !(files.erp && files[0])) refuse('请上传送货单和材料到场图片！')
  const photos = Object.values(files).map(file => keepUpload(world, file))

  return (paymentMethod: string) => {
    const due = collectionOf(order)
    const missing = yuan(Math.max(0, due - received) + notCollected(order))
    const time = world.now().getTime()
    if (fee) order.costs.upstairsFee = fee
    settleCollected(order)
    if (received) order.payments.push({ payType: methods[paymentMethod]!, amount: received, time })
    order.handover = { driver, time, due, received, paymentMethod, remark, photos }
    // What the staff didn't want collected is owed without a question.
    const state = received < due ? 'PENDING' : 'PASSED'
    if (missing) order.shortfall = { id: world.nextId(), state, missing }
    if (received >= due) markDelivered(order)
  }
}

function confirm(call: Call) {
  const { orderNo, collectionAmount, paymentMethod = '' } = call.fields
  const order = openOrder(call, orderNo)
  const received = amountOf(collectionAmount)
  const method = paymentMethod.trim()
  if ((received || method) && !methods[method]) refuse('请选择付款方式！')
  readReceipt(call, order, received)(method)
}

/** The receipt counts once its code is paid. Whoever pays a second one gets the money back. */
function showCode(call: Call) {
  const { world, fields } = call
  const order = openOrder(call, fields.orderNumber)
  const received = amountOf(fields.amount)
  const handOver = readReceipt(call, order, received)
  return openPayment(call, received, `订单 ${order.orderNumber} 代收款`, channel => {
    if (canHandOver(order)) handOver(channel === 'T_ALIPAY' ? '支付宝' : '微信')
    else notify(world, `订单 ${order.orderNumber} 重复付款，¥${received} 已原路退回`)
  })
}

/** The driver has got money for it. */
type Paid = Order & Required<Pick<Order, 'handover'>>

const reasons = ['商品破损', '商品与订单不符', '送货时间太晚', '客户不需要了', '其他原因']

export const main: Area = server => {
  const person = ['userId', 'identityType']
  const who = ['userID', 'identityType']

  server.route('/app/distributionAgent/list', { fields: [...person, 'cityId'] }, () =>
    Object.keys(methods).map((method): PaymentMethod => ({ method })),
  )

  const receipt = [...person, 'pickUpCode', 'upstairsFee?', 'paymentMethod', 'remarks']
  server.route(
    '/app/orderArrive/confirm',
    { takes: 'upload', fields: [...receipt, 'collectionAmount', 'orderNo'] },
    confirm,
  )
  const code = [...receipt, 'amount', 'orderNumber']
  server.route(
    '/app/tonglianPay/deliverOrder/qrCode/pay',
    { takes: 'upload', fields: [...code, 'payMethod'] },
    showCode,
  )
  for (const processor of ['wechatpay', 'alipay'])
    server.route(`/app/${processor}/deliverOrder/qrCode/pay`, { takes: 'upload', fields: code }, showCode)

  server.route('/app/denyOrder/denyReasons', { fields: person }, () => reasons.map(reason => ({ reason })))
  server.route(
    '/app/returnOrder/refused/order',
    { fields: [...person, 'orderNumber', 'reasonInfo', 'remarksInfo'] },
    call => {
      const { world, fields } = call
      const driver = driverOf(call)
      const order = openOrder(call, fields.orderNumber)
      const { reasonInfo = '', remarksInfo } = fields
      if (!reasons.includes(reasonInfo)) refuse('请选择拒收原因！')
      const reason = [reasonInfo, remarksInfo].filter(Boolean).join('：')
      order.refusal = { driver, time: world.now().getTime(), reason }
      endRefused(world, order)
    },
  )

  // One of its forms also sends a code, a remark and photos.
  const more = ['pickUpCode?', 'collectionAmount?', 'paymentMethod?', 'remarks?']
  server.route('/app/dispatching/pickUp/enter', { fields: [...who, 'returnNumber', ...more] }, call => {
    driverOf(call)
    const one = findReturn(call.world, call.fields.returnNumber)
    if (!isFetched(one)) refuse('该退货单已处理，请刷新后查看！')
    finish(call.world, one)
  })

  server.route('/app/delivery/update/status', { fields: [...who, 'orderNumber', 'description'] }, call => {
    const { world, fields } = call
    driverOf(call)
    const order = findOrder(world, fields.orderNumber)
    const text = fields.description || refuse('请输入物流信息')
    order.news = [...(order.news ?? []), { time: world.now().getTime(), text }]
  })

  server.route(
    '/app/delivery/agencyFund/list',
    { fields: [...person, 'startDate', 'endDate', 'page', 'size'] },
    call => {
      const { world, fields } = call
      const { userId } = driverOf(call)
      const { startDate, endDate } = fields
      const collected = orders(world)
        .filter((order): order is Paid => Boolean(order.handover?.received) && order.status !== 'REJECTED')
        .filter(
          ({ handover: { driver, time } }) =>
            driver.userId === userId && isBetween(dayText(time), startDate, endDate),
        )
        .toSorted((one, other) => other.handover.time - one.handover.time)
        .map((order): Collected => {
          const { orderNumber, handover } = order
          const { customerName, phone } = debtorOf(world, order)
          return {
            orderNumber,
            agencyMoney: handover.due,
            realMoney: handover.received,
            customerName,
            customerPhone: phone,
            ...sellerOf(world, order),
            paymentMethod: handover.paymentMethod,
            createTime: `${momentText(handover.time)}.0`,
          }
        })
      return pageOf(collected, fields, 'pages')
    },
  )
}
