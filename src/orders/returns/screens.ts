import { page } from '@/platform/screens'

/** With a `lookCusid` staff look at a member's list. */
interface ListExtras {
  /** Any text: finished orders that wait for a rating, in place of returns. */
  type?: string
  lookCusid?: number | string
  cusName?: string
  /** 1: they only look. */
  isNoButton?: number | string
}

const screens = {
  'page/personal/myOrderRTList': page<ListExtras>(() => import('./myOrderRTList.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
