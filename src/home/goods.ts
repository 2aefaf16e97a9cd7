import { watch } from 'vue'
import { pricesChanged } from '@/core/staff'
import { userId } from '@/core/user'
import { useLoad } from '@/core/work'
import type { GoodsLine } from '@/goods/goods'
import { allGoods, goodsPage, inContext } from '@/goods/requests'
import { useView } from '@/platform/use-view'

export const recommended = async () =>
  (await goodsPage('/app/goods/hot/list', { page: 1, size: 4 }))?.list ?? []

export const oftenBought = () => allGoods<GoodsLine>('/app/goods/often/list', inContext({}))

/** Goods on the home page: loaded after each sign-in, and again when other prices count. */
export function useHomeGoods(ask: () => Promise<GoodsLine[]>, signIns: () => number) {
  const { data, failure, isFailureShown, load } = useLoad(ask, { later: true })
  // After a sign-out nothing is loaded for nobody.
  watch(signIns, count => void (count && userId() && load()), { immediate: true })
  useView().on('refreshGoodsInfo', () => {
    if (!pricesChanged()) return
    data.value = undefined
    void load()
  })
  return { goods: data, failure, isFailureShown }
}
