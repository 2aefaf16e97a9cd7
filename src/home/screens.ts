import { page, popup } from '@/platform/screens'

export default {
  index: page(() => import('./LaunchView.vue')),
  funGuide: popup(() => import('./funGuide.vue')),
  qdrFunctionCenter: page(() => import('./qdrFunctionCenter.vue')),
  welcome: page(() => import('./welcome.vue')),
  // In place of a tab whose screen does not exist yet.
  comingSoon: page(() => import('./ComingSoon.vue')),
}
