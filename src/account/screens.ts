import { page, popup } from '@/platform/screens'

export default {
  center: page(() => import('./center.vue')),
  qdrSelectCity: popup(() => import('./qdrSelectCity.vue')),
}
