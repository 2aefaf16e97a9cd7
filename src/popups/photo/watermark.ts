import { traitsOf } from '@/core/trade/art-lines'
import { textOfMoment } from '@/core/texts/dates'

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
  /** Who takes it: that decides what the watermark says. */
  by: 'seller' | 'worker' | 'prospectVisitor'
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
  goodsList?: ({
    skuName?: string
    companyFlag?: string
    styleNumber?: string
    area?: string | number
  } | null)[]
}

const now = () => textOfMoment(undefined, 'isHM').replaceAll('-', '.')

const clockIn = { title: '打卡记录', count: '打卡次数：', way: '打卡方式：', who: '客户经理：' }
const prospectVisit = {
  title: '拜访记录',
  count: '拜访次数：',
  way: '拜访方式：',
  who: '拜\u2002访\u2002人：',
}

/** Of a seller who clocks in or visits customers, or a prospect. */
export function sellerWatermark(occasion: PhotoOccasion, isProspect: boolean): Watermark {
  const { count = '', visitType = '', visitList = [] } = occasion
  const { addressInfo = '', province = '', city = '' } = occasion
  const labels = isProspect ? prospectVisit : clockIn
  const visited = visitList.flatMap(({ memberName }) => memberName || []).join()
  const details: Watermark['lines'] = [
    [labels.count, count],
    [labels.way, visitType],
    ['拜访客户：', visited],
  ]
  return {
    name: '',
    title: labels.title,
    lines: [...details.filter(([, value]) => value), [labels.who, occasion.userName || '-']],
    time: now(),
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
    const style = traitsOf(goods.companyFlag).isMural ? (goods.styleNumber ?? '') : ''
    return watermark('拍照水印', [
      ['施工区域：', String(goods.area || '-')],
      ['施工内容：', `${goods.skuName ?? ''}${style}` || '-'],
    ])
  })
  return [watermark('默认水印'), ...forGoods]
}
