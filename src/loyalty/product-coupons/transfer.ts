import { tellMaterialListChange } from '@/buying/material-list'
import { post } from '@/core/server/request'
import { userHas } from '@/core/rules'
import { withIdsOfServedFirm, servedCustomer, servedFirmBuyer } from '@/core/user/staff'
import { is, isStoreStaff, me } from '@/core/user'
import { notAvailableText } from '@/platform/views'
import type { CouponHolder, ProductCoupon } from './coupons'

// Goods of a coupon are picked up with an order. For this, the coupon is added to the material list.

/** Returns why the user can't pick up these coupons, or an empty text. */
export function couponPickupProblem(coupons: ProductCoupon[]) {
  if (is('projectManager') && userHas('fitCompayType', 'MONTHLY')) return notAvailableText
  return isStoreStaff() && coupons.some(({ isZG }) => isZG) ? '专供产品券仅顾客可提货哦' : ''
}

/** The customer whose coupons a screen shows. Without `cusid`, these are the user's own. */
export interface CouponListExtras {
  cusid?: number | string
  cusName?: string
  cusType?: CouponHolder['cusType']
}

/**
 * Returns why staff can't use a customer's coupons: they order for another customer. Otherwise returns an empty text.
 */
export function servingOtherCustomerProblem({ cusid, cusName = '', cusType }: CouponListExtras) {
  const served = servedCustomer()
  if (!served) return ''
  const { customerType, storeId, storeName = '--', cusId } = served
  const servesCompany = customerType === 'COMPANY'
  const isHis =
    servesCompany === (cusType === 'COMPANY') && Number(cusid) === Number(servesCompany ? storeId : cusId)
  const name = servesCompany ? `${storeName}-${served.cusName}` : served.cusName
  return isHis
    ? ''
    : `您已选择为【${name}】下单，不能使用【${cusName}】的产品券哦！（您可以删除已选择的代下单人）`
}

/**
 * Returns the referrer for an order with these coupons, or an empty text if no coupon names one. An order has only one
 * referrer: returns undefined if a later coupon differs from the first one that names a referrer.
 */
export function couponReferrerId(coupons: ProductCoupon[]): number | '' | undefined {
  const first = coupons.findIndex(({ designerId }) => designerId)
  if (first < 0) return ''
  const { designerId } = coupons[first]!
  return coupons.slice(first).every(coupon => coupon.designerId === designerId) ? designerId : undefined
}

export interface ChosenCoupon extends ProductCoupon {
  quantity: number
}

export interface CouponTransfer extends CouponHolder {
  userId: number | string
  identityType: number | string
  productCouponList: { gid?: number; couponId: number | ''; qty: string; totalQty: string }[]
  designerId?: number | ''
}

/** Adds coupons to the material list of the user, or of the decoration company that the user serves. */
export async function addCouponsToMaterialList(
  holder: CouponHolder,
  coupons: ChosenCoupon[],
  more: Pick<CouponTransfer, 'designerId'> = {},
) {
  const productCouponList = coupons.map(({ goodsId, couponId, quantity, leftNumber }) => ({
    gid: goodsId,
    qty: String(quantity),
    totalQty: String(leftNumber),
    couponId: couponId ?? ('' as const),
  }))
  const fields = withIdsOfServedFirm<CouponTransfer>({
    ...me(),
    cusId: '',
    cusType: '',
    ...holder,
    productCouponList,
    ...more,
  })
  // If a customer manager serves a company, the request names only its project manager, not the company.
  const isForCompany = is('seller') && servedFirmBuyer()
  const named = isForCompany ? { ...fields, cusId: undefined, cusType: undefined } : fields
  try {
    await post('/app/productCoupon/transform/materialList', named, { as: 'json' })
  } finally {
    void tellMaterialListChange()
  }
}
