import type {
  ArtPaintOrder,
  DispatchKind,
  DispatchRecord,
  OrderPayment,
  RepairedArea,
  RepairSummary,
} from '../../src/artpaint/order'
import type { ArtLine } from '../../src/core/trade/art-lines'
import type { Bill, OrderDetail, Surcharge } from '../../src/orders/detail/order-detail'
import type { OrderedLine } from '../../src/orders/goods-lines'
import { sum } from '../company/catalogue'
import { companyOf, cities, storeOf } from '../company/company'
import { companyOfManager } from '../company/decoration-companies'
import { artLines, isDesignFee } from '../company/effects'
import type { Order } from '../orders/order'
import { personOf } from '../company/people'
import { findPerson } from '../customers/book'
import { artWorkers, dispatchers } from '../company/workers'
import { momentText, refuse, type Area, type Call, type Session, type World } from '../world'
import { priceOfRepair, repairs, repairTexts } from './repair-records'
import { payTexts } from './vouchers'
import { costOfLines, couponsOn, priceAccount, priceOfOrder, surchargesOf } from './lines'
import { findArtOrder, isPaid, leftPayment, stepOf } from './orders'
import type { ArtOrder } from './order'

// An art-paint order as its detail sends it.

const timeOf = (milliseconds?: number) => (milliseconds ? momentText(milliseconds) : undefined)

/** Who has sold an order. That of a project manager is his firm's customer manager. */
export function sellerOf(world: World, { creator }: ArtOrder) {
  const { empId, empName, empPhone } =
    companyOfManager(world, creator.userId)?.employeeVOList.find(({ id }) => id === creator.userId) ?? {}
  if (creator.identityType === 2) return { userId: empId, name: empName, mobile: empPhone }
  return personOf(world, creator)?.user
}

/** Members, retail customers, small and large decoration firms. */
export function customerOf(world: World, { customer: { userId, identityType } }: Pick<ArtOrder, 'customer'>) {
  const firm = identityType === 2 ? companyOfManager(world, userId) : undefined
  const manager = firm?.employeeVOList.find(({ id }) => id === userId)
  const one = findPerson(world, userId)
  const cusType = firm
    ? firm.fitCompayType === 'MONTHLY'
      ? 'DZ'
      : 'XZ'
    : one?.customerType === 'RETAIL'
      ? 'LS'
      : 'HY'
  return {
    cusType,
    customerId: userId,
    customerName: firm?.storeName ?? one?.name,
    customerPhone: manager?.mobile ?? one?.mobile,
    customerType: firm ? undefined : one?.customerType,
    ascriptionSeller: true,
    zsStoreId: firm?.storeId,
    zsStoreName: firm?.storeName,
    zsEmpName: manager?.name,
    zsEmpNamePhone: manager?.mobile,
    cashStoreName: firm?.storeName,
  } as const satisfies Partial<ArtPaintOrder>
}

/** Whose walls they are, and where. */
export const siteOf = ({ site }: Pick<ArtOrder, 'site'>) =>
  ({
    ownerName: site.ownerName,
    ownerPhone: site.ownerPhone,
    deliveryProvince: site.deliveryProvince,
    deliveryCity: site.deliveryCity,
    deliveryCounty: site.deliveryCounty,
    deliveryStreet: site.deliveryStreet,
    residenceName: site.residenceName,
    detailedAddress: site.detailedAddress,
  }) satisfies Partial<ArtPaintOrder>

export const inspections: DispatchKind[] = ['DISTRIBUTION', 'CHANGE_DISTRIBUTION']
export const works: DispatchKind[] = ['DISPATCHED_WORKER', 'CHANGE_DISPATCHED_WORKER']
const repairWorks: DispatchKind[] = ['REPAIR_WORKER', 'CHANGE_REPAIR_WORKER']

type Dispatched = Pick<ArtOrder, 'records'>

/** Of the dispatches for a line the last one counts. */
export const lastDispatch = ({ records }: Dispatched, line: ArtLine, kinds: DispatchKind[]) =>
  records.find(({ companyFlag, fwDispatchType }) => companyFlag === line && kinds.includes(fwDispatchType))

