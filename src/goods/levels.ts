import type { CompanyCode } from '@/core/codes'
import { userHas } from '@/core/rules'

const companies: CompanyCode[] = ['ASC001', 'PCC001', 'ZOD001', 'SCJCGYW', 'ZZC001', 'ZZJZC001']

const colours: Record<string, string> = { 畅享: '#2f8f6b', 尊享: '#b08a3e', 单效果: '#3f6fb5' }

/** The level of art-paint goods. */
export const levelBadge = (level: string) => ({ text: level, colour: colours[level] ?? '#8a6bb0' })

/** Whether goods show their level: to the signed-in user, or in an order of this company and city. */
export const isShowGoodsLevelType = (company?: CompanyCode, cityName = '') =>
  company
    ? companies.includes(company) && /成都|郑州/.test(cityName)
    : userHas('number', ...companies) && userHas('cityId', 1, 2)
