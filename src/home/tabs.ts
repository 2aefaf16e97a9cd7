import { shallowRef } from 'vue'
import { closeUnusedGoodsLists } from '@/core/app/goods-lists'
import { endAboveTabs, type TabTitle } from '@/core/app/navigation'
import { isVisitors } from '@/core/user/sign-in'
import { hasInShop } from '@/core/user'
import { alert } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { closeView, fire, notOpenYet, openBase, showBase, type Path } from '@/platform/views'

const screens: Record<TabTitle, () => Path> = {
  首页: () => 'index',
  商品: () => (store.get('goodsListVersion') === 'V2.0' ? 'qdrGoodsListV2' : 'qdrGoodsList'),
  我的订单: () => 'qdrCenter',
  下料清单: () => 'cart',
  我的: () => 'center',
}

export const tabTitles = Object.keys(screens) as TabTitle[]
export const selectedTab = shallowRef<TabTitle>('首页')

/** A tab's view has an id of its own: the same screen can be open as a page too. */
function viewId(title: TabTitle) {
  const screen = screens[title]()
  return screen === 'index' ? screen : `${screen}.html`
}

/** Begins a tab without showing it. */
export const openTab = (title: TabTitle) => openBase(screens[title](), viewId(title))

export function showTab(title: TabTitle) {
  openTab(title)
  showBase(viewId(title))
  selectedTab.value = title
  // The user may have chosen the other layout since the goods tab began.
  closeUnusedGoodsLists()
}

/** Shows a tab for another screen, and closes the pages above it. */
export function returnToTab(title: string | undefined) {
  endAboveTabs()
  closeView('cart')
  showTab(tabTitles.find(known => known === title) ?? '首页')
}

/** A tap on the tab bar: the tab loads again, even when it is the one shown or the user may not see it. */
export function tapTab(title: TabTitle) {
  if (title !== '首页') fire(viewId(title), 'refresh')
  if ((title === '我的订单' || title === '下料清单') && isVisitors()) return
  if (title === '我的订单' && !hasInShop('orders')) void alert(notOpenYet)
  else showTab(title)
}
