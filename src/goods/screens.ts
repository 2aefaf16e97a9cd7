import { page } from '@/platform/screens'

export default {
  'page/hotGoods': page(() => import('./hotGoods.vue')),
}
