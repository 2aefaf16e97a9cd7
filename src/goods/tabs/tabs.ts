import { post, type Page } from '@/core/server/request'
import { is } from '@/core/user'
import type { Value } from '@/ui/filter-row'
import {
  filteredGoods,
  filterNames,
  filters,
  filterValues,
  firstLevels,
  type Choices,
  type FilterName,
  type GoodsQuery,
} from '../filtered/filters'
import type { GoodsLine } from '../goods'
import { goodsPage, inContext } from '../requests'

// Goods in tabs, each with its filters. What is chosen in one filter decides what the others still offer.

export interface Filter {
  name: keyof Choices
  label: string
  values: (choices: Choices) => Promise<Value[]>
}

export interface GoodsTab {
  code: string
  title: string
  filters: Filter[]
  goods: (choices: Choices, page: number, keywords: string) => Promise<Page<GoodsLine>>
  /** Special supply that the user may look at, not order. */
  isReserved?: (goods: GoodsLine) => boolean
}

/** Goods of one kind, by some of the four filters. */
export const kindTab = (
  title: string,
  kind: GoodsQuery,
  { names = ['brand', 'specification'] as FilterName[], size = 15 } = {},
): GoodsTab => ({
  code: title,
  title,
  filters: names.map(name => ({
    name,
    label: filters[name].label,
    values: choices => filterValues(name, { ...kind, ...choices }),
  })),
  goods: (choices, page) => filteredGoods({ ...kind, ...choices }, page, size),
})

/** Goods of a category of the first level, by all four filters. */
export const categoryTab = (kind: GoodsQuery, size?: number): GoodsTab => ({
  ...kindTab(firstLevels[kind.first], kind, { names: filterNames, size }),
  code: kind.first,
})

/** Customer managers sell tools for levelling, but not those in special supply. */
const isReservedTool = ({ priceType }: GoodsLine) =>
  is('seller') && Boolean(priceType) && priceType !== 'COMMON'

interface ToolSettings {
  size: number
  /** The tab can be searched. */
  searched?: boolean
  /** In whose name to ask, if not the user's own. */
  buyer?: () => object | undefined
}

/** Tools for levelling, by their own kinds and by the walls that they are for. */
export function toolTab({ size, searched, buyer }: ToolSettings): GoodsTab {
  const fields = ({ type, wall }: Choices) => ({
    ...buyer?.(),
    typeNumberOneId: 1,
    typeNumberTwoId: type?.id,
    typeNumberThreeId: wall?.id,
  })
  const values = (number: 2 | 3) => async (choices: Choices) => {
    const asked = inContext({ ...fields(choices), number })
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
    // The path is spelled so.
    goods: (choices, page, keywords) =>
      goodsPage('/app/goods/gatchingArtifactType/goods/list', {
        ...fields(choices),
        sortType: 2,
        keywords: searched ? keywords : undefined,
        page,
        size,
      }),
    isReserved: isReservedTool,
  }
}
