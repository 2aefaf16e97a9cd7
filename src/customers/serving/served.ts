import { servedCustomer, type ServedCustomer } from '@/core/user/staff'
import { store } from '@/platform/store'
import type { DecorationCompany, ProjectManager } from '@/popups/decoration-companies'
import type { Member } from '@/popups/people/members'

// Those whom staff find, as the app remembers whom they serve.

/** Who only asks for a customer also learns the kind of his company. */
export type ChosenCustomer = ServedCustomer & Partial<Pick<DecorationCompany, 'fitCompayType'>>

export const servedMember = ({ cusId, cusName, cusPhone }: Member): ServedCustomer => ({
  cusId,
  cusName,
  cusPhone,
  identityType: '6',
  customerType: 'MEMBER',
})

export const servedManager = (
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

type Numbered = Pick<ServedCustomer, 'cusId' | 'identityType'>

/** Members and project managers are numbered apart. */
export const isSameCustomer = (one: Numbered | undefined, other: Numbered) =>
  one?.identityType === other.identityType && String(one?.cusId) === String(other.cusId)

/** Takes over the corrected name of a customer, if staff serve this one. */
export function renameServed(customer: Numbered & Pick<ServedCustomer, 'cusName'>) {
  const served = servedCustomer()
  if (served && isSameCustomer(served, customer))
    store.set('customerInfo', { ...served, cusName: customer.cusName })
}
