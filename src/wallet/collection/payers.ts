import { maskedPhone } from '@/core/texts/format'
import { holds } from '@/core/entry/search'
import { codeOfCompany, findDecorationCompanies } from '@/popups/decoration-companies'
import { findMembers } from '@/popups/people/members'

/** Whoever pays: a customer, or somebody of a decoration company. The two are numbered apart. */
export interface Payer {
  cusId: number | string
  cusName: string
  cusPhone: string
  customerType?: string
  /** The decoration company. */
  customerStoreId?: number
  customerStoreName?: string
}

export const payerKinds: Partial<Record<string, string>> = {
  RETAIL: '零售',
  MEMBER: '会员',
  XZ: '小装',
  DZ: '大装',
}

/** Some customers have no name yet. */
export const payerText = ({ cusName = '', cusPhone }: Payer) => cusName + maskedPhone(cusPhone)

/** The customers of a seller, by name or phone. */
export async function findPayers(keywords: string, sellerId: number | string): Promise<Payer[]> {
  const members = await findMembers({ keywords, userId: sellerId })
  return members.map(({ cusId, cusName, cusPhone, customerType }) => {
    const isMember = customerType === 'A'
    return { cusId, cusName, cusPhone, customerType: isMember ? 'MEMBER' : customerType }
  })
}

/** Everybody in the decoration companies that a seller looks after. */
export async function findCompanyStaff(sellerId: number | string): Promise<Payer[]> {
  const question = { userId: sellerId, keywords: '', page: 1, size: 9999 }
  const companies = (await findDecorationCompanies(question))?.list ?? []
  return companies.flatMap(({ storeId, storeName, fitCompayType, employeeVOList = [] }) =>
    employeeVOList.map(({ id, name, mobile = '' }) => ({
      cusId: id,
      cusName: name,
      cusPhone: mobile,
      customerType: codeOfCompany(fitCompayType),
      customerStoreId: storeId,
      customerStoreName: storeName,
    })),
  )
}

export type StaffField = 'cusPhone' | 'cusName' | 'customerStoreName'

/** Those of whom one of the fields holds a text. */
export const searchStaff = (staff: Payer[], text: string, fields: StaffField[]) =>
  text
    ? staff.filter(one =>
        holds(
          fields.map(field => one[field]),
          text,
        ),
      )
    : []
