import { page } from '@/platform/screens'

export default {
  'page/personal/addressMap': page(() => import('./addressMap.vue')),
  'page/personal/addressMap-amap': page(() => import('./addressMap-amap.vue')),
}
