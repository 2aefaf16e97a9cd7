/*
 * Puts together the delivery fields of an order from small functions, each of which reads the
 * draft and returns a few fields. Tables list these functions for each way of delivery, and
 * `partsOf` picks the list that suits the draft. `orderDeliveryInfo` then runs the list and merges
 * the results from left to right, so a later part would win if two set the same field.
 */
import { deliveryAddressFields, type OrderPlace } from '@/address/address'
import { isLargeFirmManager } from '@/core/rules'
import { skipsWarehouseChoice } from '../delivery/places'
import type { DeliveryWay } from '../delivery/ways'
import { isFranchisePickup, type CheckoutDraft } from '../order-draft'

/** The delivery as the server gets it. Fields that the way of delivery doesn't need are missing. */
export interface DeliveryInfo extends OrderPlace {
  /**
   * Empty if the draft has no way of delivery, as with product coupons.
   */
  deliveryType: DeliveryWay | ''
  bookingStoreId?: number | string
  bookingStoreName?: string
  bookingStoreAddress?: string
  receiver?: string
  receiverPhone?: string
  ownerName?: string
  ownerPhone?: string
  contractNo?: string
  deliveryTime?: string
  estateInfo?: string
  wareHouseNo?: number | string
}

type Part = (delivery: CheckoutDraft['delivery'], draft: CheckoutDraft) => Partial<DeliveryInfo>

// Stores and warehouses

const fromStore: Part = ({ store }) => ({
  bookingStoreId: store?.storeId,
  bookingStoreName: store?.storeName,
  bookingStoreAddress: store?.detailedAddress,
})
/**
 * An undefined number disappears when the request turns this object into JSON.
 */
const fromWarehouse: Part = ({ warehouse }, draft) => ({
  wareHouseNo: skipsWarehouseChoice(draft) ? undefined : warehouse?.wareHouseNo,
})

// Addresses. If the customer collects the goods, missing parts of the building site's address are sent as empty texts.

const toSite: Part = ({ address }) => ({ ...deliveryAddressFields(address), estateInfo: address?.estateInfo })
/**
 * Unlike `forSite`, this sends no `estateInfo`.
 */
const forPlace: Part = ({ address }) => deliveryAddressFields(address, '')
const forSite: Part = ({ address }) => ({
  ...deliveryAddressFields(address, ''),
  estateInfo: address?.estateInfo ?? '',
})
/**
 * Name and phone stay or go together: if only one is known, the other is sent as an empty text. If
 * both are empty, neither is sent.
 */
const forContractSite: Part = (delivery, draft) => {
  const { receiver, receiverPhone, ...site } = forSite(delivery, draft)
  return receiver || receiverPhone ? { ...site, receiver, receiverPhone } : site
}
/**
 * Reads `recipient` without a check, so the draft must hold this object even before anything is
 * typed.
 */
const toRecipient: Part = ({ recipient: { name, phone, address } }) => ({
  receiver: name,
  receiverPhone: phone,
  detailedAddress: address,
})
const owner: Part = ({ address }) => ({
  ownerName: address?.ownerName ?? '',
  ownerPhone: address?.ownerPhone ?? '',
  contractNo: address?.contractNo ?? '',
})

// Delivery times

const atTime: Part = ({ time }) => ({ deliveryTime: time })
/**
 * Sends the field with an empty text, whereas lists without a time part don't send it at all.
 */
const atNoTime: Part = () => ({ deliveryTime: '' })

type Ways = Record<DeliveryWay, Part[]>

const orders: Ways = {
  HOUSE_DELIVERY: [fromWarehouse, toSite, owner, atTime],
  DELIVERY_STORE: [fromWarehouse, toSite, owner, atTime],
  MARKET_DELIVERY: [fromWarehouse, toSite, owner, atTime],
  STORE_DELIVERY: [fromStore, toSite, owner, atTime],
  SELF_TAKE: [fromStore, forSite, owner],
  STOREHOUSE_SELF: [fromWarehouse, forSite, owner],
  STOREHOUSE_LOGISTICS: [fromWarehouse, toRecipient],
}

/**
 * The two entries must follow the spread to replace the ordinary ones. Here even a forwarder gets
 * the site's address instead of a typed recipient.
 */
const ordersOfLargeFirms: Ways = {
  ...orders,
  STOREHOUSE_SELF: [fromWarehouse, toSite, owner, atNoTime],
  STOREHOUSE_LOGISTICS: [fromWarehouse, toSite, owner, atNoTime],
}

/** Shipments under a contract. They don't name the owner of the building site, because the contract does. */
const shipments: Ways = {
  HOUSE_DELIVERY: [fromWarehouse, toSite, atTime],
  DELIVERY_STORE: [fromWarehouse, toSite, atTime],
  MARKET_DELIVERY: [fromWarehouse, toSite, atTime],
  STORE_DELIVERY: [fromStore, toSite, atTime],
  SELF_TAKE: [fromStore, forContractSite, atNoTime],
  STOREHOUSE_SELF: [fromWarehouse, forContractSite],
  STOREHOUSE_LOGISTICS: [fromWarehouse, toRecipient],
}

const productCoupons = [toSite, owner, atNoTime]
const collectedAtFranchiseStore = [fromStore, forPlace]

/**
 * The sequence decides: a contract comes before franchise pickup and large firms, so a large
 * firm's shipment uses `shipments`. The way is checked first, because the tables are read by it.
 */
function partsOf(draft: CheckoutDraft) {
  const { way } = draft.delivery
  if (!way) return productCoupons
  if (draft.contract) return shipments[way]
  if (isFranchisePickup(draft)) return collectedAtFranchiseStore
  return (isLargeFirmManager() ? ordersOfLargeFirms : orders)[way]
}

export function orderDeliveryInfo(draft: CheckoutDraft): DeliveryInfo {
  const { delivery } = draft
  const parts = partsOf(draft).map(part => part(delivery, draft))
  return Object.assign({ deliveryType: delivery.way ?? '' }, ...parts)
}
