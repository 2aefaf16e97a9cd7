import type { Hotline } from '@/core/user'
import { page, popup } from '@/platform/screens'

interface LoginExtras {
  /** Staff or customers. */
  loginType?: 'emp' | 'cus'
  /** Why the user must log in anew. */
  info?: string
  /** Who says so. After the launch view only another login leads on. */
  fromVC?: 'indexVC' | 'loginVC'
}

interface IdentifyExtras {
  /** Whom to call when a login was refused, and why it was. */
  hotlineList?: Hotline[]
  tipsInfo?: string
  /** The user was looking around, and may go on. */
  isVisitors?: 'isVisitors'
}

/** What is known of a new member: his phone, or who he is in WeChat. */
interface RegistrationExtras {
  phone?: string
  openid?: string
  picurl?: string
  nick?: string
  sex?: number | string
}

/** Under the store-promotion agreement. */
interface Signature {
  signURL: string
  signYear: number | string
  signMonth: number | string
  signDay: number | string
}

const screens = {
  identify: page<IdentifyExtras>(() => import('./identify.vue')),
  login: page<LoginExtras>(() => import('./login.vue')),
  loginSMSCode: page<LoginExtras>(() => import('./loginSMSCode.vue')),
  forget_password: page(() => import('./forget_password.vue')),
  reg: page<RegistrationExtras>(() => import('./reg.vue')),
  // Whoever registers signs it, and it answers true; everybody else reads it as it was signed on this phone.
  'page/cooperateDelegate': page<{ isSigning?: boolean }, true>(() => import('./cooperateDelegate.vue')),
  serverSwitch: popup(() => import('./serverSwitch.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
declare module '@/platform/store' {
  interface Stored {
    /** When a member registered under the store-promotion agreement, in milliseconds. */
    cooperateDelegate: string
    cooperateSignInfo: Signature
  }
}
