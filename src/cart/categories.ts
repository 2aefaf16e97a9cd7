import { priceSorts } from '@/goods/filtered/filters'
import { goodsKindTab, levellingToolTab, type GoodsTab } from '@/goods/tabs/tabs'

const size = 5
const sort = priceSorts[0]

const levelling = { id: 19, name: '找平基材' }
const tools = { id: 400, name: '辅料工具' }
const paint = (title: string, id: number) =>
  goodsKindTab(title, { first: 'oil', category: { id, name: title }, sort }, { names: [], size })

/** Goods that most orders need. The user can add them without leaving the shopping cart. */
export const cartCategories: GoodsTab[] = [
  levellingToolTab({ size }),
  goodsKindTab(
    '辅料工具',
    { first: 'LEVELING', category: levelling, type: tools, sort },
    { names: ['specification'], size },
  ),
  paint('基础漆', 220),
  paint('涂料调色', 22),
]
