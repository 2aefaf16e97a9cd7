import { reactive } from 'vue'
import { useLoad } from '@/core/work'
import { usePagedList } from '@/ui/paged-list'
import { isVisibleGoods, type GoodsLine } from '../goods'
import {
  filteredGoods,
  filterNames,
  filterValues,
  sorts,
  wallTools,
  type FilterName,
  type FirstLevel,
  type GoodsQuery,
  type Value,
} from './filters'

interface Settings {
  first: FirstLevel
  size?: number
  /** Whether the user chooses the order, and whether it outlasts a new beginning. */
  sort?: 'resets' | 'stays'
  /** Offers tools for walls among the categories of paint. */
  withWallTools?: boolean
  /** Which of the goods received are shown: those that the user may see. */
  keep?: (goods: GoodsLine) => boolean
  /** Asks as the user himself, whomever he serves. */
  own?: boolean
}

/** Goods that the user narrows by category, brand, specification and type. FilterMenu and FilterRows show the choices. */
export function useFilteredGoods(settings: Settings) {
  const { first, size = 15, sort, withWallTools, keep = isVisibleGoods, own } = settings
  const query = reactive<GoodsQuery>({ first, own, ...(sort && { sort: sorts[0] }) })
  const goods = usePagedList(page => filteredGoods(query, page, size), { keep })

  const offer = (name: FilterName) =>
    useLoad(async () => {
      const values = await filterValues(name, query)
      return name === 'category' && withWallTools && query.first === 'oil' ? [...values, wallTools] : values
    })
  const offers = reactive({
    category: offer('category'),
    brand: offer('brand'),
    specification: offer('specification'),
    type: offer('type'),
  })

  /** Takes a value, or none, and asks again for all that depends on it. */
  function choose(name: FilterName | 'sort', value?: Value) {
    query[name] = value
    if (name !== 'sort') for (const other of filterNames) if (other !== name) void offers[other].load()
    return goods.reload()
  }

  /** Asks for everything again, with the choices as they are. */
  function reload() {
    for (const name of filterNames) void offers[name].load()
    return goods.reload()
  }

  /** Begins anew without any choice, in this category of the first level or another. */
  function restart(first = query.first) {
    query.first = first
    if (sort === 'resets') query.sort = sorts[0]
    for (const name of filterNames) {
      query[name] = undefined
      offers[name].data = undefined
    }
    return reload()
  }

  return { query, offers, goods, choose, reload, restart }
}
