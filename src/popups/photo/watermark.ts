import { brandInfo } from '@/core/constants'
import { timeStampChangeDate } from '@/core/dates'

/** What is written on a photo: who was where, when and what for. */
export interface Watermark {
  /** Its name in the list of choices. */
  name: string
  title: string
  lines: [label: string, value: string][]
  time: string
  address: string
}

export interface PhotoOccasion {
  userName?: string
  addressInfo?: string
  /** The name of the place, where it has one. */
  poiName?: string
  province?: string
  city?: string
  /** "第3次" for the third visit; empty for clocking in. */
  count?: string
  /** How: "上下班打卡", "到店拜访", … */
  visitType?: string
  visitList?: { memberName?: string }[]
  /** The construction lines of a worker's order. */
  goodsList?: ({ skuName?: string; companyFlag?: string; styleNumber?: string; area?: string | number } | null)[]
}

const now = () => timeStampChangeDate(undefined, 'isHM').replaceAll('-', '.')

/** Of a seller who clocks in or visits customers, or prospects. */
export function sellerWatermark(occasion: PhotoOccasion, visitsProspect: boolean): Watermark {
  const { userName, count = '', visitType = '', visitList, addressInfo = '', province = '', city = '' } = occasion
  const visited = visitList?.flatMap(({ memberName }) => memberName || []).join() ?? ''
  const what = visitsProspect ? '拜访' : '打卡'
  const who = visitsProspect ? '拜\u2002访\u2002人：' : '客户经理：'
  const lines: Watermark['lines'] = [
    [`${what}次数：`, count],
    [`${what}方式：`, visitType],
    ['拜访客户：', visited],
  ]
  return {
    name: '',
    title: `${what}记录`,
    lines: [...lines.filter(([, value]) => value), [who, userName || '-']],
    time: now(),
    // Where the company is at home, both are clear.
    address: addressInfo.replace(province, '').replace(city, ''),
  }
}

/** What a worker can choose from: one for the whole site, then one for each construction line. */
export function workerWatermarks({ userName, poiName, addressInfo = '', goodsList = [] }: PhotoOccasion) {
  const watermark = (name: string, work: Watermark['lines'] = []): Watermark => ({
    name,
    title: '工程记录',
    lines: [...work, ['施工技师：', userName || '-']],
    time: now(),
    address: poiName || addressInfo,
  })
  const forGoods = goodsList.flatMap(goods => {
    if (!goods) return []
    const style = goods.companyFlag === brandInfo.sn.companyFlag ? (goods.styleNumber ?? '') : ''
    return watermark('拍照水印', [
      ['施工区域：', String(goods.area || '-')],
      ['施工内容：', `${goods.skuName ?? ''}${style}` || '-'],
    ])
  })
  return [watermark('默认水印'), ...forGoods]
}
