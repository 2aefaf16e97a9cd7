import { computed, reactive, ref, shallowRef } from 'vue'
import { useLoad } from '@/core/server/work'
import type { Value } from '@/ui/filter-row'
import { whenIdle } from '@/platform/idle'
import { useSearchedList } from '@/ui/searched-list'
import { sorts, type Choices } from '../filtered/filters'
import { isVisibleGoods, type GoodsLine } from '../goods'
import { inContext } from '../requests'
import type { GoodsTab } from './tabs'

export type Tabs = ReturnType<typeof useTabs>

interface Settings {
  /** Whether the user chooses the order, and whether it outlasts a new beginning. */
  sort?: 'resets' | 'stays'
  /** Which of the goods received are shown: those that the user may see. */
  keep?: (goods: GoodsLine) => boolean
}

/** Goods in tabs with equally many filters. TabGoods shows the tab that is open. */
export function useTabs(start: GoodsTab, { sort, keep = isVisibleGoods }: Settings = {}) {
  const tab = shallowRef(start)
  const filters = computed(() => tab.value.filters)
  const choices = ref<Choices>(sort ? { sort: sorts[0] } : {})
  const goods = useSearchedList((page, keywords) => tab.value.goods(choices.value, page, keywords), {
    question: () => inContext({ tab: tab.value.code, ...choices.value }),
    key: ({ id }) => id,
    keep,
  })
  /** What they can be narrowed by is asked for once they had their turn. */
  const goodsFirst = whenIdle(300)
  const offers = filters.value.map((_, place) =>
    reactive(
      useLoad(async () => {
        await goodsFirst
        return filters.value[place]!.values(choices.value)
      }),
    ),
  )

  /** Takes a value, or none, and asks again for all that depends on it. */
  function choose(name: keyof Choices, value?: Value) {
    choices.value = { ...choices.value, [name]: value }
    if (name !== 'sort')
      offers.forEach((offer, place) => filters.value[place]!.name !== name && void offer.load())
    return goods.reload()
  }

  function loadOffers() {
    for (const offer of offers) void offer.renew()
  }

  /** Asks for everything again, with the choices as they are. */
  function reload() {
    loadOffers()
    return goods.reload()
  }

  /** Begins anew without any choice, in this tab or another. The same goods stay until the answer is there. */
  function open(next = tab.value) {
    const question = (keywords = '') => JSON.stringify([tab.value.code, choices.value, keywords])
    const before = question(goods.keywords.value)
    tab.value = next
    choices.value = sort ? { sort: sort === 'stays' ? choices.value.sort : sorts[0] } : {}
    if (question() === before) {
      goods.text.value = ''
      loadOffers()
      return goods.refresh()
    }
    for (const offer of offers) offer.data = undefined
    loadOffers()
    return goods.search('')
  }

  return { tab, filters, offers, choices, goods, choose, reload, open }
}
