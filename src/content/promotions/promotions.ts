import { rememberCartQuantities } from '@/buying/material-list'
import { post } from '@/core/server/request'
import { withIdsOfServedFirm } from '@/core/user/staff'
import { me } from '@/core/user'
import type { ListedGoods } from '@/goods/goods'
import { toListedGoods, type ReceivedGoods } from '@/goods/requests'

interface PromotionFacts {
  promotionId: number | string
  title?: string
  beginTime?: string
  endTime?: string
}

export interface GoodsPromotion extends PromotionFacts {
  goodsList: ListedGoods[]
}

interface ReceivedPromotion extends PromotionFacts {
  goodsList?: ReceivedGoods<ListedGoods>[]
}

/** Loads the promotions for the user, or for the decoration company that the user serves. */
export async function loadGoodsPromotions(): Promise<GoodsPromotion[]> {
  const asked = post<ReceivedPromotion[] | undefined>('/app/act/list', withIdsOfServedFirm(me())).then(
    (sent = []) => {
      const promotions = sent.map(one => ({ ...one, goodsList: (one.goodsList ?? []).map(toListedGoods) }))
      const goods = promotions.flatMap(({ goodsList }) => goodsList)
      // `list` leaves out goods whose quantity in the shopping cart the server hasn't sent: `rememberCartQuantities` would
      // store 0 for them.
      return { promotions, list: goods.filter(({ materialQty }) => materialQty !== undefined) }
    },
  )
  return (await rememberCartQuantities(asked)).promotions
}

/** Returns nothing if the last day is missing. */
export function promotionPeriodText({ beginTime, endTime }: GoodsPromotion) {
  const [begin, end] = [beginTime, endTime].map(time => time?.slice(0, 10))
  return begin && end ? `${begin} 至 ${end}` : end && `截至 ${end}`
}
