import type { CashCoupon } from '@/checkout/order-draft'
import { listIn } from '@/core/server/answers'
import { Refusal, send } from '@/core/server/request'
import { identities, me } from '@/core/user'
import { holderOf } from '../holder'

export type CouponState = '未使用' | '已使用' | '已失效' | '已过期'

/** A cash or freight coupon with what its holder wants to know of it. */
export interface HeldCoupon extends CashCoupon {
  /** What must be paid for the goods before it applies. */
  condition?: number
  /** How the holder got it. */
  getType?: string
  status?: CouponState
  /** The goods that it is for; without any it is for all. */
  goodsList?: CouponGoods[]
}

interface CouponGoods {
  id: number | string
  skuName?: string
  goodsSpecification?: string
}

/** Whose coupons the screen shows; without a customer those of the user. */
export interface CouponExtras {
  cusid?: number | string
  cusType?: string
}

const none = '没有找到您的优惠券呢！'

/** His coupons, and what to say when there are none. */
export async function findCoupons({ cusid, cusType }: CouponExtras, type: 'notUsed' | 'invalid') {
  const { isOwn, id, identityType = identities.member } = holderOf({ cusId: cusid, cusType })
  const holder = isOwn ? me() : { userId: id, identityType }
  const path = '/app/customer/cashCoupon/list'
  const { envelope } = await send<HeldCoupon[]>(path, { ...holder, type })
  const message = envelope.message || none
  if (envelope.code !== 0) throw new Refusal({ ...envelope, message })
  return { coupons: listIn(envelope.content ?? []), message }
}

/** What is written under a coupon. */
export const conditionOf = ({ description, typeValue, condition = 0, denomination = 0 }: HeldCoupon) =>
  !description && typeValue === 'OFFSET_FREIGHT'
    ? `需要支付${condition}元，可抵扣${denomination}元的运费！`
    : description
