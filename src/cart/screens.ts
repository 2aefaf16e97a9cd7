import { page } from '@/platform/screens'

const screens = {
  // The shopping cart is also a tab of the home.
  cart: page<{ page?: number | string }>(() => import('./cart.vue')),
  couponCart: page(() => import('./cart.vue'), { buysCoupons: true }),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
