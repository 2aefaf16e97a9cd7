import type { MenuItem } from '@/core/menu'
import { page, popup } from '@/platform/screens'

const screens = {
  index: page(() => import('./LaunchView.vue')),
  funGuide: popup(() => import('./funGuide.vue')),
  qdrFunctionCenter: page<{ homeList?: MenuItem[] }>(() => import('./qdrFunctionCenter.vue')),
  welcome: page(() => import('./welcome.vue')),
  // In place of a tab whose screen does not exist yet.
  comingSoon: page(() => import('./ComingSoon.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
