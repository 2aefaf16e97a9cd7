/*
 * Builds what the app reads about a single art-paint order, and the bill and goods of a payment
 * that belongs to one. The detail route checks the right to see the order, then `artOrderDetail`
 * extends the fields shared with the lists by payments, workers, repairs and surcharges. Who works
 * on a product line isn't stored but worked out from the order's `records`, which must stay newest
 * first. The bill and the goods find their order through the payment's fwOrderNo and price all its
 * lines with `costOfLines`. Nothing here changes an order.
 */
import type {
  ArtPaintOrder,
  DispatchKind,
  DispatchRecord,
  OrderPayment,
  RepairedArea,
  RepairSummary,
} from '../../src/artpaint/order'
import type { ArtLine } from '../../src/core/trade/art-lines'
import type { OrderBill, OrderDetail, OrderSurcharge } from '../../src/orders/detail/order-detail'
import type { OrderedLine } from '../../src/orders/goods-lines'
import { sum } from '../company/catalogue'
import { findBranchCompany, cities, findStore } from '../company/company'
import { companyOfProjectManager } from '../company/decoration-companies'
import { artLines, isDesignFee } from '../company/effects'
import type { Order } from '../orders/order'
import { findUser } from '../company/people'
import { findIndividualCustomer } from '../customers/book'
import { artWorkers, dispatchers } from '../company/workers'
import { momentText, refuse, type Area, type Call, type Session, type World } from '../world'
import { repairPrice, repairs, repairTexts } from './repair-records'
import { payTypeNames } from './vouchers'
import { costOfLines, couponValues, priceAccount, artOrderPrice, surchargeTotal } from './lines'
import { findArtOrder, isPaid, findPaymentLeftToOthers, nextPaymentKind } from './orders'
import type { ArtOrder } from './order'

// The details of an art-paint order, as the server sends them.

const timeOf = (milliseconds?: number) => (milliseconds ? momentText(milliseconds) : undefined)

/**
 * Returns the customer manager who sold the order. For a project manager's order, that is the customer manager who
 * looks after the decoration company.
 */
export function artOrderSeller(world: World, { creator }: ArtOrder) {
  // The manager's empId, empName and empPhone are in the project manager's own entry among the
  // company's employees. The empty object keeps this line from failing when no company or entry is
  // found.
  const { empId, empName, empPhone } =
    companyOfProjectManager(world, creator.userId)?.employeeVOList.find(({ id }) => id === creator.userId) ??
    {}
  // For a project manager's order the result is an object even if its fields are undefined. For
  // others it can be undefined itself, so callers read it with `?.`.
  if (creator.identityType === 2) return { userId: empId, name: empName, mobile: empPhone }
  return findUser(world, creator)?.user
}

/**
 * Returns the fields that describe the customer of an order. `cusType` is `HY` for a member, `LS` for another customer,
 * `XZ` for a small and `DZ` for a large decoration company.
 */
