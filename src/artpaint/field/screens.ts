import type { ArtRights } from '@/core/server/feeds'
import { page } from '@/platform/screens'

/** The menu entry that the user came from, and his rights. */
interface ListExtras {
  parentTitle?: string
  configArtInfo?: ArtRights
}

const screens = {
  'page/artPaint/artPaintManager': page<ListExtras>(() => import('./artPaintManager.vue')),
  'page/artPaint/artPaintManagerIntent': page<ListExtras>(() => import('./artPaintManagerIntent.vue')),
  'page/artPaint/artPaintOrderList': page<ListExtras>(() => import('./artPaintOrderList.vue')),
  'page/artPaint/artPaintRepair': page<ListExtras>(() => import('./artPaintRepair.vue')),
  'page/artPaint/artPaintSigninList': page<ListExtras>(() => import('./artPaintSigninList.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
