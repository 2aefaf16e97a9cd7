import type {} from '@/buying/material-list'
import { ordersForFirm, servedCustomer, type ServedCustomer } from '@/core/user/staff'
import { store } from '@/platform/store'

/** For whom staff order. Many companies have a project manager of the same name. */
export const buyerName = (customer: Pick<ServedCustomer, 'cusName' | 'storeName' | 'identityType'>) =>
  ordersForFirm(customer) && customer.storeName
    ? `${customer.storeName}-${customer.cusName}`
    : customer.cusName

/** The customer with this id: the one served, or the one whose product coupons are used. */
export function buyerNamed(id?: number | string) {
  const customers = [servedCustomer(), store.record('cartCouponInfo')]
  const buyer = customers.find(one => one && String(one.cusId) === String(id))
  return buyer && buyerName({ cusName: '', ...buyer })
}
