import { page } from '@/platform/screens'

interface ClockInExtras {
  /** The order's own number. */
  artLacquerNo: string
  /** What a worker shall see first: the form, or what was filed. */
  type?: 'signIn' | 'signInRecord'
  /** The order as JSON, for its address. */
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
