import { page } from '@/platform/screens'

export default {
  center: page(() => import('./center.vue')),
}
