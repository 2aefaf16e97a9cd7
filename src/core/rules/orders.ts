import { store } from '@/platform/store'
import {
  ashcombeStores,
  atAshcombeStore,
  isAtStore,
  isFranchiseStaff,
  isInChengdu,
  isInCity,
  isInZhengzhou,
  isOf,
  userHas,
} from '../user/company'
import { currentUser, is, isStoreStaff } from '../user'
import { isOfLargeFirm, keepsStoreBooks } from './posts'

// Orders of goods: their prices, who has a share in them, their delivery and what comes back.

/** Whether the seller may change the price of paint. */
export const mayChangePaintPrice = () =>
  isStoreStaff() && (isOf('westvale', 'norwell') || atAshcombeStore(69))

/** Whether the seller may change the price of levelling goods and auxiliary materials. */
export const mayChangeOtherPrices = () => isStoreStaff() && atAshcombeStore() && !isAtStore(14499)

/** Whether the government pays a part of some goods. */
export const takesSubsidies = () => isAtStore(...ashcombeStores)

/** Whether an order can't do without the number of its paper sales note. */
export const needsSalesNumber = () => isInCity(3, 12, 13)

/** Whether somebody else than the store's own seller can have closed the deal. */
export const sharesDeals = () => isOf('norwell') || isFranchiseStaff()

// Delivery

/** Whether the notice that nothing is sent over the holidays comes two days ahead, and not one, with its own picture. */
export const hasEarlyHolidayNotice = () => isInZhengzhou()

export const offersStoreDelivery = () => isStoreStaff() && atAshcombeStore(510)

/** Whether a store must have the goods before an order can be collected or delivered there. */
export const checksStoreStock = () =>
  userHas('storeType', 'ZY') || (isFranchiseStaff() && keepsStoreBooks() && !isOf('eastmere'))

/** Whether high-end goods are sent to a named receiver only. */
export const needsReceiver = () => isAtStore(...ashcombeStores, 9663, 9955, 9957, 13834)

/** Whether goods that are collected can't be ordered without the address of the building site. */
export function needsSite(from: 'store' | 'warehouse', customerType?: string) {
  if (isOf('ashcombe'))
    return customerType === 'COMPANY' && is('seller') && isAtStore(297, 298, 299, 300, 14499)
  return from === 'warehouse' && isOfLargeFirm() && isInChengdu()
}

/** Whether the goods came from the warehouse that moved in July 2022. */
export const isServedByMovedWarehouse = () =>
  isOf(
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

/** Whether drivers always note what it cost to carry the goods upstairs. Their city is the one of their profile. */
export const needsUpstairsFee = () => store.get('userCity') === '1'

/** Whether goods that the customer gives back are fetched at his home. */
export const fetchesReturns = () => !isInZhengzhou() || !is('seller', 'member')
