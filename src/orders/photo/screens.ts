/*
 * Maps the paths of the photo order views to screens that load on first use, and adds their types
 * to Views. Two paths share one component; withForm tells them apart.
 */
import { page } from '@/platform/screens'
import type { PhotoOrder } from './photo-orders'

const screens = {
  'page/order/pzOrder': page(() => import('./pzOrder.vue')),
  'page/personal/pzOrderList': page(() => import('./PhotoOrders.vue')),
  'page/personal/pzOrderAddAndList': page(() => import('./PhotoOrders.vue'), { withForm: true }),
  'page/personal/pzOrderInfo': page<{ orderid: PhotoOrder['id'] }>(() => import('./pzOrderInfo.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
