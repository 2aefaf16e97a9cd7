import { post, type ListPage } from '@/core/server/request'
import { showroomId } from '@/core/rules'
import { servedCustomer } from '@/core/user/staff'
import { me } from '@/core/user'
import type { DecorationCompany, ProjectManager } from '../decoration-companies'
import { searchCustomers, type SearchedCustomer } from './members'
import type { StoreSeller } from './sellers'

// Orders save the person who brought the customer as the "designer". This can be a member, a project manager of a
// decoration company, or a service manager of the showroom.

/** Finds members who may have brought the served customer. Leaves out this customer and all retail customers. */
export async function findPossibleDesigners(keywords: string) {
  const served = servedCustomer()
  const isServed = (member: SearchedCustomer) =>
    (['cusId', 'cusName', 'cusPhone'] as const).every(
      field => String(member[field]) === String(served?.[field]),
    )
  return (await searchCustomers({ keywords })).filter(
    member => !isServed(member) && member.customerType !== 'RETAIL',
  )
}

export const findServiceManagers = (page: number) =>
  post<ListPage<StoreSeller>>('/app/employee/designer', {
    ...me(),
    keywords: '',
    appIdentityType: 'SELLER',
    storeId: showroomId,
    page,
    size: 10,
  })

/** The person who brought a customer, with the field names that orders use. */
export interface Designer {
  designerId: number
  designerName: string
  designerPhone: string
  /** The id of the decoration company. Only project managers have one. */
  designerStoreId?: number
  assistEmpId: number | string
  assistEmpName: string
  assistEmpPhone: string
  assistStoreId: number | string
  assistStoreName: string
}

export const memberToDesigner = (member: SearchedCustomer): Designer => ({
  designerId: member.cusId,
  designerName: member.cusName,
  designerPhone: member.cusPhone,
  ...sellerFields(member),
  assistStoreId: member.storeId || '',
  assistStoreName: member.storeName || '',
})

export const serviceManagerToDesigner = ({ name, mobile, ...seller }: StoreSeller) =>
  memberToDesigner({ ...seller, cusId: seller.empId, cusName: name, cusPhone: mobile })

export const projectManagerToDesigner = (manager: ProjectManager, company: DecorationCompany): Designer => ({
  designerId: manager.id,
  designerName: manager.name,
  designerPhone: manager.mobile ?? '',
  designerStoreId: company.storeId,
  ...sellerFields(manager),
  assistStoreId: '',
  assistStoreName: '',
})

const sellerFields = ({
  empId,
  empName,
  empPhone,
}: Pick<SearchedCustomer, 'empId' | 'empName' | 'empPhone'>) => ({
  assistEmpId: empId || '',
  assistEmpName: empName || '',
  assistEmpPhone: empPhone || '',
})
