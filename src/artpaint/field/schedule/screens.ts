import { page } from '@/platform/screens'
import type { OrderOpener } from '../../order'

const screens = {
  'page/artPaint/artPaintWorkSchedule': page<Pick<OrderOpener, 'configArtInfo' | 'parentTitle'>>(
    () => import('./artPaintWorkSchedule.vue'),
  ),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
