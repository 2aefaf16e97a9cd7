import { sum } from '../company/catalogue'
import type { Order, PaymentKind } from '../orders/order'
import { records, refuse, type Session, type World } from '../world'
import { earlierArtOrders } from './seeds'
import type { ArtOrder } from './order'

// The orders of art paint, and how their payments move them on.

/** The newest first. */
export const artOrders = records(earlierArtOrders)

export const findArtOrder = (world: World, number?: string) =>
  artOrders(world).find(one => one.number === number) ?? refuse('效果订单不存在！')

/** The order to which a payment belongs. */
export const orderPaidBy = (world: World, orderNumber?: string) =>
  artOrders(world).find(({ payments }) => payments.some(one => one.orderNumber === orderNumber)) ??
  refuse('效果订单不存在！')

export const hasEnded = ({ status }: ArtOrder) => ['COMPLETED', 'FINISHED', 'CANCELED'].includes(status)

/** Whoever sells an order may change it, and the art-paint centre unless the seller does all of the work's paper. */
export function mayChange(order: ArtOrder, { userId, identityType }: Session) {
  const isSeller = order.creator.userId === userId && order.creator.identityType === identityType
  const isCentre = identityType === 8 && !order.sellerDispatch
  return isSeller || isCentre ? order : refuse('无权操作此效果订单！')
}

// Payments

export const isPaid = ({ status }: Order) => status === 'FINISHED'

export const paidFor = ({ payments }: ArtOrder, ...kinds: PaymentKind[]) =>
  sum(payments.filter(one => isPaid(one) && kinds.includes(one.artPayment!.kind)).map(({ total }) => total))

/** A payment that waits for finance or the boss. */
export const leftPayment = ({ payments }: ArtOrder) =>
  payments.findLast(({ artPayment, status }) => artPayment?.leftTo && status === 'UNPAID')

/** The payment that can be made now. */
export function stepOf({ status, payments }: ArtOrder): PaymentKind | undefined {
  if (payments.every(one => !isPaid(one))) return 'DEPOSIT_ORDER'
  if (status === 'PENDING_INSPECTION_COMPLETED') return 'FIRST_ORDER'
  return status === 'COMPLETED' ? 'TAIL_ORDER' : undefined
}

/** The work goes on once its step is paid. */
export function goOnPaid(world: World, { artPayment }: Order) {
  if (!artPayment) return
  const order = findArtOrder(world, artPayment.fwOrderNo)
  if (artPayment.kind === 'FIRST_ORDER') order.status = 'NOT_CONSTRUCTION'
  if (artPayment.kind === 'TAIL_ORDER') order.status = 'FINISHED'
  beginInspection(order)
}

/** Where the customer manager inspects the walls himself nobody is sent: all that it takes is a day. */
export function beginInspection(order: ArtOrder) {
  const isPlaced = order.payments.some(isPaid)
  if (order.sellerDispatch && order.baseInspectTime && isPlaced && order.status === 'DISTRIBUTION')
    order.status = 'PENDING_INSPECTION'
}

/** Without its deposit there is no order. */
export function endUnpaid(world: World, { artPayment }: Order) {
  if (artPayment?.kind !== 'DEPOSIT_ORDER') return
  const order = findArtOrder(world, artPayment.fwOrderNo)
  order.status = 'CANCELED'
  order.canceledAt ??= world.now().getTime()
}
