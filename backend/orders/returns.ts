import type { ContractLine } from '../../src/orders/order'
import type { ReturnDelivery } from '../../src/orders/returns/delivery'
import type { ReturnOrder } from '../../src/orders/returns/return-order'
import { findGoods, goodsFields, sum, yuan } from '../company/catalogue'
import { isStoreStaff } from '../cart/material-list'
import { costOf } from '../checkout/entry'
import { newNumber } from '../numbers'
import { notify } from '../outbox'
import { callerOf } from '../company/people'
import { giveBackCoupons, restoreCoupons, withdrawCoupons } from '../loyalty/product-coupons'
import { promotionFor } from '../goods/promotions'
import { pageOf, records, refuse, timeText, type Area, type Call, type World } from '../world'
import { booksOf } from './lists'
import { namedPerson, orderRecord } from './records'
import { findOrder, orders, ordersOf } from './orders'
import { debtOf } from './owed'
import type { Order } from './order'

// Goods that customers give back.

export interface Return {
  returnNumber: string
  orderNumber: string
  status: 'PENDING' | 'FINISHED' | 'CANCELED'
  createTime: string
  /** Milliseconds. */
  finishedAt?: number
  /** The quantities stand under the ids of the order's lines. */
  quantities: Map<number, number>
  /** What the customer gets for them; below zero he pays in addition. */
  money: number
  /** The payments of the order through which the money went back, once the goods were there. */
  refunds: { payType: string; amount: number }[]
  /** What goods of a contract come to without those that come back. */
  contractLines?: ContractLine[]
  /** Where the goods are fetched, or the store to which they are brought. */
  delivery: ReturnDelivery
  /** What the customer says about them. */
  reason: string
}

type OrderLine = Order['lines'][number]

/** The newest first. */
export const returns = records((world): Return[] => {
  const finished = orders(world).filter(
    order => order.status === 'FINISHED' && !order.artPayment && !debtOf(order),
  )
  const buyers = new Set(finished.map(({ creator }) => creator.userId))
  // Of each buyer's orders goods of one are on their way back, and of another they have come.
  const perBuyer = [...buyers].flatMap(buyer =>
    finished
      .filter(({ creator }) => creator.userId === buyer)
      .slice(0, 2)
      .map((order, index) => earlierReturn(world, order, index > 0)),
  )
  const ofContract = finished.find(({ contractNumber }) => contractNumber === 'GC2026004')!
  return [...perBuyer, earlierReturn(world, ofContract, true)]
})

function earlierReturn(world: World, order: Order, isDone: boolean) {
  const { receiver, receiverPhone, bookingStoreName, bookingStoreAddress, ...place } = order.delivery
  const customer = namedPerson(world, order.customer ?? order.creator)
  const delivery: ReturnDelivery = {
    ...place,
    rejecter: receiver ?? customer.name,
    rejecterPhone: receiverPhone ?? customer.mobile,
    // What was collected at a store is brought back there.
    deliveryType: bookingStoreName ? 'DELIVERY_STORE' : 'HOUSE_PICK',
    returnStoreName: bookingStoreName,
    returnStoreAddress: bookingStoreAddress,
  }
  const quantities = leastOf(world, order)
  const one = newReturn(world, order, { quantities, delivery, reason: '买多了' }, isDone ? 50 : 5)
  if (isDone) finish(world, one, Date.parse(one.createTime) + 30 * 3_600_000)
  else announce(world, one)
  return one
}

/** The goods of a group come back together, any others one by one. */
function leastOf(world: World, order: Order) {
  const [first] = order.lines
  if (!order.groups) return new Map([[first!.lineId, 1]])
  const promotion = promotionOf(world, order, first!)
  const group = order.lines.filter(line => promotionOf(world, order, line) === promotion)
  return new Map(group.map(({ lineId, goodsQty }) => [lineId, goodsQty / order.groups!]))
}

function newReturn(
  world: World,
  order: Order,
  facts: Pick<Return, 'quantities' | 'delivery' | 'reason' | 'contractLines'>,
  hoursAgo = 0,
): Return {
  return {
    returnNumber: newNumber(world, 'TH', world.now().getTime() - hoursAgo * 3_600_000),
    orderNumber: order.orderNumber,
    status: 'PENDING',
    createTime: timeText(world, hoursAgo),
    money: moneyFor(order, facts),
    refunds: [],
    ...facts,
  }
}

/** A link in the outbox has the goods fetched. */
const announce = (world: World, one: Return) =>
  notify(world, `退货单 ${one.returnNumber} 待取货`, { 取货: () => finish(world, one) })

export function addReturn(world: World, order: Order, facts: Parameters<typeof newReturn>[2]) {
  const added = newReturn(world, order, facts)
  if (order.buysCoupons) withdrawCoupons(world, order, added.quantities, added.returnNumber)
  announce(world, added)
  returns(world).unshift(added)
}

/** The goods are there: coupons are good again, and the money goes back through the payments from which it came. */
export function finish(world: World, one: Return, time = world.now().getTime()) {
  // It may have been cancelled meanwhile.
  if (one.status !== 'PENDING') return
  one.status = 'FINISHED'
  one.finishedAt = time
  const order = findOrder(world, one.orderNumber)
  for (const { id, lineId, goodsLineType } of order.lines)
    if (goodsLineType === 'PRODUCT_COUPON')
      giveBackCoupons(world, order, { goodsId: Number(id), units: one.quantities.get(lineId) ?? 0 })
  let left = one.money
  for (const payment of order.payments) {
    const amount = Math.min(left, yuan(payment.amount - (payment.returned ?? 0)))
    if (amount <= 0) continue
    payment.giveBack?.(amount, { type: '退单返还', orderNumber: one.returnNumber })
    payment.returned = yuan((payment.returned ?? 0) + amount)
    one.refunds.push({ payType: payment.payType, amount })
    left = yuan(left - amount)
  }
}

