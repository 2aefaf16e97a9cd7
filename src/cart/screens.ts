import { page } from '@/platform/screens'

const screens = {
  // Also the tab of the launch view.
  cart: page<{ page?: number | string }>(() => import('./cart.vue')),
  couponCart: page(() => import('./cart.vue'), { buysCoupons: true }),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
