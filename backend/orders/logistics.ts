import type { Logistics, LogisticsStep } from '../../src/orders/logistics/logistics'
import { findMaterialRequisition } from '../artpaint/requisitions'
import { findDepot } from '../checkout/depots'
import { drawingUrl } from '../drawings'
import { people } from '../company/people'
import { momentText, refuse, type Area, type Call, type World } from '../world'
import type { Order } from './order'
import { findOrder, ordersOf } from './orders'
import { findReturn, returnByNumber, type Return } from './returns'

// The delivery of orders to customers, and the way of returns to the warehouse.

type Event = [time: number, logisticsType: string, describe: string, pictures?: string[]]

const shipped = ['PENDING_RECEIVE', 'DELIVERY_FINISHED', 'FINISHED', 'CLOSED', 'REJECTED']

const hour = 3600_000

/**
 * Returns the steps, the newest first. A tester can move an order on before its usual time, so no step is dated later
 * than `last`.
 */
const toSteps = (events: Event[], last: number): Required<LogisticsStep>[] =>
  events.toReversed().map(([time, logisticsType, describe, pictures = []]) => ({
    describe,
    createTime: momentText(Math.min(last, time)),
    logisticsType,
    pictures,
  }))

function courierOf(world: World): Pick<Logistics, 'deliveryName' | 'deliveryPhone' | 'pictuerUrl'> {
  const { name, mobile } = people(world).find(({ user }) => user.type === 1)!.user
  return { deliveryName: name, deliveryPhone: mobile, pictuerUrl: 'images/courier.png' }
}

/** Finds the delivery of the materials for an art-paint order, in the form of an order's delivery. */
function findRequisitionDelivery(world: World, number?: string): Delivery | undefined {
  const requisition = findMaterialRequisition(world, number)
  if (!requisition) return undefined
  return {
    status: requisitionStates[requisition.status ?? 0],
    placedAt: requisition.shipDate ?? world.now().getTime(),
    delivery: {},
  }
}
const requisitionStates: Partial<Record<number, Order['status']>> = {
  1: 'PENDING_SHIPMENT',
  2: 'FINISHED',
  5: 'PENDING_RECEIVE',
}

/** The part of an order that its delivery needs. */
type Delivery = Pick<Order, 'placedAt' | 'shippedAt' | 'handover' | 'refusal' | 'news'> & {
  status?: Order['status']
  delivery: Pick<Order['delivery'], 'wareHouseNo'>
}

/** Returns the photos that the driver took at the handover. There are none if the customer refused the goods. */
export const doorPhotos = ({ handover, refusal }: Pick<Order, 'handover' | 'refusal'>) =>
  refusal
    ? []
    : (handover?.photos ?? [drawingUrl('board', 'cfc8b8', '送达'), drawingUrl('card', '5f9a4a', '签收单')])

/** Returns when the goods left the warehouse. Example orders have no such time: they left 5 hours after the order. */
const departureTime = ({
  placedAt,
  shippedAt = placedAt + 5 * hour,
}: Pick<Order, 'placedAt' | 'shippedAt'>) => shippedAt

/** Returns when the customer got or refused the goods. */
export const deliveryEndTime = (order: Pick<Order, 'placedAt' | 'shippedAt' | 'handover' | 'refusal'>) =>
  (order.handover ?? order.refusal)?.time ?? departureTime(order) + 3 * hour

/** Returns the last event of a delivery, at the customer's door. */
function lastDeliveryEvent(order: Delivery): Event {
  const { status, refusal, handover } = order
  const note = refusal?.reason ?? handover?.remark
  const detail = note ? `（${note}）` : ''
  const text = status === 'REJECTED' ? `客户拒签${detail}，商品退回仓库` : `商品已送达${detail}`
  return [deliveryEndTime(order), '签收', text, doorPhotos(order)]
}

/** Returns the newest first. */
export function deliverySteps(world: World, order: Delivery): Required<LogisticsStep>[] {
  const { status = '', placedAt, shippedAt, delivery, handover, refusal, news = [] } = order
  const now = world.now().getTime()
  const endedAt = (handover ?? refusal)?.time
  const warehouseName = findDepot(delivery.wareHouseNo).wareHouseName
  const events: Event[] = [[placedAt + hour / 5, '备货', `${warehouseName}已接单，正在备货`]]
  const isShipped = shipped.includes(status)
  if (isShipped)
    events.push(
      [departureTime(order), '出库', `商品已从${warehouseName}出库`],
      [departureTime(order), '配送', '配送员已取货，正在配送途中', [drawingUrl('bag', '8bb6c9', '装车')]],
    )
  const isOver = isShipped && (status !== 'PENDING_RECEIVE' || endedAt)
  const written = news.map(({ time, text }): Event => [time, '配送', text])
  return [
    ...toSteps(isOver ? [lastDeliveryEvent(order)] : [], endedAt ?? now),
    ...toSteps(written, now),
    ...toSteps(events, shippedAt ?? news[0]?.time ?? endedAt ?? now),
  ]
}

function returnLogistics(call: Call, { orderNumber, status, createTime, finishedAt }: Return): Logistics {
  const { world } = call
  const warehouseName = findDepot(findVisibleOrder(call, orderNumber).delivery.wareHouseNo).wareHouseName
  const askedAt = Date.parse(createTime)
  const next: Record<typeof status, Event> = {
    PENDING: [askedAt + hour, '上门取货', '配送员将在三天内致电，确认取货日期'],
    FINISHED: [finishedAt ?? askedAt + 30 * hour, '入库', `退货已送回${warehouseName}`],
    CANCELED: [askedAt + 30 * hour, '取消退货', '退货已取消'],
  }
  const events: Event[] = [[askedAt, '退货申请', '退货申请已提交'], next[status]]
  const last = finishedAt ?? world.now().getTime()
  return {
    ...courierOf(world),
    warehouseName,
    logisticsDetail: toSteps(events, last),
  }
}

/** Customers can see only their own orders, staff can see all. */
function findVisibleOrder({ world, session }: Call, orderNumber?: string) {
  const order = findOrder(world, orderNumber)
  const isCustomer = [2, 3, 6].includes(session.identityType)
  return isCustomer && !ordersOf(world, session).includes(order) ? refuse('无权查看他人的订单！') : order
}

export const main: Area = server => {
  const fields = ['userId', 'identityType', 'orderNumber']

  // For a driver, the number can also be that of a return.
  server.route('/app/delivery/detail', { fields }, (call): Logistics | undefined => {
    const { world } = call
    const { orderNumber } = call.fields
    const fetched = call.session.identityType === 1 && returnByNumber(world, orderNumber)
    if (fetched) return { orderNumber, ...returnLogistics(call, fetched) }
    const order = findRequisitionDelivery(world, orderNumber) ?? findVisibleOrder(call, orderNumber)
    const isShipped = shipped.includes(order.status ?? '')
    if (!isShipped && order.status !== 'PENDING_SHIPMENT') return undefined
    return {
      orderNumber,
      ...(isShipped && courierOf(world)),
      warehouseName: findDepot(order.delivery.wareHouseNo).wareHouseName,
      logisticsDetail: deliverySteps(world, order),
    }
  })

  server.route('/app/delivery/return/detail', { fields }, call =>
    returnLogistics(call, findReturn(call.world, call.fields.orderNumber)),
  )
}
