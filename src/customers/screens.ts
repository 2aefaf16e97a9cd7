import type { ServiceChoice } from '@/core/user/staff'
import { page, popup } from '@/platform/screens'
import type { ProjectManager } from '@/popups/decoration-companies'
import type { Customer, CustomerKind, OtherSeller } from './customer'
import type { ArtPaintOrderExtras } from './serving/art-paint'
import type { ChosenCustomer } from './serving/served'

/**
 * Staff choose the customer whom they serve. With `infoDic`, the screen shows the staff of a decoration company
 * instead.
 */
interface ServingExtras extends Omit<ServiceChoice, 'forBookkeeping'> {
  infoDic?: { cusId: number | string }
  /** The title if the user must choose one of the company's staff. Without it, the screen only shows them. */
  titleName?: string
  /** The company's seller, if this is not the user. */
  sellerInfo?: { empId?: number | string }
}

/**
 * The extras of the screen in which staff choose the customer of an order. Other screens can also open it to ask for a
 * customer: then it returns the customer, and no order follows.
 */
interface CustomerExtras extends ArtPaintOrderExtras {
  buyType?: 'COUPON'
  hasZGGoods?: boolean
  /** If `cusType` is "COMPANY": the company whose product coupons are used. Only people of this company can order. */
  cusId?: number | string
  cusType?: string
}

/** The customer whose page is opened. Visits only know the id and the kind. */
interface ShownCustomer {
  cusid: Customer['cusId']
  cusType?: CustomerKind | number
  levelName?: string
  /** Set if the customer has not ordered yet. */
  isProVip?: string
}

interface Purchases extends ShownCustomer {
  attendIntegral?: Customer['attendIntegral']
  /** The name of the period whose purchases are shown first. `periods.ts` has the names. */
  dateType?: string
  startDate?: string
  endDate?: string
}

interface CentreExtras extends Purchases {
  /** The customer, as sent for the list from which this page was opened. */
  cusInfo?: Customer
  /** The seller whose customers the user is looking at. */
  sellerInfo?: OtherSeller
  registerDate?: string
}

const customerPage = () => import('./centre/CustomerPage.vue')

const screens = {
  sellerChooseCustom: popup<ServingExtras, ProjectManager>(() => import('./serving/sellerChooseCustom.vue')),
  sellerChooseStore: popup<Pick<ServiceChoice, 'forBookkeeping'>>(
    () => import('./serving/sellerChooseStore.vue'),
  ),
  'page/order/chooseCustom': page<CustomerExtras, ChosenCustomer>(() => import('./serving/chooseCustom.vue')),

  'page/guide/myCustomerNew': page(() => import('./book/myCustomerNew.vue')),
  /** If the extras name a customer, the search offers the tags that the server proposes for this customer. */
  'page/guide/searchCustomer': page<Partial<ShownCustomer>>(() => import('./book/searchCustomer.vue')),
  'page/guide/myCustomerClaim': page<object, Customer>(() => import('./book/myCustomerClaim.vue')),
  'page/guide/myCustomer': page(() => import('./book/myCustomer.vue')),
  'page/guide/myCustomerRegister': page<{ type?: 'add-cus' | 'edit-cus'; cusInfo?: Customer }>(
    () => import('./registration/myCustomerRegister.vue'),
  ),
  'page/guide/customerHomeInfo': page<CentreExtras>(customerPage, { version: 'centre' }),
  'page/guide/customerBuyInfo': page<Purchases>(customerPage, { version: 'purchases' }),
  'page/guide/customerPage': page<ShownCustomer>(customerPage, { version: 'older' }),
  'page/guide/serviceLog': page(() => import('./service/serviceLog.vue')),
  'page/guide/serviceLogDetail': page<{ recordId?: string }>(() => import('./service/serviceLogDetail.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
