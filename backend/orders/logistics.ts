import type { Logistics, Step } from '../../src/orders/logistics/logistics'
import { findRequisition } from '../artpaint/requisitions'
import { depotOf } from '../checkout/depots'
import { pictureOf } from '../drawings'
import { people } from '../company/people'
import { momentText, refuse, type Area, type Call, type World } from '../world'
import type { Order } from './order'
import { findOrder, ordersOf } from './orders'
import { findReturn, knownReturn, type Return } from './returns'

// How orders come to the customers, and what they return to the warehouse.

type Event = [time: number, logisticsType: string, describe: string, pictures?: string[]]

const shipped = ['PENDING_RECEIVE', 'DELIVERY_FINISHED', 'FINISHED', 'CLOSED', 'REJECTED']

const hour = 3600_000

/** The newest first. An order that a tester has moved on is ahead of its time: nothing happens later than `last`. */
const stepsOf = (events: Event[], last: number): Required<Step>[] =>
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

/** What art paint is made of comes like an order. */
function requisitionFor(world: World, number?: string): Brought | undefined {
  const requisition = findRequisition(world, number)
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

/** An order, as far as its way is concerned. */
type Brought = Pick<Order, 'placedAt' | 'shippedAt' | 'handover' | 'refusal' | 'news'> & {
  status?: Order['status']
  delivery: Pick<Order['delivery'], 'wareHouseNo'>
}

/** Taken where the goods were handed over. */
export const doorPhotos = ({ handover, refusal }: Pick<Order, 'handover' | 'refusal'>) =>
  refusal
    ? []
    : (handover?.photos ?? [pictureOf('board', 'cfc8b8', '送达'), pictureOf('card', '5f9a4a', '签收单')])

/** When the goods left the warehouse. Those of orders from before the start did so after some hours. */
const leftAt = ({ placedAt, shippedAt = placedAt + 5 * hour }: Pick<Order, 'placedAt' | 'shippedAt'>) =>
  shippedAt

/** When they were there, or came back. */
export const doneAt = (order: Pick<Order, 'placedAt' | 'shippedAt' | 'handover' | 'refusal'>) =>
  (order.handover ?? order.refusal)?.time ?? leftAt(order) + 3 * hour

/** How the way has ended, at the customer's door. */
function endOf(order: Brought): Event {
  const { status, refusal, handover } = order
  const note = refusal?.reason ?? handover?.remark
  const detail = note ? `（${note}）` : ''
  const text = status === 'REJECTED' ? `客户拒签${detail}，商品退回仓库` : `商品已送达${detail}`
  return [doneAt(order), '签收', text, doorPhotos(order)]
}

/** What has become of an order, the newest first. */
export function trailOf(world: World, order: Brought): Required<Step>[] {
  const { status = '', placedAt, shippedAt, delivery, handover, refusal, news = [] } = order
  const now = world.now().getTime()
  const endedAt = (handover ?? refusal)?.time
  const warehouseName = depotOf(delivery.wareHouseNo).wareHouseName
  const events: Event[] = [[placedAt + hour / 5, '备货', `${warehouseName}已接单，正在备货`]]
  const isShipped = shipped.includes(status)
  if (isShipped)
    events.push(
      [leftAt(order), '出库', `商品已从${warehouseName}出库`],
      [leftAt(order), '配送', '配送员已取货，正在配送途中', [pictureOf('bag', '8bb6c9', '装车')]],
    )
  const isOver = isShipped && (status !== 'PENDING_RECEIVE' || endedAt)
  const written = news.map(({ time, text }): Event => [time, '配送', text])
  return [
    ...stepsOf(isOver ? [endOf(order)] : [], endedAt ?? now),
    ...stepsOf(written, now),
    ...stepsOf(events, shippedAt ?? news[0]?.time ?? endedAt ?? now),
  ]
}

/** How a return comes to the warehouse. */
function returnTrail(call: Call, { orderNumber, status, createTime, finishedAt }: Return): Logistics {
  const { world } = call
  const warehouseName = depotOf(orderFor(call, orderNumber).delivery.wareHouseNo).wareHouseName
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
    logisticsDetail: stepsOf(events, last),
  }
}

/** Customers see their own orders, staff those of others, too. */
function orderFor({ world, session }: Call, orderNumber?: string) {
  const order = findOrder(world, orderNumber)
  const isCustomer = [2, 3, 6].includes(session.identityType)
  return isCustomer && !ordersOf(world, session).includes(order) ? refuse('无权查看他人的订单！') : order
}

export const main: Area = server => {
  const fields = ['userId', 'identityType', 'orderNumber']

  // Delivery men ask here for returns, too.
  server.route('/app/delivery/detail', { fields }, (call): Logistics | undefined => {
    const { world } = call
    const { orderNumber } = call.fields
    const fetched = call.session.identityType === 1 && knownReturn(world, orderNumber)
    if (fetched) return { orderNumber, ...returnTrail(call, fetched) }
    const order = requisitionFor(world, orderNumber) ?? orderFor(call, orderNumber)
    const isShipped = shipped.includes(order.status ?? '')
    if (!isShipped && order.status !== 'PENDING_SHIPMENT') return undefined
    return {
      orderNumber,
      ...(isShipped && courierOf(world)),
      warehouseName: depotOf(order.delivery.wareHouseNo).wareHouseName,
      logisticsDetail: trailOf(world, order),
    }
  })

  server.route('/app/delivery/return/detail', { fields }, call =>
    returnTrail(call, findReturn(call.world, call.fields.orderNumber)),
  )
}
