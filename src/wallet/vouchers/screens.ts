/*
 * Maps the page's path to a component loaded on demand, and types it in `Views`.
 */
import { page } from '@/platform/screens'

const screens = {
  'page/guide/myFinancePayment': page(() => import('./myFinancePayment.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
