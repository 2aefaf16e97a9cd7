/*
 * Turns the orders and returns of the world into the job records that a driver's app shows, and
 * registers the routes that send them. Nothing is stored here: each request filters by status and
 * delivery type, then maps the matches through `shipment`, `pickup` or `arrears`, so a job changes
 * lists as soon as the status of its order or return changes. The finished list reuses the first
 * two builders and renames the pickup fields, so that both kinds of job share one shape. The
 * routes all go through `driverRoute`, which checks the caller before an answer is built.
 */
import type {
  ArrearsJob,
  ReportedArrearsDetail,
  FinishedJob,
  JobGoodsLine,
  ReturnPickup,
  PickupDetail,
  DeliveryShipment,
  ShipmentDetail,
} from '../../src/delivery/job'
import { debtorOf, sellerOfOrder } from '../arrears/accounts'
import { arrearsStates, type OrderWithShortfall } from '../arrears/reported'
import { storeIdOf } from '../cart/material-list'
import { orderedLine } from '../orders/detail'
import { deliveryEndTime, doorPhotos } from '../orders/logistics'
import type { Order } from '../orders/order'
import { findOrder, orders } from '../orders/orders'
import { amountToCollect } from '../orders/owed'
import { addressText, personContact } from '../orders/records'
import { returns, findReturn, type Return } from '../orders/returns'
import { dayText, isBetween, momentText, pageOf, refuse, type Area, type Call, type World } from '../world'

// The driver's open and finished jobs. The stand-in has one driver, who delivers all orders to customers' homes.

export const mustBeDriver = ({ session }: Call) =>
  session.identityType === 1 ? session : refuse('您不是配送员，无权操作！')

/**
 * Art payments and coupon purchases are left out even if their delivery type is `HOUSE_DELIVERY`.
 * They appear in neither the open nor the finished deliveries, and the detail route refuses them.
 */
const isHomeDelivery = ({ delivery, artPayment, buysCoupons }: Order) =>
  delivery.deliveryType === 'HOUSE_DELIVERY' && !artPayment && !buysCoupons

/**
 * Looks at the status alone, so callers must check `isHomeDelivery` themselves where it matters.
 */
const isAtWarehouse = ({ status }: Order) => status === 'PENDING_SHIPMENT'

/** Returns whether the order is on its way. */
export const canHandOver = (order: Order) =>
  isHomeDelivery(order) && order.status === 'PENDING_RECEIVE' && !order.handover

/**
 * `canHandOver` already includes the check for home delivery, but `isAtWarehouse` doesn't. An
 * order that has a handover and is still `PENDING_RECEIVE` is in neither this list nor the
 * finished one.
 */
const shipments = (world: World) =>
  orders(world).filter(order => canHandOver(order) || (isHomeDelivery(order) && isAtWarehouse(order)))

export const isAwaitingPickup = ({ status, delivery }: Return) =>
  status === 'PENDING' && delivery.deliveryType === 'HOUSE_PICK'

/**
 * In milliseconds, to match the times that `dayAfter` adds it to.
 */
const hour = 3_600_000

/**
 * A rejected order counts as finished too, because the visit is over. `shipment` then sets its
 * amount to 0, and `finishedJobs` gives it its own label.
 */
const deliveredOrders = (world: World) =>
  orders(world).filter(
    order => isHomeDelivery(order) && ['FINISHED', 'DELIVERY_FINISHED', 'REJECTED'].includes(order.status),
  )

const finishedPickups = (world: World) =>
  returns(world).filter(
    ({ status, delivery }) => status === 'FINISHED' && delivery.deliveryType === 'HOUSE_PICK',
  )

/**
 * Both fields are undefined if the order has no seller. Callers spread the result into their
 * answer and also use it as the last choice for a missing receiver.
 */
export const orderSellerFields = (
  world: World,
  order: Order,
): Pick<DeliveryShipment, 'sellerName' | 'sellerPhone'> => {
  const seller = sellerOfOrder(world, order)
  return { sellerName: seller?.name, sellerPhone: seller?.mobile }
}

/** The address for example orders that have none. */
const defaultAddress = '四川省成都市锦江区东湖花园2栋1单元903'

/**
 * Takes milliseconds since the epoch. Stands in for a delivery or pickup time that nobody chose.
 */
const dayAfter = (time: number) => dayText(time + 24 * hour)

/**
 * Serves the open list, the detail, the finished list and the arrears, so a change here shows in
 * all four. Once a handover exists, its `due` is the amount to collect, and the amount is no
 * longer worked out from the order.
 */
