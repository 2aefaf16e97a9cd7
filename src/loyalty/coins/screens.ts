/*
 * Maps the check-in and coin views to lazily loaded components and adds them to `Views`.
 */
import { page } from '@/platform/screens'

const screens = {
  'page/personal/signInDay': page(() => import('./signInDay.vue')),
  'page/personal/quencoin': page(() => import('./quencoin.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
