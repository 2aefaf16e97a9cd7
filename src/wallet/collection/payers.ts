import { maskedPhone } from '@/core/texts/format'
import { matchesSearch } from '@/core/entry/search'
import { companyTypeCode, findDecorationCompanies } from '@/popups/decoration-companies'
import { searchCustomers } from '@/popups/people/members'

/**
 * The person who pays: a customer, or an employee of a decoration company. A customer and an employee can have the same
 * id.
 */
export interface CodePayer {
  cusId: number | string
  cusName: string
  cusPhone: string
  customerType?: string
  /** The decoration company that the payer works for. */
  customerStoreId?: number
  customerStoreName?: string
}

export const payerKinds: Partial<Record<string, string>> = {
  RETAIL: '零售',
  MEMBER: '会员',
  XZ: '小装',
  DZ: '大装',
}

/** Returns the payer's name, if there is one, and the partly hidden phone number. */
export const payerText = ({ cusName = '', cusPhone }: CodePayer) => cusName + maskedPhone(cusPhone)

/** Returns the customers whose name or phone number contains the keywords. */
export async function findCustomersOfSeller(
  keywords: string,
  sellerId: number | string,
): Promise<CodePayer[]> {
  const members = await searchCustomers({ keywords, userId: sellerId })
  return members.map(({ cusId, cusName, cusPhone, customerType }) => {
    const isMember = customerType === 'A'
    return { cusId, cusName, cusPhone, customerType: isMember ? 'MEMBER' : customerType }
  })
}

/** Returns all employees of the decoration companies that the seller looks after. */
export async function findStaffOfDecorationCompanies(sellerId: number | string): Promise<CodePayer[]> {
  const question = { userId: sellerId, keywords: '', page: 1, size: 9999 }
  const companies = (await findDecorationCompanies(question))?.list ?? []
  return companies.flatMap(({ storeId, storeName, fitCompayType, employeeVOList = [] }) =>
    employeeVOList.map(({ id, name, mobile = '' }) => ({
      cusId: id,
      cusName: name,
      cusPhone: mobile,
      customerType: companyTypeCode(fitCompayType),
      customerStoreId: storeId,
      customerStoreName: storeName,
    })),
  )
}

export type StaffField = 'cusPhone' | 'cusName' | 'customerStoreName'

/** Without a text, returns nobody. */
export const searchStaff = (staff: CodePayer[], text: string, fields: StaffField[]) =>
  text
    ? staff.filter(one =>
        matchesSearch(
          fields.map(field => one[field]),
          text,
        ),
      )
    : []
