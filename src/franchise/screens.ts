import type { CreditBalance } from '@/arrears/credit/credit'
import type { DesignOrder } from '@/artpaint/field/designs'
import { page, popup } from '@/platform/screens'
import type { NamedItem } from '@/popups/names/items'
import type { Voucher, VoucherRecord } from '@/wallet/vouchers/voucher'
import type { FranchiseOrderKind } from './states'

interface ShownOrder {
  orderNo: string
  /** The kind of the order. If this is missing, the order is a requisition. */
  titleName?: FranchiseOrderKind
  /**
   * Shows only goods of these lines of art paint. The codes are joined by commas. If this is missing, all goods are
   * shown.
   */
  companyFlags?: string
  /** The design that belongs to the requisition. Only needed until the files of the design are sent. */
  infoDic?: Pick<DesignOrder, 'handleStatus' | 'companyFlag'>
}

interface PaymentEntryExtras {
  /** Missing for a new payment. */
  voucher?: VoucherRecord
  /** The codes of the kinds of payment that the user may choose. `banks` are the names of the banks. */
  kinds?: string[]
  banks?: string[]
}

const screens = {
  'page/myJMSOrder/myJMSOrderList': page<{ name: FranchiseOrderKind; companyFlags?: string }>(
    () => import('./myJMSOrderList.vue'),
  ),
  'page/myJMSOrder/myJMSOrderDetail': page<ShownOrder>(() => import('./myJMSOrderDetail.vue')),
  'page/myJMSOrder/myJMSProofInfo': popup<PaymentEntryExtras, Voucher>(() => import('./myJMSProofInfo.vue')),
  'page/myJMSOrder/myJMSReturnOrderList': page<{ name: string }>(() => import('./myJMSReturnOrderList.vue')),
  'page/myJMSOrder/myJMSReturnOrderDetail': page<{ orderNo: string; titleName?: string }>(
    () => import('./myJMSReturnOrderDetail.vue'),
  ),
  'page/guide/guideCreditManage': page<{ creditInfo?: CreditBalance }>(
    () => import('./guideCreditManage.vue'),
  ),
  /** Asks the user to choose one of the stores whose accounts the user may see. */
  qdrFilterMultiSelected: page<undefined, NamedItem>(() => import('./qdrFilterMultiSelected.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
  interface Events {
    /** Sent when an online payment for a requisition begins. */
    updateAPIWithPay: undefined
  }
}
declare module '@/platform/store' {
  interface Stored {
    /** How often the user has opened the list of requisitions. */
    inMyJMSOrderListCount: string
  }
}
