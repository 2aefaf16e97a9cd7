import { page } from '@/platform/screens'
import type { CouponCustomer } from './coupons'
import type { ShownCustomer } from './transfer'

interface CustomerExtras extends ShownCustomer {
  cusInfo?: CouponCustomer
}

const older = { older: true }

const screens = {
  'page/productCoupon/productCouponGoodsList': page<CustomerExtras>(
    () => import('./productCouponGoodsList.vue'),
  ),
  'page/productCoupon/productCouponInfoList': page(() => import('./productCouponInfoList.vue')),
  'page/productCoupon/productCouponInfoSearch': page(() => import('./productCouponInfoSearch.vue')),

  // Their former versions, which nothing leads to at present.
  'page/personal/productCoupon': page<ShownCustomer>(() => import('./productCouponGoodsList.vue'), older),
  'page/guide/noDelivery': page(() => import('./productCouponInfoList.vue'), older),
  'page/guide/searchNodelivery': page(() => import('./productCouponInfoSearch.vue'), older),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
