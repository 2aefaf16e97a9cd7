/*
 * Lists designs from two sources as one list and lets a designer finish or cancel them. Art-paint
 * orders with a designStatus count as designs themselves, while those of requisitions are
 * generated examples. `listedDesigns` brings both into the same shape, and `listDesigns` filters
 * and pages the result. A change writes the status straight into the stored order or requisition
 * design, so the next list shows it.
 */
import type { ArtLine } from '../../src/core/trade/art-lines'
import { findBranchCompany, findStore } from '../company/company'
import { newNumber } from '../numbers'
import { people } from '../company/people'
import { pageOf, records, refuse, type Area, type Call, type World } from '../world'
import { artCustomerFields, artLinesIn, artOrderSeller } from './detail'
import { artOrders } from './orders'
import type { DesignStatus } from './order'
import { artRightsOf } from './rights'

// Designs (设计单) that a designer must finish before the walls are made. They belong to art-paint orders, or to
// requisitions of franchise stores.

const hour = 3600_000

interface RequisitionDesign {
  number: string
  line: ArtLine
  designStatus: DesignStatus
  placedAt: number
  storeId: number
}

/** Each design has the number of its requisition. */
export const requisitionDesigns = records(world =>
  Array.from({ length: 12 }, (_, index): RequisitionDesign => {
    // Each design is 30 hours older than the one before: index 0 was placed 8 hours ago, index 1
    // 38 hours ago and index 11 338 hours ago.
    const placedAt = world.now().getTime() - (index * 30 + 8) * hour
    // Indexes 0 to 8 are still open, 9 and 11 are finished, and 10 is cancelled. Even indexes
    // belong to store 20011, odd ones to 20052.
    return {
      number: newNumber(world, 'YH', placedAt),
      line: (['MV', 'MV', 'SN', 'QDR'] as const)[index % 4]!,
      designStatus: index < 9 ? 'NOT_HANDLE' : index % 2 ? 'SEND_FINISH' : 'CANCEL',
      placedAt,
      storeId: [20011, 20052][index % 2]!,
    }
  }),
)

/** Returns when the store can collect the goods, in milliseconds. */
export const requisitionReadyTime = ({ placedAt }: { placedAt: number }) => placedAt + 72 * hour

/**
 * The store must exist. An unknown id makes the whole list fail here.
 */
const storeNames = (storeId: number) => {
  const { name, company } = findStore(storeId)!
  return { storeName: name, structureName: findBranchCompany(company).name }
}

/** Returns the newest first. */
function listedDesigns({ world, session }: Call) {
  // Requisitions have no seller of their own, so the user of the account `channel` stands in for
  // all of them. That account must exist.
  const channel = people(world).find(({ account }) => account === 'channel')!.user
  // An order without a designStatus needs no design, and the empty array drops it. The goods are
  // expected 240 hours after the order, against 72 for a requisition. For a decoration company the
  // project manager's name is sent as the customer.
  const retail = artOrders(world).flatMap(order => {
    if (!order.designStatus) return []
    const seller = artOrderSeller(world, order)
    const customer = artCustomerFields(world, order)
    return {
      orderNo: order.number,
      orderSource: 'APP' as const,
      handleStatus: order.designStatus,
      companyFlag: artLinesIn(order).join(),
      orderTime: order.placedAt,
      expectReceiveTime: order.placedAt + 240 * hour,
      ...storeNames(order.storeId),
      sellerName: seller?.name,
      sellerPhone: seller?.mobile,
      designerName: order.designerName,
      designerPhone: order.designerPhone,
      cusType: customer.cusType,
      customerName: customer.zsEmpName ?? customer.customerName,
      customerPhone: customer.customerPhone,
      cashStoreName: customer.cashStoreName,
      ascriptionSeller: session.identityType === 0 ? customer.ascriptionSeller : undefined,
      identityType: order.customer.identityType,
    }
  })
  const bought = requisitionDesigns(world).map(design => ({
    orderNo: design.number,
    orderSource: 'JMS' as const,
    handleStatus: design.designStatus,
    companyFlag: design.line,
    orderTime: design.placedAt,
    expectReceiveTime: requisitionReadyTime(design),
    ...storeNames(design.storeId),
    sellerName: channel.name,
    sellerPhone: channel.mobile,
  }))
  // Both sources are sorted together by time, so they mix in the list.
  return [...retail, ...bought].toSorted((one, other) => other.orderTime - one.orderTime)
}

function listDesigns(call: Call) {
  const { companyFlag, handleStatus, keywords = '' } = call.fields
  // This right is needed for the whole list, including the designs of retail orders.
  if (!artRightsOf(call).showJmsData) refuse('您没有查看权限！')
  // handleStatus has to match exactly, so a request without it finds nothing. An order with the
  // lines 'MV,SN' is found under either line, and an empty companyFlag finds all lines. Keywords
  // are looked up in the number only.
  const found = listedDesigns(call).filter(
    design =>
      design.handleStatus === handleStatus &&
      (!companyFlag || design.companyFlag.split(',').includes(companyFlag)) &&
      design.orderNo.includes(keywords),
  )
  return pageOf(found, call.fields, 'total', 'pages')
}

/**
 * Returns the stored object and not a copy, which is why assigning to its designStatus is enough
 * to save the change.
 */
const findDesign = (world: World, number?: string) =>
  [...artOrders(world), ...requisitionDesigns(world)].find(one => one.number === number) ??
  refuse('设计单不存在！')

function finishOrCancelDesign({ world, fields }: Call) {
  const design = findDesign(world, fields.orderNo)
  // A design is handled once: from NOT_HANDLE it goes to SEND_FINISH or CANCEL and never back. An
  // order that needs no design is refused here too, as its designStatus is undefined.
  if (design.designStatus !== 'NOT_HANDLE') refuse('该设计单已处理，请刷新查看！')
  const { handleStatus } = fields
  if (handleStatus !== 'SEND_FINISH' && handleStatus !== 'CANCEL') return refuse('操作类型错误！')
  design.designStatus = handleStatus
  return undefined
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const page = [...who, 'companyFlag', 'handleStatus', 'keywords?', 'page', 'size']
  server.route('/app/effectDesignOrder/page/condition', { fields: page }, listDesigns)
  const change = [...who, 'orderNo', 'companyFlag?', 'handleStatus']
  server.route('/app/effectDesignOrder/change/handleStatus', { fields: change }, finishOrCancelDesign)
}
