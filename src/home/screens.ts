import { page } from '@/platform/screens'

export default {
  index: page(() => import('./LaunchView.vue')),
  welcome: page(() => import('./welcome.vue')),
}
