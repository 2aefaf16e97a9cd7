import type { MenuItem } from '@/core/app/menu'
import { page, popup } from '@/platform/screens'

const screens = {
  index: page(() => import('./LaunchView.vue')),
  funGuide: popup(() => import('./funGuide.vue')),
  qdrFunctionCenter: page<{ homeList?: MenuItem[] }>(() => import('./qdrFunctionCenter.vue')),
  welcome: page(() => import('./welcome.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
  interface Events {
    /** Signs in again and shows the home. Sent after the user or the store has changed. */
    refreshpage: undefined
    /** Shows the home tab, for example after an order was placed or the user has logged out. */
    pagerefresh: undefined
    /** Closes the pages above the tabs, and shows the tab stored under `targetPage`. */
    goHomeAction: undefined
    /** Closes the pages above the tabs, and shows the material list. */
    goCartAction: undefined
    /**
     * Sent when the number of lines in the material list has changed. The home sends it on to all open views as
     * `refreshct`.
     */
    cart_refresh: undefined
    refreshct: undefined
    refreshHomeFunctionIcon: MenuItem[]
  }
}
declare module '@/platform/store' {
  interface Stored {
    /** Whether the user has seen the welcome screen (`lauchFlag`) and the guide (`funGuide1`). */
    lauchFlag: 'true'
    funGuide1: 'true'
  }
}
