import { withoutSpaces } from '@/core/texts/format'
import { post, withFreshToken } from '@/core/server/request'
import { holdsInAnyCase } from '@/core/entry/search'
import { me } from '@/core/user'

/** The company adds a gift to what a member pays in; both buy certain goods only. */
export interface RechargePromotion {
  actId?: number | string
  actName?: string
  /** The gift, in yuan. */
  handselAmount?: number
  /** When a top-up counts. */
  beginTime?: number | string
  endTime?: number | string
  /** Until when it can be spent. */
  rechargeExpiredTime?: number | string
  actLadderDOList?: Step[]
  goodsResponseVOList?: PromotionGoods[]
}

/** From one amount to another the gift is the same. */
export interface Step {
  minAmount?: number
  maxAmount?: number
  subAmount?: number
}

export interface PromotionGoods {
  goodsName: string
  sku?: string
  goodsSpecification?: string
  coverImageUri?: string
}

/** What a member's top-up of this amount earns; nothing for too small a one. */
export const findPromotion = (amount: string) =>
  withFreshToken(() => post<RechargePromotion | undefined>('/app/act/find/act', { ...me(), amount }))

/** The promotions with those of their goods whose name or code holds a text. */
export function searchGoods(promotions: RechargePromotion[], search: string) {
  const text = withoutSpaces(search)
  if (!text) return promotions
  const isNamed = ({ goodsName = '', sku }: PromotionGoods) =>
    holdsInAnyCase([withoutSpaces(goodsName), sku], text)
  return promotions.flatMap(promotion => {
    const goods = (promotion.goodsResponseVOList ?? []).filter(isNamed)
    return goods.length ? [{ ...promotion, goodsResponseVOList: goods }] : []
  })
}
