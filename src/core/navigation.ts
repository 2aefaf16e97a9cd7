import { store } from '@/platform/store'
import { closeView, fire, openview, stack } from '@/platform/views'

export type TabTitle = '首页' | '商品' | '我的订单' | '下料清单' | '我的'

declare module '@/platform/store' {
  interface Stored {
    /** The tab to show next. */
    targetPage: TabTitle
  }
}

/** Closes all but the tabs and shows this one. */
export function goToTab(title: TabTitle) {
  store.set('targetPage', title)
  fire('index', 'goHomeAction')
}

/**
 * Closes the views above the tabs, except those named, the material list opened as a page, and the screens on which
 * delivery men and the art-paint centre work: nothing else leads back to them.
 */
export function closeAllButTabs(...except: string[]) {
  const staying = ['cart', 'center', 'dispatching', ...except]
  stack.filter(({ id }) => !staying.includes(id)).forEach(view => closeView(view))
}

/** Opens the real-name authentication of a member or a decoration company. */
export const openMemberCheck = ({ cusId, cusName, cusType }: AccountHolder) =>
  openview({ view: 'page/personal/integralCustomerAuth', extrasobj: { cusId, cusName, cusType } })

interface AccountHolder {
  cusId: number | string
  cusName: string
  cusType: number | string
}
