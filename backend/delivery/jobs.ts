import type {
  Arrears,
  ArrearsDetail,
  FinishedJob,
  JobGoods,
  Pickup,
  PickupDetail,
  Shipment,
  ShipmentDetail,
} from '../../src/delivery/job'
import { debtorOf, sellerOfOrder } from '../arrears/accounts'
import { arrearsStates, type Reported } from '../arrears/reported'
import { storeIdOf } from '../cart/material-list'
import { lineOf } from '../orders/detail'
import { doneAt, doorPhotos } from '../orders/logistics'
import type { Order } from '../orders/order'
import { findOrder, orders } from '../orders/orders'
import { collectionOf } from '../orders/owed'
import { addressOf, namedPerson } from '../orders/records'
import { returns, findReturn, type Return } from '../orders/returns'
import { dayText, isBetween, momentText, pageOf, refuse, type Area, type Call, type World } from '../world'

// What a delivery man has to do and has done. There is one: he brings every order that comes to a home.

export const driverOf = ({ session }: Call) =>
  session.identityType === 1 ? session : refuse('您不是配送员，无权操作！')

const comesHome = ({ delivery, artPayment, buysCoupons }: Order) =>
  delivery.deliveryType === 'HOUSE_DELIVERY' && !artPayment && !buysCoupons

const isAtWarehouse = ({ status }: Order) => status === 'PENDING_SHIPMENT'

/** On its way: the driver can hand it over. */
export const canHandOver = (order: Order) =>
  comesHome(order) && order.status === 'PENDING_RECEIVE' && !order.handover

const shipments = (world: World) =>
  orders(world).filter(order => canHandOver(order) || (comesHome(order) && isAtWarehouse(order)))

export const isFetched = ({ status, delivery }: Return) =>
  status === 'PENDING' && delivery.deliveryType === 'HOUSE_PICK'

const hour = 3_600_000

const delivered = (world: World) =>
  orders(world).filter(
    order => comesHome(order) && ['FINISHED', 'DELIVERY_FINISHED', 'REJECTED'].includes(order.status),
  )

const fetched = (world: World) =>
  returns(world).filter(
    ({ status, delivery }) => status === 'FINISHED' && delivery.deliveryType === 'HOUSE_PICK',
  )

export const sellerOf = (world: World, order: Order): Pick<Shipment, 'sellerName' | 'sellerPhone'> => {
  const seller = sellerOfOrder(world, order)
  return { sellerName: seller?.name, sellerPhone: seller?.mobile }
}

/** Of customers whose orders from before the start name none. */
const formerAddress = '四川省成都市锦江区东湖花园2栋1单元903'

const dayAfter = (time: number) => dayText(time + 24 * hour)

function shipment(world: World, order: Order): Shipment {
  const { delivery, customer = order.creator, orderNumber, remark } = order
  const { name, mobile } = namedPerson(world, customer)
  const seller = sellerOf(world, order)
  return {
    orderNumber,
    deliveryStatus: isAtWarehouse(order) ? 'INITIAL' : 'SHIPPED',
    // Staff also buy for themselves.
    receiver: delivery.receiver ?? name ?? seller.sellerName,
    receiverPhone: delivery.receiverPhone ?? mobile ?? seller.sellerPhone,
    ...seller,
    shippingAddress: addressOf(delivery) || formerAddress,
    deliveryTime: delivery.deliveryTime || dayAfter(order.placedAt),
    remark,
    // Nobody pays for what goes back.
    collectionAmount: order.status === 'REJECTED' ? 0 : (order.handover?.due ?? collectionOf(order)),
  }
}

function pickup(world: World, { returnNumber, orderNumber, delivery, createTime, reason }: Return): Pickup {
  const order = findOrder(world, orderNumber)
  const seller = sellerOf(world, order)
  return {
    returnNumber,
    receiver: delivery.rejecter ?? seller.sellerName,
    receiverPhone: delivery.rejecterPhone ?? seller.sellerPhone,
    ...seller,
    pickUpAddress: addressOf(delivery) || addressOf(order.delivery) || formerAddress,
    pickUpTime: dayAfter(Date.parse(createTime)),
    remark: reason,
  }
}

/** Who gives goods of a contract back may have to pay for it. */
const dueFor = ({ money }: Return) => Math.max(0, -money)

const goodsOf = (world: World, lines: Order['lines']) =>
  lines.map((line): JobGoods => ({
    ...lineOf(world, line),
    retailPrice: line.purchasePrice,
    qty: line.goodsQty,
    isGift: line.goodsLineType === 'PRESENT',
  }))

