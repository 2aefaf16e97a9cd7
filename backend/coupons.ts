/*
 * Holds cash coupons with their owner and minimum order, and works out what chosen coupons take
 * off an order. Listing and counting share the test `isLeft`, so a used or expired coupon drops
 * out of both. `countCoupons` changes nothing and can serve a preview, as the route here does.
 * `useUp` is the step that spends coupons, so whoever places an order has to call it once the
 * count has succeeded.
 */
import type { Recount } from '../src/checkout/coupons'
import type { CashCoupon } from '../src/checkout/order-draft'
import { yuan } from './catalogue'
import { companyOfManager } from './decoration-companies'
import { records, refuse, type Area, type Session, type World } from './world'

// The cash coupons that customers hold. An order uses them up.

interface HeldCoupon {
  holder: Session
  /** The least that the goods must cost. */
  condition: number
  isUsed?: boolean
  coupon: CashCoupon & { denomination: number; effectiveStartTime: number; effectiveEndTime: number }
}

const day = 24 * 3600_000

const held = records((world): HeldCoupon[] => {
  const member = { userId: 600, identityType: 6 }
  const woman = { userId: 4001, identityType: 6 }
  const designer = { userId: 4003, identityType: 6 }
  const foreman = { userId: 102, identityType: 2 }
  const now = world.now().getTime()
  // A coupon runs for 90 days from its start, which is 20 days ago by default, so it has 70 days
  // left. The one that starts in 10 days ends in 100.
  const coupon = (
    id: number,
    holder: Session,
    denomination: number,
    condition: number,
    fields: Partial<CashCoupon> = {},
  ): HeldCoupon => {
    const { effectiveStartTime = now - 20 * day } = fields
    const title = `满${condition}元减${denomination}元`
    const description = `商品金额满${condition}元可用`
    const effectiveEndTime = effectiveStartTime + 90 * day
    // `fields` comes last so that a given title replaces the made one, as for the freight coupons.
    const about = { id, title, description, denomination, ...fields }
    return { holder, condition, coupon: { ...about, effectiveStartTime, effectiveEndTime } }
  }
  const freight = { type: 'FREIGHT', typeValue: 'OFFSET_FREIGHT', title: '运费抵扣券' }
  return [
    coupon(7001, member, 20, 200, { isWarrant: true }),
    coupon(7002, member, 15, 100, freight),
    coupon(7003, member, 50, 500, { effectiveStartTime: now + 10 * day }),
    coupon(7004, designer, 30, 300, { isWarrant: true }),
    coupon(7005, designer, 100, 1000, { price: 10, title: '10元抢购100元券' }),
    coupon(7006, woman, 50, 500),
    coupon(7007, foreman, 80, 800, { isWarrant: true }),
  ]
})

/**
 * Lets coupons through that haven't begun yet. The list can then show them with `enable` false,
 * and `countCoupons` can name the reason when it refuses one.
 */
const isLeft = (world: World, { userId, identityType }: Session) => {
  const now = world.now().getTime()
  return ({ holder, isUsed, coupon }: HeldCoupon) =>
    holder.userId === userId &&
    holder.identityType === identityType &&
    !isUsed &&
    coupon.effectiveEndTime > now
}

const hasBegun = (world: World, { coupon }: HeldCoupon) => coupon.effectiveStartTime <= world.now().getTime()

/** What somebody still has. */
export const couponsOf = (world: World, holder: Session): CashCoupon[] =>
  held(world)
    .filter(isLeft(world, holder))
    .map(one => ({ ...one.coupon, enable: hasBegun(world, one) }))

/** Whose coupons an order can use: those of the customer for whom it is, or of who orders. */
export function buyerOf(world: World, session: Session, customerId: number | string | undefined): Session {
  if (!customerId) return session
  return { userId: Number(customerId), identityType: companyOfManager(world, customerId) ? 2 : 6 }
}

/** What coupons take off an order of goods for this amount: of the goods, and of the freight at most. */
export function countCoupons(world: World, buyer: Session, ids: number[], goodsAmount: number) {
  const own = held(world).filter(isLeft(world, buyer))
  // An id that is unknown, used, expired or held by somebody else gets the same refusal, because
  // `own` has none of these.
  const used = ids.map(id => own.find(({ coupon }) => coupon.id === id) ?? refuse('优惠券不存在或已使用！'))
  for (const one of used) {
    const { title } = one.coupon
    if (!hasBegun(world, one)) refuse(`【${title}】还没到使用时间！`)
    // Each coupon is measured against the full amount, before other coupons: goods for 250 satisfy
    // both 200 and 100.
    if (goodsAmount < one.condition) refuse(`商品金额未满${one.condition}元，不能使用【${title}】！`)
  }
  const coupons = used.map(({ coupon }) => coupon)
  const worth = (some: typeof coupons) => yuan(some.reduce((sum, { denomination }) => sum + denomination, 0))
  return {
    goods: worth(coupons.filter(({ type }) => type !== 'FREIGHT')),
    freight: worth(coupons.filter(({ type }) => type === 'FREIGHT')),
    /** What the customer has paid for them counts as paid for the order. */
    deposit: yuan(coupons.reduce((sum, { price = 0 }) => sum + price, 0)),
    needsCode: coupons.some(({ isWarrant }) => isWarrant),
  }
}

/**
 * Doesn't look at the holder or the dates, so `countCoupons` must have accepted the ids before.
 */
export function useUp(world: World, ids: number[]) {
  for (const one of held(world)) if (ids.includes(one.coupon.id)) one.isUsed = true
}

interface Question {
  customerId: number | string
  totalOrderAmount: number
  quenCoin: { quantity: number | null }
  couponsList: { id: number }[]
}

export const main: Area = server =>
  server.route('/app/order/reEnter/ccp', { takes: 'json' }, ({ world, session, json }): Recount => {
    const { customerId, totalOrderAmount, quenCoin, couponsList } = json as Question
    const ids = couponsList.map(({ id }) => id)
    const { goods, freight } = countCoupons(world, buyerOf(world, session, customerId), ids, totalOrderAmount)
    // For 250 with coupons 7001 and 7002, `goods` is 20 and `freight` 15, so 230 is left and the
    // discount is 35. A quantity of 3000 would give 300, but the rebate stops at 230.
    const left = Math.max(0, yuan(totalOrderAmount - goods))
    return {
      couponDiscount: yuan(goods + freight),
      quencoin: quenCoin.quantity ? { rebate: Math.min(quenCoin.quantity / 10, left) } : undefined,
    }
  })