// What can be returned

/** What was returned of an order's line, or shall be. */
export const returnedOf = (world: World, { lineId }: OrderLine) =>
  returns(world)
    .filter(({ status }) => status !== 'CANCELED')
    .reduce((sum, { quantities }) => sum + (quantities.get(lineId) ?? 0), 0)

/** Gifts stay with the customer. */
export const returnableOf = (world: World, line: OrderLine) =>
  line.goodsLineType === 'PRESENT' ? 0 : line.goodsQty - returnedOf(world, line)

/** The promotion, or the contract, under which goods were sold. */
export function promotionOf(world: World, { contractNumber, lines }: Order, { id, isAgreed }: OrderLine) {
  if (!contractNumber) return promotionFor(world, lines, id)?.promotionId
  return isAgreed ? contractNumber : undefined
}

/** How many of a contract's goods its customer has taken and not given back. */
export const takenOf = (world: World, contractNumber: string, id: number | string) =>
  sum(
    orders(world)
      .filter(order => order.contractNumber === contractNumber && order.status !== 'CANCELED')
      .flatMap(({ lines }) => lines.filter(line => line.isAgreed && Number(line.id) === Number(id)))
      .map(line => returnableOf(world, line)),
  )

/** What the customer gets for one of the goods: its part of what was paid. Coupons were paid for before. */
export function refundPrice(
  { lines, costs, contractNumber }: Order,
  { goodsLineType, purchasePrice }: OrderLine,
) {
  if (goodsLineType !== 'GOODS') return 0
  const cost = costOf(lines.filter(line => line.goodsLineType === 'GOODS'))
  // A contract takes something off its own goods only.
  const promotionDiscount = contractNumber ? 0 : (costs.promotionDiscount ?? 0)
  const discount = promotionDiscount + (costs.couponDiscount ?? 0)
  return yuan(purchasePrice * Math.max(0, 1 - discount / cost))
}

function moneyFor(
  order: Order,
  { quantities, contractLines = [] }: Pick<Return, 'quantities' | 'contractLines'>,
) {
  const single = order.lines.filter(line => !contractLines.some(({ sku }) => sku === line.sku))
  return sum([
    ...single.map(line => refundPrice(order, line) * (quantities.get(line.lineId) ?? 0)),
    ...contractLines.map(({ totalTransactionPrice }) => -Number(totalTransactionPrice)),
  ])
}

export const statusTexts = { PENDING: '待取货', FINISHED: '已完成', CANCELED: '已取消' }

/** A return as the list sends it. */
export function returnRecord(call: Call, one: Return): ReturnOrder {
  const { world } = call
  const order = findOrder(world, one.orderNumber)
  const { customerId, customerName, customerPhone, ...known } = orderRecord(world, order, callerOf(call))
  const returned = order.lines.filter(({ lineId }) => one.quantities.get(lineId))
  return {
    returnNumber: one.returnNumber,
    orderNo: order.orderNumber,
    status: one.status,
    statusDesc: statusTexts[one.status],
    customerId,
    customer: { customerId, customerName, customerPhone },
    deliveryType: known.deliveryType,
    returnWay: known.returnWay,
    isEngineeringOrder: known.isEngineeringOrder,
    ascriptionSeller: known.ascriptionSeller,
    goodsImgList: returned.map(({ id }) => goodsFields(findGoods(world, id)).coverImageUri),
    createTime: one.createTime,
    totalReturnPrice: one.money,
  }
}

export const knownReturn = (world: World, number?: string) =>
  returns(world).find(({ returnNumber }) => returnNumber === number)

export const findReturn = (world: World, number?: string) =>
  knownReturn(world, number) ?? refuse('退货单不存在！')

/** The returns of goods from these orders. */
export function returnsOf(world: World, from: Order[]) {
  const numbers = new Set(from.map(({ orderNumber }) => orderNumber))
  return returns(world).filter(({ orderNumber }) => numbers.has(orderNumber))
}

/** The returns of a user, or for store staff those of a store that keeps its books. */
function returnsFor(call: Call) {
  const { world, session, fields } = call
  const { userId, identityType, deliveryType, storeId } = fields
  const isBooks = deliveryType && isStoreStaff(session)
  const from = isBooks
    ? booksOf(world, storeId || callerOf(call).user.storeId)
    : ordersOf(world, { userId, identityType })
  return returnsOf(world, from)
}

export const main: Area = server => {
  // What was paid for orders, and went back for returns, stands in the accounts' logs from the start.
  returns(server.world)

  const who = ['userId', 'identityType']
  const list = [...who, 'showStatus', 'page', 'size', 'keywords?', 'deliveryType?', 'storeId?']

  server.route('/app/returnOrder/list', { fields: list }, call => {
    const { keywords = '' } = call.fields
    const found = returnsFor(call)
      .map(one => returnRecord(call, one))
      .filter(({ returnNumber, orderNo, customer }) =>
        [returnNumber, orderNo, customer?.customerName, customer?.customerPhone].join(' ').includes(keywords),
      )
    return pageOf(found, call.fields, 'pages')
  })

  server.route('/app/returnOrder/cancel', { fields: [...who, 'returnNumber'] }, ({ world, fields }) => {
    const one = findReturn(world, fields.returnNumber)
    if (one.status !== 'PENDING') refuse('该退货单不能取消！')
    one.status = 'CANCELED'
    restoreCoupons(world, one.returnNumber)
  })
}
