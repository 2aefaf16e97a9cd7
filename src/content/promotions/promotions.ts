import { withQuantities } from '@/buying/material-list'
import { post } from '@/core/server/request'
import { forServedCustomer } from '@/core/user/staff'
import { me } from '@/core/user'
import type { GoodsLine } from '@/goods/goods'
import { toLine, type Listed } from '@/goods/requests'

interface Described {
  promotionId: number | string
  title?: string
  beginTime?: string
  endTime?: string
}

export interface Promotion extends Described {
  goodsList: GoodsLine[]
}

interface Sent extends Described {
  goodsList?: Listed<GoodsLine>[]
}

/** What is offered to the user, or to the decoration company that he serves. */
export async function loadPromotions(): Promise<Promotion[]> {
  const asked = post<Sent[] | undefined>('/app/act/list', forServedCustomer(me())).then((sent = []) => {
    const promotions = sent.map(one => ({ ...one, goodsList: (one.goodsList ?? []).map(toLine) }))
    const goods = promotions.flatMap(({ goodsList }) => goodsList)
    // Goods without a quantity say nothing about the material list.
    return { promotions, list: goods.filter(({ materialQty }) => materialQty !== undefined) }
  })
  return (await withQuantities(asked)).promotions
}

/** From which day to which it holds, as far as that is known. */
export function periodOf({ beginTime, endTime }: Promotion) {
  const [begin, end] = [beginTime, endTime].map(time => time?.slice(0, 10))
  return begin && end ? `${begin} 至 ${end}` : end && `截至 ${end}`
}
