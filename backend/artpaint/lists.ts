/*
 * Answers the requests for lists of art-paint orders and repairs, and for the number of orders in
 * each status. All three first decide from the user's rights and the request's type which orders
 * are visible, then filter or count them. The lists also apply a tab and a search, cut out one
 * page and only then build the records to show. Counting and listing share the same visibility
 * function, which keeps their numbers in agreement.
 */
import type { ArtOrderStatus, DispatchKind } from '../../src/artpaint/order'
import type { ListedArtOrder } from '../../src/artpaint/order-card'
import type { StateCount } from '../../src/artpaint/order-list'
import { findStore } from '../company/company'
import { addressText } from '../orders/records'
import { callerOf } from '../company/people'
import { findIndividualCustomer, customerSeller as managerOf } from '../customers/book'
import { sampleBoardNumbers } from '../proofing/records'
import { artWorkers } from '../company/workers'
import { dayText, isBetween, pageOf, refuse, type Area, type Call, type World } from '../world'
import {
  artCustomerFields,
  isDispatcherOf,
  inspectionDispatches,
  artLinesIn,
  sharedOrderFields,
  artOrderSeller,
  currentWorkerIds,
  workDispatches,
} from './detail'
import { artOrderPrice } from './lines'
import { artOrders } from './orders'
import type { ArtOrder } from './order'
import { repairs, type Repair } from './repair-records'
import { repairRecord } from './repairs'
import { artRightsOf } from './rights'

// Lists of art-paint orders and of their repairs.

const dayOf = (milliseconds?: number) => (milliseconds ? dayText(milliseconds) : undefined)

/**
 * Only an individual customer, of identity type 6, has a manager looked up in the customer book.
 * For all others `manager` stays undefined, and so do the fields taken from it.
 */
export function listedArtOrder({ world, session }: Call, order: ArtOrder): ListedArtOrder {
  const { customer, lines, records } = order
  const isMember = customer.identityType === 6
  const member = isMember ? findIndividualCustomer(world, customer.userId) : undefined
  const manager = member && managerOf(world, member)
  // The manager's store and contact details are sent only where they differ from the order's own
  // store and seller. Without a manager both flags are true, but the fields stay undefined.
  const isElsewhere = manager?.storeId !== order.storeId
  const isOthers = manager?.empId !== artOrderSeller(world, order)?.userId
  // The records are kept newest first, so the first match is the latest dispatch of these kinds. A
  // changed order of the records would show outdated dates.
  const last = (kinds: DispatchKind[]) => records.find(({ fwDispatchType }) => kinds.includes(fwDispatchType))
  const inspection = last(inspectionDispatches)
  const work = last(workDispatches)
  const done = last(['CONSTRUCTION'])
  return {
    ...sharedOrderFields(world, order),
    companyFlag: artLinesIn(order).join(),
    goodsLevelType: lines.find(({ goodsLevelType }) => goodsLevelType)?.goodsLevelType,
    identityType: customer.identityType,
    alreadyToPay: artOrderPrice(world, order),
    estimateBaseInspectTime: dayOf(inspection?.baseInspectTime),
    estimateStartConstructTime: dayOf(work?.constructTime),
    estimateConstructTime: dayOf(work?.finish),
    actualStartConstructTime: dayOf(done?.constructTime),
    actualConstructTime: dayOf(done?.finish),
    gstoreName: isElsewhere ? manager?.storeName : undefined,
    gempName: isOthers ? manager?.name : undefined,
    gempNamePhone: isOthers ? manager?.mobile : undefined,
    ascriptionSeller: session.identityType === 0 && isMember ? manager?.empId === session.userId : undefined,
    constructors: currentWorkers(order)
      .map(({ name, mobile }) => `${name}/${mobile}`)
      .join(),
    workStatusAll: [...new Set(order.clockIns.map(({ workStatus }) => workStatus))].join(),
    samplePlate: sampleBoardNumbers(world, order).join(),
  }
}

/**
 * Filtering the list of workers, instead of mapping the ids, names a worker once even if he works
 * on several product lines of the order.
 */
const currentWorkers = (order: ArtOrder) => {
  const ids = artLinesIn(order).flatMap(line => currentWorkerIds(order, line))
  return artWorkers.filter(({ id }) => ids.includes(id))
}

/**
 * Returns a function that tells whether the user's list includes an order. The request's `type` is 1 for the user's own
 * orders, 2 for orders that the user dispatches, and 3 for all orders of the user's product lines. The delivery centre
 * has all product lines.
 */
