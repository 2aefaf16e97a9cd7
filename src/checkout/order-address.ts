import { toAddress, type Address, type SavedAddress } from '@/address/address'
import { isGaoduan, type OrderDraft } from './order-draft'

/** Addresses that came with the order's product coupons. High-end goods go there only from some stores. */
export const couponAddresses = (draft: OrderDraft): SavedAddress[] =>
  draft.order.isGaoduan && !isGaoduan(draft)
    ? []
    : (draft.order.deliveryAddressResponse ?? []).map((saved, index) => ({ ...saved, id: `coupon-${index}` }))

/** The address that stays when the user takes another way; usually he chooses it anew. */
export function keptAddress(draft: OrderDraft): Address | undefined {
  const { way, address, replenished } = draft.delivery
  if (replenished?.deliveryCity && replenished.detailedAddress) return toAddress(replenished)
  const [first] = couponAddresses(draft)
  // What is delivered to a store has the store's address.
  const picked = way === 'DELIVERY_STORE' ? undefined : address
  return first && (picked ?? toAddress(first))
}
