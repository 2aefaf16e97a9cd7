import { sellsOnlyToLargeFirms } from '@/core/rules'
import { is } from '@/core/user'
import type { ExtrasOf } from '@/platform/views'

interface Purpose {
  title: string
  /** The title of the tab with members. */
  memberTab?: string
  onlyLargeCompanies?: boolean
  /** The order is for art paint. The search only finds members who can order art paint. */
  isArtPaint?: boolean
  /** Sellers can add a retail member, because buyers of product coupons may be new to the store. */
  addsMembers?: boolean
  /** The store can book the order as a shipment of its own. */
  offersBooking?: boolean
}

/** Why staff choose a customer, and what the screen offers for it. */
const purposes = {
  materials: { title: '选择顾客', memberTab: '会员', offersBooking: true },
  productCoupons: { title: '选择顾客', memberTab: '会员', addsMembers: true },
  artPaint: { title: '选择顾客', memberTab: '设计师', isArtPaint: true },
  artPaintForLargeFirms: { title: '选择家装客户', onlyLargeCompanies: true, isArtPaint: true },
  /** Another screen asks for a customer, for example a service record. */
  question: { title: '选择会员', memberTab: '会员' },
} satisfies Record<string, Purpose>

/** Returns what the customer is chosen for. `isAsked` is true if another screen waits for the customer. */
export function customerChoicePurpose(
  { orderType, buyType }: ExtrasOf<'page/order/chooseCustom'>,
  isAsked: boolean,
): Purpose {
  if (orderType)
    return purposes[is('seller') && sellsOnlyToLargeFirms() ? 'artPaintForLargeFirms' : 'artPaint']
  if (isAsked) return purposes.question
  return purposes[buyType === 'COUPON' ? 'productCoupons' : 'materials']
}
