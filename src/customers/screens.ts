import type { ChoiceNeeds } from '@/core/staff'
import { page, popup } from '@/platform/screens'
import type { ProjectManager } from '@/popups/decoration-companies'
import type { ArtPaintOrder } from './art-paint'
import type { ChosenCustomer } from './served'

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

const screens = {
  sellerChooseCustom: popup<ServingExtras, ProjectManager>(() => import('./sellerChooseCustom.vue')),
  sellerChooseStore: popup<Pick<ChoiceNeeds, 'forBookkeeping'>>(() => import('./sellerChooseStore.vue')),
  'page/order/chooseCustom': page<CustomerExtras, ChosenCustomer>(() => import('./chooseCustom.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
