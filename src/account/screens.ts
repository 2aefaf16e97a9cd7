import { page, popup } from '@/platform/screens'

const screens = {
  center: page(() => import('./center.vue')),
  qdrSelectCity: popup(() => import('./qdrSelectCity.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
