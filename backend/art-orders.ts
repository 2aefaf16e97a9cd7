import type {
  ArtOrderStatus,
  ArtPaintOrder,
  ArtRequisition,
  DispatchRecord,
  OrderLine,
  OrderPayment,
  Surcharge,
} from '../src/artpaint/order'
import { earlierArtOrders } from './art-seeds'
import { sum } from './catalogue'
import type { ClockIn } from './clock-in-seeds'
import type { Order } from './orders'
import { records, refuse, type Session, type World } from './world'

// Orders of art paint: the work on the walls, from the deposit to the last repair. Every payment is an order of its own
// in the lists of orders.

export interface ArtOrder extends Pick<
  ArtPaintOrder,
  | 'baseInspectTime'
  | 'constructTime'
  | 'decoration'
  | 'orderPhotos'
  | 'recommender'
  | 'recommenderPhone'
  | 'remark'
  | 'designerName'
  | 'designerPhone'
  | 'assistEmpId'
  | 'assistEmpName'
  | 'assistEmpPhone'
  | 'assistStoreId'
  | 'assistStoreName'
> {
  number: string
  status: ArtOrderStatus
  /** The customer manager does what else the dispatch and the delivery centre do. */
  sellerDispatch: boolean
  /** Milliseconds. */
  placedAt: number
  canceledAt?: number
  creator: Session
  customer: Session
  storeId: number
  site: Order['delivery']
  /** The designer's rebate, as a part of 1. */
  tessaryMoney?: string
  rebateType?: string
  lines: OrderLine[]
  surcharges: Surcharge[]
  /** The newest first. */
  records: DispatchRecord[]
  /** What was filed at the site, the newest first. */
  clockIns: ClockIn[]
  /** The oldest first. */
  payments: Order[]
  couponIds: number[]
  /** To whom it was handed over; else all dispatchers have it. */
  dispatchers?: number[]
  requisitions?: ArtRequisition[]
  /** Everybody who finds it in the schedule may read it. */
  isOpenToAll?: boolean
  /** The effects are designed before they are sold. */
  designStatus?: DesignStatus
}

export type DesignStatus = 'NOT_HANDLE' | 'SEND_FINISH' | 'CANCEL'

export type PaymentKind = OrderPayment['fwPayType']

/** What an order in the lists pays for. */
export interface ArtPayment {
  fwOrderNo: string
  kind: PaymentKind
  /** Finance or the boss of the store pays it, whenever that is. */
  leftTo?: 'FINANCE' | 'ONLINE'
  /** What has to be paid of it at least. */
  least?: number
  /** What the customer manager says of the money: when it arrived, with pictures joined by commas. */
  transferTime?: string
  voucherPicture?: string
}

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
