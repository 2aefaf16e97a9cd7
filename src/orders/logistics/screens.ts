/*
 * Maps the logistics view to its component, loaded on demand, and adds its extras to `Views`.
 */
import { page } from '@/platform/screens'
import type { LogisticsExtras } from './logistics'

const screens = {
  'page/personal/myOrderWL': page<LogisticsExtras>(() => import('./myOrderWL.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
