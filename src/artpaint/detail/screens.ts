import { page } from '@/platform/screens'
import type { ArtRequisition, OrderQuestion } from '../order'
import type { DetailExtras } from './draft'

const screens = {
  'page/artPaint/artPaintDetail': page<DetailExtras>(() => import('./artPaintDetail.vue')),
  /** `question` is the order's, by which the state of its materials is asked anew. */
  'page/artPaint/artPaintMainMaterialUserDetail': page<{
    requisition: ArtRequisition
    question: OrderQuestion
  }>(() => import('./artPaintMainMaterialUserDetail.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
