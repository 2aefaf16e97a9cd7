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

type Event = [hours: number, logisticsType: string, describe: string, pictures?: string[]]

const shipped = ['PENDING_RECEIVE', 'DELIVERY_FINISHED', 'FINISHED', 'CLOSED', 'REJECTED']

const hoursAfter = (begin: number, time: number) => (time - begin) / 3600_000

/** The newest first. An order that a tester has moved on is ahead of its time: nothing happens later than `last`. */
const stepsOf = (begin: number, events: Event[], last: number): Step[] =>
  events.toReversed().map(([hours, logisticsType, describe, pictures = []]) => ({
    describe,
    createTime: momentText(Math.min(last, begin + hours * 3600_000)),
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

/** How the way has ended, at the customer's door. */
function endOf(order: Brought): Event {
  const { status, placedAt, refusal, handover } = order
  const doneAt = (handover ?? refusal)?.time
  const note = refusal?.reason ?? handover?.remark
  const detail = note ? `（${note}）` : ''
  const text = status === 'REJECTED' ? `客户拒签${detail}，商品退回仓库` : `商品已送达${detail}`
  return [doneAt ? hoursAfter(placedAt, doneAt) : 8, '签收', text, doorPhotos(order)]
}

function trailOf(world: World, order: Brought): Step[] {
  const { status = '', placedAt, shippedAt, delivery, handover, refusal, news = [] } = order
  const now = world.now().getTime()
  const doneAt = (handover ?? refusal)?.time
  const warehouseName = depotOf(delivery.wareHouseNo).wareHouseName
  const events: Event[] = [[0.2, '备货', `${warehouseName}已接单，正在备货`]]
  const isShipped = shipped.includes(status)
  if (isShipped)
    events.push(
      [4, '出库', `商品已从${warehouseName}出库`],
      [5, '配送', '配送员已取货，正在配送途中', [pictureOf('bag', '8bb6c9', '装车')]],
    )
  const isOver = isShipped && (status !== 'PENDING_RECEIVE' || doneAt)
  const written = news.map(({ time, text }): Event => [hoursAfter(placedAt, time), '配送', text])
  return [
    ...stepsOf(placedAt, isOver ? [endOf(order)] : [], doneAt ?? now),
    ...stepsOf(placedAt, written, now),
    ...stepsOf(placedAt, events, shippedAt ?? news[0]?.time ?? doneAt ?? now),
  ]
}

/** How a return comes to the warehouse. */
function returnTrail(call: Call, { orderNumber, status, createTime, finishedAt }: Return): Logistics {
  const { world } = call
  const warehouseName = depotOf(orderFor(call, orderNumber).delivery.wareHouseNo).wareHouseName
  const next: Record<typeof status, Event> = {
    PENDING: [1, '上门取货', '配送员将在三天内致电，确认取货日期'],
    FINISHED: [
      finishedAt ? hoursAfter(Date.parse(createTime), finishedAt) : 30,
      '入库',
      `退货已送回${warehouseName}`,
    ],
    CANCELED: [30, '取消退货', '退货已取消'],
  }
  const events: Event[] = [[0, '退货申请', '退货申请已提交'], next[status]]
  const last = finishedAt ?? world.now().getTime()
  return {
    ...courierOf(world),
    warehouseName,
    logisticsDetail: stepsOf(Date.parse(createTime), events, last),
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
