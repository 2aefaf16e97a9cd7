import { page } from '@/platform/screens'
import type { CartExtras } from './contract'

const screens = {
  'page/contractmanager/contractCart': page<CartExtras>(() => import('./contractCart.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
