import { page } from '@/platform/screens'
import type { DetailExtras } from '../facts'
import type { ApplicationExtras } from './returnable'

/** With a `lookCusid` staff look at a member's list. */
interface ListExtras {
  /** Any text: finished orders that wait for a rating, in place of returns. */
  type?: string
  lookCusid?: number | string
  cusName?: string
  /** 1: they only look. */
  isNoButton?: number | string
}

const application = () => import('./ReturnApplication.vue')

const screens = {
  'page/personal/myOrderRTList': page<ListExtras>(() => import('./myOrderRTList.vue')),
  'page/personal/myOrderRTdetail': page<DetailExtras>(() => import('./myOrderRTdetail.vue')),
  'page/personal/myOrderReturns': page<ApplicationExtras>(application, { byGroup: true }),
  'page/personal/myOrderReturnsold': page<ApplicationExtras>(application),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
