import type {
  CouponCounts,
  CouponCustomer,
  CouponHolder as Asked,
  ProductCoupon,
  ProductCouponState,
} from '../../src/loyalty/product-coupons/coupons'
import { findGoods, goodsFields, sum } from '../company/catalogue'
import { companyOfProjectManager, decorationCompanies } from '../company/decoration-companies'
import { isStoreStaff, cartLinesOfCoupon } from '../cart/material-list'
import type { Order } from '../orders/order'
import { debtOf, creditOwed } from '../orders/owed'
import { callerOf } from '../company/people'
import { findIndividualCustomer } from '../customers/book'
import { records, refuse, serverTimeText, type Area, type Call, type Session, type World } from '../world'

// Product coupons. Each stands for some units of goods that are paid already. The customer gets these units with later
// orders.

interface Holder {
  kind: 'MEMBER' | 'COMPANY' | 'SELLER' | 'STORE'
  /** For a decoration company, this is the id of its store. */
  id: number
}

interface Coupon {
  id: number
  holder: Holder
  goodsId: number
  /** The units that the customer hasn't ordered yet. */
  units: number
  pickedUp: { units: number; orderNumber: string }[]
  /** The order that bought this coupon. */
  orderNumber?: string
  /** Set if the coupon can't be used, because it is invalid or not completely paid. */
  state?: Exclude<ProductCouponState, 'used'>
  invalidReason?: string
  about: Partial<ProductCoupon>
}

export const productCoupons = records((): Coupon[] => {
  const member: Holder = { kind: 'MEMBER', id: 600 }
  const woman: Holder = { kind: 'MEMBER', id: 4001 }
  const firm: Holder = { kind: 'COMPANY', id: 30001 }
  const seller: Holder = { kind: 'SELLER', id: 100 }
  const store: Holder = { kind: 'STORE', id: 71 }
  const designer = { designerId: 4003, designerPhone: '13800004003' }
  const invalid = (invalidReason: string) => ({ state: 'overdue', invalidReason }) as const
  return [
    // Some units of the coupons 71 and 81 are already in the example carts.
    coupon(71, member, 1001, 4, '购买'),
    coupon(81, firm, 1001, 6, '购买'),
    coupon(72, member, 2008, 2, '促销赠送', designer),
    coupon(73, member, 2014, 1, '赠品兑换', { sourceType: 'GIFT_EXCHANGE' }),
    { ...coupon(74, member, 1009, 1, '积分兑换'), ...invalid('EXPIRED') },
    { ...coupon(75, member, 1027, 2, '购买', { returnNo: 'TD20251118003' }), ...invalid('RETURNED') },
    coupon(76, woman, 1005, 3, '购买'),
    coupon(82, firm, 1014, 3, '手动发放'),
    coupon(83, firm, 2012, 5, '历史导入'),
    coupon(91, seller, 1003, 3, '货返'),
    coupon(92, seller, 2016, 2, '升级礼包'),
    coupon(95, store, 1006, 8, '购买'),
  ]
})

const coupon = (
  id: number,
  holder: Holder,
  goodsId: number,
  units: number,
  getType: string,
  about: Partial<ProductCoupon> = {},
): Coupon => ({ id, holder, goodsId, units, pickedUp: [], about: { getType, ...about } })

// Holders

export const isSameHolder = (one: Holder, other: Holder) => one.kind === other.kind && one.id === other.id

/** Project managers use the coupons of their company. */
function couponHolder(world: World, { userId, identityType }: Session): Holder {
  if (identityType === 6) return { kind: 'MEMBER', id: userId }
  const company = companyOfProjectManager(world, userId)
  return company ? { kind: 'COMPANY', id: company.storeId } : { kind: 'SELLER', id: userId }
}

/**
 * Returns the holder whose coupons a request asks for. If the request names no holder, it is the holder of the coupons
 * that `account` can use.
 */
export function requestedCouponHolder(call: Call, asked: Asked, account = call.session): Holder {
  const { cusId, cusType, productCouponSubjectType: subject } = asked
  if (subject === 'SELLER_PRODUCT_COUPON') return { kind: 'SELLER', id: call.session.userId }
  if (subject === 'STORE_PRODUCT_COUPON') return { kind: 'STORE', id: callerOf(call).user.storeId ?? 0 }
  if (!cusId || !cusType) return couponHolder(call.world, account)
  if (!isStoreStaff(call.session)) refuse('无权查看他人的产品券！')
  return { kind: cusType === 'COMPANY' ? cusType : 'MEMBER', id: Number(cusId) }
}

