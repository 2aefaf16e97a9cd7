import { sorts } from '@/goods/filtered/filters'
import { kindTab, toolTab, type GoodsTab } from '@/goods/tabs/tabs'

const size = 5
const sort = sorts[0]

const wallTools = kindTab(
  '辅料工具',
  { first: 'LEVELING', category: { id: 19, name: '找平基材' }, type: { id: 400, name: '辅料工具' }, sort },
  size,
)
const paint = (title: string, id: number): GoodsTab => ({
  ...kindTab(title, { first: 'oil', category: { id, name: title }, sort }, size),
  filters: [],
})

/** Goods that go with every order, to be added without leaving the material list. */
export const categories: GoodsTab[] = [
  toolTab({ size }),
  { ...wallTools, filters: wallTools.filters.filter(({ name }) => name === 'specification') },
  paint('基础漆', 220),
  paint('涂料调色', 22),
]
