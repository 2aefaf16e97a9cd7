import { page } from '@/platform/screens'
import type { PickedPlace } from './picked-place'

const screens = {
  'page/personal/addressMap': page<{ withoutPosition?: boolean }, PickedPlace>(
    () => import('./addressMap.vue'),
  ),
  // Uses AMap, the commercial map service.
  'page/personal/addressMap-amap': page<
    { longitude?: number | string; latitude?: number | string; city?: string },
    PickedPlace
  >(() => import('./addressMap-amap.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
