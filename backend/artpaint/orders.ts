import { sum } from '../company/catalogue'
import type { Order, PaymentKind } from '../orders/order'
import { records, refuse, type Session, type World } from '../world'
import { exampleArtOrders } from './seeds'
import type { ArtOrder } from './order'

// The art-paint orders, and how payments change their status.

/** The newest first. */
export const artOrders = records(exampleArtOrders)

export const findArtOrder = (world: World, number?: string) =>
  artOrders(world).find(one => one.number === number) ?? refuse('效果订单不存在！')

/** `orderNumber` is the number of the payment. */
export const artOrderOfPayment = (world: World, orderNumber?: string) =>
  artOrders(world).find(({ payments }) => payments.some(one => one.orderNumber === orderNumber)) ??
  refuse('效果订单不存在！')

export const hasEnded = ({ status }: ArtOrder) => ['COMPLETED', 'FINISHED', 'CANCELED'].includes(status)

/**
 * Returns the order if the user may change it, and refuses the request of anyone else. The creator always may. The
 * delivery centre may, unless the seller does its tasks.
 */
export function mustBeEditable(order: ArtOrder, { userId, identityType }: Session) {
  const isSeller = order.creator.userId === userId && order.creator.identityType === identityType
  const isCentre = identityType === 8 && !order.sellerDispatch
  return isSeller || isCentre ? order : refuse('无权操作此效果订单！')
}

// Payments

export const isPaid = ({ status }: Order) => status === 'FINISHED'

export const amountPaidFor = ({ payments }: ArtOrder, ...kinds: PaymentKind[]) =>
  sum(payments.filter(one => isPaid(one) && kinds.includes(one.artPayment!.kind)).map(({ total }) => total))

/** Returns the unpaid payment that was left to finance or to the store's boss. */
export const findPaymentLeftToOthers = ({ payments }: ArtOrder) =>
  payments.findLast(({ artPayment, status }) => artPayment?.leftTo && status === 'UNPAID')

/**
 * Returns which payment can be made now: the deposit, the first or the last payment. Undefined if the work has to go on
 * first.
 */
export function nextPaymentKind({ status, payments }: ArtOrder): PaymentKind | undefined {
  if (payments.every(one => !isPaid(one))) return 'DEPOSIT_ORDER'
  if (status === 'PENDING_INSPECTION_COMPLETED') return 'FIRST_ORDER'
  return status === 'COMPLETED' ? 'TAIL_ORDER' : undefined
}

/** Changes the status of an art-paint order after one of its payments. */
export function continueAfterPayment(world: World, { artPayment }: Order) {
  if (!artPayment) return
  const order = findArtOrder(world, artPayment.fwOrderNo)
  if (artPayment.kind === 'FIRST_ORDER') order.status = 'NOT_CONSTRUCTION'
  if (artPayment.kind === 'TAIL_ORDER') order.status = 'FINISHED'
  beginSellerInspection(order)
}

/**
 * Starts an inspection by the customer manager once the deposit is paid and a date is set. For other orders, a worker
 * must be sent first.
 */
export function beginSellerInspection(order: ArtOrder) {
  const isPlaced = order.payments.some(isPaid)
  if (order.sellerDispatch && order.baseInspectTime && isPlaced && order.status === 'DISTRIBUTION')
    order.status = 'PENDING_INSPECTION'
}

/** Cancels an art-paint order if the cancelled payment is its deposit. */
export function cancelWithDeposit(world: World, { artPayment }: Order) {
  if (artPayment?.kind !== 'DEPOSIT_ORDER') return
  const order = findArtOrder(world, artPayment.fwOrderNo)
  order.status = 'CANCELED'
  order.canceledAt ??= world.now().getTime()
}