function shipment(world: World, order: Order): DeliveryShipment {
  const { delivery, customer = order.creator, orderNumber, remark } = order
  const { name, mobile } = personContact(world, customer)
  const seller = orderSellerFields(world, order)
  return {
    orderNumber,
    deliveryStatus: isAtWarehouse(order) ? 'INITIAL' : 'SHIPPED',
    // Orders that staff place for themselves name no receiver.
    receiver: delivery.receiver ?? name ?? seller.sellerName,
    receiverPhone: delivery.receiverPhone ?? mobile ?? seller.sellerPhone,
    ...seller,
    shippingAddress: addressText(delivery) || defaultAddress,
    deliveryTime: delivery.deliveryTime || dayAfter(order.placedAt),
    remark,
    // Nobody pays for rejected goods.
    collectionAmount: order.status === 'REJECTED' ? 0 : (order.handover?.due ?? amountToCollect(order)),
  }
}

/**
 * The return's own address comes first, then that of the order it belongs to, then the default.
 * The time is the day after `createTime`, which must therefore be a text that `Date.parse`
 * understands.
 */
function pickup(
  world: World,
  { returnNumber, orderNumber, delivery, createTime, reason }: Return,
): ReturnPickup {
  const order = findOrder(world, orderNumber)
  const seller = orderSellerFields(world, order)
  return {
    returnNumber,
    receiver: delivery.rejecter ?? seller.sellerName,
    receiverPhone: delivery.rejecterPhone ?? seller.sellerPhone,
    ...seller,
    pickUpAddress: addressText(delivery) || addressText(order.delivery) || defaultAddress,
    pickUpTime: dayAfter(Date.parse(createTime)),
    remark: reason,
  }
}

/** Only returns under a contract can cost money. */
const returnAmountDue = ({ money }: Return) => Math.max(0, -money)

/**
 * The fields after the spread replace those of the same name from `orderedLine`. `qty` comes from
 * the given line, which lets the pickup detail pass in copies with the returned quantities.
 */
const jobGoods = (world: World, lines: Order['lines']) =>
  lines.map((line): JobGoodsLine => ({
    ...orderedLine(world, line),
    retailPrice: line.purchasePrice,
    qty: line.goodsQty,
    isGift: line.goodsLineType === 'PRESENT',
  }))

/**
 * Deliveries and pickups become one list, and `isOrderOrReturnOrder` tells them apart: `y` for an
 * order, `n` for a return.
 */
function finishedJobs(world: World): FinishedJob[] {
  const brought = deliveredOrders(world).map((order): FinishedJob => {
    const { shortfall, status } = order
    // `deliveryStatus` is dropped because `shipment` knows only two values and would still call a
    // finished order `SHIPPED`.
    const { deliveryStatus: _, ...job } = shipment(world, order)
    // Shown only if the driver got the full amount. Otherwise the state of the shortfall takes its
    // place.
    const state = status === 'REJECTED' ? '已拒收' : '已签收'
    return {
      ...job,
      isOrderOrReturnOrder: 'y',
      auditStatus: shortfall ? arrearsStates[shortfall.state] : state,
      createTime: momentText(deliveryEndTime(order)),
    }
  })
  // The return number takes the place of the order number, so a search in the finished list finds
  // pickups by their return number.
  const taken = finishedPickups(world).map((one): FinishedJob => {
    const { returnNumber, pickUpAddress, pickUpTime, ...visit } = pickup(world, one)
    return {
      ...visit,
      orderNumber: returnNumber,
      shippingAddress: pickUpAddress,
      deliveryTime: pickUpTime,
      collectionAmount: returnAmountDue(one),
      isOrderOrReturnOrder: 'n',
      auditStatus: '已取货',
      createTime: momentText(one.finishedAt ?? 0),
    }
  })
  // Puts the newest first by comparing texts, which works only while `momentText` writes the
  // larger units first and at a fixed width.
  return [...brought, ...taken].toSorted((one, other) => other.createTime!.localeCompare(one.createTime!))
}

/**
 * Counts without building the jobs. It must use the same two filters as `finishedJobs`, or the
 * count would differ from the list.
 */
export const finishedJobCount = (world: World) =>
  deliveredOrders(world).length + finishedPickups(world).length

/** Returns the orders for which the driver got too little money, and the store has not yet decided about the rest. */
const ordersWithOpenShortfall = (world: World) =>
  orders(world).filter((order): order is OrderWithShortfall => order.shortfall?.state === 'PENDING')

/**
 * Takes the address and time from `shipment`, so they match what the delivery job showed. The type
 * of the order guarantees that it has both a shortfall and a handover.
 */
