import { page } from '@/platform/screens'
import type { OrderOrReturnExtras } from '../facts'
import type { ReturnFormExtras } from './returnable'

/** With `lookCusid`, staff look at the returns of a member. */
interface ReturnListExtras {
  /** With any text, the screen lists finished orders that wait for a rating, not returns. */
  type?: string
  lookCusid?: number | string
  cusName?: string
  /** 1: the user can only look at the list. */
  isNoButton?: number | string
}

const application = () => import('./ReturnApplication.vue')

const screens = {
  'page/personal/myOrderRTList': page<ReturnListExtras>(() => import('./myOrderRTList.vue')),
  'page/personal/myOrderRTdetail': page<OrderOrReturnExtras>(() => import('./myOrderRTdetail.vue')),
  'page/personal/myOrderReturns': page<ReturnFormExtras>(application, { byGroup: true }),
  'page/personal/myOrderReturnsold': page<ReturnFormExtras>(application),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
