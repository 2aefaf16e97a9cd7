import { parseList, withNumbers } from '@/core/server/answers'
import { post, postForEnvelope, Refusal } from '@/core/server/request'
import { me } from '@/core/user'

// A product coupon stands for goods that the customer has paid for, or got as a gift, and picks up later.

export const couponStates = { notUsed: '未提货', used: '已提货', overdue: '已失效', notRepayment: '未结清' }
export type ProductCouponState = keyof typeof couponStates

/** The older screens don't show unsettled coupons. */
export const olderCouponStates = { notUsed: '未提货', used: '已提货', overdue: '逾期/退券' }

export const invalidReasons = {
  EXPIRED: '已过期',
  RETURNED: '已退券',
  EXCHANGED: '已换券',
  WRONGLY_ISSUED: '错发',
  SPECIALLY_APPROVED: '特批',
}
export type CouponInvalidReason = keyof typeof invalidReasons

export interface ProductCoupon {
  couponId?: number
  goodsId?: number
  goodsName?: string
  goodsCode?: string
  goodsSpecification?: string
  goodsUnit?: string
  coverImageUri?: string
  /** True while the goods are on sale, although the name says the opposite. */
  isDelist?: boolean
  /** The number of units that can still be picked up. If it is missing, none can be picked up. */
  leftNumber?: number
  /** Special supply: only the customer can pick up these goods, not staff. */
  isZG?: boolean
  /** The referrer: the member who brought the customer to the store. */
  designerId?: number
  designerPhone?: string
  /** How the coupon was obtained, such as '购买'. */
  getType?: string
  sourceType?: string
  effectiveStartTime?: string
  effectiveEndTime?: string
  /** The order with which the goods were picked up. */
  useOrderNumber?: string
  /** The return with which the coupon was given back. */
  returnNo?: string
  /** The part that was paid from the credit limit of the customer manager. */
  empCreditMoney?: number
  /** The part that was paid from the credit limit of the decoration company. */
  stCreditMoney?: number
}

/** Tells the server whose coupons to find. Without `cusId` and `cusType`, these are the user's own. */
export interface CouponHolder {
  productCouponSubjectType: 'CUSTOMER_PRODUCT_COUPON' | 'SELLER_PRODUCT_COUPON' | 'STORE_PRODUCT_COUPON'
  cusId?: number | string
  cusType?: '' | 'MEMBER' | 'RETAIL' | 'COMPANY'
}

export interface CouponCounts {
  findAllNotUsedCoupons?: number
  findAllUsedCoupons?: number
  findAllOverdueCoupons?: number
  findAllNotRepaymentCoupons?: number
}

export async function countProductCoupons(holder: CouponHolder): Promise<Record<ProductCouponState, number>> {
  const counts = await post<CouponCounts | undefined>('/app/customer/productCoupon/bycount', {
    ...me(),
    ...holder,
  })
  if (!counts) throw new Refusal({ code: 0 })
  return {
    notUsed: counts.findAllNotUsedCoupons ?? 0,
    used: counts.findAllUsedCoupons ?? 0,
    overdue: counts.findAllOverdueCoupons ?? 0,
    notRepayment: counts.findAllNotRepaymentCoupons ?? 0,
  }
}

/** Loads a list without pages. `message` is the server's text about an empty list. */
async function loadWholeList<T>(path: string, fields: object) {
  const { content, message } = await postForEnvelope<T[]>(path, { ...me(), ...fields })
  return { list: parseList(content ?? []), message }
}

export async function findProductCoupons(
  holder: CouponHolder,
  type: ProductCouponState,
  invalidReason?: CouponInvalidReason,
) {
  const fields = { ...holder, type, invalidReason }
  const { list, message } = await loadWholeList<ProductCoupon>('/app/customer/productCoupon/list', fields)
  return { list: withNumbers(list, ['leftNumber']), message }
}

/** A customer with product coupons to pick up. For a small decoration company, `cusId` is the id of its store. */
export interface CouponCustomer {
  cusId: number | string
  type: 'MEMBER' | 'COMPANY'
  name?: string
  mobile?: string
  /** Whether the customer belongs to the signed-in user. */
  ascriptionSeller?: boolean
}

export const findCustomersWithProductCoupons = (cusType: CouponCustomer['type'] | 'ALL', keywords = '') =>
  loadWholeList<CouponCustomer>('/app/user/get/productCoupon/customer', { keywords, cusType })
