import { toAddress, type Address, type SavedAddress } from '@/address/address'
import { loadAddress } from '@/address/address-book'
import { isOfLargeFirm } from '@/core/rules'
import { is, isStoreStaff, me } from '@/core/user'
import { store } from '@/platform/store'
import { deliveryWays, hasOrderAddress } from './delivery/ways'
import { buysCoupons, isCorvaleStore, isGaoduan, isSelfTake, type OrderDraft } from './order-draft'
import { shippedTo } from './replenishment'

/** Addresses that came with the order's product coupons. High-end goods go there only from some stores. */
export const couponAddresses = (draft: OrderDraft): SavedAddress[] =>
  draft.order.isGaoduan && !isGaoduan(draft)
    ? []
    : (draft.order.deliveryAddressResponse ?? []).map((saved, index) => ({ ...saved, id: `coupon-${index}` }))

/** Where the order went to which this one adds. Not every one names a place. */
export const replenishedAddress = ({ delivery: { replenished } }: OrderDraft) =>
  replenished?.deliveryCity && replenished.detailedAddress ? shippedTo(replenished) : undefined

/** The address that stays when the user takes another way. */
export function keptAddress(draft: OrderDraft): Address | undefined {
  const { chosenAddress } = draft.delivery
  // Whoever collects the goods rarely needs one.
  if (draft.kind.keepsAddress) return needsAddress(draft) ? chosenAddress : undefined
  const [first] = couponAddresses(draft)
  const ofCoupons = first && (chosenAddress ?? toAddress(first))
  return replenishedAddress(draft) ?? ofCoupons
}

/** The address that the checkout has handed on: a saved one, or that of an audited material list. */
export async function proposedAddress(): Promise<Address | undefined> {
  const deliveryId = store.get('deliveryId')
  if (deliveryId) {
    const saved = await loadAddress(me(), deliveryId)
    return saved && toAddress(saved)
  }
  const audited = store.get('auditNo') && store.record('audnoAddrObj')
  return audited ? ({ id: '', province1: '', ...audited } as Address) : undefined
}

/** Why the user can't choose the address; an empty text when he can. */
export function fixedAddress(draft: OrderDraft) {
  if (draft.delivery.way === 'DELIVERY_STORE') return '配送到店收货地址由系统配置，暂不支持自定义！'
  return replenishedAddress(draft) ? '「补货订单」有地址时，只能选择“原单”地址，不能选择其它地址！' : ''
}

/** Whether the user writes down to whom a forwarder brings the goods. */
export const namesRecipient = ({ delivery, kind }: OrderDraft) =>
  delivery.way === 'STOREHOUSE_LOGISTICS' && (kind.alwaysNamesRecipient || !isOfLargeFirm())

/** Whether the order can't be placed without an address. */
export function needsAddress(draft: OrderDraft) {
  const { way } = draft.delivery
  if (namesRecipient(draft)) return false
  if (isGaoduan(draft) && !isSelfTake(draft)) return true
  if (!way || buysCoupons(draft)) return false
  return (
    !deliveryWays[way].isPickup ||
    hasOrderAddress(way, draft.extras.customerType) ||
    (way === 'STOREHOUSE_SELF' && isOfLargeFirm() && isCorvaleStore(draft))
  )
}

/** The phones of another seller's customer are masked, those of a replenished order for all staff of the store. */
export const seesPhones = (draft: OrderDraft) =>
  draft.order.ascriptionSeller !== false || !(replenishedAddress(draft) ? isStoreStaff() : is('seller'))
