/*
 * Answers two requests about art-paint orders: one page of a filtered list, and the number of
 * orders in each status. Both begin with `ordersFor`, where the `type` of the request decides
 * which orders the caller gets to see. The list then keeps the orders of one tab, turns each into
 * the record that the app receives, and searches text and days on that record before it cuts the
 * page. The count stops after the first step, so tab, keywords and days don't affect it. Nothing
 * here changes an order.
 */
import type { ArtOrderStatus, DispatchKind } from '../src/artpaint/order'
import { customerOf, dispatches, linesIn, sellerOf, siteOf, timeOf, workersOn } from './art-detail'
import { costOfLines, priceAccount, surchargesOf } from './art-lines'
import { artOrders, type ArtOrder } from './art-orders'
import { repairs } from './art-repair-records'
import { artRightsOf } from './art-rights'
import { sum } from './catalogue'
import { storeOf } from './company'
import { customerManager } from './customer-search'
import { addressOf } from './order-records'
import { callerOf } from './people'
import { platesFor } from './proofing-records'
import { artWorkers } from './workers'
import { pageOf, refuse, type Area, type Call, type World } from './world'

// Lists of art-paint orders.

const dayOf = (milliseconds?: number) => timeOf(milliseconds)?.toString().slice(0, 10)

/** An order as its lists send it. */
export function listedOrder({ world, session }: Call, order: ArtOrder) {
  const { creator, customer, lines, records } = order
  const seller = sellerOf(world, order)
  const store = storeOf(order.storeId)!
  // The fields gstoreName, gempName and gempNamePhone are filled only for a member, and only where
  // his customer manager's store or id differs from the store or the seller of the order. If no
  // seller is found, the manager counts as different and is sent.
  const isMember = customer.identityType === 6
  const isElsewhere = isMember && customerManager.storeId !== order.storeId
  const isOthers = isMember && customerManager.empId !== seller?.userId
  // Records are kept newest first, so the first match is the latest one, and a CHANGE_ record wins
  // over the dispatch that it replaces. The product line isn't compared: an order with several
  // lines shows the days of whichever was dispatched last.
  const last = (...kinds: DispatchKind[]) =>
    records.find(({ fwDispatchType }) => kinds.includes(fwDispatchType))
  const inspection = last('DISTRIBUTION', 'CHANGE_DISTRIBUTION')
  const work = last('DISPATCHED_WORKER', 'CHANGE_DISPATCHED_WORKER')
  const done = last('CONSTRUCTION')
  return {
    fwOrderNo: order.number,
    orderNo: order.payments[0]?.orderNumber,
    status: order.status,
    companyFlag: linesIn(order).join(),
    goodsLevelType: lines.find(({ goodsLevelType }) => goodsLevelType)?.goodsLevelType,
    identityType: creator.identityType,
    sellerDispatch: order.sellerDispatch,
    alreadyToPay: sum([costOfLines(world, priceAccount(order), lines).total, surchargesOf(order)]),
    createTime: timeOf(order.placedAt),
    canceledTime: timeOf(order.canceledAt),
    baseInspectTime: order.baseInspectTime,
    estimateBaseInspectTime: dayOf(inspection?.baseInspectTime),
    constructTime: order.constructTime,
    estimateStartConstructTime: dayOf(work?.constructTime),
    estimateConstructTime: dayOf(work?.finish),
    actualStartConstructTime: dayOf(done?.constructTime),
    actualConstructTime: dayOf(done?.finish),
    storeId: order.storeId,
    storeName: store.name,
    structureCode: store.company,
    empName: seller?.name,
    empNamePhone: seller?.mobile,
    gstoreName: isElsewhere ? storeOf(customerManager.storeId)!.name : undefined,
    gempName: isOthers ? customerManager.empName : undefined,
    gempNamePhone: isOthers ? customerManager.empPhone : undefined,
    ...customerOf(world, order),
    ascriptionSeller:
      session.identityType === 0 && isMember ? customerManager.empId === session.userId : undefined,
    designerName: order.designerName,
    designerPhone: order.designerPhone,
    ...siteOf(order),
    constructors: workersOf(order)
      .map(({ name, mobile }) => `${name}/${mobile}`)
      .join(),
    samplePlate: [
      ...new Set([...platesFor(world, order.number), ...lines.flatMap(line => line.samplePlate || [])]),
    ].join(),
  }
}

/**
 * Goes from the order's product lines to worker ids and then filters `artWorkers`, so a worker on
 * two lines appears once, and the names follow the order of `artWorkers`.
 */
