import type { Ref } from 'vue'
import { post, type Page } from '@/core/server/request'
import { me } from '@/core/user'
import type { Offer, Value } from '@/ui/filter-row'
import type { GoodsLine } from '../goods'
import { goodsPage, inContext } from '../requests'

// Lists of goods by category, each narrowed by what the user chooses in up to four filters.

/** The first level of categories. */
export const firstLevels = {
  oil: '涂料',
  LEVELING: '找平',
  water: '水',
  electric: '电',
  wood: '木',
  tile: '瓦',
}
export type FirstLevel = keyof typeof firstLevels
/** Those that stand under "辅料". */
export const materials: FirstLevel[] = ['water', 'electric', 'wood', 'tile']

/** The filters: where their values come from, and the field that tells the other filters the name chosen. */
export const filters = {
  category: { label: '分类', path: '/app/goods/category/list', field: 'categorySecond' },
  brand: { label: '品牌', path: '/app/goods/brand/list', field: 'goodsBrand' },
  specification: { label: '规格', path: '/app/goods/specification/list', field: 'specification' },
  type: { label: '类型', path: '/app/goods/type/list', field: 'goodType' },
}
export type FilterName = keyof typeof filters
export const filterNames = Object.keys(filters) as FilterName[]

/** What the user has chosen. Tools for levelling are also narrowed by the walls that they are for. */
export type Choices = Partial<Record<FilterName | 'wall' | 'sort', Value>>

/** What FilterMenu and FilterRows show and change. */
export interface FilterState {
  filters: Readonly<Ref<{ name: keyof Choices; label: string }[]>>
  /** In the order of the filters. */
  offers: Offer[]
  choices: Readonly<Ref<Choices>>
  /** Takes a value, or none. */
  choose: (name: keyof Choices, value?: Value) => unknown
}

export const sorts: [Value, Value] = [
  { id: 2, name: '价格降序' },
  { id: 3, name: '价格升序' },
]

export const salesSorts: typeof sorts = [
  { id: 4, name: '销量降序' },
  { id: 5, name: '销量升序' },
]

export interface GoodsQuery extends Partial<Record<FilterName, Value>> {
  first: FirstLevel
  /** Lists without a choice of order leave it out. */
  sort?: Value
  /** Offers tools for walls among the categories of paint. */
  withWallTools?: boolean
  /** Asks as the user himself, whomever he serves. */
  own?: boolean
}

/** Tools for walls: levelling goods, which the paint lists offer as one more category. */
const wallTools: Value = { id: 19, name: '墙面工具' }

/** The values of a filter that lead to goods, together with what is chosen in the others. */
export async function filterValues(filter: FilterName, query: GoodsQuery) {
  const others = filterNames.filter(name => name !== filter)
  const names = others.map(name => [filters[name].field, query[name]?.name ?? ''])
  const fields = { categoryCode: query.first, ...Object.fromEntries(names) }
  const asked = query.own ? { ...me(), ...fields } : inContext(fields)
  const values = await askValues(filter, filters[filter].path, asked)
  return filter === 'category' && query.withWallTools ? [...values, wallTools] : values
}

export async function askValues(filter: FilterName, path: string, fields: object): Promise<Value[]> {
  const values = await post<Record<string, string>[] | undefined>(path, fields)
  // Specifications are known by their names; not all have an id. Anything else would narrow nothing without one.
  const id = filter === 'specification' ? '' : `${filter}Id`
  return (values ?? [])
    .map(value => ({ id: value[id], name: value[`${filter}Name`] ?? '' }))
    .filter(value => value.name && (value.id || !id))
}

export function filteredGoods(query: GoodsQuery, page: number, size: number) {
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
    ? post<Page<GoodsLine>>('/app/goods/filter', { ...me(), ...fields })
    : goodsPage('/app/goods/filter', fields)
}
