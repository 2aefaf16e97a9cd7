import { page } from '@/platform/screens'
import type { OrderOpener } from '../../order'

const screens = {
  /** `depositOrderNo` is the order with which the deposit was paid. The ratings are stored under this number. */
  'page/artPaint/artPaintOwnerRating': page<{ depositOrderNo?: string }>(
    () => import('./artPaintOwnerRating.vue'),
  ),
  'page/artPaint/artPaintWorkSchedule': page<Pick<OrderOpener, 'configArtInfo' | 'parentTitle'>>(
    () => import('./artPaintWorkSchedule.vue'),
  ),
  'page/artPaint/artPaintWorkerCheckList': page(() => import('./artPaintWorkerCheckList.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
