/*
 * Moves units of product coupons into the cart of an account as lines of the section `coupon`.
 * `transfer` works in two stages: it checks the holder, all requested coupons and the cart's
 * present owner, and only then sets the owner and adds the lines. A refusal therefore leaves the
 * cart as it was.
 */
import type { CouponTransfer } from '../../src/loyalty/product-coupons/transfer'
import { cartAccount, addCartLine, materialListOf } from '../cart/material-list'
import { findById, refuse, type Area, type Call } from '../world'
import {
  requestedCouponHolder,
  productCoupons,
  couponCustomer,
  isSameHolder,
  unitsLeft,
} from './product-coupons'

// Puts product coupons into a shopping cart. A cart can hold the coupons of only one owner.

const lineTypes = {
  MEMBER: 'COUPON_TRANSFORM',
  COMPANY: 'COUPON_TRANSFORM',
  SELLER: 'SELLER_PRODUCT_COUPON',
  STORE: 'ST_COUPON_TRANSFORM',
} as const

function transfer(call: Call) {
  const { world, session } = call
  const asked = call.json as CouponTransfer
  const [userId, identityType] = [String(asked.userId), String(asked.identityType)]
  const account = cartAccount({ session, fields: { userId, identityType } })
  const holder = requestedCouponHolder(call, asked, {
    userId: Number(userId),
    identityType: Number(identityType),
  })

  const taken = asked.productCouponList.map(({ couponId, gid, qty, totalQty }) => {
    const one = findById(productCoupons(world), couponId, '产品券不存在！')
    // A coupon of another holder gets the same answer as one that does not exist.
    if (!isSameHolder(one.holder, holder) || one.goodsId !== Number(gid)) refuse('产品券不存在！')
    const left = unitsLeft(world, one)
    // `totalQty` is the number of units that the app last showed. If it differs from what is left
    // now, the customer has to refresh first.
    if (Number(totalQty) !== left) refuse('产品券数量有变化，请刷新后重试！')
    // Accepts whole numbers from 1 to `left`. With 5 left, 5 passes, while 0, 2.5 and 6 are
    // refused.
    const isSome = Number.isInteger(Number(qty)) && Number(qty) > 0 && Number(qty) <= left
    return isSome ? { goodsId: one.goodsId, couponId: one.id, qty: Number(qty) } : refuse('产品券数量错误！')
  })
  if (!taken.length) refuse('请选择产品券！')

  const list = materialListOf(world, account)
  const {
    cusId,
    type: cusType,
    name: customer,
    mobile,
    ascriptionSeller,
  } = couponCustomer(call, holder) ?? {}
  const { couponOwner } = list
  // Coupons without a customer have no owner, and undefined equals undefined, so more of them can
  // join a cart that has no owner.
  const isOthers = couponOwner?.cusId !== cusId || couponOwner?.cusType !== cusType
  // An owner left over from earlier does not matter once the cart has no coupon lines; the next
  // line replaces it.
  if (isOthers && list.lines.some(({ section }) => section === 'coupon'))
    refuse(`下料清单中已有【${couponOwner?.customer ?? '客户经理'}】的产品券，请先下单或删除！`)
  list.couponOwner = cusId ? { cusId: Number(cusId), cusType, customer, mobile, ascriptionSeller } : undefined
  const about = {
    section: 'coupon',
    materialListType: lineTypes[holder.kind],
    cusId: list.couponOwner?.cusId,
  } as const
  for (const line of taken) addCartLine(world, account, { ...line, ...about })
}

export const main: Area = server =>
  server.route('/app/productCoupon/transform/materialList', { takes: 'json' }, transfer)
