/*
 * Maps the view names of two order screens to components loaded on demand, and adds them to
 * `Views`.
 */
import { page } from '@/platform/screens'
import type { OrderListExtras } from './modes'

const screens = {
  qdrCenter: page(() => import('./qdrCenter.vue')),
  'page/personal/myOrderList': page<OrderListExtras>(() => import('./myOrderList.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
