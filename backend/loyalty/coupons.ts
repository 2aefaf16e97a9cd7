import type { CashCoupon } from '../../src/checkout/order-draft'
import type { CouponState, HeldCoupon } from '../../src/loyalty/cash-coupons/coupons'
import { findGoods, goodsFields, sum } from '../company/catalogue'
import { companyOfProjectManager, decorationCompanies } from '../company/decoration-companies'
import { isStoreStaff } from '../cart/material-list'
import { records, refuse, type Area, type Fields, type Session, type World } from '../world'

// The cash and freight coupons that customers hold. Each can be used for one order.

type Coupon = Omit<HeldCoupon, 'status' | 'goodsList'> &
  Required<Pick<HeldCoupon, 'denomination' | 'condition' | 'effectiveStartTime' | 'effectiveEndTime'>>

interface Holding {
  holder: Session
  /** The company took the coupon back before it expired. */
  isWithdrawn?: boolean
  isUsed?: boolean
  /** An order must contain at least one of these goods. */
  goods?: number[]
  coupon: Coupon
}

const day = 24 * 3600_000

const freight = { type: 'FREIGHT', typeValue: 'OFFSET_FREIGHT', title: '运费抵扣券' }

/** Creates a coupon that is valid for 90 days. */
function newCoupon(
  world: World,
  about: Pick<Coupon, 'id' | 'denomination' | 'condition'> & Partial<Coupon>,
): Coupon {
  const { denomination, condition, effectiveStartTime = world.now().getTime() } = about
  return {
    title: `满${condition}元减${denomination}元`,
    description: `商品金额满${condition}元可用`,
    effectiveStartTime,
    effectiveEndTime: effectiveStartTime + 90 * day,
    getType: '手动发放',
    ...about,
  }
}

const heldCoupons = records((world): Holding[] => {
  const member = { userId: 600, identityType: 6 }
  const woman = { userId: 4001, identityType: 6 }
  const designer = { userId: 4003, identityType: 6 }
  const foreman = { userId: 102, identityType: 2 }
  const retail = { userId: 4005, identityType: 6 }
  const inDays = (days: number) => world.now().getTime() + days * day
  const coupon = (
    id: number,
    holder: Session,
    denomination: number,
    condition: number,
    fields: Partial<Coupon> = {},
  ): Holding => {
    const effectiveStartTime = inDays(-20)
    const about = { id, denomination, condition, effectiveStartTime, ...fields }
    return { holder, coupon: newCoupon(world, about) }
  }
  const expired = { effectiveStartTime: inDays(-120) }
  return [
    coupon(7001, member, 20, 200, { isWarrant: true, getType: '活动赠送' }),
    coupon(7002, member, 15, 100, { ...freight, getType: '促销赠送' }),
    coupon(7003, member, 50, 500, { effectiveStartTime: inDays(10) }),
    { ...coupon(7008, member, 30, 300, { title: '儿童漆满300元减30元' }), goods: [1009, 1010, 1011] },
    coupon(7009, member, 10, 100, { ...freight, ...expired, description: undefined, getType: '历史导入' }),
    { ...coupon(7010, member, 40, 400, { getType: '货返' }), isWithdrawn: true },
    coupon(7004, designer, 30, 300, { isWarrant: true }),
    coupon(7005, designer, 100, 1000, { price: 10, title: '10元抢购100元券', getType: '购买' }),
    coupon(7006, woman, 50, 500),
    coupon(7007, foreman, 80, 800, { isWarrant: true }),
    coupon(7011, foreman, 60, 600, expired),
    { ...coupon(7012, retail, 50, 500), isUsed: true },
    coupon(7013, retail, 30, 0, { typeValue: 'BUCHA', title: '补差券' }),
  ]
})

/** Gives a customer new coupons for points. Each takes `denomination` yuan off the goods or off the freight. */
export function giveCoupons(
  world: World,
  holder: Session,
  quantity: number,
  { denomination, isForFreight, getType }: { denomination: number; isForFreight: boolean; getType: string },
) {
  const about = { denomination, condition: denomination * 10, getType, ...(isForFreight && freight) }
  for (let given = 0; given < quantity; given++)
    heldCoupons(world).push({ holder, coupon: newCoupon(world, { id: world.nextId(), ...about }) })
}

function stateOf(world: World, { isUsed, isWithdrawn, coupon }: Holding): CouponState {
  if (isUsed) return '已使用'
  if (isWithdrawn) return '已失效'
  return coupon.effectiveEndTime > world.now().getTime() ? '未使用' : '已过期'
}

const isHeldBy =
  ({ userId, identityType }: Session) =>
  ({ holder }: Holding) =>
    holder.userId === userId && holder.identityType === identityType

const unusedHoldings = (world: World, holder: Session) =>
  heldCoupons(world)
    .filter(isHeldBy(holder))
    .filter(one => stateOf(world, one) === '未使用')

