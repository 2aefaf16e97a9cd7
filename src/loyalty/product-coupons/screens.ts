/*
 * Maps view names to the product coupon screens, which are loaded on demand, and adds these names
 * to the types of the app's views. The older names load the same components as the current ones,
 * so a change to a component reaches both.
 */
import { page, popup } from '@/platform/screens'
import type { CouponListExtras } from './transfer'

const older = { older: true }

const screens = {
  'page/productCoupon/productCouponGoodsList': page<CouponListExtras>(
    () => import('./productCouponGoodsList.vue'),
  ),
  'page/productCoupon/productCouponInfoList': page(() => import('./productCouponInfoList.vue')),
  'page/productCoupon/productCouponInfoSearch': page(() => import('./productCouponInfoSearch.vue')),
  'commonview/qdrCodeInfoView': popup<{ title: string; warrantCode: string }>(
    () => import('./qdrCodeInfoView.vue'),
  ),

  // Older versions of the screens for product coupons. No menu leads to them.
  'page/personal/productCoupon': page<CouponListExtras>(() => import('./productCouponGoodsList.vue'), older),
  'page/guide/noDelivery': page(() => import('./productCouponInfoList.vue'), older),
  'page/guide/searchNodelivery': page(() => import('./productCouponInfoSearch.vue'), older),
}
export default screens

type Here = typeof screens
/**
 * Merged into `Views`, so that callers get the extras checked by view name.
 */
declare module '@/platform/views' {
  interface Views extends Here {}
}