/** The workers whom a record names. */
export const workerIdsOf = ({ constructorIds = '' }: Pick<DispatchRecord, 'constructorIds'>) =>
  String(constructorIds).split(',').filter(Boolean).map(Number)

/** Who works on a line at present. */
export const workersOn = (order: Dispatched, line: ArtLine) =>
  workerIdsOf(lastDispatch(order, line, [...inspections, ...works, ...repairWorks]) ?? {})

export const linesIn = ({ lines }: ArtOrder): ArtLine[] =>
  artLines.filter(line => lines.some(({ companyFlag }) => companyFlag === line))

export const dispatches = (world: World, order: ArtOrder, { userId, identityType }: Session) =>
  identityType === 8 && (order.dispatchers ?? dispatchers(world).map(({ id }) => id)).includes(userId)

/** What both the lists and the detail say of an order. */
export function orderFields(world: World, order: ArtOrder) {
  const seller = sellerOf(world, order)
  const store = storeOf(order.storeId)!
  return {
    fwOrderNo: order.number,
    orderNo: order.payments[0]?.orderNumber,
    status: order.status,
    sellerDispatch: order.sellerDispatch,
    createTime: timeOf(order.placedAt),
    canceledTime: timeOf(order.canceledAt),
    baseInspectTime: order.baseInspectTime,
    constructTime: order.constructTime,
    storeId: order.storeId,
    storeName: store.name,
    structureCode: store.company,
    empName: seller?.name,
    empNamePhone: seller?.mobile,
    ...customerOf(world, order),
    designerName: order.designerName,
    designerPhone: order.designerPhone,
    ...siteOf(order),
  } satisfies Partial<ArtPaintOrder>
}

function artOrderRecord(world: World, order: ArtOrder, session: Session): ArtPaintOrder {
  const { creator, site, records } = order
  const seller = sellerOf(world, order)
  const left = leftPayment(order)
  const step = stepOf(order)
  const repaired = repairs(world).filter(repair => repair.order === order)
  const perLine = artLines.map(line => [line, workersOn(order, line)] as const)
  const rights: Partial<ArtPaintOrder> = Object.fromEntries(
    perLine.flatMap(([line, ids]) => [
      [`idsOf${line}`, ids],
      [`whetherConstructOf${line}`, ids.includes(session.userId)],
    ]),
  )
  return {
    ...orderFields(world, order),
    whetherDispatcher: dispatches(world, order, session),
    remark: order.remark,
    decoration: order.decoration,
    totalMoney: priceOfOrder(world, order),
    enableFwPayType: step === 'FIRST_ORDER' || step === 'TAIL_ORDER' ? [step] : [],
    unpaidInfo: left && {
      status: 'UNPAID',
      orderNo: left.orderNumber,
      orderType: left.artPayment!.kind as 'FIRST_ORDER',
    },
    fwOrderPayInfoVOList: order.payments
      .filter(isPaid)
      .map(({ orderNumber, total: money, payments, placedAt, artPayment }): OrderPayment => ({
        fwPayType: artPayment!.kind,
        orderNo: orderNumber,
        orderMoney: money,
        payType: payments.map(({ payType }) => payTexts[payType] ?? '线下支付').join('、'),
        orderTime: timeOf(payments.at(-1)?.time ?? placedAt),
      })),
    cityName: cities.find(({ id }) => id === companyOf(storeOf(order.storeId)!.company).cityId)?.name,
    sellerId: seller?.userId,
    sellerName: seller?.name,
    sellerPhone: seller?.mobile,
    creatorId: creator.userId,
    creatorIdentityType: creator.identityType,
    assistEmpId: order.assistEmpId,
    assistEmpName: order.assistEmpName,
    assistEmpPhone: order.assistEmpPhone,
    assistStoreId: order.assistStoreId,
    assistStoreName: order.assistStoreName,
    contactPeople: site.receiver,
    contactPhone: site.receiverPhone,
    recommender: order.recommender,
    recommenderPhone: order.recommenderPhone,
    orderPhotos: order.orderPhotos,
    fwConstructInfoList: order.lines,
    surchargeInfoVOList: order.surcharges,
    surchargeList: [],
    ids: [...new Set(perLine.flatMap(([, ids]) => ids))],
    employees: artWorkers,
    ...rights,
    fwDispatchedWorkerInfoDOList: records,
    repairInfoDOList: repaired.map((repair): RepairSummary => ({
      repairOrderNo: repair.number,
      createTime: timeOf(repair.createdAt),
      totalPrice: priceOfRepair(repair),
      statusDesc: repairTexts[repair.status],
    })),
    repairConstructInfoDOList: repaired.flatMap(({ number, lines }) =>
      lines.map(({ acreage }): RepairedArea => ({ repairOrderNo: number, acreage })),
    ),
    storeWarehouseRecipientsInfos: order.requisitions ?? [],
  }
}

