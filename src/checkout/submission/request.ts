import type { DeliveryType } from '../delivery/ways'

// The order as the server gets it. Some of its fields are records, written as JSON texts.

/** How the goods reach the customer. What a way has no use for is missing. */
export interface DeliveryInfo {
  deliveryType: DeliveryType | ''
  bookingStoreId?: number | string
  bookingStoreName?: string
  bookingStoreAddress?: string
  receiver?: string
  receiverPhone?: string
  ownerName?: string
  ownerPhone?: string
  contractNo?: string
  deliveryProvince?: string
  deliveryCity?: string
  /** The district. */
  deliveryCounty?: string
  deliveryStreet?: string
  residenceName?: string
  detailedAddress?: string
  deliveryTime?: string
  estateInfo?: string
  wareHouseNo?: number | string
}
