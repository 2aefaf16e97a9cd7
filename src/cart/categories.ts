import { sorts } from '@/goods/filtered/filters'
import { kindTab, toolTab, type GoodsTab } from '@/goods/tabs/tabs'

const size = 5
const sort = sorts[0]

const levelling = { id: 19, name: '找平基材' }
const tools = { id: 400, name: '辅料工具' }
const paint = (title: string, id: number) =>
  kindTab(title, { first: 'oil', category: { id, name: title }, sort }, { names: [], size })

/** Goods that go with every order, to be added without leaving the material list. */
export const categories: GoodsTab[] = [
  toolTab({ size }),
  kindTab(
    '辅料工具',
    { first: 'LEVELING', category: levelling, type: tools, sort },
    { names: ['specification'], size },
  ),
  paint('基础漆', 220),
  paint('涂料调色', 22),
]
