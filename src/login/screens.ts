import type { Hotline } from '@/core/user'
import { page, popup } from '@/platform/screens'

interface LoginExtras {
  /** `emp` for staff, `cus` for customers. */
  loginType?: 'emp' | 'cus'
  /** Why the user must log in again. */
  info?: string
  /** The screen that demands the login. After `indexVC`, the launch view, the user can't go on without a login. */
  fromVC?: 'indexVC' | 'loginVC'
}

interface IdentifyExtras {
  /** The hotlines to call after a refused login. `tipsInfo` is the reason for the refusal. */
  hotlineList?: Hotline[]
  tipsInfo?: string
  /** Set for a visitor, who may close this screen and go on without a login. */
  isVisitors?: 'isVisitors'
}

/** What the app knows about a new member: the phone number or the WeChat profile. */
interface RegistrationExtras {
  phone?: string
  openid?: string
  picurl?: string
  nick?: string
  sex?: number | string
}

/** The user's signature under the store-promotion agreement (门店推广协议), and its date. */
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
  // With `isSigning`, a new member signs the agreement and the screen answers true. Otherwise it shows the agreement as
  // it was signed on this phone.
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
    /**
     * The time of the registration in milliseconds. Stored only for members who have signed the store-promotion
     * agreement.
     */
    cooperateDelegate: string
    cooperateSignInfo: Signature
  }
}
