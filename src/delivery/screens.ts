import { page } from '@/platform/screens'
import type { JobOf } from './job'

interface ReceiptExtras {
  orderNumber: string
  /** What is to be collected; empty for nothing. */
  money?: string
  storeId?: string
}

const receiptForm = () => import('./receipt/ReceiptForm.vue')

const screens = {
  /** Where a delivery man begins. */
  'page/dispatching/dispatching': page(() => import('./dispatching.vue')),
  'page/dispatching/agencyFund': page(() => import('./agencyFund.vue')),
  'page/dispatching/deliveryInfo': page<JobOf<0 | 3>>(() => import('./deliveryInfo.vue')),
  /** The number is that of the return. */
  'page/dispatching/returnInfo': page<JobOf<1 | 3>>(() => import('./returnInfo.vue')),
  /** The second number is the application's own. */
  'page/dispatching/dispatchingAudit': page<JobOf<2> & { orderNumberid: number }>(
    () => import('./dispatchingAudit.vue'),
  ),
  'page/dispatching/refuse': page<{
    orderNumber: string
    /** Who refuses the goods, and where. */
    receiver?: string
    shippingAddress?: string
  }>(() => import('./refuse.vue')),
  'page/dispatching/dispatchingWl': page<{
    /** The number of a shipment or a return. */
    orderNo: string
    /** 1 for a finished job. */
    isOver: 0 | 1
    /** Only of a return. */
    ordertype?: 1 | 3
  }>(() => import('./dispatchingWl.vue')),
  /** Opens under the id "receipt". */
  'page/dispatching/receipt2': page<ReceiptExtras>(receiptForm, { kind: 'full' }),

  // These have no entry.
  'page/dispatching/receipt': page<ReceiptExtras>(receiptForm, { kind: 'older' }),
  'page/dispatching/receiptRT': page<{ orderNumber: string }>(receiptForm, { kind: 'return' }),
  'page/dispatching/addressMap': page<{ address: string }>(() => import('./addressMap.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
