import { regionNames, type Region } from '@/core/texts/cities'
import { today } from '@/core/texts/dates'
import { mobilePattern, withoutSpaces } from '@/core/texts/format'

export interface QuotationEntry {
  date: string
  /** What brought the client to the company, such as a recommendation. */
  source: string
  /** Where the client has heard of the company: in the app, in the mini program or in a store. */
  way: string
  name: string
  phone: string
  sex: (typeof clientSexes)[number]
  type: (typeof quotationTypes)[number]
  region: Region
  address: string
}

export const clientSexes = ['男', '女'] as const
/** Packages or single items. */
export const quotationTypes = ['套餐', '清单'] as const

export const orderSources = [
  '物业合作',
  '小区推广',
  '异业合作',
  '社群运营',
  '抖音',
  '小红书',
  '成都400',
  '全国400',
  'Harlund官网',
  '老客推荐',
  '公司内部推荐',
  '专卖店推荐',
  '其它渠道',
]
export const discoveryChannels = ['App', '小程序', '门店']

export const emptyQuotationEntry = (): QuotationEntry => ({
  date: today(),
  source: '',
  way: '',
  name: '',
  phone: '',
  sex: '男',
  type: '套餐',
  region: { province: '', city: '', county: '' },
  address: '',
})

export const regionText = (region: Region) => regionNames(region).join('')

export function findQuotationProblem({
  source,
  name,
  phone,
}: QuotationEntry): [string, keyof QuotationEntry] | undefined {
  if (!source) return ['请选择订单来源！', 'source']
  if (!withoutSpaces(name)) return ['请输入客户姓名！', 'name']
  if (!mobilePattern.test(withoutSpaces(phone))) return ['请输入客户电话！', 'phone']
  return undefined
}

export const commonRooms = [
  '入户',
  '餐厅',
  '客厅',
  '生活阳台',
  '休闲阳台',
  '厨房',
  '主卫',
  '次卫',
  '主卧',
  '次卧1',
  '次卧2',
  '措施项',
]

/** Common rooms must be tapped, not typed. */
export function roomProblem(name: string, { isTyped, taken }: { isTyped: boolean; taken: string[] }) {
  if (!name) return '请选择或输入区域！'
  if (taken.includes(name)) return `报价清单中已存在【${name}】，请重新选择或编辑！`
  if (isTyped && commonRooms.includes(name)) return `常用区域存在【${name}】，请选择！`
  return undefined
}