/** The whole order is on the bill of each of its payments. */
export function workBill(world: World, { artPayment }: Order): Bill {
  if (!artPayment) return {}
  const order = findArtOrder(world, artPayment.fwOrderNo)
  const { total, goods, added, leftOut, discount } = costOfLines(world, priceAccount(order), order.lines)
  const coupons = couponsOn(world, order)
  // Surcharges are due with the tail.
  const surcharge = artPayment.kind === 'TAIL_ORDER' ? surchargesOf(order) : 0
  return {
    totalPrice: goods,
    addProcedure: added,
    subtractProcedure: leftOut,
    totalActualPriceDiscount: discount,
    couponDiscount: coupons.goods,
    orderAmountSubtotal: sum([total, surcharge, coupons.topUp, -coupons.goods]),
  }
}

/** What the order of a payment says of the walls. */
export function paidWork(world: World, { artPayment }: Order): Partial<OrderDetail> {
  if (!artPayment) return {}
  const order = findArtOrder(world, artPayment.fwOrderNo)
  const { trial, total } = costOfLines(world, priceAccount(order), order.lines)
  const fees = order.lines.filter(isDesignFee).map(line => sum([line.price]) * sum([line.baseInspectAcreage]))
  return {
    goodsList: order.lines.map(
      ({
        gid = 0,
        price,
        goodsPircture,
        baseInspectAcreage,
        addProcedure,
        subtractProcedure,
        ...line
      }): OrderedLine => ({
        ...line,
        goodsId: gid,
        coverImageUri: goodsPircture,
        retailPrice: price,
        addProcedure,
        subtractProcedure,
        // Designs are counted in pieces.
        ...(isDesignFee(line) ? { qty: baseInspectAcreage } : { decimalsQty: baseInspectAcreage }),
        goodsType: 'GOODS',
      }),
    ),
    orderSurchargeInfoVOList:
      artPayment.kind === 'TAIL_ORDER'
        ? order.surcharges.map(
            ({ surchargeType = '', companyFlag, unitPrice, unit, qty, totalPrice }): Surcharge => ({
              surchargeType,
              companyFlag,
              unitPrice,
              unit,
              qty,
              totalPrice,
            }),
          )
        : [],
    trialTotalInfoMap: trial.trialTotalInfoMap,
    totalPrice: sum([total, ...fees.map(fee => -fee)]),
    totalBaseInspectAcreage: trial.totalQty,
  }
}

/** Whoever sells, dispatches, works on or pays for an order sees it. */
function seen(call: Call, order: ArtOrder) {
  const { world, session } = call
  const mine = [order.creator, order.customer].some(({ userId }) => userId === session.userId)
  const isStaff = [0, 4, 5, 8].includes(session.identityType)
  return mine || isStaff || dispatches(world, order, session) ? order : refuse('无权查看他人的效果订单！')
}

export const main: Area = server =>
  server.route(
    '/app/artLacquer/getAppArtLacquerOrderDetailInfo',
    { fields: ['userId', 'identityType', 'artLacquerNo', 'type'] },
    call => {
      const { world, fields, session } = call
      if (!['1', '2', '3'].includes(fields.type!)) refuse('查询类型错误！')
      return artOrderRecord(world, seen(call, findArtOrder(world, fields.artLacquerNo)), session)
    },
  )
