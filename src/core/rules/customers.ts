import { settings } from '../app/settings'
import { isAmong, isAtStore, isInCity, isInZhengzhou, isOf, userHas } from '../user/company'
import { currentUser, isStoreStaff } from '../user'
import { leadsFranchiseStore } from './posts'

// Customers, their points and coupons, and visits to them.

/** Bosses of franchise stores who see the orders and members of the whole store. */
export const seesWholeStore = () => isStoreStaff() && leadsFranchiseStore() && isOf('norwell')

/** A customer without an account of his own confirms changes by SMS code. */
export const confirmsByCode = (customer?: { acctId?: number | string }) =>
  Boolean(customer && !customer.acctId)

/** Whether members are registered with the number of their identity card. */
export const needsIdNumber = () => isOf('zhengzhou')

/** The sales staff of some direct stores visit nobody by phone, and tell what each visit brought in. */
export const tellsResults = () => isStoreStaff() && isOf('ashcombe') && userHas('storeType', 'ZY')

/** Points are open to everybody who has signed in. */
export const hasPoints = () => currentUser() !== undefined

/** Whether decoration companies collect points, too, and have a level by them. */
export const firmsHavePoints = () => !isInZhengzhou()

/** All points end on the same day. */
export const pointsEnd = () =>
  isAmong(currentUser()?.structureCode, 'zhengzhou') ? settings.pointsEndZhengzhou : settings.pointsEnd

/** Whether stores give something for coins. */
export const hasGiftsForCoins = () => isInCity(12)

/** Whether staff see the product coupons of their store. */
export const seesStoreCoupons = () => isStoreStaff() && isOf('zhengzhou')

/** Whether store staff need a customer's code to use his coupons. */
export function needsWarrantCode() {
  if (!isStoreStaff()) return false
  if (isOf('eastmere')) return !isAtStore(69, 510)
  return isOf('ashcombe') || (isOf('quendry') && isAtStore(14198))
}
