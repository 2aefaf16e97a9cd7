import type { ContractGoodsPrice } from '../../src/orders/order'
import type { ReturnDelivery } from '../../src/orders/returns/delivery'
import type { ReturnOrder } from '../../src/orders/returns/return-order'
import { findGoods, goodsFields, sum, yuan } from '../company/catalogue'
import { isStoreStaff } from '../cart/material-list'
import { goodsCost } from '../checkout/entry'
import { newNumber } from '../numbers'
import { addToOutbox } from '../outbox'
import { callerOf } from '../company/people'
import { giveBackCoupons, restoreCoupons, withdrawCoupons } from '../loyalty/product-coupons'
import { findEarnedPromotion } from '../goods/promotions'
import { pageOf, records, refuse, serverTimeText, type Area, type Call, type World } from '../world'
import { ordersCollectedAtStore } from './lists'
import { personContact, orderRecord } from './records'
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
  /** By the ids of the order's lines. */
  quantities: Map<number, number>
  /** The refund. Negative if the customer must pay in addition. */
  money: number
  /** Empty until the goods have arrived. */
  refunds: { payType: string; amount: number }[]
  /** What the customer gets for contract goods. Their price depends on how many of them the customer keeps. */
  contractLines?: ContractGoodsPrice[]
  /** The address where the driver fetches the goods, or the store to which the customer brings them. */
  delivery: ReturnDelivery
  reason: string
}

type OrderLine = Order['lines'][number]

/** The newest first. */
export const returns = records((world): Return[] => {
  const finished = orders(world).filter(
    order => order.status === 'FINISHED' && !order.artPayment && !debtOf(order),
  )
  const buyers = new Set(finished.map(({ creator }) => creator.userId))
  // Each buyer has one return on its way, and one that has arrived.
  const perBuyer = [...buyers].flatMap(buyer =>
    finished
      .filter(({ creator }) => creator.userId === buyer)
      .slice(0, 2)
      .map((order, index) => makeReturn(world, order, index > 0)),
  )
  const ofContract = finished.find(({ contractNumber }) => contractNumber === 'GC2026004')!
  return [...perBuyer, makeReturn(world, ofContract, true)]
})

function makeReturn(world: World, order: Order, isDone: boolean) {
  const { receiver, receiverPhone, bookingStoreName, bookingStoreAddress, ...place } = order.delivery
  const customer = personContact(world, order.customer ?? order.creator)
  const delivery: ReturnDelivery = {
    ...place,
    rejecter: receiver ?? customer.name,
    rejecterPhone: receiverPhone ?? customer.mobile,
    // Goods that were collected at a store are returned to this store.
    deliveryType: bookingStoreName ? 'DELIVERY_STORE' : 'HOUSE_PICK',
    returnStoreName: bookingStoreName,
    returnStoreAddress: bookingStoreAddress,
  }
  const quantities = smallestReturn(world, order)
  const one = newReturn(world, order, { quantities, delivery, reason: '买多了' }, isDone ? 50 : 5)
  if (isDone) finishReturn(world, one, Date.parse(one.createTime) + 30 * 3_600_000)
  else offerPickup(world, one)
  return one
}

/** Returns the smallest quantity that can be returned: one group of a promotion, or one unit. */
function smallestReturn(world: World, order: Order) {
  const [first] = order.lines
  if (!order.groups) return new Map([[first!.lineId, 1]])
  const promotion = linePromotionId(world, order, first!)
  const group = order.lines.filter(line => linePromotionId(world, order, line) === promotion)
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
    createTime: serverTimeText(world, hoursAgo),
    money: totalRefund(order, facts),
    refunds: [],
    ...facts,
  }
}

/** Adds a link to the outbox that has the goods fetched. */
const offerPickup = (world: World, one: Return) =>
  addToOutbox(world, `退货单 ${one.returnNumber} 待取货`, { 取货: () => finishReturn(world, one) })

export function addReturn(world: World, order: Order, facts: Parameters<typeof newReturn>[2]) {
  const added = newReturn(world, order, facts)
  if (order.buysCoupons) withdrawCoupons(world, order, added.quantities, added.returnNumber)
  offerPickup(world, added)
  returns(world).unshift(added)
}

/**
 * Ends a return whose goods have arrived. Product coupons can be used again, and the money goes back to where it came
 * from.
 */
