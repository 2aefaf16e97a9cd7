import type { SavedAddress } from '../../src/address/address'
import type { DeliveryInfo } from '../../src/checkout/submission/delivery-info'
import type { OrderStatus } from '../../src/core/trade/order-status'
import { addressesOf } from '../address/addresses'
import { artOrders, endUnpaid, goOnPaid } from '../artpaint/orders'
import { book, payFrom, type Account as BalanceAccount, type Payment } from '../wallet/balances'
import { sum, yuan } from '../company/catalogue'
import { changeCoins } from '../loyalty/coins'
import { atAgreedPrice, findContract } from '../contracts/contracts'
import { markUsed } from '../loyalty/coupons'
import { freightLines } from '../checkout/freight'
import { storeIdOf, type Account } from '../cart/material-list'
import { costOf, pricedLines } from '../checkout/entry'
import { storeOf } from '../company/company'
import { earlierPurchases } from '../customers/earlier-purchases'
import { formerSales } from '../performance/former-sales'
import { newNumber } from '../numbers'
import { notify } from '../outbox'
import { giveBackCoupons, grantCoupons, settleCoupons } from '../loyalty/product-coupons'
import { records, refuse, type Session, type World } from '../world'
import { earlierDebts, type EarlierDebt } from './earlier-debts'
import type { Costs, Order, PricedLine } from './order'
import { payDebt } from './owed'
import { orderStatusTexts } from './texts'

// The orders that people have placed.

export const freightOf = ({ freight }: Costs) => sum(freight.map(({ changeAmount }) => changeAmount))

const placed = records((world): Order[] => {
  const orders = [
    ...earlier.map(one => earlierOrder(world, ...one)),
    ...earlierDebts.map(debt => earlierDebt(world, debt)),
  ]
  for (const [place, order] of orders.entries())
    if (order.priRepmentOrdNo) order.priRepmentOrdNo = orders[place + 1]!.orderNumber
  orders.sort((one, other) => other.placedAt - one.placedAt)
  for (const order of orders.toReversed()) announce(world, order)
  return [...orders, ...artOrders(world).flatMap(({ payments }) => payments)].toSorted(
    (one, other) => other.placedAt - one.placedAt,
  )
})

const hour = 3600_000

/** Until when an order can be paid, in milliseconds. What was left to finance or a boss has time. */
export const payTimeEnd = ({ placedAt, artPayment }: Order) =>
  artPayment?.leftTo ? Infinity : placedAt + 24 * hour

export const payTimeLeft = (world: World, order: Order) => payTimeEnd(order) - world.now().getTime()

/** All orders, the newest first. Those that nobody has paid in time are cancelled. */
export function orders(world: World) {
  for (const order of placed(world))
    if (order.status === 'UNPAID' && payTimeLeft(world, order) <= 0) endCancelled(world, order)
  return placed(world)
}

export const findOrder = (world: World, orderNumber?: string) =>
  orders(world).find(order => order.orderNumber === orderNumber) ?? refuse('订单不存在！')

/** An order that waits for its payment. */
export function findUnpaid(world: World, orderNumber?: string) {
  const order = findOrder(world, orderNumber)
  if (order.status === 'CANCELED') refuse('订单已超时，请重新下单！')
  return order.status === 'UNPAID' ? order : refuse('订单已支付，请勿重复支付！')
}

/** The order is paid, or will be on delivery. Product coupons are there at once. */
export function markPaid(world: World, order: Order, payment?: Payment) {
  if (payment) order.payments.push(payment)
  order.status = order.buysCoupons || order.artPayment ? 'FINISHED' : 'PENDING_SHIPMENT'
  goOnPaid(world, order)
  if (order.buysCoupons) grantCoupons(world, order)
  announce(world, order)
}

/** A part of what is owed for an order is paid, or all. */
export function repay(world: World, order: Order, payment: Payment) {
  const { payType, amount, time } = payment
  const id = world.nextId()
  payDebt(order, payment)
  order.repayments = [...(order.repayments ?? []), { id, number: `HK2026${id}`, payType, amount, time }]
  settleCoupons(world, order)
}

/** What becomes of an order next, where somebody at the company has to do it. */
const nextSteps: Partial<Record<OrderStatus, { name: string; to: OrderStatus }>> = {
  PENDING_SHIPMENT: { name: '发货', to: 'PENDING_RECEIVE' },
  PENDING_RECEIVE: { name: '送达', to: 'FINISHED' },
  CANCELING: { name: '同意取消', to: 'CANCELED' },
}