export function artCustomerFields(
  world: World,
  { customer: { userId, identityType } }: Pick<ArtOrder, 'customer'>,
) {
  // Only identity type 2 is looked up as a decoration company. For everyone else `firm` stays
  // undefined, and with it the fields that start with zs.
  const firm = identityType === 2 ? companyOfProjectManager(world, userId) : undefined
  const manager = firm?.employeeVOList.find(({ id }) => id === userId)
  const one = findIndividualCustomer(world, userId)
  // A company that settles MONTHLY is DZ, any other company XZ. Without a company, RETAIL gives
  // LS, and everything else gives HY, even a customer who isn't found.
  const cusType = firm
    ? firm.fitCompayType === 'MONTHLY'
      ? 'DZ'
      : 'XZ'
    : one?.customerType === 'RETAIL'
      ? 'LS'
      : 'HY'
  // For a company, customerName is the name of the company but customerPhone is that of its
  // project manager.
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

/**
 * The receiver and his phone are left out here, so the lists don't send them. The detail adds them
 * as contactPeople and contactPhone.
 */
export const siteFields = ({ site }: Pick<ArtOrder, 'site'>) =>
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

/**
 * A changed dispatch is in the same group as the first one, so whichever is newer applies.
 */
export const inspectionDispatches: DispatchKind[] = ['DISTRIBUTION', 'CHANGE_DISTRIBUTION']
export const workDispatches: DispatchKind[] = ['DISPATCHED_WORKER', 'CHANGE_DISPATCHED_WORKER']
const repairDispatches: DispatchKind[] = ['REPAIR_WORKER', 'CHANGE_REPAIR_WORKER']

/**
 * The worker lookups need nothing but the records, so they also accept an object that has only
 * those.
 */
type Dispatched = Pick<ArtOrder, 'records'>

/** Returns the newest record that sends workers to a product line. It replaces the earlier ones. */
export const lastDispatch = ({ records }: Dispatched, line: ArtLine, kinds: DispatchKind[]) =>
  records.find(({ companyFlag, fwDispatchType }) => companyFlag === line && kinds.includes(fwDispatchType))

/**
 * The ids are joined by commas, and '12,15' gives [12, 15]. Empty parts must be removed before the
 * conversion: an empty string would otherwise become worker 0.
 */
export const dispatchedWorkerIds = ({ constructorIds = '' }: Pick<DispatchRecord, 'constructorIds'>) =>
  String(constructorIds).split(',').filter(Boolean).map(Number)

/**
 * The newest dispatch of any of the three groups counts. Once repair workers are sent to a line,
 * they replace those who did the work before. A line without a dispatch has no workers, so the
 * result is an empty array.
 */
export const currentWorkerIds = (order: Dispatched, line: ArtLine) =>
  dispatchedWorkerIds(
    lastDispatch(order, line, [...inspectionDispatches, ...workDispatches, ...repairDispatches]) ?? {},
  )

/**
 * Filters the fixed list of product lines, so each appears once and in that list's order, however
 * the order's own lines are sorted.
 */
export const artLinesIn = ({ lines }: ArtOrder): ArtLine[] =>
  artLines.filter(line => lines.some(({ companyFlag }) => companyFlag === line))

/**
 * Once an order is handed over, only the listed dispatchers count. An empty list shuts everyone
 * out, because `??` falls back to all dispatchers only when there is no list.
 */
export const isDispatcherOf = (world: World, order: ArtOrder, { userId, identityType }: Session) =>
  identityType === 8 && (order.dispatchers ?? dispatchers(world).map(({ id }) => id)).includes(userId)

/** Returns the fields of an order that both the lists and the detail send. */
export function sharedOrderFields(world: World, order: ArtOrder) {
  const seller = artOrderSeller(world, order)
  // The store must exist, or the detail fails at `store.name` below.
  const store = findStore(order.storeId)!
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
    ...artCustomerFields(world, order),
    designerName: order.designerName,
    designerPhone: order.designerPhone,
    ...siteFields(order),
  } satisfies Partial<ArtPaintOrder>
}

function artOrderDetail(world: World, order: ArtOrder, session: Session): ArtPaintOrder {
  const { creator, site, records } = order
  const seller = artOrderSeller(world, order)
  const left = findPaymentLeftToOthers(order)
  // Only FIRST_ORDER and TAIL_ORDER are offered to the app in enableFwPayType. Any other step, or
  // none, leaves it empty.
  const step = nextPaymentKind(order)
  // Repairs are matched by the order object itself and not by its number, so `order` has to be the
  // stored object and not a copy.
  const repaired = repairs(world).filter(repair => repair.order === order)
  // Covers every product line, including those that the order doesn't have. These get an empty
  // array, so the fields built from it are never missing.
  const perLine = artLines.map(line => [line, currentWorkerIds(order, line)] as const)
  // Makes two fields for each line. MV, for example, gives idsOfMV with the workers' ids and
  // whetherConstructOfMV, which tells whether the user is one of them.
  const rights: Partial<ArtPaintOrder> = Object.fromEntries(
    perLine.flatMap(([line, ids]) => [
      [`idsOf${line}`, ids],
      [`whetherConstructOf${line}`, ids.includes(session.userId)],
    ]),
  )
  // The payments listed are those already paid, and each must have its artPayment. Its time is
  // that of the last part paid, or the time it was placed if it has no parts. Pay types without a
  // name are shown as 线下支付. A worker on several lines is in `ids` once, while `employees` holds
  // all workers and not just those of this order.
  return {
    ...sharedOrderFields(world, order),
    whetherDispatcher: isDispatcherOf(world, order, session),
    remark: order.remark,
    decoration: order.decoration,
    totalMoney: artOrderPrice(world, order),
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
        payType: payments.map(({ payType }) => payTypeNames[payType] ?? '线下支付').join('、'),
        orderTime: timeOf(payments.at(-1)?.time ?? placedAt),
      })),
    cityName: cities.find(({ id }) => id === findBranchCompany(findStore(order.storeId)!.company).cityId)
      ?.name,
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
      totalPrice: repairPrice(repair),
      statusDesc: repairTexts[repair.status],
    })),
    repairConstructInfoDOList: repaired.flatMap(({ number, lines }) =>
      lines.map(({ acreage }): RepairedArea => ({ repairOrderNo: number, acreage })),
    ),
    storeWarehouseRecipientsInfos: order.requisitions ?? [],
  }
}

