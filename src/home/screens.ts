import { page } from '@/platform/screens'

export default {
  index: page(() => import('./LaunchView.vue')),
  welcome: page(() => import('./welcome.vue')),
  // In place of a tab whose screen does not exist yet.
  comingSoon: page(() => import('./ComingSoon.vue')),
}
