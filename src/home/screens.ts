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
    /** Another user, or none: the launch view starts anew. */
    refreshpage: undefined
    /** An order was placed: the home shows its first tab. */
    pagerefresh: undefined
    /** Back to the tab named under `targetPage`. */
    goHomeAction: undefined
    /** Back to the tab of the material list. */
    goCartAction: undefined
    /** The material list was counted, which every open view hears as `refreshct`. */
    cart_refresh: undefined
    refreshct: undefined
    refreshHomeFunctionIcon: MenuItem[]
  }
}
declare module '@/platform/store' {
  interface Stored {
    /** The pictures of the first start were shown, and the guide. */
    lauchFlag: 'true'
    funGuide1: 'true'
  }
}
