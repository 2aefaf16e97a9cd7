import { store } from '@/platform/store'
import { sendEvent, allOpenViews, openView } from '@/platform/views'
import { userBelongsTo } from './company'
import { currentUser, is, isStoreStaff } from '.'

// Store staff can order for a customer, or look at the price list of another store. Both choices are stored,
// so they stay after a restart.

/** The customer for whom store staff order. Stored under `customerInfo`. */
export interface ServedCustomer {
  cusId: number | string
  cusName: string
  cusPhone: string
  /** "6" is a member, "2" is the project manager of a decoration company. Missing if the user is the customer. */
  identityType?: '6' | '2'
  customerType?: 'MEMBER' | 'COMPANY' | 'COMPANY-DZ'
  customerType2?: 'RETAIL'
  memberType?: string
  /** The customer's own seller. Orders of art paint need `empId`, `empName` and `empPhone`. */
  empId?: number | string
  empName?: string
  empPhone?: string
  /** The decoration company for which the customer orders. */
  storeId?: number | string
  storeName?: string
  buyingCoupons?: boolean
  /**
   * Set if this customer was chosen for a single order: the customer whom the user serves again afterwards,
   * or `false` for nobody.
   */
  servedBefore?: ServedCustomer | false
}

/** The store whose prices staff have chosen to see. Stored under `changeInfo`. */
export interface PriceList {
  structure?: { number: string; structureName: string }
  store?: { storeId: number | string; storeName: string; openKeepAccounts?: boolean }
  /**
   * A decoration company that buys through the store. If it is set, its prices are shown, and not those of
   * the store.
   */
  xz?: { storeId: number | string; storeName: string }
}

declare module '@/platform/store' {
  interface Stored {
    customerInfo: ServedCustomer
    changeInfo: PriceList
    /** Set if the last choice of a customer or a price list has changed the prices. */
    isUpdateDataGoodsInfo: '1'
  }
}

export function servedCustomer() {
  const customer = isStoreStaff() ? store.record('customerInfo') : undefined
  return customer?.cusId === undefined ? undefined : (customer as ServedCustomer)
}

export function servedFirmBuyer() {
  const customer = servedCustomer()
  return isFirmBuyer(customer) ? customer : undefined
}

export const isFirmBuyer = (customer?: Pick<ServedCustomer, 'identityType'>) => customer?.identityType === '2'

export const chosenPriceList = () => (mayChoosePriceList() ? store.record('changeInfo') : undefined)

/** Tells whether the user may look at the price lists of other stores. These users can't order anything. */
export function mayChoosePriceList() {
  const user = currentUser()
  if (!user) return false
  if (!isStoreStaff()) return is('artCentre')
  if (user.postType === 'SALES_POST_RETAIL') return !userBelongsTo('chengduDecoration')
  return user.postType === 'MANAGEMENT_POST' || user.postType === 'FUNCTIONAL_POSITION'
}

/**
 * Returns the fields of a request. If the user serves a decoration company, its ids replace those of the
 * user, so the server answers with the company's list, prices and orders.
 */
export function withIdsOfServedFirm<Fields extends object>(fields: Fields): Fields {
  const firm = servedFirmBuyer()
  return firm ? { ...fields, userId: firm.cusId, identityType: firm.identityType } : fields
}

/** Adds the store whose price list the user has chosen to the fields of a request for goods or prices. */
export function withPriceListStore<Fields extends object>(fields: Fields): Fields {
  const chosen = chosenPriceList()
  const storeId = chosen?.xz?.storeId || chosen?.store?.storeId
  return storeId ? { ...fields, storeId } : fields
}

/** Returns the name of the store or decoration company for which staff work at the moment. */
export function servedStoreOrFirmName() {
  const chosen = chosenPriceList()
  const served = mayChoosePriceList()
    ? chosen?.xz?.storeName || chosen?.store?.storeName
    : servedFirmBuyer()?.storeName
  return served || currentUser()?.storeName || '--'
}

/** What a screen asks for when it lets staff choose whom to serve. */
export interface ServiceChoice {
  /** Offers only stores that keep their books in the app. */
  forBookkeeping?: boolean
  /** The user wants to buy product coupons. Decoration companies that may not buy them can't be chosen. */
  forCoupons?: boolean
  /** The name of a decoration company. The list of customers searches for it when it opens. */
  companyName?: string
}

/**
 * Opens the list of customers whom the user can serve, or the list of stores for users who may choose the price list of
 * another store.
 */
export function askWhomToServe({ forBookkeeping, ...customers }: ServiceChoice = {}) {
  if (mayChoosePriceList()) openView({ view: 'sellerChooseStore', extrasobj: { forBookkeeping } })
  else openView({ view: 'sellerChooseCustom', extrasobj: customers })
}

declare module '@/platform/views' {
  interface Events {
    refreshGoodsInfo: undefined
  }
}

/** Tells all open views that the served customer or the price list has changed. Store the new choice first. */
export const refreshGoodsInViews = () =>
  allOpenViews().forEach(view => sendEvent(view.id, 'refreshGoodsInfo'))

/** Without a customer, the user serves nobody. */
export const serveCustomer = (customer?: ServedCustomer) => storeChoice('customerInfo', customer)

/** Other screens aren't told, because they don't change. */
export function serveForOneOrder(customer: ServedCustomer) {
  endServiceForOneOrder()
  store.set('customerInfo', { ...customer, servedBefore: servedCustomer() ?? false })
}

/** Returns to the customer who was served before `serveForOneOrder`. Call this when the order is placed or left. */
export function endServiceForOneOrder() {
  const { servedBefore } = servedCustomer() ?? {}
  if (servedBefore) store.set('customerInfo', servedBefore)
  else if (servedBefore === false) store.remove('customerInfo')
}

/** Without a list, shows the prices of the user's own store. */
export const choosePriceList = (list?: PriceList) => storeChoice('changeInfo', list)

function storeChoice(key: 'customerInfo' | 'changeInfo', choice: ServedCustomer | PriceList | undefined) {
  const before = currentPricesKey()
  store.set(key, choice)
  store.set('isUpdateDataGoodsInfo', currentPricesKey() === before ? undefined : '1')
  refreshGoodsInViews()
}

/**
 * Returns a text that changes when other prices apply to the user. It contains the served decoration company
 * and the store.
 */
export const currentPricesKey = () =>
  JSON.stringify(withPriceListStore(withIdsOfServedFirm({ storeId: currentUser()?.storeId })))

/**
 * Tells whether the last choice of a customer or a price list has changed the prices, so that goods must be
 * loaded again.
 */
export const havePricesChanged = () => store.get('isUpdateDataGoodsInfo') === '1'
