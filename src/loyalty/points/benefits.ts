import { times } from '@/core/texts/format'
import { post } from '@/core/server/request'

/** Which level, of which customer; without his name it is the user's own. */
export interface LevelShown {
  cusName: string
  levelNumber: string
  levelName: string
  levelStoreId: number | string
}

/** Something that a level brings. */
export interface Benefit {
  id: number
  skuName?: string
  description?: string
  denomination?: number | string
  exchangeGoodsQty?: number | string
  unit?: string
  goodsType?: string
}

export const benefitsOf = ({ levelStoreId: storeId, levelNumber }: LevelShown) =>
  post<Benefit[] | undefined>('/app/customer/memberEquity', { storeId, levelNumber })

/** How much of it, or what it is worth. */
export function amountOf({ denomination, exchangeGoodsQty, unit = '' }: Benefit) {
  if (denomination && exchangeGoodsQty) return `${times(denomination, exchangeGoodsQty)}元`
  const amount = denomination || exchangeGoodsQty
  return amount ? `${amount}${unit}` : ''
}

const icons: Record<string, string> = {
  工具类: 'setting-o',
  产品类: 'bag-o',
  服务: 'service-o',
  设计类: 'brush-o',
  礼品类: 'gift-o',
}
export const iconOf = ({ goodsType = '' }: Benefit) => icons[goodsType] ?? 'diamond-o'
