import type { ArtRights } from '@/core/feeds'
import { page } from '@/platform/screens'

/** The menu entry that the user came from, and his rights. */
interface ListExtras {
  parentTitle?: string
  configArtInfo?: ArtRights
}

const screens = {
  'page/artPaint/artPaintManager': page<ListExtras>(() => import('./artPaintManager.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
