/*
 * Registers the routes that answer with lists of orders. Each handler first narrows all orders to
 * those of one user, payer, store or company, then filters them by state, tab or date where the
 * route asks for it, and finally turns what is left into records for the caller. A text search
 * works on the finished records, because it looks at fields such as the customer's name that the
 * record supplies. Nothing here changes an order, apart from the expiry of unpaid ones that
 * `orders` applies on each read.
 */
import { companyOfProjectManager } from '../company/decoration-companies'
import { isStoreStaff } from '../cart/material-list'
import { callerOf, findUser } from '../company/people'
import { isBetween, momentText, pageOf, refuse, type Area, type Call, type World } from '../world'
import { orderRecord } from './records'
import { isUnrated, orders, ordersOf } from './orders'
import type { Order } from './order'

// Lists of orders, for the buyers and for the staff in charge.

/** The states that each tab of the app shows. */
const tabs: Record<string, Order['status'][]> = {
  1: ['UNPAID'],
  2: ['PENDING_RECEIVE', 'DELIVERY_FINISHED'],
  3: ['FINISHED', 'CLOSED', 'REJECTED'],
  4: ['CANCELED', 'CANCELING'],
  6: ['PENDING_SHIPMENT'],
}

type Wanted = (order: Order) => boolean

const isUnpaid: Wanted = ({ status }) => status === 'UNPAID'
const isOnItsWay: Wanted = ({ status }) => status === 'PENDING_RECEIVE'

/**
 * Without `showStatus`, every state passes; a tab that `tabs` lacks, such as 5, is refused. That
 * check runs per order, so an empty list never triggers it.
 */
const inTab =
  ({ showStatus, startTime, endTime }: Call['fields']): Wanted =>
  ({ status, placedAt }) =>
    (!showStatus || (tabs[showStatus] ?? refuse('订单状态错误')).includes(status)) &&
    isBetween(momentText(placedAt), startTime, endTime)

/** Without a text, returns all orders. */
function searchOrders(call: Call, found: Order[], text = '') {
  const viewer = callerOf(call)
  return found.flatMap(order => {
    const record = orderRecord(call.world, order, viewer)
    const { orderNo, customerName, customerPhone, ownerName, shippingAddress, contractNo } = record
    const goods = order.lines.map(({ goodsName, sku }) => `${goodsName} ${sku}`)
    // `join` turns missing values into empty text. All fields are searched as one string, with
    // case, so `text` may also run from one field into the next across the space.
    const texts = [orderNo, customerName, customerPhone, ownerName, shippingAddress, contractNo, ...goods]
    return texts.join(' ').includes(text) ? [record] : []
  })
}

/**
 * The search comes before the paging, so that pages are cut from the matches and not from all
 * found orders.
 */
const page = (call: Call, found: Order[], text?: string) =>
  pageOf(searchOrders(call, found, text), call.fields, 'pages')

/**
 * Both ids go through `Number`, since the request may send text. A missing id becomes NaN, which
 * equals nothing, so the list is then empty.
 */
export const ordersCollectedAtStore = (world: World, storeId?: number | string) =>
  orders(world).filter(
    ({ delivery }) =>
      delivery.deliveryType === 'SELF_TAKE' && Number(delivery.bookingStoreId) === Number(storeId),
  )

/** Returns the orders that a request may see: the caller's own, or for store staff those of a member or of a store. */
function visibleOrders(call: Call) {
  const { world, session, fields } = call
  const { userID, userId = userID, identityType, deliveryType } = fields
  const { user } = callerOf(call)
  // Channel sales staff see all orders of a store: of the one that the request names, or else of their own.
  const isChannel = user.number === 'GZC001' && user.postType === 'SALES_POST_RETAIL'
  const storeId = fields.storeId || (isChannel && user.storeId)
  // For staff, any delivery type in the request selects the goods collected at a store, and the
  // user id no longer matters. Without a store in the request, the caller's own is taken.
  if (isStoreStaff(session) && deliveryType) return ordersCollectedAtStore(world, storeId || user.storeId)
  const isOwn = Number(userId) === session.userId
  // The caller's own id plus a store means the whole store: an order counts by the store of the
  // user who created it.
  if (isOwn && isStoreStaff(session) && storeId)
    return orders(world).filter(({ creator }) => findUser(world, creator)?.user.storeId === Number(storeId))
  if (!isOwn && !isStoreStaff(session)) refuse('无权查看他人的订单！')
  return ordersOf(world, { userId, identityType })
}

/** Returns the orders that the caller, a customer manager, pays for customers. */
const paidByStaff = ({ world, session }: Call) =>
  orders(world).filter(({ payer }) => payer?.userId === session.userId)

export const main: Area = server => {
  const dates = ['startTime?', 'endTime?']
  const paging = ['page', 'size', 'deliveryType']
  const whose = ['userId', 'identityType']
  const owner = ['userID', 'identityType', 'showStatus', 'storeId?', 'deliveryType?']

  server.route('/app/order/list', { fields: [...owner, 'page', 'size', ...dates] }, call =>
    page(call, visibleOrders(call).filter(inTab(call.fields))),
  )

  server.route('/app/order/search', { fields: [...owner, 'condition'] }, call =>
    searchOrders(call, visibleOrders(call), call.fields.condition),
  )

  server.route('/app/delivery/logistics/list', { fields: [...whose, ...paging] }, call =>
    page(call, ordersOf(call.world, call.fields).filter(isOnItsWay)),
  )

  server.route('/app/order/payForAnother/list', { fields: [...whose, ...paging, 'keywords?'] }, call =>
    page(call, paidByStaff(call).filter(isUnpaid), call.fields.keywords),
  )
  server.route(
    '/app/order/list/sellerManager/payFor',
    { fields: [...whose, ...paging, 'keywords?'] },
    call => {
      // Every state but UNPAID counts, so cancelled orders are listed here too.
      const paid = paidByStaff(call).filter(order => !isUnpaid(order))
      return page(call, paid, call.fields.keywords)
    },
  )

  server.route(
    '/app/order/list/pending/evaluation',
    { fields: [...whose, 'showStatus', 'page', 'size'] },
    call => page(call, ordersOf(call.world, call.fields).filter(isUnrated)),
  )

  const firm = ['storeId', 'identityType', 'showStatus', 'keywords?', ...paging, ...dates]
  server.route('/app/order/fitCompany/list', { fields: firm }, call => {
    const { world, fields } = call
    // An order belongs to the firm of its customer, or to that of its creator if no customer is
    // set.
    const ofFirm = orders(world).filter(
      ({ creator, customer = creator }) =>
        companyOfProjectManager(world, customer.userId)?.storeId === Number(fields.storeId),
    )
    return page(call, ofFirm.filter(inTab(fields)), fields.keywords)
  })
}
