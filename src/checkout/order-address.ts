import { toAddress, type Address, type SavedAddress } from '@/address/address'
import { loadAddress } from '@/address/address-book'
import { isLargeFirmManager } from '@/core/rules'
import { is, isStoreStaff, me } from '@/core/user'
import { store } from '@/platform/store'
import { deliveryWays, isPickupNeedingSiteAddress } from './delivery/ways'
import {
  isProductCouponOrder,
  hasCorvaleRules,
  needsNamedReceiver,
  isFranchisePickup,
  type CheckoutDraft,
} from './order-draft'
import { shippedOrderAddress } from './replenishment'

/**
 * Returns the delivery addresses that belong to the order's product coupons. Only some stores send high-end goods to
 * these addresses.
 */
export const productCouponAddresses = (draft: CheckoutDraft): SavedAddress[] =>
  draft.order.isGaoduan && !needsNamedReceiver(draft)
    ? []
    : (draft.order.deliveryAddressResponse ?? []).map((saved, index) => ({ ...saved, id: `coupon-${index}` }))

/** Returns the address of the earlier order to which this order adds goods. Some earlier orders have no address. */
export const earlierOrderAddress = ({ delivery: { replenished } }: CheckoutDraft) =>
  replenished?.deliveryCity && replenished.detailedAddress ? shippedOrderAddress(replenished) : undefined

/** Returns the address that stays when the user changes the way of delivery. */
export function addressAfterWayChange(draft: CheckoutDraft): Address | undefined {
  const { chosenAddress } = draft.delivery
  // An order that the customer collects rarely needs an address.
  if (draft.kind.keepsAddress) return needsAddress(draft) ? chosenAddress : undefined
  const [first] = productCouponAddresses(draft)
  const ofCoupons = first && (chosenAddress ?? toAddress(first))
  return earlierOrderAddress(draft) ?? ofCoupons
}

/**
 * Returns the address that came with the material list: a saved address, or that of an audited list. Earlier screens
 * have stored it.
 */
export async function loadAddressFromMaterialList(): Promise<Address | undefined> {
  const deliveryId = store.get('deliveryId')
  if (deliveryId) {
    const saved = await loadAddress(me(), deliveryId)
    return saved && toAddress(saved)
  }
  const audited = store.get('auditNo') && store.record('audnoAddrObj')
  return audited ? ({ id: '', province1: '', ...audited } as Address) : undefined
}

/** Returns why the user can't change the address, or an empty text. */
export function fixedAddressReason(draft: CheckoutDraft) {
  if (draft.delivery.way === 'DELIVERY_STORE') return '配送到店收货地址由系统配置，暂不支持自定义！'
  return earlierOrderAddress(draft) ? '「补货订单」有地址时，只能选择“原单”地址，不能选择其它地址！' : ''
}

/** Returns whether the user types who receives the goods from a forwarder. */
export const asksForForwarderRecipient = ({ delivery, kind }: CheckoutDraft) =>
  delivery.way === 'STOREHOUSE_LOGISTICS' && (kind.alwaysNamesRecipient || !isLargeFirmManager())

export function needsAddress(draft: CheckoutDraft) {
  const { way } = draft.delivery
  if (asksForForwarderRecipient(draft)) return false
  if (needsNamedReceiver(draft) && !isFranchisePickup(draft)) return true
  if (!way || isProductCouponOrder(draft)) return false
  return (
    !deliveryWays[way].isPickup ||
    isPickupNeedingSiteAddress(way, draft.extras.customerType) ||
    (way === 'STOREHOUSE_SELF' && isLargeFirmManager() && hasCorvaleRules(draft))
  )
}

/**
 * Returns whether the user sees the phone numbers in the address. If the customer belongs to another seller, sellers
 * don't see them. If the address comes from an earlier order, other store staff don't, either.
 */
export const maySeeCustomerPhones = (draft: CheckoutDraft) =>
  draft.order.ascriptionSeller !== false || !(earlierOrderAddress(draft) ? isStoreStaff() : is('seller'))
