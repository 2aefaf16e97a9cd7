import type { CreditBalance } from '@/arrears/credit/credit'
import type { DesignOrder } from '@/artpaint/field/designs'
import { page, popup } from '@/platform/screens'
import type { NamedItem } from '@/popups/names/items'
import type { Voucher, VoucherRecord } from '@/wallet/vouchers/voucher'
import type { OrderKind } from './states'

interface ShownOrder {
  orderNo: string
  /** A requisition unless it is said otherwise. */
  titleName?: OrderKind
  /** The lines of art paint whose goods are shown, joined by commas; without any it is all of the order. */
  companyFlags?: string
  /** The design that belongs to it, until its files are sent. */
  infoDic?: Pick<DesignOrder, 'handleStatus' | 'companyFlag'>
}

interface NotedPayment {
  /** The payment to be changed; a new one without it. */
  voucher?: VoucherRecord
  /** The codes of the kinds offered, and the banks. */
  kinds?: string[]
  banks?: string[]
}

const screens = {
  'page/myJMSOrder/myJMSOrderList': page<{ name: OrderKind; companyFlags?: string }>(
    () => import('./myJMSOrderList.vue'),
  ),
  'page/myJMSOrder/myJMSOrderDetail': page<ShownOrder>(() => import('./myJMSOrderDetail.vue')),
  'page/myJMSOrder/myJMSProofInfo': popup<NotedPayment, Voucher>(() => import('./myJMSProofInfo.vue')),
  'page/myJMSOrder/myJMSReturnOrderList': page<{ name: string }>(() => import('./myJMSReturnOrderList.vue')),
  'page/myJMSOrder/myJMSReturnOrderDetail': page<{ orderNo: string; titleName?: string }>(
    () => import('./myJMSReturnOrderDetail.vue'),
  ),
  'page/guide/guideCreditManage': page<{ creditInfo?: CreditBalance }>(
    () => import('./guideCreditManage.vue'),
  ),
  /** One of the stores whose accounts the user may see. */
  qdrFilterMultiSelected: page<undefined, NamedItem>(() => import('./qdrFilterMultiSelected.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
  interface Events {
    /** An online payment for a requisition begins. */
    updateAPIWithPay: undefined
  }
}
declare module '@/platform/store' {
  interface Stored {
    /** How often the user has opened the list of orders. */
    inMyJMSOrderListCount: string
  }
}
