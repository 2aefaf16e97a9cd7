import { page, popup } from '@/platform/screens'

export default {
  sellerChooseCustom: popup(() => import('./sellerChooseCustom.vue')),
  sellerChooseStore: popup(() => import('./sellerChooseStore.vue')),
  'page/order/chooseCustom': page(() => import('./chooseCustom.vue')),
}
