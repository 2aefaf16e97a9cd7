/*
 * Keeps the orders of a world and moves them through their states, from unpaid over shipment and
 * delivery to finished, cancelled or refused. Reads go through `orders`, which first cancels what
 * has run out of time, so the lookups built on it don't meet an expired order as payable. When an
 * order is placed, paid or cancelled, `offerNextStep` puts a link in the outbox; following it
 * makes the next change and offers the next link. Cancelling and refusing both end in the same
 * refund. The rest builds the example orders, with prices, numbers and payments that fit their
 * state.
 */
import type { SavedAddress } from '../../src/address/address'
import type { DeliveryInfo } from '../../src/checkout/submission/delivery-info'
import type { OrderStatus } from '../../src/core/trade/order-status'
import { addressesOf } from '../address/addresses'
import { artOrders, cancelWithDeposit, continueAfterPayment } from '../artpaint/orders'
import { changeBalance, payFromAccount, type BalanceAccount, type StoredPayment } from '../wallet/balances'
import { sum, yuan } from '../company/catalogue'
import { changeCoins } from '../loyalty/coins'
import { withAgreedPrice, findContract } from '../contracts/contracts'
import { setCouponsUsed } from '../loyalty/coupons'
import { freightLines } from '../checkout/freight'
import { storeIdOf, type UserKey } from '../cart/material-list'
import { goodsCost, pricedLines } from '../checkout/entry'
import { findStore } from '../company/company'
import { examplePurchases } from '../customers/earlier-purchases'
import { formerSales } from '../performance/former-sales'
import { newNumber } from '../numbers'
import { addToOutbox } from '../outbox'
import { giveBackCoupons, grantCoupons, updateCouponsAfterPayment } from '../loyalty/product-coupons'
import { records, refuse, type Session, type World } from '../world'
import { earlierDebts, type EarlierDebt } from './earlier-debts'
import type { Costs, Order, PricedOrderLine } from './order'
import { payDebt } from './owed'
import { orderStatusTexts } from './texts'

// The orders of all users.

export const freightTotal = ({ freight }: Costs) => sum(freight.map(({ changeAmount }) => changeAmount))

const storedOrders = records((world): Order[] => {
  const orders = [
    ...exampleOrders.map(one => makeOrder(world, ...one)),
    ...earlierDebts.map(debt => makeOrderWithDebt(world, debt)),
  ]
  // The marker in `priRepmentOrdNo` is replaced by the number of the order in the next place. This
  // must happen before the sort, which moves the orders around.
  for (const [place, order] of orders.entries())
    if (order.priRepmentOrdNo) order.priRepmentOrdNo = orders[place + 1]!.orderNumber
  orders.sort((one, other) => other.placedAt - one.placedAt)
  // Runs from the oldest to the newest, so the outbox gets its links in the order of time. The
  // art-paint payments are added only afterwards and get no link here.
  for (const order of orders.toReversed()) offerNextStep(world, order)
  return [...orders, ...artOrders(world).flatMap(({ payments }) => payments)].toSorted(
    (one, other) => other.placedAt - one.placedAt,
  )
})

const hour = 3600_000

/**
 * Returns until when an order can be paid, in milliseconds. A payment that is left to finance or to the boss of a store
 * has no limit.
 */
export const paymentDeadline = ({ placedAt, artPayment }: Order) =>
  artPayment?.leftTo ? Infinity : placedAt + 24 * hour

/**
 * Zero or negative once the time is up: an order placed 23 hours ago has 3,600,000 left, one
 * placed 25 hours ago has -3,600,000. Stays Infinity for a payment without a limit.
 */
export const paymentTimeLeft = (world: World, order: Order) => paymentDeadline(order) - world.now().getTime()

/** Returns all orders, the newest first. Cancels those that weren't paid in time. */
export function orders(world: World) {
  // Expiry happens on reading, without a timer. `endCancelledOrder` sets the state before it
  // refunds, so a nested call of `orders` wouldn't cancel the same order again.
  for (const order of storedOrders(world))
    if (order.status === 'UNPAID' && paymentTimeLeft(world, order) <= 0) endCancelledOrder(world, order)
  return storedOrders(world)
}

