import { post, type ListPage } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { me } from '@/core/user'
import { showHotlines } from './hotlines'

// Small decoration companies (`CASH`) pay each order, large ones (`MONTHLY`) pay a monthly bill.

export interface DecorationCompany {
  storeId: number
  storeName: string
  fitCompayType: 'CASH' | 'MONTHLY'
  /** Whether the company may buy product coupons. */
  buyingCoupons?: boolean
  isMemberRebate?: boolean
  employeeVOList?: ProjectManager[]
}

export interface ProjectManager {
  id: number
  name: string
  mobile?: string
  /** The seller who looks after this project manager. */
  empId?: number
  empName?: string
  empPhone?: string
}

const codes: Record<string, string> = { CASH: 'XZ', MONTHLY: 'DZ' }
/**
 * Returns the code that payments and requests for sample boards use for a type of company. A missing type counts as a
 * large company, an unknown type is returned unchanged.
 */
export const companyTypeCode = (fitCompayType?: string) => codes[fitCompayType || 'MONTHLY'] ?? fitCompayType

interface CompanySearch {
  /** The seller whose companies are listed. If it is missing, the user's own companies are listed. */
  userId?: number | string
  /** A part of the company's name. */
  keywords?: string
  page?: number
  size?: number
  /** The id of a company, to find only this one. */
  storeId?: number | string
  fitCompayType?: DecorationCompany['fitCompayType']
}

/** Without a page number, the server returns all companies. */
export const findDecorationCompanies = (question: CompanySearch = {}) =>
  post<ListPage<DecorationCompany> | undefined>('/app/employee/find/decorateManager', {
    ...me(),
    ...question,
  })

/** Shows the hotlines of the department that can allow a company to buy product coupons. */
export const showCouponPermissionHotlines = () =>
  showHotlines(
    settings.adminHotlines.map(supportHotline => ({ name: 'Quendry信息部客服热线(一)', supportHotline })),
  )
