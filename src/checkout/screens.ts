import { page } from '@/platform/screens'

const screens = {
  'page/order/chooseGift': page(() => import('./chooseGift.vue')),
  'page/order/changePriceList': page(() => import('./changePriceList.vue')),
  'page/order/chooseRepmentOrdList': page(() => import('./chooseRepmentOrdList.vue')),
  'page/order/elseMaterialList': page(() => import('./elseMaterialList.vue')),
  'page/order/invoiceMaterialList': page(() => import('./invoiceMaterialList.vue')),
  'page/order/orderSuccess': page(() => import('./orderSuccess.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
