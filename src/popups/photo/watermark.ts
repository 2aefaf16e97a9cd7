import { artLineTraits } from '@/core/trade/art-lines'
import { formatMoment } from '@/core/texts/dates'

/** The texts on a photo: who took it, where, when and why. */
export interface Watermark {
  /** The name of the watermark in the list of choices. */
  name: string
  title: string
  lines: [label: string, value: string][]
  time: string
  address: string
}

export interface PhotoOccasion {
  /** The person who takes the photo. The texts of the watermark depend on it. */
  by: 'seller' | 'worker' | 'prospectVisitor'
  userName?: string
  addressInfo?: string
  poiName?: string
  province?: string
  city?: string
  /** The number of the visit, such as "第3次". Empty if the seller clocks in. */
  count?: string
  /** The way of the visit or of clocking in, such as "上下班打卡" or "到店拜访". */
  visitType?: string
  visitList?: { memberName?: string }[]
  /** The goods of the worker's order. */
  goodsList?: ({
    skuName?: string
    companyFlag?: string
    styleNumber?: string
    area?: string | number
  } | null)[]
}

const now = () => formatMoment(undefined, 'isHM').replaceAll('-', '.')

const clockIn = { title: '打卡记录', count: '打卡次数：', way: '打卡方式：', who: '客户经理：' }
const prospectVisit = {
  title: '拜访记录',
  count: '拜访次数：',
  way: '拜访方式：',
  who: '拜\u2002访\u2002人：',
}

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

/** Returns a watermark for the whole site, then one for each product of the order. */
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
    const style = artLineTraits(goods.companyFlag).isMural ? (goods.styleNumber ?? '') : ''
    return watermark('拍照水印', [
      ['施工区域：', String(goods.area || '-')],
      ['施工内容：', `${goods.skuName ?? ''}${style}` || '-'],
    ])
  })
  return [watermark('默认水印'), ...forGoods]
}