export const findOrder = (world: World, orderNumber?: string) =>
  orders(world).find(order => order.orderNumber === orderNumber) ?? refuse('订单不存在！')

/** Refuses paid and cancelled orders. */
export function findUnpaidOrder(world: World, orderNumber?: string) {
  const order = findOrder(world, orderNumber)
  // The lookup has just cancelled an order whose time ran out, so this case must come before the
  // one for paid orders.
  if (order.status === 'CANCELED') refuse('订单已超时，请重新下单！')
  return order.status === 'UNPAID' ? order : refuse('订单已支付，请勿重复支付！')
}

/** Marks an order as paid, or as payable on delivery. Bought product coupons can be used at once. */
export function markPaid(world: World, order: Order, payment?: StoredPayment) {
  if (payment) order.payments.push(payment)
  // Coupons and art-paint payments have nothing to ship, so they are finished at once. The state
  // is set before the calls below, since `offerNextStep` chooses the link by it.
  order.status = order.buysCoupons || order.artPayment ? 'FINISHED' : 'PENDING_SHIPMENT'
  continueAfterPayment(world, order)
  if (order.buysCoupons) grantCoupons(world, order)
  offerNextStep(world, order)
}

export function recordRepayment(world: World, order: Order, payment: StoredPayment) {
  const { payType, amount, time } = payment
  const id = world.nextId()
  payDebt(order, payment)
  // An order without earlier repayments has no list yet. The number contains the id: id 57 gives
  // HK202657.
  order.repayments = [...(order.repayments ?? []), { id, number: `HK2026${id}`, payType, amount, time }]
  updateCouponsAfterPayment(world, order)
}

/** What the company does next with an order, by the order's state. */
const nextSteps: Partial<Record<OrderStatus, { name: string; to: OrderStatus }>> = {
  PENDING_SHIPMENT: { name: '发货', to: 'PENDING_RECEIVE' },
  PENDING_RECEIVE: { name: '送达', to: 'FINISHED' },
  CANCELING: { name: '同意取消', to: 'CANCELED' },
}

/** Adds a link to the outbox that moves the order on to its next state. */
export function offerNextStep(world: World, order: Order) {
  const { orderNumber, status } = order
  const step = nextSteps[status]
  if (!step) return
  // The link remembers the state for which it was offered. Once the order has moved on, following
  // the same link again does nothing.
  const goOn = () => {
    // The order may have been cancelled or handed over in the meantime.
    if (order.status !== status || order.handover) return
    // Two target states go through their own functions: cancelling must refund, and a delivery to
    // a decoration company ends in DELIVERY_FINISHED instead of FINISHED.
    if (step.to === 'CANCELED') endCancelledOrder(world, order)
    else if (step.to === 'FINISHED') markDelivered(order)
    else order.status = step.to
    if (order.status === 'PENDING_RECEIVE') order.shippedAt = world.now().getTime()
    offerNextStep(world, order)
  }
  const code = status === 'PENDING_RECEIVE' ? `，提货码 ${pickUpCodeOf(order)}` : ''
  addToOutbox(world, `订单 ${orderNumber} ${orderStatusTexts[status]}${code}`, { [step.name]: goOn })
}

/** Ends a delivery. Decoration companies must still confirm that the goods have arrived. */
export function markDelivered(order: Order) {
  // If staff ordered for somebody, the customer's identity type decides, not that of the staff.
  const { identityType } = order.customer ?? order.creator
  order.status = identityType === 2 ? 'DELIVERY_FINISHED' : 'FINISHED'
}

/** Returns the code with which the buyer gets the goods from the driver or at the store. */
export const pickUpCodeOf = ({ orderNumber }: Order) => orderNumber.slice(-6)

