import type { ServedCustomer } from '@/core/user/staff'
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

/** Members and project managers are numbered apart. */
export const isSameCustomer = (one: ServedCustomer | undefined, other: ServedCustomer) =>
  one?.identityType === other.identityType && String(one?.cusId) === String(other.cusId)
