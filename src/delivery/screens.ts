import { page } from '@/platform/screens'
import type { JobReference } from './job'

interface ReceiptExtras {
  orderNumber: string
  /** The amount that the driver must collect. Empty if there is none. */
  money?: string
  storeId?: string
}

const receiptForm = () => import('./receipt/ReceiptForm.vue')

const screens = {
  /** The driver's home. */
  'page/dispatching/dispatching': page(() => import('./dispatching.vue')),
  'page/dispatching/agencyFund': page(() => import('./agencyFund.vue')),
  'page/dispatching/deliveryInfo': page<JobReference<0 | 3>>(() => import('./deliveryInfo.vue')),
  /** `orderNumber` is the number of the return. */
  'page/dispatching/returnInfo': page<JobReference<1 | 3>>(() => import('./returnInfo.vue')),
  /** `orderNumberid` is the id of the payment that the store must approve. */
  'page/dispatching/dispatchingAudit': page<JobReference<2> & { orderNumberid: number }>(
    () => import('./dispatchingAudit.vue'),
  ),
  'page/dispatching/refuse': page<{
    orderNumber: string
    receiver?: string
    shippingAddress?: string
  }>(() => import('./refuse.vue')),
  'page/dispatching/dispatchingWl': page<{
    /** The number of a shipment or a return. */
    orderNo: string
    /** 1 for a finished job, 0 for an open one. */
    isOver: 0 | 1
    /** Only needed for a return. */
    ordertype?: 1 | 3
  }>(() => import('./dispatchingWl.vue')),
  /** Other screens open this form with the id `receipt`, not `receipt2`. */
  'page/dispatching/receipt2': page<ReceiptExtras>(receiptForm, { kind: 'full' }),

  // No button opens the receipts of the kinds `older` and `return`.
  'page/dispatching/receipt': page<ReceiptExtras>(receiptForm, { kind: 'older' }),
  'page/dispatching/receiptRT': page<{ orderNumber: string }>(receiptForm, { kind: 'return' }),
  // Opens only in a build that uses AMap for addresses.
  'page/dispatching/addressMap': page<{ address: string }>(() => import('./addressMap.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