/** Cancels an order. If its goods are already on their way, the company must first agree. */
export function cancelOrder(world: World, order: Order) {
  // No money moves in this case until the company follows the new link. The delivery link offered
  // earlier stops working, because the state is no longer PENDING_RECEIVE. In any other state the
  // order ends and is refunded at once, so callers must pass one that may still be cancelled.
  if (order.status === 'PENDING_RECEIVE') order.status = 'CANCELING'
  else endCancelledOrder(world, order)
  offerNextStep(world, order)
}

/**
 * Expired orders, direct cancellations and agreed ones all end here. An unpaid order passes
 * through the refund too, which then finds no payments.
 */
function endCancelledOrder(world: World, order: Order) {
  order.status = 'CANCELED'
  cancelWithDeposit(world, order)
  refundOrder(world, order, '取消订单返还')
}

export function endRefusedOrder(world: World, order: Order) {
  order.status = 'REJECTED'
  refundOrder(world, order, '拒签退货返还')
}

/** Gives back the money, coupons and coins that paid an order. */
function refundOrder(world: World, order: Order, type: '取消订单返还' | '拒签退货返还') {
  // Hands the full amount of each payment to its own `giveBack`; payments without one, such as the
  // online payments of the examples, are passed over. The list of payments stays as it is. This
  // must run only once per order, because a second run would call each `giveBack` again.
  for (const { amount, giveBack } of order.payments) giveBack?.(amount, { type })
  order.paidBackAt = world.now().getTime()
  giveBackCoupons(world, order)
  setCouponsUsed(world, order.couponIds ?? [], false)
  // The coins go back to whoever placed the order, even if it was for a customer.
  if (order.coins) changeCoins(world, order.creator, order.coins, '取消订单返还')
}

type NewOrder = Omit<Order, 'orderNumber' | 'placedAt' | 'lines'> & { lines: PricedOrderLine[] }

function numbered(world: World, order: NewOrder, placedAt: number): Order {
  const lines = order.lines.map(line => ({ ...line, lineId: world.nextId() }))
  return { ...order, lines, orderNumber: newNumber(world, 'XS', placedAt), placedAt }
}

export function placeOrder(world: World, order: NewOrder) {
  const added = numbered(world, order, world.now().getTime())
  // Added at the front, which keeps the newest first without sorting. The stored object itself is
  // returned, so what a caller changes in it changes the order.
  storedOrders(world).unshift(added)
  offerNextStep(world, added)
  return added
}

/** Only goods are rated, not product coupons or payments for art paint. */
export const isUnrated = ({ status, isEvaluated, buysCoupons, artPayment }: Order) =>
  status === 'FINISHED' && !isEvaluated && !buysCoupons && !artPayment

/** Returns the orders that a user placed, or that staff placed for this user. */
export function ordersOf(world: World, { userId, identityType }: UserKey) {
  // The same id with another identity type is another user. `Number` lets request fields sent as
  // text match; a missing one becomes NaN and matches nobody.
  const isThisUser = (one?: Session) =>
    one?.userId === Number(userId) && one.identityType === Number(identityType)
  return orders(world).filter(({ creator, customer }) => isThisUser(creator) || isThisUser(customer))
}

// Example orders

const driver: Session = { userId: 101, identityType: 1 }
const member: Session = { userId: 600, identityType: 6 }
const foreman: Session = { userId: 102, identityType: 2 }
const seller: Session = { userId: 100, identityType: 0 }
const guizhou: Session = { userId: 117, identityType: 0 }
const franchise: Session = { userId: 113, identityType: 4 }
/** This customer manager's store records its sales in the app, and hands out the goods itself. */
const wenjiang: Session = { userId: 130, identityType: 0 }
const served: Session = { userId: 4003, identityType: 6 }
const woman: Session = { userId: 4001, identityType: 6 }
const neighbour: Session = { userId: 4022, identityType: 6 }
const partner: Session = { userId: 7180, identityType: 2 }

