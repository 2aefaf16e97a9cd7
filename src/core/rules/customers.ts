import { settings } from '../app/settings'
import { isCodeOfCompany, isAtStore, isInCity, isInZhengzhou, userBelongsTo, userHas } from '../user/company'
import { currentUser, isStoreStaff } from '../user'
import { leadsFranchiseStore } from './posts'

// Customers, their points and coupons, and visits to them.

/** Tells whether the user is the boss of a franchise store who sees the orders and members of the whole store. */
export const maySeeAllStoreRecords = () => isStoreStaff() && leadsFranchiseStore() && userBelongsTo('norwell')

/**
 * Tells whether a customer confirms the phone number with a code from a text message. Customers without an account do.
 */
export const confirmsPhoneNumberByCode = (customer?: { acctId?: number | string }) =>
  Boolean(customer && !customer.acctId)

/** Tells whether the number of the identity card is needed to register a member. */
export const needsIdNumberToRegister = () => userBelongsTo('zhengzhou')

/**
 * Tells whether the user must write down what each visit to a customer has brought in. These users don't visit by
 * phone.
 */
export const needsVisitResults = () =>
  isStoreStaff() && userBelongsTo('ashcombe') && userHas('storeType', 'ZY')

/** Everybody who has signed in has points. */
export const hasPoints = () => currentUser() !== undefined

/** Tells whether decoration companies also collect points, and get a level for them. */
export const canFirmsCollectPoints = () => !isInZhengzhou()

export const pointsExpiryDate = () =>
  isCodeOfCompany(currentUser()?.structureCode, 'zhengzhou')
    ? settings.pointsEndZhengzhou
    : settings.pointsEnd

export const hasGiftsForCoins = () => isInCity(12)

export const maySeeStoreProductCoupons = () => isStoreStaff() && userBelongsTo('zhengzhou')

/** Tells whether store staff need a code from the customer to use the customer's coupons. */
export function needsCouponRedemptionCode() {
  if (!isStoreStaff()) return false
  if (userBelongsTo('eastmere')) return !isAtStore(69, 510)
  return userBelongsTo('ashcombe') || (userBelongsTo('quendry') && isAtStore(14198))
}
