import type {
  Counts,
  CouponCustomer,
  Holder as Asked,
  ProductCoupon,
  State,
} from '../../src/loyalty/product-coupons/coupons'
import { findGoods, goodsFields, sum } from '../company/catalogue'
import { companyOfManager, decorationCompanies } from '../company/decoration-companies'
import { isStoreStaff, linesOfCoupon } from '../cart/material-list'
import type { Order } from '../orders/order'
import { debtOf, takenFrom } from '../orders/owed'
import { callerOf } from '../company/people'
import { findPerson } from '../customers/book'
import { records, refuse, timeText, type Area, type Call, type Session, type World } from '../world'

// Product coupons: each stands for some units of one kind of goods, which are picked up by orders.

interface Holder {
  kind: 'MEMBER' | 'COMPANY' | 'SELLER' | 'STORE'
  /** Of a decoration company the id of its store. */
  id: number
}

interface Coupon {
  id: number
  holder: Holder
  goodsId: number
  /** What no order has picked up yet. */
  units: number
  pickedUp: { units: number; orderNumber: string }[]
  /** The order that has bought them. */
  orderNumber?: string
  /** Those that are not to be picked up: invalid, or not paid up. */
  state?: Exclude<State, 'used'>
  invalidReason?: string
  about: Partial<ProductCoupon>
}

