import { cancelOrder } from '../orders/orders'
import { refuse, type Area, type Call } from '../world'
import { beginInspection, findArtOrder, hasEnded, isPaid, mayChange, orderPaidBy, paidFor } from './orders'
import { addPayment } from './payments'

// What else is changed on an art-paint order: its dates and pictures, and its end before the time.

/** Before the inspection all money goes back; later only somebody at the company can decide on it. */
function cancel(call: Call) {
  const { world, fields } = call
  const order = mayChange(findArtOrder(world, fields.orderNumber), call.session)
  if (hasEnded(order)) refuse('当前订单状态不能取消！')
  const isInspected = order.records.some(({ fwDispatchType }) => fwDispatchType === 'BASIC_INSPECTION')
  order.status = 'CANCELED'
  order.canceledAt = world.now().getTime()
  for (const payment of order.payments) {
    const goesBack = payment.status === 'FINISHED' && !isInspected && !payment.artPayment?.leftTo
    if (payment.status === 'UNPAID' || goesBack) cancelOrder(world, payment)
  }
  // What finance or a boss has paid in they also pay back.
  const received = paidFor(order, 'DEPOSIT_ORDER')
  const { leftTo = 'FINANCE' } = order.payments.find(isPaid)?.artPayment ?? {}
  if (!isInspected && received > 0)
    addPayment(call, order, { kind: 'CANCEL_ORDER', money: -received, leftTo })
}

function changeDates(call: Call) {
  const { world, fields } = call
  const { baseInspectTime = '', constructTime = '' } = fields
  if (baseInspectTime && constructTime && baseInspectTime > constructTime)
    refuse('客户期望施工日期必须大于客户期望基检日期，请重新选择！')
  const order = mayChange(findArtOrder(world, fields.fwOrderNo), call.session)
  Object.assign(order, { baseInspectTime, constructTime })
  beginInspection(order)
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  server.route('/app/artLacquer/cancel/artPaintOrder', { fields: [...who, 'orderNumber'] }, cancel)
  server.route(
    '/app/artLacquer/submitArtOrderTimeInfo',
    { fields: [...who, 'fwOrderNo', 'baseInspectTime', 'constructTime'] },
    changeDates,
  )

  server.route('/app/order/submitOrderPhotos', { fields: [...who, 'orderNumber', 'orderPhotos'] }, call => {
    const order = mayChange(orderPaidBy(call.world, call.fields.orderNumber), call.session)
    if (call.fields.orderPhotos!.split(',').length > 4) refuse('合同图片最多上传4张！')
    order.orderPhotos = call.fields.orderPhotos
  })
}
