import { companies, type Company } from './codes'
import { settings } from '../app/settings'
import { currentUser, isStoreStaff, type User } from '.'

// Where the signed-in user works and as what, and the rules that the home page asks for. The app loads all of this file
// before its first screen: what only other screens ask stands in `rules/`.

/** Where somebody works. What follows from it is a rule with a name, here or in `rules/`. */
type Workplace = 'number' | 'storeId' | 'cityId' | `structure${string}`

/** Whether a field of the user's record has one of these values. */
export function userHas<Field extends Exclude<keyof User, Workplace>>(
  field: Field,
  ...values: User[Field][]
) {
  const value = currentUser()?.[field]
  return value !== undefined && values.map(String).includes(String(value))
}

/** Whether the code of a company stands for one of these. */
export const isAmong = (code: string | undefined, ...names: Company[]) =>
  names.some(name => companies[name] === code)

/** Whether the user belongs to one of these. Only rules ask that; screens ask the rules. */
export const isOf = (...names: Company[]) => isAmong(currentUser()?.number, ...names)
export const isAtStore = (...ids: number[]) => ids.includes(Number(currentUser()?.storeId))
export const isInCity = (...ids: number[]) => ids.includes(Number(currentUser()?.cityId))
export const isInChengdu = () => isInCity(1)
export const isInZhengzhou = () => isInCity(2)

/** Direct stores of the Ashcombe branch that have rules of their own. */
export const ashcombeStores = [297, 299, 300, 14020, 13869, 14499]

export const atAshcombeStore = (...others: number[]) =>
  isOf('ashcombe') && isAtStore(...ashcombeStores, ...others)

// Companies and stores

export const isFranchiseStaff = () => userHas('storeType', 'JM', 'FX')
export const isOfWestvale = () => isOf('westvale', 'zhengzhouWestvale')
export const isOfHomeDecoration = () => isOfRetailUnit() || isOf('tarnwick')

/** Home-decoration units whose customers count as retail customers: they have no members and no points. */
export const isRetailUnit = (company?: string) => isAmong(company, 'chengduDecoration', 'zhengzhouDecoration')
export const isOfRetailUnit = () => isRetailUnit(currentUser()?.number)

// Posts

/** Operations managers and supervisors: they look at orders and change none. */
export const isOfOperations = () =>
  userHas('postType', 'FUNCTIONAL_POSITION') && userHas('positionType', 'YYZG', 'YYJL')
export const isRetailOrHomeSales = () =>
  isStoreStaff() && userHas('postType', 'SALES_POST_RETAIL', 'SALES_POST_HOME')

// What the home page offers

/** Whether registering members is closed. */
export const isRegistrationClosed = () => isOf('shaanxi') && userHas('storeType', 'ZY')

/** Whether store staff may have the codes sent by which members use their coupons. */
export const maySendWarrantCodes = () =>
  isStoreStaff() && (settings.serverUrl === settings.qdrServerUrlBeta || atAshcombeStore())

/** Whether store staff note how they served members. */
export const keepsServiceRecords = () => isOf('zhengzhou')

/** Whether store staff look after building sites. */
export const managesSites = () => isOf('novalith')

/** Whether sellers of franchise stores hand out goods, too, and not their heads alone. */
export const sellersHandOutGoods = () => isOf('zhengzhou', 'ashcombe', 'quendry', 'eastmere', 'guizhou')

/** Whether store staff have a code that customers scan to pay in ahead. */
export const collectsReceipts = () =>
  userHas('storeType', 'ZY') && isOf('ashcombe', 'guizhou', 'chongqing', 'westvale', 'norwellDelivery')

/** While the first visitor is still being signed in, his region is not known. */
export const sellsAuxiliaries = () => isInChengdu() || !currentUser()

/** Whether decoration companies can apply for an account. */
export const takesApplications = () => !isInZhengzhou()

/** Whether the brand is advertised in place of the usual goods. */
export const advertisesWestvale = () => isOfWestvale() && (isInChengdu() || isInZhengzhou())
