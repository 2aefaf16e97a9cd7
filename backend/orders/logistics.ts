import type { Logistics, Step } from '../../src/orders/logistics/logistics'
import { findRequisition } from '../artpaint/requisitions'
import { depotName } from '../checkout/delivery'
import { pictureOf } from '../drawings'
import { people } from '../company/people'
import { momentText, refuse, type Area, type Call, type World } from '../world'
import { findOrder, ordersOf } from './orders'
import { findReturn } from './returns'

// How orders come to the customers, and what they return to the warehouse.

type Event = [hours: number, logisticsType: string, describe: string, pictures?: string[]]

const shipped = ['PENDING_RECEIVE', 'DELIVERY_FINISHED', 'FINISHED', 'CLOSED', 'REJECTED']

/** The events so far, the newest first. An order that a tester has moved on is ahead of its time. */
function stepsOf(world: World, begin: number, events: Event[]): Step[] {
  const now = world.now().getTime()
  return events.toReversed().map(([hours, logisticsType, describe, pictures = []]) => ({
    describe,
    createTime: momentText(Math.min(now, begin + hours * 3600_000)),
    logisticsType,
    pictures,
  }))
}

function courierOf(world: World): Pick<Logistics, 'deliveryName' | 'deliveryPhone' | 'pictuerUrl'> {
  const { name, mobile } = people(world).find(({ user }) => user.type === 1)!.user
  return { deliveryName: name, deliveryPhone: mobile, pictuerUrl: 'images/courier.png' }
}

/** What art paint is made of comes like an order. */
function requisitionFor(world: World, number?: string) {
  const requisition = findRequisition(world, number)
  if (!requisition) return undefined
  const status = { 1: 'PENDING_SHIPMENT', 2: 'FINISHED', 5: 'PENDING_RECEIVE' }[requisition.status ?? 0] ?? ''
  return {
    status,
    placedAt: requisition.shipDate ?? world.now().getTime(),
    delivery: { wareHouseNo: undefined },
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

  server.route('/app/delivery/detail', { fields }, (call): Logistics | undefined => {
    const { world } = call
    const { orderNumber } = call.fields
    const { status, delivery, placedAt } = requisitionFor(world, orderNumber) ?? orderFor(call, orderNumber)
    const isShipped = shipped.includes(status)
    if (!isShipped && status !== 'PENDING_SHIPMENT') return undefined
    const warehouseName = depotName(delivery.wareHouseNo)
    const events: Event[] = [[0.2, '备货', `${warehouseName}已接单，正在备货`]]
    if (isShipped)
      events.push(
        [4, '出库', `商品已从${warehouseName}出库`],
        [5, '配送', '配送员已取货，正在配送途中', [pictureOf('bag', '8bb6c9', '装车')]],
      )
    if (isShipped && status !== 'PENDING_RECEIVE') {
      const photos = [pictureOf('board', 'cfc8b8', '送达'), pictureOf('card', '5f9a4a', '签收单')]
      events.push([8, '签收', status === 'REJECTED' ? '客户拒签，商品退回仓库' : '商品已送达', photos])
    }
    return {
      ...(isShipped && courierOf(world)),
      warehouseName,
      logisticsDetail: stepsOf(world, placedAt, events),
    }
  })

  server.route('/app/delivery/return/detail', { fields }, (call): Logistics => {
    const { orderNumber, status, createTime } = findReturn(call.world, call.fields.orderNumber)
    const warehouseName = depotName(orderFor(call, orderNumber).delivery.wareHouseNo)
    const next: Record<typeof status, Event> = {
      PENDING: [1, '上门取货', '配送员将在三天内致电，确认取货日期'],
      FINISHED: [30, '入库', `退货已送回${warehouseName}`],
      CANCELED: [30, '取消退货', '退货已取消'],
    }
    return {
      ...courierOf(call.world),
      warehouseName,
      logisticsDetail: stepsOf(call.world, Date.parse(createTime), [
        [0, '退货申请', '退货申请已提交'],
        next[status],
      ]),
    }
  })
}
