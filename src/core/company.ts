import { settings } from './settings'
import { currentUser, is, isSeller, type User } from './user'

// Where the signed-in user works and as what, and the rules that the home page asks for. The app loads all of this file
// before its first screen: what only other screens ask stands in `rules.ts`.

/** Whether a field of the user's record has one of these values. */
export function userHas<Field extends keyof User>(field: Field, ...values: User[Field][]) {
  const value = currentUser()?.[field]
  return value !== undefined && values.map(String).includes(String(value))
}

/** Direct stores of the Ashcombe branch that have rules of their own. */
export const ashcombeStores = [297, 299, 300, 14020, 13869, 14499]

export const atAshcombeStore = (...others: number[]) =>
  userHas('number', 'ASC001') && userHas('storeId', ...ashcombeStores, ...others)

// Companies and stores

export const isFranchiseStaff = () => userHas('storeType', 'JM', 'FX')
export const leadsFranchiseStore = () => isFranchiseStaff() && userHas('sellerType', 'SUPERVISOR', 'MANAGER')
/** The home-decoration units. */
export const isOfHomeDecoration = () => userHas('number', 'ZOD001', 'ZZJZC001', 'TWK001')
export const isZhengzhouDecoration = () => userHas('number', 'ZZJZC001')
export const isTarnwick = () => userHas('number', 'TWK001')

/** A showroom that serves the customers of other stores; asked of the user, and of an order. */
const showroom = 13643
export const isShowroom = () => userHas('storeId', showroom)
export const isShowroomOrder = (storeId?: number | string) => Number(storeId) === showroom

/** The Westvale business, in one city or in any. */
export const isOfWestvale = (cityId?: number | string) =>
  userHas('number', 'ZZWV001', 'WVSYB001') && (!cityId || userHas('cityId', Number(cityId)))

/** The Westvale store of Chengdu; asked of an order's store as well as of the user's. */
export const isChengduWestvale = (storeId?: number | string) => Number(storeId) === 11289
/** The Westvale stores, written as under the key `storeId`. */
export const westvaleStores = ['11289', '12563']

/** The Chengdu home-decoration unit, and whether this user of a decoration company may pay there. */
export function chengduDecoration() {
  const isCDJZ = userHas('number', 'ZOD001')
  const isBuyer = is('projectManager') && userHas('sellerType', 'COMPANY_BOSS', 'SUPERVISOR')
  return { isCDJZ, isPay: isCDJZ && isBuyer }
}

// Posts

/** Operations managers and supervisors: they look at orders and change none. */
export const isOfOperations = () =>
  userHas('postType', 'FUNCTIONAL_POSITION') && userHas('positionType', 'YYZG', 'YYJL')
/** Channel sales of Guizhou, who look at the orders of any store. */
export const isChannelSales = () => userHas('number', 'GZC001') && userHas('postType', 'SALES_POST_RETAIL')
export const isRetailOrHomeSales = () =>
  isSeller() && userHas('postType', 'SALES_POST_RETAIL', 'SALES_POST_HOME')
export const isFinanceUser = () => userHas('positionType', 'CWJL', 'CWZG', 'KJ', 'KJZG', 'CN', 'SY')
/** Whether the user keeps a store's books in the app. */
export const keepsStoreBooks = () => isOfOperations() || (isSeller() && userHas('openKeepAccounts', true))

// What the home page offers

/** Whether registering members is closed. */
export const isRegistrationClosed = () => userHas('number', 'ZUR001') && userHas('storeType', 'ZY')

/** Whether store staff may have the codes sent by which members use their coupons. */
export const maySendWarrantCodes = () =>
  isSeller() && (settings.serverUrl === settings.qdrServerUrlBeta || atAshcombeStore())
