import type {} from '@/buying/material-list'
import { isFirmBuyer, servedCustomer, type ServedCustomer } from '@/core/user/staff'
import { store } from '@/platform/store'

/**
 * Returns the customer's name. Adds the name of the company, because many companies have a project manager of the same
 * name.
 */
export const buyerName = (customer: Pick<ServedCustomer, 'cusName' | 'storeName' | 'identityType'>) =>
  isFirmBuyer(customer) && customer.storeName ? `${customer.storeName}-${customer.cusName}` : customer.cusName

/** Returns the name of the customer with this id, who is either being served or owns the product coupons in use. */
export function knownBuyerName(id?: number | string) {
  const customers = [servedCustomer(), store.record('cartCouponInfo')]
  const buyer = customers.find(one => one && String(one.cusId) === String(id))
  return buyer && buyerName({ cusName: '', ...buyer })
}
