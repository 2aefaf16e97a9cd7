import { post, type ListPage } from '@/core/server/request'
import { is } from '@/core/user'
import type { FilterValue } from '@/ui/filter-row'
import {
  loadFilteredGoods,
  filterNames,
  goodsFilters,
  loadFilterValues,
  mainCategories,
  type FilterChoices,
  type FilterName,
  type GoodsQuery,
} from '../filtered/filters'
import type { ListedGoods } from '../goods'
import { loadGoodsPage, withPriceContext } from '../requests'

/** A filter of a goods list. Its `values` depend on what the user has chosen in the other filters. */
export interface GoodsFilter {
  name: keyof FilterChoices
  label: string
  values: (choices: FilterChoices) => Promise<FilterValue[]>
}

export interface GoodsTab {
  code: string
  title: string
  filters: GoodsFilter[]
  goods: (choices: FilterChoices, page: number, keywords: string) => Promise<ListPage<ListedGoods>>
  /** Returns whether the user may see these goods, but not order them: they are special supply. */
  isReserved?: (goods: ListedGoods) => boolean
}

/** Returns a tab with goods of one kind. `names` says which of the four filters it has. */
export const goodsKindTab = (
  title: string,
  kind: GoodsQuery,
  { names = ['brand', 'specification'] as FilterName[], size = 15 } = {},
): GoodsTab => ({
  code: title,
  title,
  filters: names.map(name => ({
    name,
    label: goodsFilters[name].label,
    values: choices => loadFilterValues(name, { ...kind, ...choices }),
  })),
  goods: (choices, page) => loadFilteredGoods({ ...kind, ...choices }, page, size),
})

/** Returns a tab with all four filters. */
export const categoryTab = (kind: GoodsQuery, size?: number): GoodsTab => ({
  ...goodsKindTab(mainCategories[kind.first], kind, { names: filterNames, size }),
  code: kind.first,
})

/** Customer managers can't order tools for levelling that are special supply. */
const isToolReserved = ({ priceType }: ListedGoods) =>
  is('seller') && Boolean(priceType) && priceType !== 'COMMON'

interface ToolSettings {
  size: number
  /** Lets the user search in the tab. */
  searched?: boolean
  /** Returns the customer for whom the goods are listed. If missing, they are listed for the user. */
  buyer?: () => object | undefined
}

/** The filters are the kind of tool and the kind of wall. */
export function levellingToolTab({ size, searched, buyer }: ToolSettings): GoodsTab {
  const fields = ({ type, wall }: FilterChoices) => ({
    ...buyer?.(),
    typeNumberOneId: 1,
    typeNumberTwoId: type?.id,
    typeNumberThreeId: wall?.id,
  })
  const values = (number: 2 | 3) => async (choices: FilterChoices) => {
    const asked = withPriceContext({ ...fields(choices), number })
    const list = await post<{ id?: number; typeName: string }[] | undefined>(
      '/app/goods/matchingArtifactType/list',
      asked,
    )
    return (list ?? []).filter(({ id }) => id).map(({ id, typeName: name }) => ({ id, name }))
  }
  return {
    code: '找平神器',
    title: '找平神器',
    filters: [
      { name: 'type', label: '分类', values: values(2) },
      { name: 'wall', label: '墙面', values: values(3) },
    ],
    // The server spells this path with "gatching".
    goods: (choices, page, keywords) =>
      loadGoodsPage('/app/goods/gatchingArtifactType/goods/list', {
        ...fields(choices),
        sortType: 2,
        keywords: searched ? keywords : undefined,
        page,
        size,
      }),
    isReserved: isToolReserved,
  }
}
