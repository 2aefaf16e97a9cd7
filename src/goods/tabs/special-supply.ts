import { askValues } from '../filtered/filters'
import { goodsPage, inContext } from '../requests'
import { toolTab, type GoodsTab } from './tabs'

// Goods that the company reserves for customers of a rank.

/** For whom the goods are: each kind of buyer has a list of its own. */
export interface Supply {
  path: '/app/goods/rank/list' | '/app/goods/zs/rank/list' | '/app/goods/seller/rank/list'
  /** The rank whose goods are listed, and the one whose brands and specifications are offered. */
  goodsRank?: string
  offersRank?: string
  /** In whose name to ask, if not the user's own. */
  buyer?: { userId: number | string; identityType: string }
}

export const specialTabs = (supply: () => Supply): GoodsTab[] => [
  toolTab({ size: 10, searched: true, buyer: () => supply().buyer }),
  rankTab('油', 'oil', supply),
  rankTab('找平', 'LEVELING', supply),
]

const rankTab = (title: string, code: string, supply: () => Supply): GoodsTab => ({
  code,
  title,
  filters: [
    {
      name: 'brand',
      label: '品牌',
      values({ specification }) {
        const { buyer, offersRank: rankCode } = supply()
        const fields = { ...buyer, categoryCode: code, specification: specification?.name ?? '', rankCode }
        return askValues('brand', '/app/goods/rank/brand/list', inContext(fields))
      },
    },
    {
      name: 'specification',
      label: '规格',
      values({ brand }) {
        const { buyer, offersRank: rankCode } = supply()
        const fields = { ...buyer, categoryCode: code, goodsBrand: brand?.name ?? '', rankCode }
        return askValues('specification', '/app/goods/rank/specification/list', inContext(fields))
      },
    },
  ],
  goods({ brand, specification }, page, keywords) {
    const { path, buyer, goodsRank: rankCode } = supply()
    return goodsPage(path, {
      ...buyer,
      keywords,
      rankCode,
      firstCategoryCode: code,
      brandId: brand?.id ?? '',
      specification: specification?.name ?? '',
      page,
      size: 10,
    })
  },
})