/** Covers the whole order, not only this payment. */
export function artPaymentBill(world: World, { artPayment }: Order): OrderBill {
  // Payments of other orders have no artPayment and get an empty bill.
  if (!artPayment) return {}
  const order = findArtOrder(world, artPayment.fwOrderNo)
  const { total, goods, added, leftOut, discount } = costOfLines(world, priceAccount(order), order.lines)
  const coupons = couponValues(world, order)
  // Surcharges are due with the last payment (尾款).
  const surcharge = artPayment.kind === 'TAIL_ORDER' ? surchargeTotal(order) : 0
  // The subtotal adds the surcharges and the coupons' topUp to the lines and takes off the
  // coupons' goods value. With lines of 1000, a surcharge of 50, a topUp of 20 and goods coupons
  // of 100 it is 970. The same payment before the last one would show 920, as its surcharge is 0.
  return {
    totalPrice: goods,
    addProcedure: added,
    subtractProcedure: leftOut,
    totalActualPriceDiscount: discount,
    couponDiscount: coupons.goods,
    orderAmountSubtotal: sum([total, surcharge, coupons.topUp, -coupons.goods]),
  }
}

/** Returns the goods and surcharges that belong to an art-paint payment. */
export function artPaymentGoods(world: World, { artPayment }: Order): Partial<OrderDetail> {
  if (!artPayment) return {}
  const order = findArtOrder(world, artPayment.fwOrderNo)
  const { trial, total } = costOfLines(world, priceAccount(order), order.lines)
  // A design fee is its price times the number of pieces, which is kept in baseInspectAcreage: a
  // price of 200 and 2 pieces make 400.
  const fees = order.lines.filter(isDesignFee).map(line => sum([line.price]) * sum([line.baseInspectAcreage]))
  // Some fields get the names that the order pages use: gid becomes goodsId, goodsPircture
  // coverImageUri and price retailPrice. A line without a gid gets 0. The totalPrice leaves out
  // the design fees, so a total of 1000 with fees of 400 is sent as 600, while the bill still
  // includes them. Surcharges follow the same rule as in the bill and come only with TAIL_ORDER.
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
        // Design fees are counted in pieces, walls in square metres.
        ...(isDesignFee(line) ? { qty: baseInspectAcreage } : { decimalsQty: baseInspectAcreage }),
        goodsType: 'GOODS',
      }),
    ),
    orderSurchargeInfoVOList:
      artPayment.kind === 'TAIL_ORDER'
        ? order.surcharges.map(
            ({ surchargeType = '', companyFlag, unitPrice, unit, qty, totalPrice }): OrderSurcharge => ({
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

/** Returns the order if the user is its creator, its customer or staff. Refuses the request of anyone else. */
function mustBeVisible(call: Call, order: ArtOrder) {
  const { world, session } = call
  const mine = [order.creator, order.customer].some(({ userId }) => userId === session.userId)
  // These identity types may open any order by its number, even one that their lists don't show.
  const isStaff = [0, 4, 5, 8].includes(session.identityType)
  return mine || isStaff || isDispatcherOf(world, order, session) ? order : refuse('无权查看他人的效果订单！')
}

export const main: Area = server =>
  server.route(
    '/app/artLacquer/getAppArtLacquerOrderDetailInfo',
    { fields: ['userId', 'identityType', 'artLacquerNo', 'type'] },
    call => {
      const { world, fields, session } = call
      // The type is only checked. The detail is the same for all three values.
      if (!['1', '2', '3'].includes(fields.type!)) refuse('查询类型错误！')
      // The order is looked up first, so an unknown number is refused as missing before the user's
      // rights are checked.
      return artOrderDetail(world, mustBeVisible(call, findArtOrder(world, fields.artLacquerNo)), session)
    },
  )
