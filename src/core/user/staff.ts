import { store } from '@/platform/store'
import { fire, openViews, openview } from '@/platform/views'
import { isOf } from './company'
import { currentUser, is, isStoreStaff } from '.'

// Store staff work for other people: they order for a customer, or look at another store's price list. Both choices
// are stored, so that they hold across screens and restarts.

/** The customer whom store staff serve, under `customerInfo`. */
export interface ServedCustomer {
  cusId: number | string
  cusName: string
  cusPhone: string
  /** "6" a member, "2" a decoration company's project manager. A member's own record has none. */
  identityType?: '6' | '2'
  customerType?: 'MEMBER' | 'COMPANY' | 'COMPANY-DZ'
  customerType2?: 'RETAIL'
  memberType?: string
  /** His own seller, for orders of art paint. */
  empId?: number | string
  empName?: string
  empPhone?: string
  /** The decoration company. */
  storeId?: number | string
  storeName?: string
  buyingCoupons?: boolean
  /** Of a customer chosen for one order only: whom the user serves again afterwards, or false for nobody. */
  servedBefore?: ServedCustomer | false
}

/** The price list that staff look at, under `changeInfo`. */
export interface PriceList {
  structure?: { number: string; structureName: string }
  store?: { storeId: number | string; storeName: string; openKeepAccounts?: boolean }
  /** A decoration company that buys through the store; its prices come first. */
  xz?: { storeId: number | string; storeName: string }
}

declare module '@/platform/store' {
  interface Stored {
    customerInfo: ServedCustomer
    changeInfo: PriceList
    /** The last choice has changed prices. */
    isUpdateDataGoodsInfo: '1'
  }
}

export function servedCustomer() {
  const customer = isStoreStaff() ? store.record('customerInfo') : undefined
  return customer?.cusId === undefined ? undefined : (customer as ServedCustomer)
}

/** The same, if he orders for a decoration company. */
export function servedFirm() {
  const customer = servedCustomer()
  return ordersForFirm(customer) ? customer : undefined
}

/** Whether a customer orders for a decoration company, as its project manager. */
export const ordersForFirm = (customer?: Pick<ServedCustomer, 'identityType'>) =>
  customer?.identityType === '2'

export const chosenPriceList = () => (mayChangePriceList() ? store.record('changeInfo') : undefined)

/** Whether the user may look at other stores' price lists. Such users order from no list. */
export function mayChangePriceList() {
  const user = currentUser()
  if (!user) return false
  if (!isStoreStaff()) return is('artCentre')
  if (user.postType === 'SALES_POST_RETAIL') return !isOf('chengduDecoration')
  return user.postType === 'MANAGEMENT_POST' || user.postType === 'FUNCTIONAL_POSITION'
}

/** The fields of a request made for a served decoration company: it is the company's list, prices and order. */
export function forServedCustomer<Fields extends object>(fields: Fields): Fields {
  const firm = servedFirm()
  return firm ? { ...fields, userId: firm.cusId, identityType: firm.identityType } : fields
}

/** The fields of a goods or price request, with the store whose price list was chosen. */
export function atChosenStore<Fields extends object>(fields: Fields): Fields {
  const chosen = chosenPriceList()
  const storeId = chosen?.xz?.storeId || chosen?.store?.storeId
  return storeId ? { ...fields, storeId } : fields
}

/** The store or company that staff work for at the moment. */
export function servedStoreName() {
  const chosen = chosenPriceList()
  const served = mayChangePriceList()
    ? chosen?.xz?.storeName || chosen?.store?.storeName
    : servedFirm()?.storeName
  return served || currentUser()?.storeName || '--'
}

/** What a screen needs when it lets staff choose whom to serve. */
export interface ChoiceNeeds {
  /** Only stores that keep their books in the app. */
  forBookkeeping?: boolean
  /** Product coupons are bought, which not every decoration company may do. */
  forCoupons?: boolean
  /** The decoration company that is looked for first. */
  companyName?: string
}

/** Opens the choice of whom to serve, or of the price list for those who may switch it. */
export function chooseWhomToServe({ forBookkeeping, ...customers }: ChoiceNeeds = {}) {
  if (mayChangePriceList()) openview({ view: 'sellerChooseStore', extrasobj: { forBookkeeping } })
  else openview({ view: 'sellerChooseCustom', extrasobj: customers })
}

declare module '@/platform/views' {
  interface Events {
    refreshGoodsInfo: undefined
  }
}

/** Tells every open view that the customer or the price list changed; the new choice must be stored already. */
export const announceContext = () => openViews().forEach(view => fire(view.id, 'refreshGoodsInfo'))

/** Serves another customer from now on, or nobody. */
export const serveCustomer = (customer?: ServedCustomer) => changeContext('customerInfo', customer)

/** Serves a customer for one order only. No screen is told: none of them changes for it. */
export function serveForOneOrder(customer: ServedCustomer) {
  endServiceForOneOrder()
  store.set('customerInfo', { ...customer, servedBefore: servedCustomer() ?? false })
}

/** An order is left or placed: a customer chosen for it alone does not carry over to the next one. */
export function endServiceForOneOrder() {
  const { servedBefore } = servedCustomer() ?? {}
  if (servedBefore) store.set('customerInfo', servedBefore)
  else if (servedBefore === false) store.remove('customerInfo')
}

/** Looks at another price list from now on, or at the own store's again. */
export const choosePriceList = (list?: PriceList) => changeContext('changeInfo', list)

function changeContext(key: 'customerInfo' | 'changeInfo', choice: ServedCustomer | PriceList | undefined) {
  const before = priceFields()
  store.set(key, choice)
  store.set('isUpdateDataGoodsInfo', priceFields() === before ? undefined : '1')
  announceContext()
}

/** By these the server finds prices: the decoration company served, and the store chosen or the user's own. */
export const priceFields = () =>
  JSON.stringify(atChosenStore(forServedCustomer({ storeId: currentUser()?.storeId })))

/** Whether the last choice changed prices, so that goods must be loaded again. */
export const pricesChanged = () => store.get('isUpdateDataGoodsInfo') === '1'