/** A link in the outbox moves the order on. */
export function announce(world: World, order: Order) {
  const { orderNumber, status } = order
  const step = nextSteps[status]
  if (!step) return
  const goOn = () => {
    // It may have been cancelled or handed over meanwhile.
    if (order.status !== status || order.handover) return
    if (step.to === 'CANCELED') endCancelled(world, order)
    else if (step.to === 'FINISHED') markDelivered(order)
    else order.status = step.to
    if (order.status === 'PENDING_RECEIVE') order.shippedAt = world.now().getTime()
    announce(world, order)
  }
  const code = status === 'PENDING_RECEIVE' ? `，提货码 ${pickUpCodeOf(order)}` : ''
  notify(world, `订单 ${orderNumber} ${orderStatusTexts[status]}${code}`, { [step.name]: goOn })
}

/** The goods are there. Decoration companies confirm that they have come. */
export function markDelivered(order: Order) {
  const { identityType } = order.customer ?? order.creator
  order.status = identityType === 2 ? 'DELIVERY_FINISHED' : 'FINISHED'
}

/** Whoever brings the goods gets it from the buyer. */
export const pickUpCodeOf = ({ orderNumber }: Order) => orderNumber.slice(-6)

/** Goods that are on their way have to come back first. */
export function cancelOrder(world: World, order: Order) {
  if (order.status === 'PENDING_RECEIVE') order.status = 'CANCELING'
  else endCancelled(world, order)
  announce(world, order)
}

function endCancelled(world: World, order: Order) {
  order.status = 'CANCELED'
  endUnpaid(world, order)
  giveAllBack(world, order, '取消订单返还')
}

/** The goods come back from the customer's door. */
export function endRefused(world: World, order: Order) {
  order.status = 'REJECTED'
  giveAllBack(world, order, '拒签退货返还')
}

/** Money, coupons and coins go back to where they came from. */
function giveAllBack(world: World, order: Order, type: '取消订单返还' | '拒签退货返还') {
  for (const { amount, giveBack } of order.payments) giveBack?.(amount, { type })
  order.paidBackAt = world.now().getTime()
  giveBackCoupons(world, order)
  markUsed(world, order.couponIds ?? [], false)
  if (order.coins) changeCoins(world, order.creator, order.coins, '取消订单返还')
}

type NewOrder = Omit<Order, 'orderNumber' | 'placedAt' | 'lines'> & { lines: PricedLine[] }

function numbered(world: World, order: NewOrder, placedAt: number): Order {
  const lines = order.lines.map(line => ({ ...line, lineId: world.nextId() }))
  return { ...order, lines, orderNumber: newNumber(world, 'XS', placedAt), placedAt }
}

export function placeOrder(world: World, order: NewOrder) {
  const added = numbered(world, order, world.now().getTime())
  placed(world).unshift(added)
  announce(world, added)
  return added
}

/** Only goods are rated: neither coupons nor what pays a step of an art-paint order. */
export const isUnrated = ({ status, isEvaluated, buysCoupons, artPayment }: Order) =>
  status === 'FINISHED' && !isEvaluated && !buysCoupons && !artPayment

/** The orders that somebody has placed, or had placed for himself. */
export function ordersOf(world: World, { userId, identityType }: Account) {
  const isHim = (one?: Session) => one?.userId === Number(userId) && one.identityType === Number(identityType)
  return orders(world).filter(({ creator, customer }) => isHim(creator) || isHim(customer))
}

// Orders that were there before

const driver: Session = { userId: 101, identityType: 1 }
const member: Session = { userId: 600, identityType: 6 }
const foreman: Session = { userId: 102, identityType: 2 }
const seller: Session = { userId: 100, identityType: 0 }
const guizhou: Session = { userId: 117, identityType: 0 }
const franchise: Session = { userId: 113, identityType: 4 }
/** A customer manager of a store that keeps its books in the app. */
const wenjiang: Session = { userId: 130, identityType: 0 }
const served: Session = { userId: 4003, identityType: 6 }
const woman: Session = { userId: 4001, identityType: 6 }
const neighbour: Session = { userId: 4022, identityType: 6 }
const partner: Session = { userId: 7180, identityType: 2 }