function finishedJobs(world: World): FinishedJob[] {
  const brought = delivered(world).map((order): FinishedJob => {
    const { shortfall, status } = order
    const { deliveryStatus: _, ...job } = shipment(world, order)
    const state = status === 'REJECTED' ? '已拒收' : '已签收'
    return {
      ...job,
      isOrderOrReturnOrder: 'y',
      auditStatus: shortfall ? arrearsStates[shortfall.state] : state,
      createTime: momentText(doneAt(order)),
    }
  })
  const taken = fetched(world).map((one): FinishedJob => {
    const { returnNumber, pickUpAddress, pickUpTime, ...visit } = pickup(world, one)
    return {
      ...visit,
      orderNumber: returnNumber,
      shippingAddress: pickUpAddress,
      deliveryTime: pickUpTime,
      collectionAmount: dueFor(one),
      isOrderOrReturnOrder: 'n',
      auditStatus: '已取货',
      createTime: momentText(one.finishedAt ?? 0),
    }
  })
  return [...brought, ...taken].toSorted((one, other) => other.createTime!.localeCompare(one.createTime!))
}

/** How many jobs he has done. */
export const finishedCount = (world: World) => delivered(world).length + fetched(world).length

/** What he couldn't collect, as long as the store hasn't decided. */
const reported = (world: World) =>
  orders(world).filter((order): order is Reported => order.shortfall?.state === 'PENDING')

function arrears(world: World, order: Reported): Arrears {
  const { customerName, phone } = debtorOf(world, order)
  const { shippingAddress, deliveryTime, remark } = shipment(world, order)
  return {
    id: order.shortfall.id,
    orderNumber: order.orderNumber,
    status: arrearsStates[order.shortfall.state],
    customerName,
    customerPhone: phone,
    ...sellerOf(world, order),
    distributionAddress: shippingAddress,
    distributionTime: deliveryTime,
    remark,
    agencyMoney: order.handover.due,
  }
}

export const main: Area = server => {
  const who = ['userID', 'identityType']
  const person = ['userId', 'identityType']
  /** Only the driver asks. */
  const route = (path: string, fields: string[], answer: (call: Call) => unknown) =>
    server.route(path, { fields }, call => {
      driverOf(call)
      return answer(call)
    })

  route('/app/dispatching/list', who, ({ world }) => shipments(world).map(order => shipment(world, order)))
  route('/app/dispatching/pickUp/list', who, ({ world }) =>
    returns(world)
      .filter(isFetched)
      .map(one => pickup(world, one)),
  )
  route('/app/arrearsAudit/list', person, ({ world }) => reported(world).map(order => arrears(world, order)))

  const search = ['orderNumber?', 'startTime?', 'endTime?']
  route('/app/dispatching/finish/list', [...person, 'page', 'size', ...search], ({ world, fields }) => {
    const { orderNumber = '', startTime, endTime } = fields
    const found = finishedJobs(world).filter(
      job =>
        job.orderNumber.includes(orderNumber) && isBetween(job.createTime!.slice(0, 10), startTime, endTime),
    )
    return pageOf(found, fields, 'pages')
  })

  route('/app/dispatching/shipper/detail', [...who, 'orderNumber'], ({ world, fields }): ShipmentDetail => {
    const order = findOrder(world, fields.orderNumber)
    if (!comesHome(order)) refuse('该订单不由您配送！')
    return {
      ...shipment(world, order),
      storeId: storeIdOf(world, order.customer ?? order.creator),
      returnNumber: order.orderNumber,
      goodsList: goodsOf(world, order.lines),
      pictures: canHandOver(order) || isAtWarehouse(order) ? [] : doorPhotos(order),
    }
  })

  route('/app/dispatching/pickUp/detail', [...who, 'returnNumber'], ({ world, fields }): PickupDetail => {
    const one = findReturn(world, fields.returnNumber)
    const { lines } = findOrder(world, one.orderNumber)
    const returned = lines.map(line => ({ ...line, goodsQty: one.quantities.get(line.lineId) ?? 0 }))
    return {
      ...pickup(world, one),
      // The warehouse has a number of its own for it.
      shipperNumber: one.returnNumber.replace('TH', 'CK'),
      collectionAmount: dueFor(one),
      goodsList: goodsOf(
        world,
        returned.filter(({ goodsQty }) => goodsQty),
      ),
    }
  })

  route('/app/arrearsAudit/details', [...person, 'arrearsAuditId'], ({ world, fields }): ArrearsDetail => {
    const order = reported(world).find(({ shortfall }) => shortfall.id === Number(fields.arrearsAuditId))
    if (!order) return refuse('该欠款已审核！')
    const { due, received, paymentMethod } = order.handover
    return {
      agencyMoney: due,
      realMoney: received,
      paymentMethod,
      status: arrearsStates[order.shortfall.state],
      sellerPhone: sellerOf(world, order).sellerPhone,
    }
  })
}
