/*
 * Keeps the returns of goods and answers the list and cancel routes. The first returns are derived
 * from finished orders, and each one refers to its order only by number, so returnRecord looks the
 * order up again for customer, delivery and pictures. The list first chooses the orders that the
 * caller may see and then the returns that belong to them. Cancelling changes the shared record in
 * place, so the next list shows it.
 */
import type { ReturnOrder } from '../src/orders/returns/return-order'
import { goodsFields, findGoods } from './catalogue'
import { isStoreStaff } from './material-list'
import { booksOf } from './order-lists'
import { orderRecord } from './order-records'
import { findOrder, newNumber, orders, ordersOf, type Order } from './orders'
import { callerOf } from './people'
import { pageOf, records, refuse, timeText, type Area, type Call, type World } from './world'

// Goods that customers give back.

export interface Return {
  /**
   * Identifies the return in findReturn and in the cancel route.
   */
  returnNumber: string
  orderNumber: string
  status: 'PENDING' | 'FINISHED' | 'CANCELED'
  createTime: string
  /** The quantities stand under the ids of the order's lines. */
  quantities: Map<number, number>
  /** What the customer gets for them; below zero he pays in addition. */
  money: number
}

/** The newest first. */
export const returns = records((world): Return[] => {
  const finished = orders(world).filter(({ status }) => status === 'FINISHED')
  // A set names each buyer once. A buyer with a single finished order gets only the pending
  // return, and one with none gets no return.
  const buyers = new Set(finished.map(({ creator }) => creator.userId))
  // Of each buyer's orders goods of one are on their way back, and of another they have come.
  return [...buyers].flatMap(buyer =>
    finished
      .filter(({ creator }) => creator.userId === buyer)
      .slice(0, 2)
      .map((order, index) => earlierReturn(world, order, index ? 'FINISHED' : 'PENDING')),
  )
})

/**
 * Gives back one piece of the order's first line, for the purchase price of that line. The order
 * must have at least one line.
 */
function earlierReturn(world: World, { orderNumber, lines }: Order, status: Return['status']): Return {
  const [line] = lines
  // The return number and createTime both use this age, so they agree.
  const hoursAgo = status === 'PENDING' ? 5 : 50
  return {
    returnNumber: newNumber(world, 'TH', world.now().getTime() - hoursAgo * 3_600_000),
    orderNumber,
    status,
    createTime: timeText(world, hoursAgo),
    quantities: new Map([[line!.lineId, 1]]),
    money: line!.purchasePrice,
  }
}

const statusTexts = { PENDING: '待取货', FINISHED: '已完成', CANCELED: '已取消' }

/** A return as the list sends it. */
export function returnRecord(call: Call, one: Return): ReturnOrder {
  const { world } = call
  const order = findOrder(world, one.orderNumber)
  // Takes the customer's fields out of the order record, because the answer nests them under
  // customer and repeats only the id outside.
  const { customerId, customerName, customerPhone, ...known } = orderRecord(world, order, callerOf(call))
  // Keeps lines with a quantity above nothing: a line that isn't in the map gives undefined and
  // drops out, as a quantity of 0 would.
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

export const findReturn = (world: World, number?: string) =>
  returns(world).find(({ returnNumber }) => returnNumber === number) ?? refuse('退货单不存在！')

/** The returns of goods from these orders. */
export function returnsOf(world: World, from: Order[]) {
  // With a set, each return needs one lookup instead of a pass through all the orders.
  const numbers = new Set(from.map(({ orderNumber }) => orderNumber))
  return returns(world).filter(({ orderNumber }) => numbers.has(orderNumber))
}

/** The returns of a user, or for store staff those of a store that keeps its books. */
function returnsFor(call: Call) {
  const { world, session, fields } = call
  const { userId, identityType, deliveryType, storeId } = fields
  // Both conditions are needed. A customer who sends a deliveryType still gets the returns of his
  // own orders, and so do store staff who send none.
  const isBooks = deliveryType && isStoreStaff(session)
  // Without a storeId, the books are those of the caller's own store.
  const from = isBooks
    ? booksOf(world, storeId || callerOf(call).user.storeId)
    : ordersOf(world, { userId, identityType })
  return returnsOf(world, from)
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const list = [...who, 'showStatus', 'page', 'size', 'keywords?', 'deliveryType?', 'storeId?']

  server.route('/app/returnOrder/list', { fields: list }, call => {
    const { keywords = '' } = call.fields
    // The keywords are compared after the records are built, because the customer's name and phone
    // aren't part of a Return. Empty keywords match every record.
    const found = returnsFor(call)
      .map(one => returnRecord(call, one))
      .filter(({ returnNumber, orderNo, customer }) =>
        [returnNumber, orderNo, customer?.customerName, customer?.customerPhone].join(' ').includes(keywords),
      )
    return pageOf(found, call.fields, 'pages')
  })

  server.route('/app/returnOrder/cancel', { fields: [...who, 'returnNumber'] }, ({ world, fields }) => {
    const one = findReturn(world, fields.returnNumber)
    // Only a pending return can be cancelled, so a second attempt on the same return is refused as
    // well.
    if (one.status !== 'PENDING') refuse('该退货单不能取消！')
    one.status = 'CANCELED'
  })
}
