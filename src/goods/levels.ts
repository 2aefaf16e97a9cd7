import type { CompanyCode } from '@/core/codes'
import { userHas } from '@/core/rules'

const companies: CompanyCode[] = ['ASC001', 'PCC001', 'ZOD001', 'SCJCGYW', 'ZZC001', 'ZZJZC001']

/** Whether goods show their level: to the signed-in user, or in an order of this company and city. */
export const isShowGoodsLevelType = (company?: CompanyCode, cityName = '') =>
  company
    ? companies.includes(company) && /成都|郑州/.test(cityName)
    : userHas('number', ...companies) && userHas('cityId', 1, 2)
