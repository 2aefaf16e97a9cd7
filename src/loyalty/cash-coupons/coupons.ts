import type { CashCoupon } from '@/checkout/order-draft'
import { post } from '@/core/request'
import { me } from '@/core/user'

export type CouponState = '未使用' | '已使用' | '已失效' | '已过期'

/** A cash or freight coupon with what its holder wants to know of it. */
export interface HeldCoupon extends CashCoupon {
  /** What must be paid for the goods before it applies. */
  condition?: number
  /** How the holder got it. */
  getType?: string
  status?: CouponState
  /** The goods that it is for; without any it is for all. */
  goodsList?: { id: number | string; skuName?: string; goodsSpecification?: string; coverImageUri?: string }[]
}

/** Whose coupons the screen shows; without a customer those of the user. */
export interface CouponExtras {
  cusid?: number | string
  cusType?: string
}

export const holderOf = ({ cusid, cusType }: CouponExtras) =>
  cusid && cusType ? { userId: cusid, identityType: cusType === 'COMPANY' ? 2 : 6 } : me()

export const couponList = (holder: ReturnType<typeof holderOf>, type: 'notUsed' | 'invalid') =>
  post<HeldCoupon[] | undefined>('/app/customer/cashCoupon/list', { ...holder, type })

/** What is written under a coupon. */
export const conditionOf = ({ description, typeValue, condition = 0, denomination = 0 }: HeldCoupon) =>
  !description && typeValue === 'OFFSET_FREIGHT'
    ? `需要支付${condition}元，可抵扣${denomination}元的运费！`
    : description
