import {
  addressFromOrder,
  addressLine,
  deliveryAddressFields,
  type Address,
  type OrderPlace,
} from '@/address/address'
import { post } from '@/core/server/request'
import { areReturnsCollected } from '@/core/rules'
import { identities, is, me } from '@/core/user'
import type { ReturnFormExtras } from './returnable'

// How returned goods get back to the company: a driver collects them, or the customer brings them to a store.

/** The code for "送货至门店": the customer brings the goods to the store. */
const toStore = 'DELIVERY_STORE'

export const returnWays = { HOUSE_PICK: '上门取货', [toStore]: '送货至门店' } as const
export type ReturnWay = keyof typeof returnWays

/** If the order was delivered in one of these ways, only the store takes the goods back. */
const storeDeliveries = [
  '门店自提',
  '市场自提',
  '门店配送',
  'SELF_TAKE',
  'STOREHOUSE_LOGISTICS',
  'DELIVERY_STORE',
  'STORE_DELIVERY',
]

/** Returns the ways in which the customer can return the goods. The first one is selected at the start. */
export function offeredReturnWays(deliveryType = ''): ReturnWay[] {
  const isCouponOrder = deliveryType.includes('券')
  if (storeDeliveries.includes(deliveryType) || isCouponOrder || !areReturnsCollected()) return [toStore]
  return is('projectManager') ? ['HOUSE_PICK'] : ['HOUSE_PICK', toStore]
}

/** The address to which the order was delivered, and the store that takes the goods back. */
export interface ReturnAddress extends OrderPlace {
  bookingStoreCode?: string
  bookingStoreName?: string
  bookingStoreAddress?: string
  receiver?: string
  receiverPhone?: string
  /** The whole address in one text. */
  shippingAddress?: string
  /** False when the customer belongs to another customer manager. */
  ascriptionSeller?: boolean
}

export const findReturnAddress = ({ orderNo, cusId }: ReturnFormExtras) =>
  post<ReturnAddress | undefined>('/app/returnOrder/delivery/address', {
    ...(cusId ? { userId: cusId, identityType: identities.member } : me()),
    orderNumber: orderNo,
  })

/** Returns the address in the form of the address book. */
export const deliveredAddress = (known: ReturnAddress) =>
  addressFromOrder(known, known.receiver, known.receiverPhone)

export interface ReturnDelivery extends OrderPlace {
  returnStoreCode?: string
  returnStoreName?: string
  returnStoreAddress?: string
  rejecter?: string
  rejecterPhone?: string
  returnFullAddress?: string
  deliveryType: ReturnWay
  deliveryTime?: string
}

const notice = '亲爱的客户您好，退单提交后，三天内配送员将跟您联系取货日期，谢谢您！'

/** Returns the fields that tell the server how the goods come back. Leaves out fields without a value. */
export function returnDeliveryFields(way: ReturnWay, known: ReturnAddress = {}, picked?: Address) {
  const address = picked ?? deliveredAddress(known)
  const { receiver, receiverPhone, ...place } = deliveryAddressFields(address)
  const info: ReturnDelivery = {
    ...place,
    returnStoreCode: known.bookingStoreCode,
    returnStoreName: known.bookingStoreName,
    returnStoreAddress: known.bookingStoreAddress,
    rejecter: receiver,
    rejecterPhone: receiverPhone,
    returnFullAddress: picked ? addressLine(picked) : known.shippingAddress,
    deliveryType: way,
    deliveryTime: notice,
  }
  return Object.fromEntries(Object.entries(info).filter(([, value]) => value)) as unknown as ReturnDelivery
}