type ExampleOrder = Partial<Order> & {
  /**
   * The account that paid the order. Missing if it was paid online. The example first tops the account up by the price,
   * unless `overdraws` is set.
   */
  paidFrom?: { payType: string; account: BalanceAccount; overdraws?: boolean }
  /**
   * Nothing is paid yet although the goods are already being prepared or delivered, so the whole
   * price stays payable.
   */
  isPaidAtDoor?: boolean
}

const fine = { productStar: 5, logisticsStar: 4, serviceStars: 5 }

/**
 * The example orders, with the quantity of each of the goods by id. An order that adds goods to an earlier one stands
 * directly before it.
 */
const exampleOrders: [Session, Order['status'], hoursAgo: number, Record<number, number>, ExampleOrder?][] = [
  [member, 'UNPAID', 2, { 1002: 1, 1027: 2 }],
  [foreman, 'UNPAID', 3, { 2005: 40, 2008: 20 }],
  [seller, 'UNPAID', 5, { 1010: 2 }, { customer: served }],
  [seller, 'UNPAID', 7, { 2012: 6 }],
  [member, 'PENDING_SHIPMENT', 20, { 1014: 4 }],
  [foreman, 'PENDING_RECEIVE', 26, { 2005: 60 }],
  [
    seller,
    'PENDING_RECEIVE',
    30,
    { 1003: 2, 2015: 3 },
    { customer: served, paidFrom: { payType: 'SELLER_PREPAY', account: 'seller 100' } },
  ],
  [member, 'PENDING_RECEIVE', 50, { 1004: 1, 2022: 30 }],
  [foreman, 'PENDING_RECEIVE', 52, { 3001: 12, 3004: 20 }],
  [foreman, 'PENDING_RECEIVE', 75, { 4001: 3 }],
  [member, 'CANCELING', 80, { 1012: 1 }],
  [member, 'CANCELED', 130, { 1001: 1 }],
  [seller, 'PENDING_SHIPMENT', 10, { 2005: 20 }, { customer: served, contractNumber: 'GC2026001' }],
  [seller, 'PENDING_SHIPMENT', 12, { 2005: 50 }, { customer: served, contractNumber: 'GC2026001' }],
  [wenjiang, 'FINISHED', 64, { 1009: 2 }, { customer: served, delivery: collectedAt(300) }],
  [wenjiang, 'PENDING_RECEIVE', 66, { 2011: 5 }, { customer: served, delivery: collectedAt(300) }],
  [franchise, 'FINISHED', 60, { 1003: 2 }, { customer: served, delivery: collectedAt(20011) }],
  [
    franchise,
    'PENDING_RECEIVE',
    62,
    { 1011: 1, 2015: 4 },
    { customer: served, delivery: collectedAt(20011) },
  ],
  [franchise, 'FINISHED', 90, { 2011: 3 }, { customer: served, delivery: collectedAt(20011) }],
  [member, 'UNPAID', 6, { 1003: 2 }, { payer: seller }],
  [member, 'UNPAID', 8, { 2011: 4 }, { payer: seller }],
  [member, 'FINISHED', 160, { 1005: 1 }, { payer: seller }],
  [member, 'FINISHED', 180, { 2016: 1 }, { priRepmentOrdNo: 'the next' }],
  [member, 'FINISHED', 200, { 1001: 3, 2016: 2 }],
  [foreman, 'FINISHED', 240, { 2008: 35 }],
  [neighbour, 'PENDING_RECEIVE', 32, { 1003: 2 }, { isPaidAtDoor: true }],
  [neighbour, 'PENDING_SHIPMENT', 9, { 1005: 1 }, { isPaidAtDoor: true }],
  [partner, 'PENDING_RECEIVE', 34, { 2005: 40 }],
  [
    foreman,
    'FINISHED',
    400,
    { 2001: 4, 2005: 50 },
    { paidFrom: { payType: 'ST_PREPAY', account: 'firm 30001' } },
  ],
  [member, 'FINISHED', 410, { 2011: 1 }, { paidFrom: { payType: 'CUS_PREPAY', account: 'member 600' } }],
  [
    guizhou,
    'FINISHED',
    100,
    { 1003: 4 },
    { paidFrom: { payType: 'SELLER_PREPAY', account: 'seller 117', overdraws: true } },
  ],
  [member, 'FINISHED', 900, { 1009: 2 }, { isEvaluated: true, stars: fine }],
  [member, 'FINISHED', 430, { 1001: 6, 2005: 40, 2008: 20, 1012: 2 }, { groups: 2 }],
  [member, 'FINISHED', 450, { 2005: 60, 2008: 30, 1012: 2 }, { contractNumber: 'GC2026002' }],
  [foreman, 'FINISHED', 460, { 2005: 60, 2008: 40, 1012: 2 }, { groups: 4 }],
  [seller, 'FINISHED', 470, { 2005: 30, 1012: 1 }, { customer: served }],
  [seller, 'FINISHED', 480, { 2005: 80, 1012: 1 }, { customer: served, contractNumber: 'GC2026001' }],
  [seller, 'FINISHED', 490, { 1001: 6, 2005: 40, 1012: 1 }, { customer: served, groups: 2 }],
  [seller, 'CANCELING', 500, { 2005: 50 }, { customer: served, contractNumber: 'GC2026007' }],
  [seller, 'FINISHED', 700, { 1027: 60 }, { customer: woman, contractNumber: 'GC2026003' }],
  [foreman, 'FINISHED', 710, { 2008: 100 }, { contractNumber: 'GC2026004' }],
  [foreman, 'FINISHED', 720, { 2005: 190 }, { contractNumber: 'GC2026005' }],
  [seller, 'FINISHED', 730, { 1018: 50 }, { customer: woman, contractNumber: 'GC2026006' }],
  ...[...examplePurchases, ...formerSales].map(([buyer, daysAgo, goods]): (typeof exampleOrders)[number] => [
    buyer,
    // Goods of older orders can't be returned.
    daysAgo > 90 ? 'CLOSED' : 'FINISHED',
    daysAgo * 24,
    goods,
    { isEvaluated: true, stars: fine },
  ]),
]

