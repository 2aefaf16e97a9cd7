import { cancelOrder } from '../orders/orders'
import { refuse, type Area, type Call } from '../world'
import {
  beginSellerInspection,
  findArtOrder,
  hasEnded,
  isPaid,
  mustBeEditable,
  artOrderOfPayment,
  amountPaidFor,
} from './orders'
import { addArtPayment } from './payments'

// Cancels art-paint orders, and changes their dates and contract photos.

/**
 * Cancels an order. Its payments are refunded if the walls have not been inspected yet. Otherwise staff of the company
 * decide about the refund.
 */
function cancelArtOrder(call: Call) {
  const { world, fields } = call
  const order = mustBeEditable(findArtOrder(world, fields.orderNumber), call.session)
  if (hasEnded(order)) refuse('当前订单状态不能取消！')
  const isInspected = order.records.some(({ fwDispatchType }) => fwDispatchType === 'BASIC_INSPECTION')
  order.status = 'CANCELED'
  order.canceledAt = world.now().getTime()
  for (const payment of order.payments) {
    const goesBack = payment.status === 'FINISHED' && !isInspected && !payment.artPayment?.leftTo
    if (payment.status === 'UNPAID' || goesBack) cancelOrder(world, payment)
  }
  // Deposits that finance or the store's boss has received aren't refunded automatically. A payment with a negative
  // amount asks them for the refund.
  const received = amountPaidFor(order, 'DEPOSIT_ORDER')
  const { leftTo = 'FINANCE' } = order.payments.find(isPaid)?.artPayment ?? {}
  if (!isInspected && received > 0)
    addArtPayment(call, order, { kind: 'CANCEL_ORDER', money: -received, leftTo })
}

function changeDates(call: Call) {
  const { world, fields } = call
  const { baseInspectTime = '', constructTime = '' } = fields
  if (baseInspectTime && constructTime && baseInspectTime > constructTime)
    refuse('客户期望施工日期必须大于客户期望基检日期，请重新选择！')
  const order = mustBeEditable(findArtOrder(world, fields.fwOrderNo), call.session)
  Object.assign(order, { baseInspectTime, constructTime })
  beginSellerInspection(order)
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  server.route('/app/artLacquer/cancel/artPaintOrder', { fields: [...who, 'orderNumber'] }, cancelArtOrder)
  server.route(
    '/app/artLacquer/submitArtOrderTimeInfo',
    { fields: [...who, 'fwOrderNo', 'baseInspectTime', 'constructTime'] },
    changeDates,
  )

  server.route('/app/order/submitOrderPhotos', { fields: [...who, 'orderNumber', 'orderPhotos'] }, call => {
    const order = mustBeEditable(artOrderOfPayment(call.world, call.fields.orderNumber), call.session)
    if (call.fields.orderPhotos!.split(',').length > 4) refuse('合同图片最多上传4张！')
    order.orderPhotos = call.fields.orderPhotos
  })
}
