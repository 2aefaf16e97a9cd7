import { store } from '@/platform/store'
import { closeView, endByUser, fire, openview, stack } from '@/platform/views'
import { ownScreens } from '../user'

export type TabTitle = '首页' | '商品' | '我的订单' | '下料清单' | '我的'

declare module '@/platform/store' {
  interface Stored {
    /** The tab to show next. */
    targetPage: TabTitle
  }
}

/** The user goes back to this tab, or to where he works without tabs; whatever lies above is closed. */
export const goToTab = (title?: TabTitle) =>
  endByUser(aboveTabs(), () => {
    if (!title) return endAboveTabs()
    store.set('targetPage', title)
    fire('index', 'goHomeAction')
  })

/** For whoever goes back to the tabs, and has given up what he entered above them. */
export const endAboveTabs = () => aboveTabs().forEach(closeView)

/**
 * Closes the views above the tabs, except those named. It asks nobody: that is for what has ended. What the user has
 * entered for something else stays.
 */
export const closeAllButTabs = (...except: string[]) =>
  aboveTabs(except).forEach(view => view.keeper || closeView(view))

/** Not the material list opened as a page, and the screens on which some staff begin: nothing else leads back to them. */
function aboveTabs(except: string[] = []) {
  const staying = ['cart', ...Object.keys(ownScreens), ...except]
  return stack.filter(({ id }) => !staying.includes(id))
}

/** Opens the real-name authentication of a member or a decoration company. */
export const openMemberCheck = ({ cusId, cusName, cusType }: AccountHolder) =>
  openview({ view: 'page/personal/integralCustomerAuth', extrasobj: { cusId, cusName, cusType } })

interface AccountHolder {
  cusId: number | string
  cusName: string
  cusType: number | string
}
