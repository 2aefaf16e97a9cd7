import { withoutSpaces } from '@/core/texts/format'
import { post, readWithFreshToken } from '@/core/server/request'
import { matchesSearchInAnyCase } from '@/core/entry/search'
import { me } from '@/core/user'

/**
 * A promotion in which the company adds a gift to a member's top-up. The member can spend both only on certain goods.
 */
export interface RechargePromotion {
  actId?: number | string
  actName?: string
  /** The gift, in yuan. */
  handselAmount?: number
  /** When the promotion begins. Earlier top-ups don't count. */
  beginTime?: number | string
  endTime?: number | string
  /** When the money from the top-up expires. */
  rechargeExpiredTime?: number | string
  actLadderDOList?: GiftStep[]
  goodsResponseVOList?: PromotionGoods[]
}

/** A range of top-up amounts that earn the same gift. */
export interface GiftStep {
  minAmount?: number
  maxAmount?: number
  /** The gift, in yuan. */
  subAmount?: number
}

export interface PromotionGoods {
  goodsName: string
  sku?: string
  goodsSpecification?: string
  coverImageUri?: string
}

/** Returns nothing if the amount is too small. */
export const findTopUpPromotion = (amount: string) =>
  readWithFreshToken(() => post<RechargePromotion | undefined>('/app/act/find/act', { ...me(), amount }))

/** Returns the promotions that have goods with a text in their name or code. Leaves out all other goods. */
export function searchPromotionGoods(promotions: RechargePromotion[], search: string) {
  const text = withoutSpaces(search)
  if (!text) return promotions
  const isNamed = ({ goodsName = '', sku }: PromotionGoods) =>
    matchesSearchInAnyCase([withoutSpaces(goodsName), sku], text)
  return promotions.flatMap(promotion => {
    const goods = (promotion.goodsResponseVOList ?? []).filter(isNamed)
    return goods.length ? [{ ...promotion, goodsResponseVOList: goods }] : []
  })
}
