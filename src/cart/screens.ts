import { page } from '@/platform/screens'

export default {
  // Also the tab of the launch view.
  cart: page(() => import('./cart.vue')),
  couponCart: page(() => import('./cart.vue'), { buysCoupons: true }),
}
