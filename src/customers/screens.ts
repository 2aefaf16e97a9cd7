import { page, popup } from '@/platform/screens'

const screens = {
  sellerChooseCustom: popup(() => import('./sellerChooseCustom.vue')),
  sellerChooseStore: popup(() => import('./sellerChooseStore.vue')),
  'page/order/chooseCustom': page(() => import('./chooseCustom.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
