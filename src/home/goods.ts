import { watch } from 'vue'
import { withQuantities } from '@/cart/material-list'
import { post } from '@/core/request'
import { pricesChanged, updateAPIParams, updateParams } from '@/core/staff'
import { me } from '@/core/user'
import { useLoad } from '@/core/work'
import type { GoodsLine } from '@/goods/goods'
import { goodsPage } from '@/goods/requests'
import { useView } from '@/platform/use-view'

export const recommended = async () =>
  (await goodsPage('/app/goods/hot/list', { page: 1, size: 4 }))?.list ?? []

export const oftenBought = async () => {
  const goods = post<GoodsLine[] | null>('/app/goods/often/list', updateAPIParams(updateParams(me())))
  const { list } = await withQuantities(goods.then(list => ({ list: list ?? [] })))
  return list
}

/** Goods on the home page: loaded after each sign-in, and again when other prices count. */
export function useHomeGoods(ask: () => Promise<GoodsLine[]>, signIns: () => number) {
  const { data, failure, load } = useLoad(ask, { later: true })
  watch(signIns, count => void (count && load()), { immediate: true })
  useView().on('refreshGoodsInfo', () => pricesChanged() && load())
  return { goods: data, failure }
}
