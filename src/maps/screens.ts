import { page } from '@/platform/screens'

const screens = {
  'page/personal/addressMap': page(() => import('./addressMap.vue')),
  'page/personal/addressMap-amap': page(() => import('./addressMap-amap.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
