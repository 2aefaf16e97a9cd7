import { store } from '@/platform/store'
import { closeView, askBeforeLosingEntries, sendEvent, openView, viewStack } from '@/platform/views'
import { workScreens } from '../user'

export type TabTitle = '首页' | '商品' | '我的订单' | '下料清单' | '我的'

declare module '@/platform/store' {
  interface Stored {
    targetPage: TabTitle
  }
}

/**
 * Goes back to a tab and closes all views above it, after asking the user if an entry would be lost. Without a title,
 * the view beneath appears: the last tab, or the first screen of staff who have no tabs.
 */
export const goToTab = (title?: TabTitle) =>
  askBeforeLosingEntries(viewsAboveTabs(), () => {
    if (!title) return discardViewsAboveTabs()
    store.set('targetPage', title)
    sendEvent('index', 'goHomeAction')
  })

/** Closes all views above the tabs, even with unsaved entries. Call this only after the user has agreed. */
export const discardViewsAboveTabs = () => viewsAboveTabs().forEach(closeView)

/**
 * Closes the views above the tabs without asking the user, for example after an order. Views with these ids stay open,
 * and so do forms with entries.
 */
export const closeViewsAboveTabs = (...except: string[]) =>
  viewsAboveTabs(except).forEach(view => view.unsavedForm || closeView(view))

/**
 * Returns the views above the tabs, except those that the user couldn't open again: the material list as a page, and
 * the first screens of some staff.
 */
function viewsAboveTabs(except: string[] = []) {
  const staying = ['cart', ...Object.keys(workScreens), ...except]
  return viewStack.filter(({ id }) => !staying.includes(id))
}

/** Opens the real-name check of a member or a decoration company. */
export const openRealNameCheck = ({ cusId, cusName, cusType }: AccountHolder) =>
  openView({ view: 'page/personal/integralCustomerAuth', extrasobj: { cusId, cusName, cusType } })

interface AccountHolder {
  cusId: number | string
  cusName: string
  cusType: number | string
}
