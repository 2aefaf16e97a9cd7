import { page } from '@/platform/screens'

/**
 * `orderInfo` contains the number of a repair, or for a new repair the number of the order. Without it, the user
 * chooses the order.
 */
interface RepairExtras {
  status: 'add' | 'detail'
  orderInfo?: { repairOrderNo?: string; fwOrderNo?: string }
}

const screens = {
  'page/artPaint/artPaintRepairDetail': page<RepairExtras>(() => import('./artPaintRepairDetail.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
