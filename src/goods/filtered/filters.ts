import type { Ref } from 'vue'
import { post, type ListPage } from '@/core/server/request'
import { me } from '@/core/user'
import type { FilterOffer, FilterValue } from '@/ui/filter-row'
import type { ListedGoods } from '../goods'
import { loadGoodsPage, withPriceContext } from '../requests'

export const mainCategories = {
  oil: '涂料',
  LEVELING: '找平',
  water: '水',
  electric: '电',
  wood: '木',
  tile: '瓦',
}
export type MainCategory = keyof typeof mainCategories
/** The main categories that the home page shows under "辅料". */
export const auxiliaryCategories: MainCategory[] = ['water', 'electric', 'wood', 'tile']

/**
 * The filters for goods. `path` returns the values of a filter that match the other filters. For this, the request
 * contains the chosen value of each other filter in its `field`.
 */
export const goodsFilters = {
  category: { label: '分类', path: '/app/goods/category/list', field: 'categorySecond' },
  brand: { label: '品牌', path: '/app/goods/brand/list', field: 'goodsBrand' },
  specification: { label: '规格', path: '/app/goods/specification/list', field: 'specification' },
  type: { label: '类型', path: '/app/goods/type/list', field: 'goodType' },
}
export type FilterName = keyof typeof goodsFilters
export const filterNames = Object.keys(goodsFilters) as FilterName[]

/** Tools for levelling have one more filter, the kind of wall. */
export type FilterChoices = Partial<Record<FilterName | 'wall' | 'sort', FilterValue>>

/** The filters that `FilterMenu` and `FilterRows` show and change. */
export interface FilterState {
  filters: Readonly<Ref<{ name: keyof FilterChoices; label: string }[]>>
  /** The values that can be chosen, in the order of `filters`. */
  offers: FilterOffer[]
  choices: Readonly<Ref<FilterChoices>>
  /** Sets a filter, or removes its value if `value` is missing. */
  choose: (name: keyof FilterChoices, value?: FilterValue) => unknown
}

export const priceSorts: [FilterValue, FilterValue] = [
  { id: 2, name: '价格降序' },
  { id: 3, name: '价格升序' },
]

export const salesSorts: typeof priceSorts = [
  { id: 4, name: '销量降序' },
  { id: 5, name: '销量升序' },
]

export interface GoodsQuery extends Partial<Record<FilterName, FilterValue>> {
  first: MainCategory
  /** How the goods are sorted. Missing in lists that the user can't sort. */
  sort?: FilterValue
  /** Adds tools for walls to the categories of paint. */
  withWallTools?: boolean
  /** Loads the goods for the user, even while the user serves a customer. */
  own?: boolean
}

/** Tools for walls. They are goods for levelling, but lists of paint offer them as a category, too. */
const wallTools: FilterValue = { id: 19, name: '墙面工具' }

/** Loads the values of a filter that match the values chosen in the other filters. */
export async function loadFilterValues(filter: FilterName, query: GoodsQuery) {
  const others = filterNames.filter(name => name !== filter)
  const names = others.map(name => [goodsFilters[name].field, query[name]?.name ?? ''])
  const fields = { categoryCode: query.first, ...Object.fromEntries(names) }
  const asked = query.own ? { ...me(), ...fields } : withPriceContext(fields)
  const values = await requestFilterValues(filter, goodsFilters[filter].path, asked)
  return filter === 'category' && query.withWallTools ? [...values, wallTools] : values
}

export async function requestFilterValues(
  filter: FilterName,
  path: string,
  fields: object,
): Promise<FilterValue[]> {
  const values = await post<Record<string, string>[] | undefined>(path, fields)
  // Package sizes are identified by their names, and some have no id. Values of the other filters are useless without
  // an id.
  const id = filter === 'specification' ? '' : `${filter}Id`
  return (values ?? [])
    .map(value => ({ id: value[id], name: value[`${filter}Name`] ?? '' }))
    .filter(value => value.name && (value.id || !id))
}

export function loadFilteredGoods(query: GoodsQuery, page: number, size: number) {
  const fields = {
    firstCategoryCode: query.first,
    categoryId: query.category?.id ?? '',
    brandId: query.brand?.id ?? '',
    typeId: query.type?.id ?? '',
    specification: query.specification?.name ?? '',
    sortType: 'sort' in query ? (query.sort?.id ?? '') : undefined,
    page,
    size,
  }
  if (query.withWallTools && query.category?.name === wallTools.name)
    Object.assign(fields, { firstCategoryCode: 'LEVELING', typeId: 400, specification: wallTools.name })
  return query.own
    ? post<ListPage<ListedGoods>>('/app/goods/filter', { ...me(), ...fields })
    : loadGoodsPage('/app/goods/filter', fields)
}
