import { post, type Page } from '@/core/server/request'
import { showroomId } from '@/core/rules'
import { servedCustomer } from '@/core/user/staff'
import { me } from '@/core/user'
import type { DecorationCompany, ProjectManager } from '../decoration-companies'
import { findMembers, type Member } from './members'
import type { Seller } from './sellers'

// Who brought a customer: a member, a project manager of a decoration company, or a service manager of the showroom.

/** Nobody brings himself, and retail customers bring nobody. */
export async function findMembersToBring(keywords: string) {
  const served = servedCustomer()
  const isServed = (member: Member) =>
    (['cusId', 'cusName', 'cusPhone'] as const).every(
      field => String(member[field]) === String(served?.[field]),
    )
  return (await findMembers({ keywords })).filter(
    member => !isServed(member) && member.customerType !== 'RETAIL',
  )
}

export const findServiceManagers = (page: number) =>
  post<Page<Seller>>('/app/employee/designer', {
    ...me(),
    keywords: '',
    appIdentityType: 'SELLER',
    storeId: showroomId,
    page,
    size: 10,
  })

/** A designer as the orders hold him. */
export interface Designer {
  designerId: number
  designerName: string
  designerPhone: string
  /** The decoration company, for its project managers only. */
  designerStoreId?: number
  assistEmpId: number | string
  assistEmpName: string
  assistEmpPhone: string
  assistStoreId: number | string
  assistStoreName: string
}

export const memberAsDesigner = (member: Member): Designer => ({
  designerId: member.cusId,
  designerName: member.cusName,
  designerPhone: member.cusPhone,
  ...sellerOf(member),
  assistStoreId: member.storeId || '',
  assistStoreName: member.storeName || '',
})

export const serviceManagerAsDesigner = ({ name, mobile, ...seller }: Seller) =>
  memberAsDesigner({ ...seller, cusId: seller.empId, cusName: name, cusPhone: mobile })

export const projectManagerAsDesigner = (manager: ProjectManager, company: DecorationCompany): Designer => ({
  designerId: manager.id,
  designerName: manager.name,
  designerPhone: manager.mobile ?? '',
  designerStoreId: company.storeId,
  ...sellerOf(manager),
  assistStoreId: '',
  assistStoreName: '',
})

const sellerOf = ({ empId, empName, empPhone }: Pick<Member, 'empId' | 'empName' | 'empPhone'>) => ({
  assistEmpId: empId || '',
  assistEmpName: empName || '',
  assistEmpPhone: empPhone || '',
})