export function finishReturn(world: World, one: Return, time = world.now().getTime()) {
  // The return may have been cancelled in the meantime.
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

// Returnable goods

/** Counts the units in all returns that weren't cancelled, even if the goods haven't arrived yet. */
export const returnedUnits = (world: World, { lineId }: OrderLine) =>
  returns(world)
    .filter(({ status }) => status !== 'CANCELED')
    .reduce((sum, { quantities }) => sum + (quantities.get(lineId) ?? 0), 0)

/** Gifts stay with the customer. */
export const returnableUnits = (world: World, line: OrderLine) =>
  line.goodsLineType === 'PRESENT' ? 0 : line.goodsQty - returnedUnits(world, line)

/** Returns the id of the promotion, or the number of the contract, under which goods were sold. */
export function linePromotionId(world: World, { contractNumber, lines }: Order, { id, isAgreed }: OrderLine) {
  if (!contractNumber) return findEarnedPromotion(world, lines, id)?.promotionId
  return isAgreed ? contractNumber : undefined
}

/** Counts the units that the customer has taken under a contract, without the returned ones. */
export const unitsTakenOfContract = (world: World, contractNumber: string, id: number | string) =>
  sum(
    orders(world)
      .filter(order => order.contractNumber === contractNumber && order.status !== 'CANCELED')
      .flatMap(({ lines }) => lines.filter(line => line.isAgreed && Number(line.id) === Number(id)))
      .map(line => returnableUnits(world, line)),
  )

/**
 * Returns the refund for one unit: its share of what was paid. Goods from coupons bring none, because they were paid
 * earlier.
 */
export function refundPrice(
  { lines, costs, contractNumber }: Order,
  { goodsLineType, purchasePrice }: OrderLine,
) {
  if (goodsLineType !== 'GOODS') return 0
  const cost = goodsCost(lines.filter(line => line.goodsLineType === 'GOODS'))
  // In a contract's order, the promotion discount concerns only the contract's goods. `totalRefund` calculates these
  // separately.
  const promotionDiscount = contractNumber ? 0 : (costs.promotionDiscount ?? 0)
  const discount = promotionDiscount + (costs.couponDiscount ?? 0)
  return yuan(purchasePrice * Math.max(0, 1 - discount / cost))
}

function totalRefund(
  order: Order,
  { quantities, contractLines = [] }: Pick<Return, 'quantities' | 'contractLines'>,
) {
  const single = order.lines.filter(line => !contractLines.some(({ sku }) => sku === line.sku))
  return sum([
    ...single.map(line => refundPrice(order, line) * (quantities.get(line.lineId) ?? 0)),
    ...contractLines.map(({ totalTransactionPrice }) => -Number(totalTransactionPrice)),
  ])
}

export const returnStatusTexts = { PENDING: '待取货', FINISHED: '已完成', CANCELED: '已取消' }

export function returnRecord(call: Call, one: Return): ReturnOrder {
  const { world } = call
  const order = findOrder(world, one.orderNumber)
  const { customerId, customerName, customerPhone, ...known } = orderRecord(world, order, callerOf(call))
  const returned = order.lines.filter(({ lineId }) => one.quantities.get(lineId))
  return {
    returnNumber: one.returnNumber,
    orderNo: order.orderNumber,
    status: one.status,
    statusDesc: returnStatusTexts[one.status],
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

export const returnByNumber = (world: World, number?: string) =>
  returns(world).find(({ returnNumber }) => returnNumber === number)

export const findReturn = (world: World, number?: string) =>
  returnByNumber(world, number) ?? refuse('退货单不存在！')

export function returnsOf(world: World, from: Order[]) {
  const numbers = new Set(from.map(({ orderNumber }) => orderNumber))
  return returns(world).filter(({ orderNumber }) => numbers.has(orderNumber))
}

/**
 * Finds the returns of a user. Store staff can also ask for the returns of all goods that customers collected at a
 * store.
 */
function visibleReturns(call: Call) {
  const { world, session, fields } = call
  const { userId, identityType, deliveryType, storeId } = fields
  const isBooks = deliveryType && isStoreStaff(session)
  const from = isBooks
    ? ordersCollectedAtStore(world, storeId || callerOf(call).user.storeId)
    : ordersOf(world, { userId, identityType })
  return returnsOf(world, from)
}

export const main: Area = server => {
  // Loads the example returns when the server starts, because the logs of the accounts must contain their refunds.
  returns(server.world)

  const who = ['userId', 'identityType']
  const list = [...who, 'showStatus', 'page', 'size', 'keywords?', 'deliveryType?', 'storeId?']

  server.route('/app/returnOrder/list', { fields: list }, call => {
    const { keywords = '' } = call.fields
    const found = visibleReturns(call)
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
