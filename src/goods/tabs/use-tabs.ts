import { reactive, ref, shallowRef } from 'vue'
import { useLoad } from '@/core/work'
import { usePagedList } from '@/ui/paged-list'
import type { Value } from '../filtered/filters'
import { isVisibleGoods } from '../goods'
import { keywordsOf } from '../requests'
import type { Choices, Filter, GoodsTab } from './tabs'

export type Tabs = ReturnType<typeof useTabs>

/** Goods in tabs, each narrowed by its two filters. TabGoods shows the tab that is open. */
export function useTabs(start: GoodsTab) {
  const tab = shallowRef(start)
  const choices = ref<Choices>({})
  const keywords = ref('')
  const goods = usePagedList(page => tab.value.goods(choices.value, page, keywords.value), {
    keep: isVisibleGoods,
  })
  /** What the filters of the open tab offer, in their order. */
  const offers = [0, 1].map(place =>
    reactive(useLoad(async () => tab.value.filters[place]?.values(choices.value))),
  )

  /** Takes a value, or none, and asks again for what depends on it. */
  function choose(filter: Filter, value?: Value) {
    choices.value = { ...choices.value, [filter.name]: value }
    void offers[tab.value.filters[0] === filter ? 1 : 0]!.load()
    return goods.reload()
  }

  function search(text: string) {
    keywords.value = keywordsOf(text)
    return goods.reload()
  }

  /** Begins anew without any choice, in this tab or another. */
  function open(next = tab.value) {
    tab.value = next
    choices.value = {}
    keywords.value = ''
    for (const offer of offers) {
      offer.data = undefined
      void offer.load()
    }
    return goods.reload()
  }

  return { tab, choices, keywords, goods, offers, choose, search, open }
}
