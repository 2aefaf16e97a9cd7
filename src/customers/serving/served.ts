import { servedCustomer, type ServedCustomer } from '@/core/user/staff'
import { store } from '@/platform/store'
import type { DecorationCompany, ProjectManager } from '@/popups/decoration-companies'
import type { SearchedCustomer } from '@/popups/people/members'

/**
 * The customer whom the user has chosen. `fitCompayType` tells whether a decoration company pays each order or by the
 * month. It is only set if another screen has asked for the customer.
 */
export type ChosenCustomer = ServedCustomer & Partial<Pick<DecorationCompany, 'fitCompayType'>>

export const memberAsServedCustomer = ({ cusId, cusName, cusPhone }: SearchedCustomer): ServedCustomer => ({
  cusId,
  cusName,
  cusPhone,
  identityType: '6',
  customerType: 'MEMBER',
})

export const projectManagerAsServedCustomer = (
  { id, name, mobile = '' }: ProjectManager,
  { storeId, storeName, buyingCoupons }: DecorationCompany,
): ServedCustomer => ({
  cusId: id,
  cusName: name,
  cusPhone: mobile,
  identityType: '2',
  customerType: 'COMPANY',
  storeId,
  storeName,
  buyingCoupons,
})

type CustomerIdentity = Pick<ServedCustomer, 'cusId' | 'identityType'>

/** Compares the kind, too: a member and a project manager can have the same id. */
export const isSameServedCustomer = (one: CustomerIdentity | undefined, other: CustomerIdentity) =>
  one?.identityType === other.identityType && String(one?.cusId) === String(other.cusId)

/** Stores the corrected name of a customer, if staff are serving this customer. */
export function renameServedCustomer(customer: CustomerIdentity & Pick<ServedCustomer, 'cusName'>) {
  const served = servedCustomer()
  if (served && isSameServedCustomer(served, customer))
    store.set('customerInfo', { ...served, cusName: customer.cusName })
}