type Earlier = Partial<Order> & {
  /** Without it the order was paid online. Its price was paid in before, unless it overdraws the account. */
  paidFrom?: { payType: string; account: BalanceAccount; overdraws?: boolean }
  isPaidAtDoor?: boolean
}

const fine = { productStar: 5, logisticsStar: 4, serviceStars: 5 }

/** The quantities stand under the ids of the goods. An order that adds to another one stands before it. */
const earlier: [Session, Order['status'], hoursAgo: number, Record<number, number>, Earlier?][] = [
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
  ...[...earlierPurchases, ...formerSales].map(([buyer, daysAgo, goods]): (typeof earlier)[number] => [
    buyer,
    // Nothing of the older ones comes back any more.
    daysAgo > 90 ? 'CLOSED' : 'FINISHED',
    daysAgo * 24,
    goods,
    { isEvaluated: true, stars: fine },
  ]),
]

function earlierOrder(
  world: World,
  ...[creator, status, hoursAgo, goods, more = {}]: (typeof earlier)[number]
): Order {
  const goodsList = Object.entries(goods).map(([id, qty]) => ({ id, qty }))
  const contract = more.contractNumber ? findContract(world, more.contractNumber) : undefined
  const lines = pricedLines(world, { goodsList, productCouponList: null }, storeIdOf(world, creator)).map(
    line => atAgreedPrice(contract, line),
  )
  const { delivery = deliveredTo(addressesOf(world, creator.userId)[0]) } = more
  const amount = costOf(lines)
  const trip = {
    city: delivery.deliveryCity ?? '',
    county: delivery.deliveryCounty ?? '',
    amount,
    isReplenishment: Boolean(more.priRepmentOrdNo),
  }
  const isDelivered = delivery.deliveryType !== 'SELF_TAKE' && !more.buysCoupons
  const freight = isDelivered ? freightLines(trip) : []
  const total = yuan(amount + freightOf({ freight }))
  const placedAt = world.now().getTime() - hoursAgo * hour
  const { paidFrom, isPaidAtDoor, ...facts } = more
  const isPaid = status !== 'UNPAID' && status !== 'CANCELED' && !isPaidAtDoor
  const payType = contract?.paid.length ? 'CONTRACT' : 'WECHAT'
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
    if (!overdraws) book(world, account, total, { type: '充值', payType: 'CASH', time: placedAt - hour })
    order.payments = [payFrom(world, account, { payType, amount: total }, { orderNumber, time: placedAt })]
  }
  return order
}

function earlierDebt(world: World, debt: EarlierDebt): Order {
  const { buyer, seller = buyer, hoursAgo, goods, buysCoupons, paid = 0, limit, reported } = debt
  const now = world.now().getTime()
  const state = debt.isOnItsWay ? 'PENDING_RECEIVE' : reported === 'REJECTED' ? 'REJECTED' : 'FINISHED'
  const account: BalanceAccount =
    limit === 'EMP_CREDIT' ? `limit ${seller.userId}` : `fund ${storeIdOf(world, buyer) ?? 0}`
  const order = earlierOrder(world, seller, state, hoursAgo, goods, {
    customer: seller === buyer ? undefined : buyer,
    buysCoupons,
    ...(buysCoupons && { delivery: { deliveryType: '' } }),
    paidFrom: limit && { payType: limit, account, overdraws: true },
  })
  const time = order.placedAt + 20 * hour
  const payType = reported ? 'DELIVERY_CASH' : 'WECHAT'
  if (!limit) order.payments = paid ? [{ payType, amount: paid, time }] : []
  if (reported) {
    order.handover = { driver, time, due: order.total, received: paid, paymentMethod: '现金' }
    order.shortfall = { id: world.nextId(), state: reported, missing: yuan(order.total - paid) }
    if (reported === 'REJECTED') order.paidBackAt = time + hour
  }
  if (buysCoupons) grantCoupons(world, order)
  for (const [ago, way, amount] of debt.repaid ?? [])
    repay(world, order, { payType: way, amount, time: now - ago * hour })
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
  const { name, address } = storeOf(id)!
  return {
    deliveryType: 'SELF_TAKE',
    bookingStoreId: id,
    bookingStoreName: name,
    bookingStoreAddress: address,
  }
}
