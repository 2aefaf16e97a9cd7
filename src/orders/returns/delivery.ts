import { addressAt, addressLine, placeFields, type Address, type OrderPlace } from '@/address/address'
import { post } from '@/core/server/request'
import { fetchesReturns } from '@/core/rules'
import { identities, is, me } from '@/core/user'
import type { ApplicationExtras } from './returnable'

// How goods that a customer gives back come to the company.

/** The code by which a customer brings them to the store. */
const toStore = 'DELIVERY_STORE'

export const returnWays = { HOUSE_PICK: '上门取货', [toStore]: '送货至门店' } as const
export type ReturnWay = keyof typeof returnWays

/** Collected at a store, or sent to one: the store takes the goods back. */
const storeDeliveries = [
  '门店自提',
  '市场自提',
  '门店配送',
  'SELF_TAKE',
  'STOREHOUSE_LOGISTICS',
  'DELIVERY_STORE',
  'STORE_DELIVERY',
]

/** The ways from which somebody can choose; the first one is proposed. */
export function offeredWays(deliveryType = ''): ReturnWay[] {
  const isCouponOrder = deliveryType.includes('券')
  if (storeDeliveries.includes(deliveryType) || isCouponOrder || !fetchesReturns()) return [toStore]
  return is('projectManager') ? ['HOUSE_PICK'] : ['HOUSE_PICK', toStore]
}

/** Where the goods of an order went, and the store that takes them back. */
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

export const findReturnAddress = ({ orderNo, cusId }: ApplicationExtras) =>
  post<ReturnAddress | undefined>('/app/returnOrder/delivery/address', {
    ...(cusId ? { userId: cusId, identityType: identities.member } : me()),
    orderNumber: orderNo,
  })

/** The address to which the goods went, as the address book has it. */
export const usualAddress = (known: ReturnAddress) => addressAt(known, known.receiver, known.receiverPhone)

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

/** The delivery as it is sent. What isn't known is left out. */
export function deliveryInfo(way: ReturnWay, known: ReturnAddress = {}, picked?: Address) {
  const address = picked ?? usualAddress(known)
  const { receiver, receiverPhone, ...place } = placeFields(address)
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
