import type { Transfer } from '../../src/loyalty/product-coupons/transfer'
import { accountOf, addLine, materialListOf } from '../cart/material-list'
import { byId, refuse, type Area, type Call } from '../world'
import { askedFor, coupons, customerOf, isSame, leftOf } from './product-coupons'

// Product coupons become lines of a material list. One list holds those of one owner.

const lineTypes = {
  MEMBER: 'COUPON_TRANSFORM',
  COMPANY: 'COUPON_TRANSFORM',
  SELLER: 'SELLER_PRODUCT_COUPON',
  STORE: 'ST_COUPON_TRANSFORM',
} as const

function transfer(call: Call) {
  const { world, session } = call
  const asked = call.json as Transfer
  const [userId, identityType] = [String(asked.userId), String(asked.identityType)]
  const account = accountOf({ session, fields: { userId, identityType } })
  const holder = askedFor(call, asked, { userId: Number(userId), identityType: Number(identityType) })

  const taken = asked.productCouponList.map(({ couponId, gid, qty, totalQty }) => {
    const one = byId(coupons(world), couponId, '产品券不存在！')
    if (!isSame(one.holder, holder) || one.goodsId !== Number(gid)) refuse('产品券不存在！')
    const left = leftOf(world, one)
    if (Number(totalQty) !== left) refuse('产品券数量有变化，请刷新后重试！')
    const isSome = Number.isInteger(Number(qty)) && Number(qty) > 0 && Number(qty) <= left
    return isSome ? { goodsId: one.goodsId, couponId: one.id, qty: Number(qty) } : refuse('产品券数量错误！')
  })
  if (!taken.length) refuse('请选择产品券！')

  const list = materialListOf(world, account)
  const { cusId, type: cusType, name: customer, mobile, ascriptionSeller } = customerOf(call, holder) ?? {}
  const { couponOwner } = list
  const isOthers = couponOwner?.cusId !== cusId || couponOwner?.cusType !== cusType
  if (isOthers && list.lines.some(({ section }) => section === 'coupon'))
    refuse(`下料清单中已有【${couponOwner?.customer ?? '客户经理'}】的产品券，请先下单或删除！`)
  list.couponOwner = cusId ? { cusId: Number(cusId), cusType, customer, mobile, ascriptionSeller } : undefined
  const about = {
    section: 'coupon',
    materialListType: lineTypes[holder.kind],
    cusId: list.couponOwner?.cusId,
  } as const
  for (const line of taken) addLine(world, account, { ...line, ...about })
}

export const main: Area = server =>
  server.route('/app/productCoupon/transform/materialList', { takes: 'json' }, transfer)