const workersOf = (order: ArtOrder) => {
  const ids = linesIn(order).flatMap(line => workersOn(order, line))
  return artWorkers.filter(({ id }) => ids.includes(id))
}

// Whose orders

/** 1 his own, 2 those that he dispatches, 3 all of the lines that he follows; the delivery centre follows all. */
function ordersFor(call: Call) {
  const { world, session, fields } = call
  const { userId, identityType } = session
  const { user } = callerOf(call)
  const { showAppData, companyFlag = '' } = artRightsOf(call)
  const isOwn = (order: ArtOrder) => {
    const { creator, customer, assistEmpId, storeId } = order
    // For identity type 8 an order is his own only if he is among its workers. Having created it
    // doesn't count.
    if (identityType === 8) return workersOf(order).some(({ id }) => id === userId)
    const leadsStore = identityType === 4 || identityType === 5
    // An undefined assistEmpId becomes NaN here, which matches no real user id.
    const isInvolved = [creator.userId, customer.userId, Number(assistEmpId), sellerOf(world, order)?.userId]
    return isInvolved.includes(userId) || (leadsStore && storeId === user.storeId)
  }
  // companyFlag is a list joined by commas: with 'MV,SN' an order is followed as soon as one of
  // its lines is MV or SN.
  const isFollowed = (order: ArtOrder) =>
    identityType === 8 || linesIn(order).some(line => companyFlag.split(',').includes(line))
  // The refusal for type 3 is wrapped in a function, because a direct call would run while this
  // table is built and refuse types 1 and 2 too. An unknown type is refused below, before the
  // first order is looked at.
  const sights: Record<string, (order: ArtOrder) => boolean> = {
    1: isOwn,
    2: order => dispatches(world, order, session),
    3: identityType === 8 || showAppData ? isFollowed : () => refuse('您没有查看权限！'),
  }
  return artOrders(world).filter(sights[fields.type!] ?? refuse('查询类型错误！'))
}

// What is asked of them

const closed: ArtOrderStatus[] = ['FINISHED', 'CANCELED']

/**
 * REPAIR_WORKER depends on the repairs and not on the order's own status, so one order can be in
 * that tab and in the tab of its status. An empty tab matches no order.
 */
function isInTab(world: World, order: ArtOrder, tab: string) {
  if (tab === '-1') return true
  if (tab === 'CLOSURE') return closed.includes(order.status)
  if (tab === 'REPAIR_WORKER')
    return repairs(world).some(repair => repair.order === order && repair.status === 'REPAIRING')
  return order.status === tab
}

/** Only these tabs are long enough for a range of days. */
const hasDates = (tab?: string) => tab === '-1' || tab === 'CLOSURE'

function list(call: Call) {
  const { world, fields } = call
  const { orderStatus = '', keywords = '', startTime = '', endTime = '' } = fields
  const found = ordersFor(call)
    .filter(order => isInTab(world, order, orderStatus))
    .map(order => ({ order, record: listedOrder(call, order) }))
    .filter(({ order, record }) => {
      // The day is compared as text with startTime and endTime, so these must be written in the
      // same form. Both ends are included: the same day as start and end finds the orders of that
      // day.
      const day = dayOf(order.placedAt)!
      // orderNo is the number of the first payment. Numbers of later payments aren't searched.
      const { fwOrderNo, orderNo, storeName, empName, customerName, customerPhone } = record
      const address = addressOf({ delivery: order.site })
      // Missing values become empty text when joined, and empty keywords match every order.
      const texts = [fwOrderNo, orderNo, storeName, empName, customerName, customerPhone, address]
      return (
        texts.join(' ').includes(keywords) && (!startTime || day >= startTime) && (!endTime || day <= endTime)
      )
    })
  // The page is cut last, so it is taken from the matching orders only.
  return pageOf(
    found.map(({ record }) => record),
    fields,
    'total',
  )
}

/**
 * A status without orders is left out instead of being sent with 0. FINISHED and CANCELED are
 * counted apart, although the list shows both under CLOSURE.
 */
function count(call: Call) {
  const found = ordersFor(call)
  const states = [...new Set(found.map(({ status }) => status))]
  return states.map(status => ({ status, qty: found.filter(order => order.status === status).length }))
}

export const main: Area = server => {
  const who = ['userId', 'identityType', 'type']
  server.route('/app/artLacquer/getGroupByStatusQty', { fields: who }, count)
  server.route(
    '/app/artLacquer/page/condition',
    {
      // The accepted fields depend on the tab in the same request: startTime and endTime are
      // listed only for '-1' and CLOSURE.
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
}
