import { placeFields, type OrderPlace } from '@/address/address'
import { isOfLargeFirm } from '@/core/rules'
import { isServedByCity } from '../delivery/places'
import type { DeliveryType } from '../delivery/ways'
import { isSelfTake, type OrderDraft } from '../order-draft'

/** How the goods reach the customer, as the server gets it. What a way has no use for is missing. */
export interface DeliveryInfo extends OrderPlace {
  deliveryType: DeliveryType | ''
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

type Part = (delivery: OrderDraft['delivery'], draft: OrderDraft) => Partial<DeliveryInfo>

// Where the goods come from, or are collected

const fromStore: Part = ({ store }) => ({
  bookingStoreId: store?.storeId,
  bookingStoreName: store?.storeName,
  bookingStoreAddress: store?.detailedAddress,
})
const fromWarehouse: Part = ({ warehouse }, draft) => ({
  wareHouseNo: isServedByCity(draft) ? undefined : warehouse?.wareHouseNo,
})

// Where they go, or for which building site they are collected: then what its address lacks is an empty text.

const toSite: Part = ({ address }) => ({ ...placeFields(address), estateInfo: address?.estateInfo })
const forPlace: Part = ({ address }) => placeFields(address, '')
const forSite: Part = ({ address }) => ({
  ...placeFields(address, ''),
  estateInfo: address?.estateInfo ?? '',
})
const forContractSite: Part = (delivery, draft) => {
  const { receiver, receiverPhone, ...site } = forSite(delivery, draft)
  return receiver || receiverPhone ? { ...site, receiver, receiverPhone } : site
}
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

// When they come

const atTime: Part = ({ time }) => ({ deliveryTime: time })
const atNoTime: Part = () => ({ deliveryTime: '' })

type Ways = Record<DeliveryType, Part[]>

const orders: Ways = {
  HOUSE_DELIVERY: [fromWarehouse, toSite, owner, atTime],
  DELIVERY_STORE: [fromWarehouse, toSite, owner, atTime],
  MARKET_DELIVERY: [fromWarehouse, toSite, owner, atTime],
  STORE_DELIVERY: [fromStore, toSite, owner, atTime],
  SELF_TAKE: [fromStore, forSite, owner],
  STOREHOUSE_SELF: [fromWarehouse, forSite, owner],
  STOREHOUSE_LOGISTICS: [fromWarehouse, toRecipient],
}

const ordersOfLargeFirms: Ways = {
  ...orders,
  STOREHOUSE_SELF: [fromWarehouse, toSite, owner, atNoTime],
  STOREHOUSE_LOGISTICS: [fromWarehouse, toSite, owner, atNoTime],
}

/** The contract knows the owner of the site. */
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

function partsOf(draft: OrderDraft) {
  const { way } = draft.delivery
  if (!way) return productCoupons
  if (draft.contract) return shipments[way]
  if (isSelfTake(draft)) return collectedAtFranchiseStore
  return (isOfLargeFirm() ? ordersOfLargeFirms : orders)[way]
}

export function deliveryInfo(draft: OrderDraft): DeliveryInfo {
  const { delivery } = draft
  const parts = partsOf(draft).map(part => part(delivery, draft))
  return Object.assign({ deliveryType: delivery.way ?? '' }, ...parts)
}
