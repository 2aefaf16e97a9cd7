/*
 * Lets a driver hand over an order, take payment for it, record a refusal, pick up a return and
 * add delivery news. A handover has two steps: `prepareHandover` checks the entries, and the
 * function that it returns changes the order. With cash the second step follows at once; with a
 * payment code it waits until the customer has paid. `findOpenOrder` guards handovers and
 * refusals, so a finished job can't be completed again. The last route lists what the driver has
 * collected, from the `handover` that the second step stores.
 */
import type { CollectedPayment } from '../../src/delivery/job'
import type { PaymentMethod } from '../../src/delivery/receipt/receipt'
import { debtorOf } from '../arrears/accounts'
import { storeIdOf } from '../cart/material-list'
import { yuan } from '../company/catalogue'
import { deliveryNoteStore } from '../company/company'
import { saveUploadedPicture } from '../drawings'
import type { Order } from '../orders/order'
import { endRefusedOrder, findOrder, markDelivered, orders, pickUpCodeOf } from '../orders/orders'
import { amountToCollect, leftAfterCollection, repayLimitsOnCollection } from '../orders/owed'
import { finishReturn, findReturn } from '../orders/returns'
import { addToOutbox } from '../outbox'
import { startCodePayment } from '../payment/pay-codes'
import { dayText, isBetween, momentText, pageOf, refuse, type Area, type Call } from '../world'
import { canHandOver, mustBeDriver, isAwaitingPickup, orderSellerFields } from './jobs'

// Completes the driver's jobs at the customer's door. Each job can be completed only once.

/** The ways to pay the driver, and their codes on the order's bill. */
const payTypesByMethod: Record<string, string> = {
  现金: 'DELIVERY_CASH',
  POS: 'DELIVERY_POS',
  微信: 'DELIVERY_WECHAT',
  支付宝: 'DELIVERY_ALIPAY',
}

/**
 * `refuse` doesn't return, so callers get an order that can still be handed over.
 */
function findOpenOrder(call: Call, number?: string) {
  const order = findOrder(call.world, number)
  return canHandOver(order) ? order : refuse('该订单已处理，请刷新后查看！')
}

/** Returns an amount that the driver has entered. The app sends a blank for an empty field. */
const enteredAmount = (text = '') => {
  // A blank becomes 0. Text such as 'abc' becomes NaN, which fails the comparison just as a
  // negative number does, so both are refused.
  const amount = Number(text.trim() || 0)
  return amount >= 0 ? yuan(amount) : refuse('金额错误！')
}

/**
 * Checks what the driver has entered. Returns a function that completes the handover with the way in which the customer
 * has paid.
 */
function prepareHandover(call: Call, order: Order, received: number) {
  // Nothing in the order changes before the returned function runs. A code that is never paid thus
  // leaves the order open.
  const { world, fields, files } = call
  const driver = mustBeDriver(call)
  const { pickUpCode, upstairsFee, remarks: remark } = fields
  if (pickUpCode !== pickUpCodeOf(order)) refuse('提货码错误，请向客户核对！')
  if (received > amountToCollect(order)) refuse('实收金额不能超过代收金额！')
  const fee = enteredAmount(upstairsFee)
  // An order without a customer counts for the store of the person who created it.
  const isPartners = storeIdOf(world, order.customer ?? order.creator) === deliveryNoteStore
  if (isPartners && !(files.erp && files[0])) refuse('请上传送货单和材料到场图片！')
  // The photos are saved after the checks, so a refused request stores none. They are saved here
  // because the returned function may run long after the upload.
  const photos = Object.values(files).map(file => saveUploadedPicture(world, file))

  return (paymentMethod: string) => {
    // `due` and `missing` must be worked out before the payment is added below. With 500 due, 400
    // received and 200 left for later, 100 + 200 = 300 is missing.
    const due = amountToCollect(order)
    const missing = yuan(Math.max(0, due - received) + leftAfterCollection(order))
    const time = world.now().getTime()
    if (fee) order.costs.upstairsFee = fee
    repayLimitsOnCollection(order)
    if (received) order.payments.push({ payType: payTypesByMethod[paymentMethod]!, amount: received, time })
    order.handover = { driver, time, due, received, paymentMethod, remark, photos }
    // If the driver got less than the amount to collect, the store must decide about the rest (`PENDING`). What the
    // driver didn't have to collect is a debt of the customer without a decision (`PASSED`).
    const state = received < due ? 'PENDING' : 'PASSED'
    // With 100 due, 100 received and 400 left for later, the shortfall of 400 is PASSED at once
    // and the order is delivered. With only 60 received it is 440 and PENDING, and the order isn't
    // marked as delivered here.
    if (missing) order.shortfall = { id: world.nextId(), state, missing }
    if (received >= due) markDelivered(order)
  }
}

function confirmHandover(call: Call) {
  const { orderNo, collectionAmount, paymentMethod = '' } = call.fields
  const order = findOpenOrder(call, orderNo)
  const received = enteredAmount(collectionAmount)
  const method = paymentMethod.trim()
  // The method may be blank only if nothing was received. A method that isn't in the table is
  // refused even then, so the lookup of `payType` finds a code for each amount.
  if ((received || method) && !payTypesByMethod[method]) refuse('请选择付款方式！')
  prepareHandover(call, order, received)(method)
}

/**
 * Returns a payment code for the customer. The handover is complete when the code is paid; a second payment is
 * refunded.
 */
