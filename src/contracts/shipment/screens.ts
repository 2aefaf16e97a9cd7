import { page } from '@/platform/screens'
import type { ShipmentExtras } from '../contract'

const screens = {
  'page/contractmanager/contractSureOrder': page<ShipmentExtras>(() => import('./contractSureOrder.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
