import type { ChoiceNeeds } from '@/core/user/staff'
import { page, popup } from '@/platform/screens'
import type { ProjectManager } from '@/popups/decoration-companies'
import type { Customer, Kind, Owner } from './customer'
import type { ArtPaintOrder } from './serving/art-paint'
import type { ChosenCustomer } from './serving/served'

/** Whom staff serve; or, with `infoDic`, the staff of a decoration company. */
interface ServingExtras extends Omit<ChoiceNeeds, 'forBookkeeping'> {
  infoDic?: { cusId: number | string }
  /** Asks for one of them, in place of showing them. */
  titleName?: string
  /** The seller whose customer the company is, when it is not the user's own. */
  sellerInfo?: { empId?: number | string }
}

/** Opened it begins the order of the customer chosen; asked, it only answers who he is. */
interface CustomerExtras extends ArtPaintOrder {
  buyType?: 'COUPON'
  /** Special-supply goods are ordered. */
  hasZGGoods?: boolean
  /** With the kind "COMPANY": the company whose product coupons are used, so that only its people can order. */
  cusId?: number | string
  cusType?: string
}

/** Whose page is opened. Visits know only his id and kind. */
interface ShownCustomer {
  cusid: Customer['cusId']
  cusType?: Kind | number
  levelName?: string
  /** He has not ordered yet. */
  isProVip?: string
}

interface Purchases extends ShownCustomer {
  attendIntegral?: Customer['attendIntegral']
  /** The period whose purchases are shown first, by its name in `periods.ts`. */
  dateType?: string
  startDate?: string
  endDate?: string
}

interface CentreExtras extends Purchases {
  /** The row of the book from which it is opened. */
  cusInfo?: Customer
  /** Chosen in the book: the seller whose customers are looked at. */
  sellerInfo?: Owner
  registerDate?: string
}

const customerPage = () => import('./centre/CustomerPage.vue')

const screens = {
  sellerChooseCustom: popup<ServingExtras, ProjectManager>(() => import('./serving/sellerChooseCustom.vue')),
  sellerChooseStore: popup<Pick<ChoiceNeeds, 'forBookkeeping'>>(
    () => import('./serving/sellerChooseStore.vue'),
  ),
  'page/order/chooseCustom': page<CustomerExtras, ChosenCustomer>(() => import('./serving/chooseCustom.vue')),

  'page/guide/myCustomerNew': page(() => import('./book/myCustomerNew.vue')),
  /** Proposes the tags of this customer. */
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
