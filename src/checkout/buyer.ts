import type {} from '@/buying/material-list'
import { isBuyingForFirm, servedCustomer, type ServedCustomer } from '@/core/user/staff'
import { store } from '@/platform/store'

/** Adds the company's name, because many companies have a project manager of the same name. */
export const buyerName = (customer: Pick<ServedCustomer, 'cusName' | 'storeName' | 'identityType'>) =>
  isBuyingForFirm(customer) && customer.storeName
    ? `${customer.storeName}-${customer.cusName}`
    : customer.cusName

/** Returns the name of the customer with this id, who is either being served or owns the product coupons in use. */
export function findBuyerName(id?: number | string) {
  const customers = [servedCustomer(), store.record('cartCouponInfo')]
  const buyer = customers.find(one => one && String(one.cusId) === String(id))
  return buyer && buyerName({ cusName: '', ...buyer })
}
