import { shallowRef } from 'vue'
import { closeUnchosenGoodsLayout } from '@/core/app/goods-lists'
import { discardViewsAboveTabs, type TabTitle } from '@/core/app/navigation'
import { askVisitorToSignIn } from '@/core/user/sign-in'
import { hasShopPart } from '@/core/user'
import { alert } from '@/platform/dialogs'
import { store } from '@/platform/store'
import {
  closeView,
  sendEvent,
  notAvailableText,
  addPermanentView,
  showPermanentView,
  type ScreenPath,
} from '@/platform/views'

const screens: Record<TabTitle, () => ScreenPath> = {
  首页: () => 'index',
  商品: () => (store.get('goodsListVersion') === 'V2.0' ? 'qdrGoodsListV2' : 'qdrGoodsList'),
  我的订单: () => 'qdrCenter',
  下料清单: () => 'cart',
  我的: () => 'center',
}

export const tabTitles = Object.keys(screens) as TabTitle[]
export const selectedTab = shallowRef<TabTitle>('首页')

/**
 * Returns the id of a tab's view. It differs from the screen's path, because the same screen can also be open as a
 * page.
 */
function viewId(title: TabTitle) {
  const screen = screens[title]()
  return screen === 'index' ? screen : `${screen}.html`
}

export const preloadTab = (title: TabTitle) => addPermanentView(screens[title](), viewId(title))

export function showTab(title: TabTitle) {
  preloadTab(title)
  showPermanentView(viewId(title))
  selectedTab.value = title
  // The user may have chosen the other layout of the goods tab since it was opened.
  closeUnchosenGoodsLayout()
}

/** An unknown title shows the home. */
export function closePagesAndShowTab(title: string | undefined) {
  discardViewsAboveTabs()
  closeView('cart')
  showTab(tabTitles.find(known => known === title) ?? '首页')
}

/**
 * Handles a tap on the tab bar: shows the tab, unless the user may not see it. Each tap also makes the tab load its
 * data again, except the home.
 */
export function handleTabTap(title: TabTitle) {
  if (title !== '首页') sendEvent(viewId(title), 'refresh')
  if ((title === '我的订单' || title === '下料清单') && askVisitorToSignIn()) return
  if (title === '我的订单' && !hasShopPart('orders')) void alert(notAvailableText)
  else showTab(title)
}
