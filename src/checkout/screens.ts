import { page } from '@/platform/screens'

export default {
  'page/order/chooseGift': page(() => import('./chooseGift.vue')),
}
