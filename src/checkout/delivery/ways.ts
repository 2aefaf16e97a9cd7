import { isOfLargeFirm, needsSite, offersStoreDelivery } from '@/core/rules'
import { is } from '@/core/user'
import { store } from '@/platform/store'

/** How goods reach the customer, by the names that the server has for it; the ways that suit most orders come first. */
export const deliveryWays = {
  HOUSE_DELIVERY: { from: 'warehouse', isPickup: false },
  DELIVERY_STORE: { from: 'warehouse', isPickup: false },
  SELF_TAKE: { from: 'store', isPickup: true },
  STOREHOUSE_SELF: { from: 'warehouse', isPickup: true },
  STOREHOUSE_LOGISTICS: { from: 'warehouse', isPickup: false },
  STORE_DELIVERY: { from: 'store', isPickup: false },
  MARKET_DELIVERY: { from: 'warehouse', isPickup: false },
} as const

export type DeliveryType = keyof typeof deliveryWays

const allWays = Object.keys(deliveryWays) as DeliveryType[]

/** What there is to choose of the ways that the server allows for an order. */
export function offeredWays(allowed: string[] = []) {
  if (isKeepingAccounts()) return ['SELF_TAKE' as const]
  return waysInSight(allowed.length ? allowed : ['SELF_TAKE'])
}

const waysInSight = (allowed: string[]) =>
  allWays.filter(way => {
    if (way === 'STORE_DELIVERY') return offersStoreDelivery()
    if (way === 'DELIVERY_STORE' && !is('seller')) return false
    if (way === 'SELF_TAKE' && isOfLargeFirm()) return false
    return allowed.includes(way)
  })

// The goods of a contract have been agreed on before anybody knew how they would be shipped.

const usualWays = ['HOUSE_DELIVERY', 'SELF_TAKE', 'STOREHOUSE_SELF', 'STOREHOUSE_LOGISTICS']

/** The ways that suit a shipment. */
export const shipmentWays = (allowed: string[] = []) =>
  allWays.filter(
    way =>
      (allowed.length ? allowed : usualWays).includes(way) ||
      (way === 'STORE_DELIVERY' && offersStoreDelivery()),
  )

/** What the user sees and can try: the usual ways always. */
export const shownShipmentWays = (allowed: string[] = []) => waysInSight([...usualWays, ...allowed])

/** A franchise store only notes what it hands out by itself. */
export const isKeepingAccounts = () => store.get('jmsKeepAccounts') !== undefined

/** Whether goods that are collected can't be ordered without the address of the building site. */
export function hasOrderAddress(way: DeliveryType, customerType?: string) {
  const { isPickup, from } = deliveryWays[way]
  return isPickup && needsSite(from, customerType)
}

/** Whether the user chooses when the goods come. */
export const hasDeliveryTime = (way: DeliveryType) =>
  ['HOUSE_DELIVERY', 'DELIVERY_STORE', 'STORE_DELIVERY', 'MARKET_DELIVERY'].includes(way)
