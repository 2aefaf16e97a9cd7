import { page } from '@/platform/screens'
import type { CouponExtras } from './coupons'

const screens = {
  'page/personal/myCoupon': page<CouponExtras>(() => import('./myCoupon.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
