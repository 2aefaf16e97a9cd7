import type { ArtOrderStatus, DispatchKind } from '../../src/artpaint/order'
import type { ListedOrder } from '../../src/artpaint/order-card'
import type { StateCount } from '../../src/artpaint/order-list'
import { storeOf } from '../company/company'
import { addressOf } from '../orders/records'
import { callerOf } from '../company/people'
import { findPerson, sellerOf as managerOf } from '../customers/book'
import { platesOf } from '../proofing/records'
import { artWorkers } from '../company/workers'
import { dayText, isBetween, pageOf, refuse, type Area, type Call, type World } from '../world'
import {
  customerOf,
  dispatches,
  inspections,
  linesIn,
  orderFields,
  sellerOf,
  workersOn,
  works,
} from './detail'
import { priceOfOrder } from './lines'
import { artOrders } from './orders'
import type { ArtOrder } from './order'
import { repairs, type Repair } from './repair-records'
import { repairRecord } from './repairs'
import { artRightsOf } from './rights'

// Lists of art-paint orders.

const dayOf = (milliseconds?: number) => (milliseconds ? dayText(milliseconds) : undefined)

/** An order as its lists send it. */
export function listedOrder({ world, session }: Call, order: ArtOrder): ListedOrder {
  const { customer, lines, records } = order
  const isMember = customer.identityType === 6
  const member = isMember ? findPerson(world, customer.userId) : undefined
  const manager = member && managerOf(world, member)
  const isElsewhere = manager?.storeId !== order.storeId
  const isOthers = manager?.empId !== sellerOf(world, order)?.userId
  const last = (kinds: DispatchKind[]) => records.find(({ fwDispatchType }) => kinds.includes(fwDispatchType))
  const inspection = last(inspections)
  const work = last(works)
  const done = last(['CONSTRUCTION'])
  return {
    ...orderFields(world, order),
    companyFlag: linesIn(order).join(),
    goodsLevelType: lines.find(({ goodsLevelType }) => goodsLevelType)?.goodsLevelType,
    identityType: customer.identityType,
    alreadyToPay: priceOfOrder(world, order),
    estimateBaseInspectTime: dayOf(inspection?.baseInspectTime),
    estimateStartConstructTime: dayOf(work?.constructTime),
    estimateConstructTime: dayOf(work?.finish),
    actualStartConstructTime: dayOf(done?.constructTime),
    actualConstructTime: dayOf(done?.finish),
    gstoreName: isElsewhere ? manager?.storeName : undefined,
    gempName: isOthers ? manager?.name : undefined,
    gempNamePhone: isOthers ? manager?.mobile : undefined,
    ascriptionSeller: session.identityType === 0 && isMember ? manager?.empId === session.userId : undefined,
    constructors: workersOf(order)
      .map(({ name, mobile }) => `${name}/${mobile}`)
      .join(),
    workStatusAll: [...new Set(order.clockIns.map(({ workStatus }) => workStatus))].join(),
    samplePlate: platesOf(world, order).join(),
  }
}

const workersOf = (order: ArtOrder) => {
  const ids = linesIn(order).flatMap(line => workersOn(order, line))
  return artWorkers.filter(({ id }) => ids.includes(id))
}

/** 1 his own, 2 those that he dispatches, 3 all of the lines that he follows; the delivery centre follows all. */
function sightOf(call: Call): (order: ArtOrder) => boolean {
  const { world, session, fields } = call
  const { userId, identityType } = session
  const { user } = callerOf(call)
  const { showAppData, companyFlag = '' } = artRightsOf(call)
  const isCentre = identityType === 8
  const leadsStore = identityType === 4 || identityType === 5
  if (fields.type === '2') return order => dispatches(world, order, session)
  if (fields.type === '3' && (isCentre || showAppData))
    return order => isCentre || linesIn(order).some(line => companyFlag.split(',').includes(line))
  if (fields.type !== '1') refuse('您没有查看权限！')
  return order => {
    if (isCentre) return workersOf(order).some(({ id }) => id === userId)
    const { creator, customer, assistEmpId, storeId } = order
    const isInvolved = [creator.userId, customer.userId, Number(assistEmpId), sellerOf(world, order)?.userId]
    return isInvolved.includes(userId) || (leadsStore && storeId === user.storeId)
  }
}

const closed: ArtOrderStatus[] = ['FINISHED', 'CANCELED']

function isInTab(world: World, order: ArtOrder, tab: string) {
  if (tab === '-1') return true
  if (tab === 'CLOSURE') return closed.includes(order.status)
  if (tab === 'REPAIR_WORKER')
    return repairs(world).some(repair => repair.order === order && repair.status === 'REPAIRING')
  return order.status === tab
}

/** Only these tabs are long enough for a range of days. */
const hasDates = (tab?: string) => tab === '-1' || tab === 'CLOSURE'

/** By number, address, store, customer manager or customer. */
function isFound({ world, fields }: Call, order: ArtOrder, number = '') {
  const { customerName, customerPhone } = customerOf(world, order)
  const numbers = [number, order.number, order.payments[0]?.orderNumber]
  const people = [storeOf(order.storeId)?.name, sellerOf(world, order)?.name, customerName, customerPhone]
  return [...numbers, ...people, addressOf(order.site)].join(' ').includes(fields.keywords ?? '')
}

function list(call: Call) {
  const { world, fields } = call
  const { orderStatus = '', startTime, endTime } = fields
  const found = artOrders(world)
    .filter(sightOf(call))
    .filter(
      order =>
        isInTab(world, order, orderStatus) &&
        isBetween(dayText(order.placedAt), startTime, endTime) &&
        isFound(call, order),
    )
  const page = pageOf(found, fields, 'total')
  return { ...page, list: page.list.map(order => listedOrder(call, order)) }
}

function count(call: Call) {
  const { world } = call
  const found = artOrders(world).filter(sightOf(call))
  const states = [...new Set(found.map(({ status }) => status))]
  return states.map((status): StateCount => ({
    status,
    qty: found.filter(order => order.status === status).length,
  }))
}

/** The workers of a repair are its own, not those of the order. */
function listRepairs(call: Call) {
  const { world, session, fields } = call
  const { type, statusDesc } = fields
  const isSeen = sightOf(call)
  const isSent = (repair: Repair) =>
    repair.lines.some(({ companyFlag }) => workersOn(repair, companyFlag).includes(session.userId))
  const found = repairs(world)
    .filter(repair => (type === '1' && session.identityType === 8 ? isSent(repair) : isSeen(repair.order)))
    .filter(
      ({ status, order, number }) =>
        (statusDesc === '-1' || statusDesc === status) && isFound(call, order, number),
    )
  const page = pageOf(found, fields, 'total')
  return { ...page, list: page.list.map(repair => repairRecord(world, repair)) }
}

export const main: Area = server => {
  const who = ['userId', 'identityType', 'type']
  server.route('/app/artLacquer/getGroupByStatusQty', { fields: who }, count)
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
        ...(hasDates(orderStatus) ? ['startTime?', 'endTime?'] : []),
      ],
    },
    list,
  )
  server.route(
    '/app/artLacquer/repair/page/condition',
    { fields: [...who, 'companyFlag', 'statusDesc', 'page', 'size', 'keywords?'] },
    listRepairs,
  )
}
