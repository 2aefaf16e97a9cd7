import { computed, reactive, ref, shallowRef } from 'vue'
import { useLoad } from '@/core/server/work'
import type { FilterValue } from '@/ui/filter-row'
import { waitUntilAppIdle } from '@/platform/idle'
import { useSearchedList } from '@/ui/searched-list'
import { priceSorts, type FilterChoices } from '../filtered/filters'
import { isVisibleGoods, type ListedGoods } from '../goods'
import { withPriceContext } from '../requests'
import type { GoodsTab } from './tabs'

export type GoodsTabs = ReturnType<typeof useGoodsTabs>

interface TabSettings {
  /** Lets the user sort the goods. When a tab is opened again, this choice is reset or stays. */
  sort?: 'resets' | 'stays'
  /** Returns whether goods are shown. The default hides those that the user may not see. */
  keep?: (goods: ListedGoods) => boolean
}

/**
 * Holds the goods, filters and choices of several tabs, and loads them for the open tab. All tabs need the same number
 * of filters.
 */
export function useGoodsTabs(start: GoodsTab, { sort, keep = isVisibleGoods }: TabSettings = {}) {
  const tab = shallowRef(start)
  const filters = computed(() => tab.value.filters)
  const choices = ref<FilterChoices>(sort ? { sort: priceSorts[0] } : {})
  const goods = useSearchedList((page, keywords) => tab.value.goods(choices.value, page, keywords), {
    question: () => withPriceContext({ tab: tab.value.code, ...choices.value }),
    key: ({ id }) => id,
    keep,
  })
  /** The values of the filters are loaded a little later, because the goods are more urgent. */
  const goodsHadTime = waitUntilAppIdle(300)
  const offers = filters.value.map((_, place) =>
    reactive(
      useLoad(async () => {
        await goodsHadTime
        return filters.value[place]!.values(choices.value)
      }),
    ),
  )

  /** Sets a filter, or removes its value. Then loads the goods and the values of the other filters. */
  function choose(name: keyof FilterChoices, value?: FilterValue) {
    choices.value = { ...choices.value, [name]: value }
    if (name !== 'sort')
      offers.forEach((offer, place) => filters.value[place]!.name !== name && void offer.load())
    return goods.reload()
  }

  function loadFilterValues() {
    for (const offer of offers) void offer.renew()
  }

  /** Keeps the chosen values of the filters. */
  function reload() {
    loadFilterValues()
    return goods.reload()
  }

  /**
   * Opens a tab without any filter values, or opens the current tab again. If the request for the goods is the same as
   * before, they stay visible until the answer comes.
   */
  function open(next = tab.value) {
    const question = (keywords = '') => JSON.stringify([tab.value.code, choices.value, keywords])
    const before = question(goods.keywords.value)
    tab.value = next
    choices.value = sort ? { sort: sort === 'stays' ? choices.value.sort : priceSorts[0] } : {}
    if (question() === before) {
      goods.text.value = ''
      loadFilterValues()
      return goods.refresh()
    }
    for (const offer of offers) offer.data = undefined
    loadFilterValues()
    return goods.search('')
  }

  return { tab, filters, offers, choices, goods, choose, reload, open }
}