/** Returns the customer who holds the coupons, with name and phone. Undefined if an employee or a store holds them. */
export function couponCustomer({ world, session }: Call, { kind, id }: Holder): CouponCustomer | undefined {
  if (kind === 'SELLER' || kind === 'STORE') return undefined
  const company = decorationCompanies(world).find(({ storeId }) => storeId === id)
  const customer =
    kind === 'COMPANY'
      ? { name: company?.storeName, mobile: company?.employeeVOList[0]?.mobile }
      : findIndividualCustomer(world, id)
  const ascriptionSeller = !isStoreStaff(session) || session.userId === 100
  return { cusId: id, type: kind, name: customer?.name, mobile: customer?.mobile, ascriptionSeller }
}

// Units left

/** Units that are in a cart already don't count. */
export const unitsLeft = (world: World, { id, units }: Coupon) =>
  units - sum(cartLinesOfCoupon(world, id).map(({ qty }) => qty))

/** Returns the coupons that have this state. A used coupon has a line for each order that took units from it. */
function couponLines(
  world: World,
  holder: Holder,
  state: ProductCouponState,
  reason?: string,
): ProductCoupon[] {
  const own = productCoupons(world).filter(one => isSameHolder(one.holder, holder))
  if (state === 'used')
    return own.flatMap(one =>
      one.pickedUp.map(({ units, orderNumber }) => ({
        ...couponLine(world, one, units),
        useOrderNumber: orderNumber,
      })),
    )
  return own
    .filter(one => (one.state ?? 'notUsed') === state && (!reason || one.invalidReason === reason))
    .map(one => couponLine(world, one, unitsLeft(world, one)))
    .filter(({ leftNumber = 0 }) => leftNumber > 0)
}

function couponLine(world: World, { id, goodsId, about }: Coupon, leftNumber: number): ProductCoupon {
  const goods = findGoods(world, goodsId)
  const { goodsName, goodsSpecification, goodsUnit, coverImageUri, sku } = goodsFields(goods)
  return {
    couponId: id,
    goodsId,
    goodsName,
    goodsSpecification,
    goodsUnit,
    coverImageUri,
    goodsCode: sku,
    isDelist: goods.status !== 0 && !goods.soldOut,
    isZG: Boolean(goods.special),
    leftNumber,
    effectiveStartTime: serverTimeText(world, 24 * 60),
    effectiveEndTime: serverTimeText(world, -24 * 300),
    ...about,
  }
}

const countUnits = (world: World, holder: Holder, state: ProductCouponState) =>
  sum(couponLines(world, holder, state).map(({ leftNumber }) => leftNumber))

/** Returns how many units of goods a user can still order with product coupons. */
export const couponUnitsLeft = (world: World, account: Session) =>
  countUnits(world, couponHolder(world, account), 'notUsed')

// Orders

/**
 * Refuses coupons that an order can't use. Returns the function that marks them as picked up, once the order has a
 * number.
 */
export function prepareCouponPickUp(
  world: World,
  ordered: { qty: number | string; couponId?: number | string }[],
) {
  const taken = ordered
    .filter(({ couponId }) => couponId)
    .map(({ couponId, qty }) => {
      const one = productCoupons(world).find(({ id }) => id === Number(couponId))
      return one && one.units >= Number(qty) ? { one, units: Number(qty) } : refuse('产品券不存在或已使用！')
    })
  return (orderNumber: string) => {
    for (const { one, units } of taken) {
      one.units -= units
      one.pickedUp.push({ units, orderNumber })
    }
  }
}

/** Lets the customer pick up the units of an order again: all after it was cancelled, or only the returned goods. */
export function giveBackCoupons(
  world: World,
  { orderNumber }: Pick<Order, 'orderNumber'>,
  returned?: Pick<Coupon, 'goodsId' | 'units'>,
) {
  const getType = returned ? '退单退回' : '取消订单退回'
  let left = returned?.units ?? Infinity
  for (const one of productCoupons(world).slice()) {
    if (returned && one.goodsId !== returned.goodsId) continue
    for (const taken of one.pickedUp.filter(({ orderNumber: by }) => by === orderNumber)) {
      const units = Math.min(left, taken.units)
      if (units) productCoupons(world).push(coupon(world.nextId(), one.holder, one.goodsId, units, getType))
      taken.units -= units
      left -= units
    }
    one.pickedUp = one.pickedUp.filter(({ units }) => units)
  }
}

