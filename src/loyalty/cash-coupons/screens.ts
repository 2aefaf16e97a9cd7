/*
 * Maps the coupon view to its lazily loaded component and adds it to `Views`.
 */
import { page } from '@/platform/screens'
import type { CashCouponExtras } from './coupons'

const screens = {
  'page/personal/myCoupon': page<CashCouponExtras>(() => import('./myCoupon.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
