import { page } from '@/platform/screens'

/** The number of a repair, or that of the order to repair; without it the user chooses the order. */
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