export const coupons = records((): Coupon[] => {
  const member: Holder = { kind: 'MEMBER', id: 600 }
  const woman: Holder = { kind: 'MEMBER', id: 4001 }
  const firm: Holder = { kind: 'COMPANY', id: 30001 }
  const seller: Holder = { kind: 'SELLER', id: 100 }
  const store: Holder = { kind: 'STORE', id: 71 }
  const designer = { designerId: 4003, designerPhone: '13800004003' }
  const invalid = (invalidReason: string) => ({ state: 'overdue', invalidReason }) as const
  return [
    // Of these two a part stands in the owner's material list.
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

// Whose they are

export const isSame = (one: Holder, other: Holder) => one.kind === other.kind && one.id === other.id

/** Project managers have the coupons of their company. */
function holderOf(world: World, { userId, identityType }: Session): Holder {
  if (identityType === 6) return { kind: 'MEMBER', id: userId }
  const company = companyOfManager(world, userId)
  return company ? { kind: 'COMPANY', id: company.storeId } : { kind: 'SELLER', id: userId }
}

/** Whose coupons a request means. Without a customer they are those of the account. */
export function askedFor(call: Call, asked: Asked, account = call.session): Holder {
  const { cusId, cusType, productCouponSubjectType: subject } = asked
  if (subject === 'SELLER_PRODUCT_COUPON') return { kind: 'SELLER', id: call.session.userId }
  if (subject === 'STORE_PRODUCT_COUPON') return { kind: 'STORE', id: callerOf(call).user.storeId ?? 0 }
  if (!cusId || !cusType) return holderOf(call.world, account)
  if (!isStoreStaff(call.session)) refuse('无权查看他人的产品券！')
  return { kind: cusType === 'COMPANY' ? cusType : 'MEMBER', id: Number(cusId) }
}

/** The record of a customer, as staff and material lists show it. Nobody else's coupons have one. */
export function customerOf({ world, session }: Call, { kind, id }: Holder): CouponCustomer | undefined {
  if (kind === 'SELLER' || kind === 'STORE') return undefined
  const company = decorationCompanies(world).find(({ storeId }) => storeId === id)
  const customer =
    kind === 'COMPANY'
      ? { name: company?.storeName, mobile: company?.employeeVOList[0]?.mobile }
      : findPerson(world, id)
  const ascriptionSeller = !isStoreStaff(session) || session.userId === 100
  return { cusId: id, type: kind, name: customer?.name, mobile: customer?.mobile, ascriptionSeller }
}

// What is left of them

/** What stands in a material list can't be taken again. */
export const leftOf = (world: World, { id, units }: Coupon) =>
  units - sum(linesOfCoupon(world, id).map(({ qty }) => qty))

/** The coupons in a state, as the app gets them. What an order has picked up is a line of its own. */
function linesOf(world: World, holder: Holder, state: State, reason?: string): ProductCoupon[] {
  const own = coupons(world).filter(one => isSame(one.holder, holder))
  if (state === 'used')
    return own.flatMap(one =>
      one.pickedUp.map(({ units, orderNumber }) => ({
        ...lineOf(world, one, units),
        useOrderNumber: orderNumber,
      })),
    )
  return own
    .filter(one => (one.state ?? 'notUsed') === state && (!reason || one.invalidReason === reason))
    .map(one => lineOf(world, one, leftOf(world, one)))
    .filter(({ leftNumber = 0 }) => leftNumber > 0)
}

function lineOf(world: World, { id, goodsId, about }: Coupon, leftNumber: number): ProductCoupon {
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
    effectiveStartTime: timeText(world, 24 * 60),
    effectiveEndTime: timeText(world, -24 * 300),
    ...about,
  }
}

const countOf = (world: World, holder: Holder, state: State) =>
  sum(linesOf(world, holder, state).map(({ leftNumber }) => leftNumber))

/** How many units somebody can pick up. */
export const couponsLeft = (world: World, account: Session) =>
  countOf(world, holderOf(world, account), 'notUsed')

// Orders

/** The coupons that an order was made with. They are picked up once it has a number. */
export function preparePickUp(world: World, ordered: { qty: number | string; couponId?: number | string }[]) {
  const taken = ordered
    .filter(({ couponId }) => couponId)
    .map(({ couponId, qty }) => {
      const one = coupons(world).find(({ id }) => id === Number(couponId))
      return one && one.units >= Number(qty) ? { one, units: Number(qty) } : refuse('产品券不存在或已使用！')
    })
  return (orderNumber: string) => {
    for (const { one, units } of taken) {
      one.units -= units
      one.pickedUp.push({ units, orderNumber })
    }
  }
}

/** What an order has picked up can be picked up again: all once it is cancelled, or goods that were returned. */
export function giveBackCoupons(
  world: World,
  { orderNumber }: Pick<Order, 'orderNumber'>,
  returned?: Pick<Coupon, 'goodsId' | 'units'>,
) {
  const getType = returned ? '退单退回' : '取消订单退回'
  let left = returned?.units ?? Infinity
  for (const one of coupons(world).slice()) {
    if (returned && one.goodsId !== returned.goodsId) continue
    for (const taken of one.pickedUp.filter(({ orderNumber: by }) => by === orderNumber)) {
      const units = Math.min(left, taken.units)
      if (units) coupons(world).push(coupon(world.nextId(), one.holder, one.goodsId, units, getType))
      taken.units -= units
      left -= units
    }
    one.pickedUp = one.pickedUp.filter(({ units }) => units)
  }
}

/** Coupons were bought, and are paid at least in part. A deposit for some goods brings none yet. */
export function grantCoupons(world: World, order: Order) {
  const { lines, creator, customer, orderNumber } = order
  const holder = holderOf(world, customer ?? creator)
  for (const { id, goodsQty, goodsLineType } of lines)
    if (goodsLineType === 'GOODS' && findGoods(world, id).type !== '涂料定金')
      coupons(world).push({ ...coupon(world.nextId(), holder, Number(id), goodsQty, '购买'), orderNumber })
  settleCoupons(world, order)
}

/** What is owed for an order shows on its coupons. */
export function settleCoupons(world: World, order: Order) {
  const credit: Partial<ProductCoupon> = {
    empCreditMoney: takenFrom(order, 'EMP_CREDIT') || undefined,
    stCreditMoney: takenFrom(order, 'STORE_CREDIT_MONEY') || undefined,
  }
  for (const one of coupons(world))
    if (one.orderNumber === order.orderNumber) {
      one.state = debtOf(order) ? 'notRepayment' : undefined
      one.about = { ...one.about, ...credit }
    }
}

/** Bought coupons are given back: from then on nobody can pick them up. */
export function withdrawCoupons(
  world: World,
  order: Order,
  quantities: Map<number, number>,
  returnNo: string,
) {
  const holder = holderOf(world, order.customer ?? order.creator)
  const returned = order.lines.flatMap(({ id, lineId }) => {
    const units = quantities.get(lineId)
    return units && findGoods(world, id).type !== '涂料定金' ? [{ goodsId: Number(id), units }] : []
  })
  const bought = (goodsId: number) =>
    coupons(world).filter(
      one =>
        isSame(one.holder, holder) && one.goodsId === goodsId && !one.state && one.about.getType === '购买',
    )
  for (const { goodsId, units } of returned)
    if (sum(bought(goodsId).map(one => leftOf(world, one))) < units) refuse('产品券已使用，不能退货！')
  for (const { goodsId, units } of returned) {
    let left = units
    for (const one of bought(goodsId)) {
      const taken = Math.min(left, leftOf(world, one))
      one.units -= taken
      left -= taken
    }
    const withdrawn = coupon(world.nextId(), holder, goodsId, units, '购买', { returnNo })
    coupons(world).push({ ...withdrawn, state: 'overdue', invalidReason: 'RETURNED' })
  }
}

/** Their return was cancelled. */
export function restoreCoupons(world: World, returnNo: string) {
  for (const one of coupons(world))
    if (one.about.returnNo === returnNo)
      Object.assign(one, { state: undefined, invalidReason: undefined, about: { getType: '购买' } })
}

export const main: Area = server => {
  const own = ['userId', 'identityType']
  const holder = [...own, 'productCouponSubjectType', 'cusId?', 'cusType?']

  server.route('/app/customer/productCoupon/bycount', { fields: holder }, (call): Counts => {
    const count = (state: State) =>
      countOf(call.world, askedFor(call, call.fields as unknown as Asked), state)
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
    const asked = askedFor(call, call.fields as unknown as Asked)
    return linesOf(call.world, asked, type as State, invalidReason)
  })

  // Those who still have something to pick up.
  server.route('/app/user/get/productCoupon/customer', { fields: [...own, 'keywords', 'cusType'] }, call => {
    const { world, session, fields } = call
    const { keywords = '', cusType } = fields
    if (!isStoreStaff(session)) return []
    const holders = new Map(coupons(world).map(({ holder }) => [`${holder.kind} ${holder.id}`, holder]))
    return [...holders.values()]
      .filter(one => countOf(world, one, 'notUsed'))
      .flatMap(one => customerOf(call, one) ?? [])
      .filter(({ type }) => cusType === 'ALL' || cusType === type)
      .filter(({ name, mobile }) => `${name} ${mobile}`.includes(keywords))
  })
}
