/*
 * Registers the two withdrawal screens, each loaded on demand, and adds their names and extras to
 * the app-wide `Views` type.
 */
import { page } from '@/platform/screens'
import type { AccountExtras } from '../account'

const screens = {
  'page/withdrawDeposit': page<AccountExtras>(() => import('./withdrawDeposit.vue')),
  'page/withdrawList': page<Pick<AccountExtras, 'fromView'>>(() => import('./withdrawList.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
