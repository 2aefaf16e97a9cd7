import type {} from '@/buying/material-list'
import { servedCustomer } from '@/core/user/staff'
import { store } from '@/platform/store'

/** The name of the customer with this id: the one served, or the one whose product coupons are used. */
export const buyerNamed = (id?: number | string) =>
  [servedCustomer(), store.record('cartCouponInfo')].find(one => one && String(one.cusId) === String(id))
    ?.cusName
