import { store } from '@/platform/store'
import {
  ashcombeStores,
  isAtAshcombeStore,
  isAtStore,
  isFranchiseStaff,
  isInChengdu,
  isInCity,
  isInZhengzhou,
  userBelongsTo,
  userHas,
} from '../user/company'
import { currentUser, is, isStoreStaff } from '../user'
import { isLargeFirmManager, keepsStoreBooks } from './posts'

// Orders of goods: prices, deals, delivery and returns.

export const mayChangePaintPrice = () =>
  isStoreStaff() && (userBelongsTo('westvale', 'norwell') || isAtAshcombeStore(69))

/** Tells whether the seller may change the prices of levelling goods and auxiliary materials. */
export const mayChangeNonPaintPrices = () => isStoreStaff() && isAtAshcombeStore() && !isAtStore(14499)

export const hasSubsidies = () => isAtStore(...ashcombeStores)

/** Tells whether an order must have the number of its paper sales note. */
export const needsSalesNoteNumber = () => isInCity(3, 12, 13)

/** Tells whether a person other than the store's own seller can have closed a deal. */
export const canAnotherSellerCloseDeal = () => userBelongsTo('norwell') || isFranchiseStaff()

// Delivery

/**
 * Tells whether users learn two days ahead, and not one, that nothing is sent over the holidays. This notice also has
 * another picture.
 */
export const hasEarlyHolidayNotice = () => isInZhengzhou()

export const offersStoreDelivery = () => isStoreStaff() && isAtAshcombeStore(510)

/** Tells whether a store must have the goods in stock before an order can be collected or delivered there. */
export const isStoreStockChecked = () =>
  userHas('storeType', 'ZY') || (isFranchiseStaff() && keepsStoreBooks() && !userBelongsTo('eastmere'))

/** Tells whether orders of high-end goods must name the receiver. */
export const needsReceiverForHighEndGoods = () => isAtStore(...ashcombeStores, 9663, 9955, 9957, 13834)

/** Tells whether an order needs the address of the building site, although the customer collects the goods. */
export function needsSiteAddressForPickup(from: 'store' | 'warehouse', customerType?: string) {
  if (userBelongsTo('ashcombe'))
    return customerType === 'COMPANY' && is('seller') && isAtStore(297, 298, 299, 300, 14499)
  return from === 'warehouse' && isLargeFirmManager() && isInChengdu()
}

/** Tells whether the user's goods came from the warehouse that moved in July 2022. */
export const isServedByMovedWarehouse = () =>
  userBelongsTo(
    'eastmere',
    'sichuanHall',
    'westvale',
    'tarnwick',
    'ashcombe',
    'chengduDecoration',
    'novalith',
    'quendry',
  ) ||
  (isInChengdu() && (is('member') || currentUser()?.type === undefined))

/**
 * Tells whether drivers must always enter the fee for carrying goods upstairs. `userCity` has the city from the
 * driver's profile.
 */
export const isUpstairsFeeRequired = () => store.get('userCity') === '1'

/** Tells whether returned goods are collected at the customer's home. */
export const areReturnsCollected = () => !isInZhengzhou() || !is('seller', 'member')
