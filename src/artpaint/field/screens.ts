import type { ArtRights } from '@/core/server/feeds'
import { page } from '@/platform/screens'

/** The title of the menu entry that opened the list, and the user's rights in art paint. */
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