function arrears(world: World, order: OrderWithShortfall): ArrearsJob {
  const { customerName, phone } = debtorOf(world, order)
  const { shippingAddress, deliveryTime, remark } = shipment(world, order)
  return {
    id: order.shortfall.id,
    orderNumber: order.orderNumber,
    status: arrearsStates[order.shortfall.state],
    customerName,
    customerPhone: phone,
    ...orderSellerFields(world, order),
    distributionAddress: shippingAddress,
    distributionTime: deliveryTime,
    remark,
    agencyMoney: order.handover.due,
  }
}

export const main: Area = server => {
  // The routes spell the user's id in two ways, so these two lists can't be merged.
  const who = ['userID', 'identityType']
  const person = ['userId', 'identityType']
  const driverRoute = (path: string, fields: string[], answer: (call: Call) => unknown) =>
    server.route(path, { fields }, call => {
      // The result is ignored: the check works because `refuse` ends the call.
      mustBeDriver(call)
      return answer(call)
    })

  driverRoute('/app/dispatching/list', who, ({ world }) =>
    shipments(world).map(order => shipment(world, order)),
  )
  driverRoute('/app/dispatching/pickUp/list', who, ({ world }) =>
    returns(world)
      .filter(isAwaitingPickup)
      .map(one => pickup(world, one)),
  )
  driverRoute('/app/arrearsAudit/list', person, ({ world }) =>
    ordersWithOpenShortfall(world).map(order => arrears(world, order)),
  )

  const search = ['orderNumber?', 'startTime?', 'endTime?']
  driverRoute('/app/dispatching/finish/list', [...person, 'page', 'size', ...search], ({ world, fields }) => {
    const { orderNumber = '', startTime, endTime } = fields
    // Only the first ten characters of the time are compared, so the hour doesn't matter. The
    // filter runs before `pageOf`, so that the pages hold matches only.
    const found = finishedJobs(world).filter(
      job =>
        job.orderNumber.includes(orderNumber) && isBetween(job.createTime!.slice(0, 10), startTime, endTime),
    )
    return pageOf(found, fields, 'pages')
  })

  driverRoute(
    '/app/dispatching/shipper/detail',
    [...who, 'orderNumber'],
    ({ world, fields }): ShipmentDetail => {
      const order = findOrder(world, fields.orderNumber)
      if (!isHomeDelivery(order)) refuse('该订单不由您配送！')
      // `returnNumber` repeats the order number here. Door photos are sent only once the goods are
      // no longer at the warehouse or on their way.
      return {
        ...shipment(world, order),
        storeId: storeIdOf(world, order.customer ?? order.creator),
        returnNumber: order.orderNumber,
        goodsList: jobGoods(world, order.lines),
        pictures: canHandOver(order) || isAtWarehouse(order) ? [] : doorPhotos(order),
      }
    },
  )

  driverRoute(
    '/app/dispatching/pickUp/detail',
    [...who, 'returnNumber'],
    ({ world, fields }): PickupDetail => {
      const one = findReturn(world, fields.returnNumber)
      const { lines } = findOrder(world, one.orderNumber)
      // Copies the order's lines with the returned quantities. Lines that aren't in the return get
      // 0 and are filtered out below: if 2 of 5 pieces of one line come back, the list has that
      // line alone, with a quantity of 2.
      const returned = lines.map(line => ({ ...line, goodsQty: one.quantities.get(line.lineId) ?? 0 }))
      return {
        ...pickup(world, one),
        // The warehouse has its own number for the return.
        shipperNumber: one.returnNumber.replace('TH', 'CK'),
        collectionAmount: returnAmountDue(one),
        goodsList: jobGoods(
          world,
          returned.filter(({ goodsQty }) => goodsQty),
        ),
      }
    },
  )

  driverRoute(
    '/app/arrearsAudit/details',
    [...person, 'arrearsAuditId'],
    ({ world, fields }): ReportedArrearsDetail => {
      // Searches only the open shortfalls, so one that the store has decided is refused just like
      // an unknown id.
      const order = ordersWithOpenShortfall(world).find(
        ({ shortfall }) => shortfall.id === Number(fields.arrearsAuditId),
      )
      if (!order) return refuse('该欠款已审核！')
      const { due, received, paymentMethod } = order.handover
      return {
        agencyMoney: due,
        realMoney: received,
        paymentMethod,
        status: arrearsStates[order.shortfall.state],
        sellerPhone: orderSellerFields(world, order).sellerPhone,
      }
    },
  )
}