const hasBegun = (world: World, { coupon }: Holding) => coupon.effectiveStartTime <= world.now().getTime()

/** Returns the customer's unused coupons. With `ordered`, only those that suit the goods of this order. */
export const unusedCoupons = (
  world: World,
  holder: Session,
  ordered?: { id: number | string }[],
): CashCoupon[] =>
  unusedHoldings(world, holder)
    .filter(({ goods }) => !goods || !ordered || ordered.some(({ id }) => goods.includes(Number(id))))
    .map(one => ({ ...one.coupon, enable: hasBegun(world, one) }))

/** Returns the buyer of an order: the customer with this id, or without `customerId` the caller. */
export function buyerOf(world: World, session: Session, customerId: number | string | undefined): Session {
  if (!customerId) return session
  return { userId: Number(customerId), identityType: companyOfProjectManager(world, customerId) ? 2 : 6 }
}

export const findCouponsById = (world: World, ids: number[]): CashCoupon[] =>
  heldCoupons(world).flatMap(({ coupon }) => (ids.includes(coupon.id) ? coupon : []))

/** Returns how much coupons take off the goods, off the top-up (补差) and off the freight. */
export function couponReductions(coupons: CashCoupon[]) {
  const worth = (some: CashCoupon[]) => sum(some.map(({ denomination }) => denomination))
  return {
    goods: worth(coupons.filter(({ type, typeValue }) => type !== 'FREIGHT' && typeValue !== 'BUCHA')),
    /** The top-up (补差) is charged for small areas of art paint. */
    topUp: worth(coupons.filter(({ typeValue }) => typeValue === 'BUCHA')),
    freight: worth(coupons.filter(({ type }) => type === 'FREIGHT')),
  }
}

/**
 * Checks the coupons of an order, and returns how much each kind takes off the price. Freight coupons can be worth more
 * than the freight. `taken` has coupons that this order already uses: they count as unused.
 */
export function checkCoupons(
  world: World,
  buyer: Session,
  ids: number[],
  goodsAmount: number,
  taken: number[] = [],
) {
  const own = [
    ...unusedHoldings(world, buyer),
    ...heldCoupons(world).filter(({ coupon }) => taken.includes(coupon.id)),
  ]
  const used = ids.map(id => own.find(({ coupon }) => coupon.id === id) ?? refuse('优惠券不存在或已使用！'))
  for (const one of used) {
    const { title } = one.coupon
    if (!hasBegun(world, one)) refuse(`【${title}】还没到使用时间！`)
    if (goodsAmount < one.coupon.condition)
      refuse(`商品金额未满${one.coupon.condition}元，不能使用【${title}】！`)
  }
  const coupons = used.map(({ coupon }) => coupon)
  return {
    ...couponReductions(coupons),
    /** What the customer paid for these coupons. This amount counts as paid for the order. */
    deposit: sum(coupons.map(({ price }) => price)),
    needsCode: coupons.some(({ isWarrant }) => isWarrant),
  }
}

/** With `isUsed` false, the coupons of a cancelled order can be used again. */
export function setCouponsUsed(world: World, ids: number[], isUsed = true) {
  for (const one of heldCoupons(world)) if (ids.includes(one.coupon.id)) one.isUsed = isUsed
}

/** The states of coupons that each type of list shows. */
const statesByType: Record<string, CouponState[]> = {
  notUsed: ['未使用'],
  used: ['已使用'],
  invalid: ['已失效', '已过期'],
}

/** A decoration company has the coupons of its project managers. */
function requestedHolders(world: World, { userId, identityType }: Fields): Session[] {
  const company =
    identityType === '2' && decorationCompanies(world).find(one => String(one.storeId) === userId)
  const ids = company ? company.employeeVOList.map(({ id }) => id) : [Number(userId)]
  return ids.map(id => ({ userId: id, identityType: Number(identityType) }))
}

export const main: Area = server => {
  server.route(
    '/app/customer/cashCoupon/list',
    { fields: ['userId', 'identityType', 'type'] },
    ({ world, session, fields }): HeldCoupon[] => {
      const isOwn = fields.userId === String(session.userId)
      if (!isOwn && !isStoreStaff(session)) refuse('无权查看他人的优惠券！')
      const states = fields.type!.split(',').flatMap(type => statesByType[type] ?? refuse('优惠券状态错误！'))
      return requestedHolders(world, fields)
        .flatMap(holder => heldCoupons(world).filter(isHeldBy(holder)))
        .filter(one => states.includes(stateOf(world, one)))
        .map((one): HeldCoupon => ({
          ...one.coupon,
          status: stateOf(world, one),
          goodsList: one.goods?.map(id => ({ id, ...goodsFields(findGoods(world, id)) })),
        }))
    },
  )
}
