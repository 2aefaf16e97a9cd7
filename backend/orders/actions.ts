/*
 * Serves the requests that change an order after it was placed: cancelling, confirming receipt,
 * rating, closing an order with nothing to pay, and putting its goods into the cart again. The
 * handlers look the order up, refuse if its state doesn't allow the step, and then change the
 * order object in place. That changed state is what makes a repeated request fail, so the check
 * must come before the change.
 */
import { saveUploadedPicture } from '../drawings'
import { reviews } from '../goods/goods-detail'
import { cartAccount, addCartLine, isStoreStaff } from '../cart/material-list'
import { refuse, serverTimeText, type Area, type Call } from '../world'
import { personContact } from './records'
import { cancelOrder, findOrder, findUnpaidOrder, markPaid, orders } from './orders'
import type { Order } from './order'

// What users do with their orders, besides paying them.

const reasons = ['不想要了', '商品选错了', '地址或时间填错了', '价格不合适', '其他原因']

/** Finds an order that the caller may change: the buyer, the payer, or store staff. Refuses all others. */
export function findOwnOrder({ world, session }: Call, number?: string) {
  // `customer` and `payer` can be missing, hence the `?.`. Store staff pass without being any of
  // the three.
  const order = findOrder(world, number)
  const isOwn = [order.creator, order.customer, order.payer].some(one => one?.userId === session.userId)
  return isOwn || isStoreStaff(session) ? order : refuse('无权操作他人的订单！')
}

/**
 * The status alone isn't enough: an order in `PENDING_RECEIVE` can no longer be cancelled once it
 * has a `handover`.
 */
const canBeCancelled = ({ status, handover }: Order) =>
  ['UNPAID', 'PENDING_SHIPMENT', 'PENDING_RECEIVE'].includes(status) && !handover

/**
 * Returns the later orders of the same contract that can still be cancelled. They must be cancelled before this one.
 */
const laterOrdersOfContract = ({ world }: Call, order: Order) =>
  orders(world).filter(
    later =>
      later.contractNumber &&
      later.contractNumber === order.contractNumber &&
      later.placedAt > order.placedAt &&
      canBeCancelled(later),
  )

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const one = [...who, 'orderNumber']

  server.route('/app/order/verify/timeout', { fields: one }, ({ world, fields }) => {
    // The order that is found isn't used. The call is made only for the check inside
    // `findUnpaidOrder`.
    findUnpaidOrder(world, fields.orderNumber)
  })

  server.route('/app/order/pay/zero/order', { fields: one }, ({ world, fields }) => {
    const order = findUnpaidOrder(world, fields.orderNumber)
    // Only an order with nothing left to pay may pass, because `markPaid` is called here without
    // any payment.
    if (order.amountPayable > 0) refuse('订单还有未付金额！')
    markPaid(world, order)
  })

  server.route('/app/materialList/again/add', { fields: one }, call => {
    // Gifts (`PRESENT`) are left out, so only the other lines return to the cart, each with its
    // ordered quantity.
    const { lines } = findOrder(call.world, call.fields.orderNumber)
    for (const { id, goodsQty, goodsLineType } of lines)
      if (goodsLineType !== 'PRESENT')
        addCartLine(call.world, cartAccount(call), { goodsId: Number(id), qty: goodsQty })
  })

  server.route('/app/cancelOrder/cancelReasons', { fields: who }, () => reasons.map(reason => ({ reason })))

  server.route('/app/returnOrder/checkEngineeringOrderOfCancel', { fields: [...who, 'orderNo'] }, call => {
    const before = laterOrdersOfContract(call, findOrder(call.world, call.fields.orderNo))
    const numbers = before.map(({ orderNumber }) => orderNumber)
    // The numbers go along with the refusal, so the caller learns which orders are in the way. An
    // order without a contract has no later orders here and passes.
    if (numbers.length) refuse('请先取消之后的提货订单！', -1, numbers)
  })

  server.route('/app/returnOrder/cancel/order', { fields: [...one, 'reasonInfo', 'remarksInfo'] }, call => {
    const order = findOwnOrder(call, call.fields.orderNumber)
    if (!canBeCancelled(order)) refuse('该订单不能取消，请刷新后查看！')
    cancelOrder(call.world, order)
  })

  server.route('/app/order/company/confirm/receipt', { fields: [...who, 'orderNo'] }, call => {
    const order = findOwnOrder(call, call.fields.orderNo)
    // A second confirmation is refused too, because the first one has moved the status on to
    // `FINISHED`.
    if (order.status !== 'DELIVERY_FINISHED') refuse('该订单不能确认收货！')
    order.status = 'FINISHED'
  })

  const stars = ['productStar', 'logisticsStar', 'serviceStars'] as const
  server.route('/app/order/evaluation/submit', { fields: [...one, ...stars] }, call => {
    const order = findOwnOrder(call, call.fields.orderNumber)
    if (order.stars) refuse('该订单已评价！')
    // The values are unpacked by position, so the order of names here must match that in `stars`.
    const [productStar, logisticsStar, serviceStars] = stars.map(name => Number(call.fields[name]))
    order.stars = { productStar, logisticsStar, serviceStars }
    order.isEvaluated = true
  })

  server.route(
    '/app/order/evaluation/goods/submit',
    { takes: 'upload', fields: [...one, 'goodsId', 'evaluationContent'] },
    call => {
      const { world, session, fields, files } = call
      // Ids may be numbers or strings, so both sides are converted before they are compared.
      const line = findOwnOrder(call, fields.orderNumber).lines.find(
        ({ id }) => Number(id) === Number(fields.goodsId),
      )
      // One refusal covers goods that aren't in the order and goods already rated.
      if (!line || line.isEvaluation) return refuse('该商品已评价！')
      line.isEvaluation = true
      // New reviews go to the front, which keeps the list with the latest first.
      reviews(world).unshift({
        goodsId: Number(line.id),
        evaluationName: personContact(world, session).name ?? '',
        evaluationTime: serverTimeText(world),
        commentContent: fields.evaluationContent ?? '',
        evaluationPictures: Object.values(files).map(file => saveUploadedPicture(world, file)),
        starLevel: 5,
        isShow: true,
      })
      return undefined
    },
  )
}