function makeOrder(
  world: World,
  ...[creator, status, hoursAgo, goods, more = {}]: (typeof exampleOrders)[number]
): Order {
  // Object keys that look like integers come out in ascending order, as text: { 1001: 6, 2005: 40,
  // 2008: 20, 1012: 2 } gives the goods 1001, 1012, 2005, 2008.
  const goodsList = Object.entries(goods).map(([id, qty]) => ({ id, qty }))
  const contract = more.contractNumber ? findContract(world, more.contractNumber) : undefined
  // The contract's price is applied before the amount is added up, because the freight and the
  // total below rest on that amount.
  const lines = pricedLines(world, { goodsList, productCouponList: null }, storeIdOf(world, creator)).map(
    line => withAgreedPrice(contract, line),
  )
  // Without a delivery of its own, the order goes to the creator's first saved address, also when
  // there is a customer.
  const { delivery = deliveredTo(addressesOf(world, creator.userId)[0]) } = more
  const amount = goodsCost(lines)
  const trip = {
    city: delivery.deliveryCity ?? '',
    county: delivery.deliveryCounty ?? '',
    amount,
    isReplenishment: Boolean(more.priRepmentOrdNo),
  }
  const isDelivered = delivery.deliveryType !== 'SELF_TAKE' && !more.buysCoupons
  const freight = isDelivered ? freightLines(trip) : []
  const total = yuan(amount + freightTotal({ freight }))
  const placedAt = world.now().getTime() - hoursAgo * hour
  // These two only steer how the example is built and are kept out of the stored order.
  const { paidFrom, isPaidAtDoor, ...facts } = more
  const isPaid = status !== 'UNPAID' && status !== 'CANCELED' && !isPaidAtDoor
  const payType = contract?.paid.length ? 'CONTRACT' : 'WECHAT'
  // A paid example has one payment of the full price, 6 minutes after the order, and nothing left
  // to pay. `facts` comes last so that the example's own values win.
  const newOrder: NewOrder = {
    status,
    creator,
    lines,
    delivery,
    costs: { freight },
    total,
    amountPayable: isPaid ? 0 : total,
    payments: isPaid ? [{ payType, amount: total, time: placedAt + hour / 10 }] : [],
    ...facts,
  }
  const order = numbered(world, newOrder, placedAt)
  if (paidFrom) {
    const { payType, account, overdraws } = paidFrom
    const { orderNumber } = order
    // The top-up, dated an hour before the order, equals the price: for 300, the account gets 300
    // and then pays 300. With `overdraws` it is left out, so only the payment touches the account.
    if (!overdraws)
      changeBalance(world, account, total, { type: '充值', payType: 'CASH', time: placedAt - hour })
    // Replaces the online payment from above. It needs the order number, so it can happen only
    // after `numbered`.
    order.payments = [
      payFromAccount(world, account, { payType, amount: total }, { orderNumber, time: placedAt }),
    ]
  }
  return order
}

