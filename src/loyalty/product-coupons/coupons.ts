import { listIn, withNumbers } from '@/core/server/answers'
import { post, postForEnvelope, Refusal } from '@/core/server/request'
import { me } from '@/core/user'

// Product coupons: units of goods that were paid for, or given, and are picked up later.

export const states = { notUsed: '未提货', used: '已提货', overdue: '已失效', notRepayment: '未结清' }
export type State = keyof typeof states

/** The older screens know no unsettled coupons. */
export const olderStates = { notUsed: '未提货', used: '已提货', overdue: '逾期/退券' }

/** Why a coupon is no longer good. */
export const invalidReasons = {
  EXPIRED: '已过期',
  RETURNED: '已退券',
  EXCHANGED: '已换券',
  WRONGLY_ISSUED: '错发',
  SPECIALLY_APPROVED: '特批',
}
export type InvalidReason = keyof typeof invalidReasons

export interface ProductCoupon {
  couponId?: number
  goodsId?: number
  goodsName?: string
  goodsCode?: string
  goodsSpecification?: string
  goodsUnit?: string
  coverImageUri?: string
  /** In spite of its name: true while the goods are on the market. */
  isDelist?: boolean
  /** Units that are still to be picked up. Where the server doesn't say, none can be. */
  leftNumber?: number
  /** Special supply, which only the customer himself picks up. */
  isZG?: boolean
  /** Who brought the customer. */
  designerId?: number
  designerPhone?: string
  /** How it was obtained. */
  getType?: string
  sourceType?: string
  effectiveStartTime?: string
  effectiveEndTime?: string
  /** The order that picked it up, or gave it back. */
  useOrderNumber?: string
  returnNo?: string
  /** What a credit limit has paid: the seller's, or the decoration company's. */
  empCreditMoney?: number
  stCreditMoney?: number
}

/** Whose coupons are asked for. A customer has an id and a kind; without them they are the user's own. */
export interface Holder {
  productCouponSubjectType: 'CUSTOMER_PRODUCT_COUPON' | 'SELLER_PRODUCT_COUPON' | 'STORE_PRODUCT_COUPON'
  cusId?: number | string
  cusType?: '' | 'MEMBER' | 'RETAIL' | 'COMPANY'
}

export interface Counts {
  findAllNotUsedCoupons?: number
  findAllUsedCoupons?: number
  findAllOverdueCoupons?: number
  findAllNotRepaymentCoupons?: number
}

export async function countCoupons(holder: Holder): Promise<Record<State, number>> {
  const counts = await post<Counts | undefined>('/app/customer/productCoupon/bycount', { ...me(), ...holder })
  if (!counts) throw new Refusal({ code: 0 })
  return {
    notUsed: counts.findAllNotUsedCoupons ?? 0,
    used: counts.findAllUsedCoupons ?? 0,
    overdue: counts.findAllOverdueCoupons ?? 0,
    notRepayment: counts.findAllNotRepaymentCoupons ?? 0,
  }
}

/** A whole list, and what the server says about an empty one. */
async function ask<T>(path: string, fields: object) {
  const { content, message } = await postForEnvelope<T[]>(path, { ...me(), ...fields })
  return { list: listIn(content ?? []), message }
}

export async function findCoupons(holder: Holder, type: State, invalidReason?: InvalidReason) {
  const fields = { ...holder, type, invalidReason }
  const { list, message } = await ask<ProductCoupon>('/app/customer/productCoupon/list', fields)
  return { list: withNumbers(list, ['leftNumber']), message }
}

/** A member, or a small decoration company under its store's id, with product coupons to pick up. */
export interface CouponCustomer {
  cusId: number | string
  type: 'MEMBER' | 'COMPANY'
  name?: string
  mobile?: string
  /** Whether he belongs to the user. */
  ascriptionSeller?: boolean
}

export const findCustomers = (cusType: CouponCustomer['type'] | 'ALL', keywords = '') =>
  ask<CouponCustomer>('/app/user/get/productCoupon/customer', { keywords, cusType })
