import { askValues } from '../filtered/filters'
import { goodsPage, inContext } from '../requests'
import { toolTab, type GoodsTab } from './tabs'

// Goods that the company reserves for customers of a rank.

/** For whom the goods are: each kind of buyer has a list of its own. */
export interface Supply {
  list: 'rank' | 'zs/rank' | 'seller/rank'
  /** The rank whose goods are listed, and the one whose brands and specifications are offered. */
  goodsRank?: string
  offersRank?: string
  /** In whose name to ask, if not the user's own. */
  buyer?: { userId: number | string; identityType?: string }
}

export function specialTabs(supply: () => Supply): GoodsTab[] {
  const tab = (title: string, code: string): GoodsTab => {
    const offers = (filter: 'brand' | 'specification', fields: object) => {
      const { buyer, offersRank: rankCode } = supply()
      const asked = inContext({ ...buyer, categoryCode: code, rankCode, ...fields })
      return askValues(filter, `/app/goods/rank/${filter}/list`, asked)
    }
    return {
      code,
      title,
      filters: [
        {
          name: 'brand',
          label: '品牌',
          values: ({ specification }) => offers('brand', { specification: specification?.name ?? '' }),
        },
        {
          name: 'specification',
          label: '规格',
          values: ({ brand }) => offers('specification', { goodsBrand: brand?.name ?? '' }),
        },
      ],
      goods({ brand, specification }, page, keywords) {
        const { list, buyer, goodsRank: rankCode } = supply()
        return goodsPage(`/app/goods/${list}/list`, {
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
    }
  }

  return [
    toolTab({ size: 10, searched: true, buyer: () => supply().buyer }),
    tab('油', 'oil'),
    tab('找平', 'LEVELING'),
  ]
}