function makeOrderWithDebt(world: World, debt: EarlierDebt): Order {
  const { buyer, seller = buyer, hoursAgo, goods, buysCoupons, paid = 0, limit, reported } = debt
  const now = world.now().getTime()
  const state = debt.isOnItsWay ? 'PENDING_RECEIVE' : reported === 'REJECTED' ? 'REJECTED' : 'FINISHED'
  // For seller 100, EMP_CREDIT gives `limit 100`; any other limit means the fund of the buyer's
  // store. Without a limit, no account is charged.
  const account: BalanceAccount =
    limit === 'EMP_CREDIT' ? `limit ${seller.userId}` : `fund ${storeIdOf(world, buyer) ?? 0}`
  const order = makeOrder(world, seller, state, hoursAgo, goods, {
    customer: seller === buyer ? undefined : buyer,
    buysCoupons,
    ...(buysCoupons && { delivery: { deliveryType: '' } }),
    paidFrom: limit && { payType: limit, account, overdraws: true },
  })
  const time = order.placedAt + 20 * hour
  const payType = reported ? 'DELIVERY_CASH' : 'WECHAT'
  // `makeOrder` has recorded a full payment, which would leave no debt. The amount paid so far
  // replaces it, or nothing at all; a payment from a limit stays, because the debt is then owed
  // there.
  if (!limit) order.payments = paid ? [{ payType, amount: paid, time }] : []
  if (reported) {
    order.handover = { driver, time, due: order.total, received: paid, paymentMethod: '现金' }
    // With a total of 500 and 300 received by the driver, 200 is missing.
    order.shortfall = { id: world.nextId(), state: reported, missing: yuan(order.total - paid) }
    if (reported === 'REJECTED') order.paidBackAt = time + hour
  }
  // Must come before the repayments, since `recordRepayment` updates the coupons of the order.
  if (buysCoupons) grantCoupons(world, order)
  // `ago` counts back from now, not from the order: with 48, the repayment was made two days ago.
  for (const [ago, way, amount] of debt.repaid ?? [])
    recordRepayment(world, order, { payType: way, amount, time: now - ago * hour })
  return order
}

const deliveredTo = (address?: SavedAddress): DeliveryInfo => ({
  deliveryType: 'HOUSE_DELIVERY',
  receiver: address?.deliveryName,
  receiverPhone: address?.deliveryPhone,
  deliveryProvince: address?.deliveryProvince,
  deliveryCity: address?.deliveryCity,
  deliveryCounty: address?.deliveryCounty,
  deliveryStreet: address?.deliveryStreet,
  detailedAddress: address?.detailedAddress,
})

function collectedAt(id: number): DeliveryInfo {
  // The id must be that of a known store, or reading its name fails.
  const { name, address } = findStore(id)!
  return {
    deliveryType: 'SELF_TAKE',
    bookingStoreId: id,
    bookingStoreName: name,
    bookingStoreAddress: address,
  }
}
