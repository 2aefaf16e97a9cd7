import { page } from '@/platform/screens'
import type { DetailExtras } from './draft'

const screens = {
  'page/artPaint/artPaintDetail': page<DetailExtras>(() => import('./artPaintDetail.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
