import { requestFilterValues } from '../filtered/filters'
import { loadGoodsPage, withPriceContext } from '../requests'
import { levellingToolTab, type GoodsTab } from './tabs'

// Special supply: goods that the company reserves for customers with a certain rank

/** How the server is asked for special supply: each kind of buyer has a list of its own. */
export interface SpecialSupply {
  path: '/app/goods/rank/list' | '/app/goods/zs/rank/list' | '/app/goods/seller/rank/list'
  /**
   * Special supply is reserved for certain ranks of customers. The list has the goods for the rank `goodsRank`, and the
   * filters offer the brands and package sizes for the rank `offersRank`.
   */
  goodsRank?: string
  offersRank?: string
  /** The customer for whom the goods are listed. If missing, they are listed for the user. */
  buyer?: { userId: number | string; identityType: string }
}

export const specialSupplyTabs = (supply: () => SpecialSupply): GoodsTab[] => [
  levellingToolTab({ size: 10, searched: true, buyer: () => supply().buyer }),
  rankTab('油', 'oil', supply),
  rankTab('找平', 'LEVELING', supply),
]

const rankTab = (title: string, code: string, supply: () => SpecialSupply): GoodsTab => ({
  code,
  title,
  filters: [
    {
      name: 'brand',
      label: '品牌',
      values({ specification }) {
        const { buyer, offersRank: rankCode } = supply()
        const fields = { ...buyer, categoryCode: code, specification: specification?.name ?? '', rankCode }
        return requestFilterValues('brand', '/app/goods/rank/brand/list', withPriceContext(fields))
      },
    },
    {
      name: 'specification',
      label: '规格',
      values({ brand }) {
        const { buyer, offersRank: rankCode } = supply()
        const fields = { ...buyer, categoryCode: code, goodsBrand: brand?.name ?? '', rankCode }
        return requestFilterValues(
          'specification',
          '/app/goods/rank/specification/list',
          withPriceContext(fields),
        )
      },
    },
  ],
  goods({ brand, specification }, page, keywords) {
    const { path, buyer, goodsRank: rankCode } = supply()
    return loadGoodsPage(path, {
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
