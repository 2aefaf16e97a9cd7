import { companies, type Company } from './codes'
import { settings } from '../app/settings'
import { currentUser, isStoreStaff, type User } from '.'

// The company, store and post of the signed-in user, and the rules that the home page needs. The app loads
// this file before its first screen, so rules for other screens belong in `rules/`.

/**
 * Fields of the user's record that `userHas` doesn't accept. A question about one of them needs a function of its own,
 * here or in `rules/`.
 */
type WorkplaceField = 'number' | 'storeId' | 'cityId' | `structure${string}`

/** Tells whether a field of the signed-in user's record has one of these values. */
export function userHas<Field extends Exclude<keyof User, WorkplaceField>>(
  field: Field,
  ...values: User[Field][]
) {
  const value = currentUser()?.[field]
  return value !== undefined && values.map(String).includes(String(value))
}

export const isCodeOfCompany = (code: string | undefined, ...names: Company[]) =>
  names.some(name => companies[name] === code)

/** Only rules call this; screens call the rules. */
export const userBelongsTo = (...names: Company[]) => isCodeOfCompany(currentUser()?.number, ...names)
export const isAtStore = (...ids: number[]) => ids.includes(Number(currentUser()?.storeId))
export const isInCity = (...ids: number[]) => ids.includes(Number(currentUser()?.cityId))
export const isInChengdu = () => isInCity(1)
export const isInZhengzhou = () => isInCity(2)

/** Direct stores of the Ashcombe branch that have rules of their own. */
export const ashcombeStores = [297, 299, 300, 14020, 13869, 14499]

export const isAtAshcombeStore = (...others: number[]) =>
  userBelongsTo('ashcombe') && isAtStore(...ashcombeStores, ...others)

// Companies and stores

export const isFranchiseStaff = () => userHas('storeType', 'JM', 'FX')
export const isWestvaleUser = () => userBelongsTo('westvale', 'zhengzhouWestvale')
export const isHomeDecorationUser = () => userCountsMembersAsRetail() || userBelongsTo('tarnwick')

/**
 * Tells whether a company is a home-decoration unit whose customers count as retail customers: they have no
 * membership and no points.
 */
export const countsMembersAsRetail = (company?: string) =>
  isCodeOfCompany(company, 'chengduDecoration', 'zhengzhouDecoration')
export const userCountsMembersAsRetail = () => countsMembersAsRetail(currentUser()?.number)

// The user's post in the company

/** Tells whether the user is an operations manager or supervisor. They can see orders, but can't change them. */
export const isOperationsStaff = () =>
  userHas('postType', 'FUNCTIONAL_POSITION') && userHas('positionType', 'YYZG', 'YYJL')
export const hasRetailOrHomeSalesPost = () =>
  isStoreStaff() && userHas('postType', 'SALES_POST_RETAIL', 'SALES_POST_HOME')

// What the home page offers

export const isMemberRegistrationClosed = () => userBelongsTo('shaanxi') && userHas('storeType', 'ZY')

/** Tells whether store staff may send members the codes with which members use their coupons. */
export const maySendCouponRedemptionCodes = () =>
  isStoreStaff() && (settings.serverUrl === settings.testServerUrl || isAtAshcombeStore())

/** Tells whether store staff can write down how they have served members. */
export const hasServiceRecords = () => userBelongsTo('zhengzhou')

export const canManageBuildingSites = () => userBelongsTo('novalith')

/** Tells whether sellers of franchise stores hand out goods, too. Elsewhere only the heads of these stores do. */
export const maySellersHandOutGoods = () =>
  userBelongsTo('zhengzhou', 'ashcombe', 'quendry', 'eastmere', 'guizhou')

/** Tells whether store staff have a code that customers scan to pay money in advance (预收款). */
export const hasAdvanceReceiptScanCode = () =>
  userHas('storeType', 'ZY') &&
  userBelongsTo('ashcombe', 'guizhou', 'chongqing', 'westvale', 'norwellDelivery')

/**
 * Tells whether auxiliary materials are sold in the user's city. Also true until the first visitor is signed
 * in, because the city is unknown until then.
 */
export const areAuxiliariesSold = () => isInChengdu() || !currentUser()

export const canFirmsApplyForAccounts = () => !isInZhengzhou()

/** Tells whether the home page has banners of the Westvale brand in place of the usual ones. */
export const isWestvaleAdvertised = () => isWestvaleUser() && (isInChengdu() || isInZhengzhou())
