import { times } from '@/core/texts/format'
import { post } from '@/core/server/request'

/** The member level whose benefits the popup shows. Without `cusName`, this is the user's own level. */
export interface LevelBenefitsExtras {
  cusName: string
  levelNumber: string
  levelName: string
  levelStoreId: number | string
}

export interface LevelBenefit {
  id: number
  skuName?: string
  description?: string
  denomination?: number | string
  exchangeGoodsQty?: number | string
  unit?: string
  goodsType?: string
}

export const loadLevelBenefits = ({ levelStoreId: storeId, levelNumber }: LevelBenefitsExtras) =>
  post<LevelBenefit[] | undefined>('/app/customer/memberEquity', { storeId, levelNumber })

/** Returns the value or quantity of a benefit, such as '150元' or '2张'. */
export function benefitAmountText({ denomination, exchangeGoodsQty, unit = '' }: LevelBenefit) {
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
export const benefitIcon = ({ goodsType = '' }: LevelBenefit) => icons[goodsType] ?? 'diamond-o'
