import { isLargeFirmManager, needsSiteAddressForPickup, offersStoreDelivery } from '@/core/rules'
import { is } from '@/core/user'
import { store } from '@/platform/store'

/** The ways of delivery, by the server's names. Those that suit most orders come first. */
export const deliveryWays = {
  HOUSE_DELIVERY: { from: 'warehouse', isPickup: false },
  DELIVERY_STORE: { from: 'warehouse', isPickup: false },
  SELF_TAKE: { from: 'store', isPickup: true },
  STOREHOUSE_SELF: { from: 'warehouse', isPickup: true },
  STOREHOUSE_LOGISTICS: { from: 'warehouse', isPickup: false },
  STORE_DELIVERY: { from: 'store', isPickup: false },
  MARKET_DELIVERY: { from: 'warehouse', isPickup: false },
} as const

export type DeliveryWay = keyof typeof deliveryWays

const allWays = Object.keys(deliveryWays) as DeliveryWay[]

export function deliveryWaysForOrder(allowed: string[] = []) {
  if (isBookkeepingOnly()) return ['SELF_TAKE' as const]
  return visibleWays(allowed.length ? allowed : ['SELF_TAKE'])
}

const visibleWays = (allowed: string[]) =>
  allWays.filter(way => {
    if (way === 'STORE_DELIVERY') return offersStoreDelivery()
    if (way === 'DELIVERY_STORE' && !is('seller')) return false
    if (way === 'SELF_TAKE' && isLargeFirmManager()) return false
    return allowed.includes(way)
  })

// The usual ways to deliver goods under a contract. The contract itself says nothing about the delivery.

const usualWays = ['HOUSE_DELIVERY', 'SELF_TAKE', 'STOREHOUSE_SELF', 'STOREHOUSE_LOGISTICS']

export const allowedContractDeliveryWays = (allowed: string[] = []) =>
  allWays.filter(
    way =>
      (allowed.length ? allowed : usualWays).includes(way) ||
      (way === 'STORE_DELIVERY' && offersStoreDelivery()),
  )

/**
 * Returns the ways of delivery that the user can try for a contract: the usual ones, even if the server doesn't name
 * them, and those that the server allows.
 */
export const shownContractDeliveryWays = (allowed: string[] = []) => visibleWays([...usualWays, ...allowed])

/**
 * Returns whether a franchise store only records the order in its books, because the store hands out the
 * goods itself.
 */
export const isBookkeepingOnly = () => store.get('jmsKeepAccounts') !== undefined

export function isPickupNeedingSiteAddress(way: DeliveryWay, customerType?: string) {
  const { isPickup, from } = deliveryWays[way]
  return isPickup && needsSiteAddressForPickup(from, customerType)
}

export const hasDeliveryTime = (way: DeliveryWay) =>
  ['HOUSE_DELIVERY', 'DELIVERY_STORE', 'STORE_DELIVERY', 'MARKET_DELIVERY'].includes(way)