function visibleOrders(call: Call): (order: ArtOrder) => boolean {
  const { world, session, fields } = call
  const { userId, identityType } = session
  const { user } = callerOf(call)
  const { showAppData, companyFlag = '' } = artRightsOf(call)
  const isCentre = identityType === 8
  const leadsStore = identityType === 4 || identityType === 5
  // The types are tested as text because that is how the request's fields are compared here.
  if (fields.type === '2') return order => isDispatcherOf(world, order, session)
  // One matching product line is enough: with the right to `MV`, an order with an MV line and
  // another line is included. A user without the right falls through to the refusal below.
  if (fields.type === '3' && (isCentre || showAppData))
    return order => isCentre || artLinesIn(order).some(line => companyFlag.split(',').includes(line))
  if (fields.type !== '1') refuse('您没有查看权限！')
  return order => {
    // For the delivery centre, the user's own orders are those on which the user currently works.
    // Having created one does not count.
    if (isCentre) return currentWorkers(order).some(({ id }) => id === userId)
    const { creator, customer, assistEmpId, storeId } = order
    // A missing `assistEmpId` becomes NaN here, which equals no real user id.
    const isInvolved = [
      creator.userId,
      customer.userId,
      Number(assistEmpId),
      artOrderSeller(world, order)?.userId,
    ]
    // Identity types 4 and 5 also see every order of their own store, whoever sold it.
    return isInvolved.includes(userId) || (leadsStore && storeId === user.storeId)
  }
}

const closed: ArtOrderStatus[] = ['FINISHED', 'CANCELED']

/**
 * Besides the statuses themselves there are three special tabs: `-1` for all orders, `CLOSURE` for
 * two statuses together, and `REPAIR_WORKER`, which depends on the repairs and not on the order's
 * status. Any other value must equal the status exactly.
 */
function isInTab(world: World, order: ArtOrder, tab: string) {
  if (tab === '-1') return true
  if (tab === 'CLOSURE') return closed.includes(order.status)
  if (tab === 'REPAIR_WORKER')
    return repairs(world).some(repair => repair.order === order && repair.status === 'REPAIRING')
  return order.status === tab
}

/** Only the tabs of all orders and of closed orders can be limited to a period. */
const hasPeriod = (tab?: string) => tab === '-1' || tab === 'CLOSURE'

/** Searches numbers, addresses, stores, customer managers and customers. */
function matchesSearch({ world, fields }: Call, order: ArtOrder, number = '') {
  const { customerName, customerPhone } = artCustomerFields(world, order)
  // Of the payments, only the oldest can be found by its number. `number` is that of a repair, and
  // empty when orders are searched.
  const numbers = [number, order.number, order.payments[0]?.orderNumber]
  const people = [
    findStore(order.storeId)?.name,
    artOrderSeller(world, order)?.name,
    customerName,
    customerPhone,
  ]
  // Missing parts become empty text when joined, and missing or empty keywords match every order.
  return [...numbers, ...people, addressText(order.site)].join(' ').includes(fields.keywords ?? '')
}

function listOrders(call: Call) {
  const { world, fields } = call
  const { orderStatus = '', startTime, endTime } = fields
  const found = artOrders(world)
    .filter(visibleOrders(call))
    .filter(
      order =>
        isInTab(world, order, orderStatus) &&
        isBetween(dayText(order.placedAt), startTime, endTime) &&
        matchesSearch(call, order),
    )
  // Cards are built for the orders of this page only, since each one needs prices, dispatches and
  // customers.
  const page = pageOf(found, fields, 'total')
  return { ...page, list: page.list.map(order => listedArtOrder(call, order)) }
}

function countOrders(call: Call) {
  const { world } = call
  const found = artOrders(world).filter(visibleOrders(call))
  // Only statuses that occur are returned, so none has the quantity 0. Two orders in one status
  // and one in another give two entries, with 2 and 1.
  const states = [...new Set(found.map(({ status }) => status))]
  return states.map((status): StateCount => ({
    status,
    qty: found.filter(order => order.status === status).length,
  }))
}

/** Workers see the repairs to which they were sent, not those of the orders on which they worked. */
function listRepairs(call: Call) {
  const { world, session, fields } = call
  const { type, statusDesc } = fields
  // This also runs for workers, whose result does not use it, so a type other than 1, 2 or 3 is
  // refused for them too.
  const isSeen = visibleOrders(call)
  const isSent = (repair: Repair) =>
    repair.lines.some(({ companyFlag }) => currentWorkerIds(repair, companyFlag).includes(session.userId))
  // For other users, a repair is visible whenever its order is. Repairs then keep their own status
  // filter, where `-1` means all.
  const found = repairs(world)
    .filter(repair => (type === '1' && session.identityType === 8 ? isSent(repair) : isSeen(repair.order)))
    .filter(
      ({ status, order, number }) =>
        (statusDesc === '-1' || statusDesc === status) && matchesSearch(call, order, number),
    )
  const page = pageOf(found, fields, 'total')
  return { ...page, list: page.list.map(repair => repairRecord(world, repair)) }
}

export const main: Area = server => {
  const who = ['userId', 'identityType', 'type']
  server.route('/app/artLacquer/getGroupByStatusQty', { fields: who }, countOrders)
  server.route(
    '/app/artLacquer/page/condition',
    {
      fields: ({ orderStatus }) => [
        ...who,
        'companyFlag',
        'orderStatus',
        'page',
        'size',
        'keywords?',
        ...(hasPeriod(orderStatus) ? ['startTime?', 'endTime?'] : []),
      ],
    },
    listOrders,
  )
  server.route(
    '/app/artLacquer/repair/page/condition',
    { fields: [...who, 'companyFlag', 'statusDesc', 'page', 'size', 'keywords?'] },
    listRepairs,
  )
}