function createPaymentCode(call: Call) {
  const { world, fields } = call
  const order = findOpenOrder(call, fields.orderNumber)
  const received = enteredAmount(fields.amount)
  // The checks come before the payment starts, so a wrong pickup code is refused before the
  // customer can pay.
  const handOver = prepareHandover(call, order, received)
  return startCodePayment(call, received, `订单 ${order.orderNumber} 代收款`, channel => {
    // The order is tested again on payment, because several codes can be open for it. The first
    // paid one completes the handover; a later one only leaves a note about the refund in the
    // outbox.
    if (canHandOver(order)) handOver(channel === 'T_ALIPAY' ? '支付宝' : '微信')
    else addToOutbox(world, `订单 ${order.orderNumber} 重复付款，¥${received} 已原路退回`)
  })
}

type HandedOverOrder = Order & Required<Pick<Order, 'handover'>>

const reasons = ['商品破损', '商品与订单不符', '送货时间太晚', '客户不需要了', '其他原因']

export const main: Area = server => {
  const person = ['userId', 'identityType']
  const who = ['userID', 'identityType']

  server.route('/app/distributionAgent/list', { fields: [...person, 'cityId'] }, () =>
    Object.keys(payTypesByMethod).map((method): PaymentMethod => ({ method })),
  )

  const receipt = [...person, 'pickUpCode', 'upstairsFee?', 'paymentMethod', 'remarks']
  server.route(
    '/app/orderArrive/confirm',
    { takes: 'upload', fields: [...receipt, 'collectionAmount', 'orderNo'] },
    confirmHandover,
  )
  const code = [...receipt, 'amount', 'orderNumber']
  server.route(
    '/app/tonglianPay/deliverOrder/qrCode/pay',
    { takes: 'upload', fields: [...code, 'payMethod'] },
    createPaymentCode,
  )
  // These two take the same fields without `payMethod`, which `createPaymentCode` doesn't read.
  for (const processor of ['wechatpay', 'alipay'])
    server.route(
      `/app/${processor}/deliverOrder/qrCode/pay`,
      { takes: 'upload', fields: code },
      createPaymentCode,
    )

  server.route('/app/denyOrder/denyReasons', { fields: person }, () => reasons.map(reason => ({ reason })))
  server.route(
    '/app/returnOrder/refused/order',
    { fields: [...person, 'orderNumber', 'reasonInfo', 'remarksInfo'] },
    call => {
      const { world, fields } = call
      const driver = mustBeDriver(call)
      const order = findOpenOrder(call, fields.orderNumber)
      const { reasonInfo = '', remarksInfo } = fields
      if (!reasons.includes(reasonInfo)) refuse('请选择拒收原因！')
      // Empty parts are dropped, so no colon is left over: 商品破损 without remarks stays as it is,
      // and with the remark 漏水 it becomes 商品破损：漏水.
      const reason = [reasonInfo, remarksInfo].filter(Boolean).join('：')
      order.refusal = { driver, time: world.now().getTime(), reason }
      endRefusedOrder(world, order)
    },
  )

  // The form with photos also sends these fields. The button without a form doesn't.
  const more = ['pickUpCode?', 'collectionAmount?', 'paymentMethod?', 'remarks?']
  server.route('/app/dispatching/pickUp/enter', { fields: [...who, 'returnNumber', ...more] }, call => {
    mustBeDriver(call)
    const one = findReturn(call.world, call.fields.returnNumber)
    // A finished return fails this test, so a second tap on the button can't finish it twice.
    if (!isAwaitingPickup(one)) refuse('该退货单已处理，请刷新后查看！')
    finishReturn(call.world, one)
  })

  server.route('/app/delivery/update/status', { fields: [...who, 'orderNumber', 'description'] }, call => {
    const { world, fields } = call
    mustBeDriver(call)
    const order = findOrder(world, fields.orderNumber)
    const text = fields.description || refuse('请输入物流信息')
    // The first entry starts the list. The order needn't be open for this, unlike for a handover
    // or a refusal.
    order.news = [...(order.news ?? []), { time: world.now().getTime(), text }]
  })

  server.route(
    '/app/delivery/agencyFund/list',
    { fields: [...person, 'startDate', 'endDate', 'page', 'size'] },
    call => {
      const { world, fields } = call
      const { userId } = mustBeDriver(call)
      const { startDate, endDate } = fields
      // Only the driver's own handovers count, and only if money was received. Rejected orders are
      // left out. The first filter also tells the type checker that `handover` exists, which the
      // later steps need. `toSorted` returns a new array with the latest handover first.
      const collected = orders(world)
        .filter(
          (order): order is HandedOverOrder =>
            Boolean(order.handover?.received) && order.status !== 'REJECTED',
        )
        .filter(
          ({ handover: { driver, time } }) =>
            driver.userId === userId && isBetween(dayText(time), startDate, endDate),
        )
        .toSorted((one, other) => other.handover.time - one.handover.time)
        .map((order): CollectedPayment => {
          const { orderNumber, handover } = order
          const { customerName, phone } = debtorOf(world, order)
          return {
            orderNumber,
            agencyMoney: handover.due,
            realMoney: handover.received,
            customerName,
            customerPhone: phone,
            ...orderSellerFields(world, order),
            paymentMethod: handover.paymentMethod,
            createTime: `${momentText(handover.time)}.0`,
          }
        })
      return pageOf(collected, fields, 'pages')
    },
  )
}
