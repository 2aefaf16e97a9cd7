import { post, type Page } from '@/core/request'
import { identities, identityType } from '@/core/user'
import { filteredGoods, filterValues, type GoodsQuery, type Value } from '../filtered/filters'
import type { GoodsLine } from '../goods'
import { goodsPage, inContext } from '../requests'

// Tabs of goods with two filters each. What is chosen in one decides what the other still offers.

export type Choices = Partial<Record<'type' | 'wall' | 'brand' | 'specification', Value>>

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

/** Customer managers sell tools for levelling, but not those in special supply. */
const isReservedTool = ({ priceType }: GoodsLine) =>
  identityType() === identities.seller && Boolean(priceType) && priceType !== 'COMMON'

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
    const list = await post<{ id?: number; typeName: string }[] | null>(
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

/** Goods of one category or type, by brand and specification. */
export const kindTab = (title: string, kind: GoodsQuery, size: number): GoodsTab => ({
  code: title,
  title,
  filters: [
    { name: 'brand', label: '品牌', values: choices => filterValues('brand', { ...kind, ...choices }) },
    {
      name: 'specification',
      label: '规格',
      values: choices => filterValues('specification', { ...kind, ...choices }),
    },
  ],
  goods: (choices, page) => filteredGoods({ ...kind, ...choices }, page, size),
})
