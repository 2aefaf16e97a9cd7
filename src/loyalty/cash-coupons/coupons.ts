import type { CashCoupon } from '@/checkout/order-draft'
import { parseList } from '@/core/server/answers'
import { Refusal, postAllowingRefusal } from '@/core/server/request'
import { identities, me } from '@/core/user'
import { loyaltyHolder } from '../holder'

export type CouponState = '未使用' | '已使用' | '已失效' | '已过期'

/** A cash or freight coupon of a customer. */
export interface HeldCoupon extends CashCoupon {
  /** The minimum price of the goods for which the coupon can be used, in yuan. */
  condition?: number
  /** How the customer got the coupon, such as '活动赠送'. */
  getType?: string
  status?: CouponState
  /** Without any goods here, the coupon can be used for all goods. */
  goodsList?: CouponGoods[]
}

interface CouponGoods {
  id: number | string
  skuName?: string
  goodsSpecification?: string
}

/** The customer whose coupons the screen shows. Without `cusid`, it shows the user's own coupons. */
export interface CashCouponExtras {
  cusid?: number | string
  cusType?: string
}

const noCoupons = '没有找到您的优惠券呢！'

/** `message` is the text that the screen shows if there are no coupons. */
export async function findCashCoupons({ cusid, cusType }: CashCouponExtras, type: 'notUsed' | 'invalid') {
  const { isOwn, id, identityType = identities.member } = loyaltyHolder({ cusId: cusid, cusType })
  const holder = isOwn ? me() : { userId: id, identityType }
  const path = '/app/customer/cashCoupon/list'
  const { envelope } = await postAllowingRefusal<HeldCoupon[]>(path, { ...holder, type })
  const message = envelope.message || noCoupons
  if (envelope.code !== 0) throw new Refusal({ ...envelope, message })
  return { coupons: parseList(envelope.content ?? []), message }
}

/** Freight coupons without a description get a default text. */
export const cashCouponDescription = ({
  description,
  typeValue,
  condition = 0,
  denomination = 0,
}: HeldCoupon) =>
  !description && typeValue === 'OFFSET_FREIGHT'
    ? `需要支付${condition}元，可抵扣${denomination}元的运费！`
    : description
