import { materialListChanged } from '@/buying/material-list'
import { post } from '@/core/server/request'
import { userHas } from '@/core/rules'
import { forServedCustomer, servedCustomer, servedFirm } from '@/core/user/staff'
import { is, isStoreStaff, me } from '@/core/user'
import { notOpenYet } from '@/platform/views'
import type { Holder, ProductCoupon } from './coupons'

// Coupons are picked up with an order: they become lines of the material list.

/** What speaks against it, whosever coupons they are; an empty text when nothing does. */
export function problemOf(coupons: ProductCoupon[]) {
  if (is('projectManager') && userHas('fitCompayType', 'MONTHLY')) return notOpenYet
  return isStoreStaff() && coupons.some(({ isZG }) => isZG) ? '专供产品券仅顾客可提货哦' : ''
}

/** Whose coupons a screen shows, by its extras. */
export interface ShownCustomer {
  cusid?: number | string
  cusName?: string
  cusType?: Holder['cusType']
}

/** Staff who order for one customer can't use the coupons of another. */
export function servedProblem({ cusid, cusName = '', cusType }: ShownCustomer) {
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
 * Who brought the customer, by the first coupon that names somebody; an empty text when none does. Nothing when a later
 * coupon says otherwise: an order has one.
 */
export function designerOf(coupons: ProductCoupon[]): number | '' | undefined {
  const first = coupons.findIndex(({ designerId }) => designerId)
  if (first < 0) return ''
  const { designerId } = coupons[first]!
  return coupons.slice(first).every(coupon => coupon.designerId === designerId) ? designerId : undefined
}

export interface Chosen extends ProductCoupon {
  quantity: number
}

export interface Transfer extends Holder {
  userId: number | string
  identityType: number | string
  productCouponList: { gid?: number; couponId: number | ''; qty: string; totalQty: string }[]
  designerId?: number | ''
}

/** Puts coupons into the material list: the user's, or that of the decoration company he serves. */
export async function takeCoupons(
  holder: Holder,
  coupons: Chosen[],
  more: Pick<Transfer, 'designerId'> = {},
) {
  const productCouponList = coupons.map(({ goodsId, couponId, quantity, leftNumber }) => ({
    gid: goodsId,
    qty: String(quantity),
    totalQty: String(leftNumber),
    couponId: couponId ?? ('' as const),
  }))
  const fields = forServedCustomer<Transfer>({
    ...me(),
    cusId: '',
    cusType: '',
    ...holder,
    productCouponList,
    ...more,
  })
  // A customer manager who serves a company names it by its project manager alone.
  const isForCompany = is('seller') && servedFirm()
  const named = isForCompany ? { ...fields, cusId: undefined, cusType: undefined } : fields
  try {
    await post('/app/productCoupon/transform/materialList', named, { as: 'json' })
  } finally {
    void materialListChanged()
  }
}
