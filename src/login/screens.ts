import { page, popup } from '@/platform/screens'

const screens = {
  identify: page(() => import('./identify.vue')),
  login: page(() => import('./login.vue')),
  loginSMSCode: page(() => import('./loginSMSCode.vue')),
  forget_password: page(() => import('./forget_password.vue')),
  reg: page(() => import('./reg.vue')),
  'page/cooperateDelegate': page(() => import('./cooperateDelegate.vue')),
  serverSwitch: popup(() => import('./serverSwitch.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
