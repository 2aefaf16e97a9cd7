import { post, type Page } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { me } from '@/core/user'
import { showHotlines } from './hotlines'

// Small companies (CASH) pay at once, large ones (MONTHLY) by a monthly bill.

export interface DecorationCompany {
  storeId: number
  storeName: string
  fitCompayType: 'CASH' | 'MONTHLY'
  /** Whether the company may buy product coupons. */
  buyingCoupons?: boolean
  isMemberRebate?: boolean
  /** The company's project managers. */
  employeeVOList?: ProjectManager[]
}

export interface ProjectManager {
  id: number
  name: string
  mobile?: string
  /** The seller who looks after him. */
  empId?: number
  empName?: string
  empPhone?: string
}

const codes: Record<string, string> = { CASH: 'XZ', MONTHLY: 'DZ' }
/** What a company is to payments and to requests for sample boards. A new kind stays as it came. */
export const codeOfCompany = (fitCompayType?: string) => codes[fitCompayType || 'MONTHLY'] ?? fitCompayType

interface Question {
  /** The seller whose companies are listed; the user himself without one. */
  userId?: number | string
  /** Finds companies by name. */
  keywords?: string
  page?: number
  size?: number
  /** One company only. */
  storeId?: number | string
  fitCompayType?: DecorationCompany['fitCompayType']
}

/** Decoration companies with their project managers; all at once unless a page is named. */
export const findDecorationCompanies = (question: Question = {}) =>
  post<Page<DecorationCompany> | undefined>('/app/employee/find/decorateManager', { ...me(), ...question })

/** Whom to call so that a company may buy product coupons. */
export const showContactAdminAction = () =>
  showHotlines(
    settings.adminHotlines.map(supportHotline => ({ name: 'Quendry信息部客服热线(一)', supportHotline })),
  )
