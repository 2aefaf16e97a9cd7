import { page } from '@/platform/screens'

interface ClockInExtras {
  /** The number of the art-paint order. */
  artLacquerNo: string
  /** What a worker sees first: the form, or the earlier records. */
  type?: 'signIn' | 'signInRecord'
  /** The order as JSON. The screen needs its address. */
  orderInfo?: string
}

const screens = {
  'page/artPaint/artPaintWorkerSignin': page<ClockInExtras>(() => import('./artPaintWorkerSignin.vue')),
  'page/artPaint/artPaintWorkerSignin-amap': page<ClockInExtras>(() => import('./artPaintWorkerSignin.vue'), {
    tracked: true,
  }),
  'page/artPaint/artPaintPhotoReference': page(() => import('./artPaintPhotoReference.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