/** Gives the buyer the product coupons of a paid order. A deposit for paint (涂料定金) brings none. */
export function grantCoupons(world: World, order: Order) {
  const { lines, creator, customer, orderNumber } = order
  const holder = couponHolder(world, customer ?? creator)
  for (const { id, goodsQty, goodsLineType } of lines)
    if (goodsLineType === 'GOODS' && findGoods(world, id).type !== '涂料定金')
      productCoupons(world).push({
        ...coupon(world.nextId(), holder, Number(id), goodsQty, '购买'),
        orderNumber,
      })
  updateCouponsAfterPayment(world, order)
}

/**
 * Updates the coupons of an order after a payment: whether they can be used, and how much of their price is still owed
 * to a credit limit.
 */
export function updateCouponsAfterPayment(world: World, order: Order) {
  const credit: Partial<ProductCoupon> = {
    empCreditMoney: creditOwed(order, 'EMP_CREDIT') || undefined,
    stCreditMoney: creditOwed(order, 'STORE_CREDIT_MONEY') || undefined,
  }
  for (const one of productCoupons(world))
    if (one.orderNumber === order.orderNumber) {
      one.state = debtOf(order) ? 'notRepayment' : undefined
      one.about = { ...one.about, ...credit }
    }
}

/** Takes bought coupons back for a return, so that nobody can use them. Refuses if some were used already. */
export function withdrawCoupons(
  world: World,
  order: Order,
  quantities: Map<number, number>,
  returnNo: string,
) {
  const holder = couponHolder(world, order.customer ?? order.creator)
  const returned = order.lines.flatMap(({ id, lineId }) => {
    const units = quantities.get(lineId)
    return units && findGoods(world, id).type !== '涂料定金' ? [{ goodsId: Number(id), units }] : []
  })
  const bought = (goodsId: number) =>
    productCoupons(world).filter(
      one =>
        isSameHolder(one.holder, holder) &&
        one.goodsId === goodsId &&
        !one.state &&
        one.about.getType === '购买',
    )
  for (const { goodsId, units } of returned)
    if (sum(bought(goodsId).map(one => unitsLeft(world, one))) < units) refuse('产品券已使用，不能退货！')
  for (const { goodsId, units } of returned) {
    let left = units
    for (const one of bought(goodsId)) {
      const taken = Math.min(left, unitsLeft(world, one))
      one.units -= taken
      left -= taken
    }
    const withdrawn = coupon(world.nextId(), holder, goodsId, units, '购买', { returnNo })
    productCoupons(world).push({ ...withdrawn, state: 'overdue', invalidReason: 'RETURNED' })
  }
}

/** Makes coupons valid again after their return was cancelled. */
export function restoreCoupons(world: World, returnNo: string) {
  for (const one of productCoupons(world))
    if (one.about.returnNo === returnNo)
      Object.assign(one, { state: undefined, invalidReason: undefined, about: { getType: '购买' } })
}

export const main: Area = server => {
  const own = ['userId', 'identityType']
  const holder = [...own, 'productCouponSubjectType', 'cusId?', 'cusType?']

  server.route('/app/customer/productCoupon/bycount', { fields: holder }, (call): CouponCounts => {
    const count = (state: ProductCouponState) =>
      countUnits(call.world, requestedCouponHolder(call, call.fields as unknown as Asked), state)
    return {
      findAllNotUsedCoupons: count('notUsed'),
      findAllUsedCoupons: count('used'),
      findAllOverdueCoupons: count('overdue'),
      findAllNotRepaymentCoupons: count('notRepayment'),
    }
  })

  const wanted = [...holder, 'type', 'invalidReason?']
  server.route('/app/customer/productCoupon/list', { fields: wanted }, call => {
    const { type, invalidReason } = call.fields
    const asked = requestedCouponHolder(call, call.fields as unknown as Asked)
    return couponLines(call.world, asked, type as ProductCouponState, invalidReason)
  })

  // Lists the customers who still have product coupons to use.
  server.route('/app/user/get/productCoupon/customer', { fields: [...own, 'keywords', 'cusType'] }, call => {
    const { world, session, fields } = call
    const { keywords = '', cusType } = fields
    if (!isStoreStaff(session)) return []
    const holders = new Map(
      productCoupons(world).map(({ holder }) => [`${holder.kind} ${holder.id}`, holder]),
    )
    return [...holders.values()]
      .filter(one => countUnits(world, one, 'notUsed'))
      .flatMap(one => couponCustomer(call, one) ?? [])
      .filter(({ type }) => cusType === 'ALL' || cusType === type)
      .filter(({ name, mobile }) => `${name} ${mobile}`.includes(keywords))
  })
}
