import type { Hotline } from '@/core/user'
import { page, popup } from '@/platform/screens'
import type { MemberManager } from './profile/profile'

interface BindingExtras {
  /** The WeChat id to bind. */
  openId: string
  /** `accountSafe` if signed-in users bind the WeChat id to their own account, `login` if somebody signs in with it. */
  fromView: 'accountSafe' | 'login'
  /** The phone number of the signed-in user's account. */
  mobile?: string
  hotlineList?: Hotline[]
}

interface OldPasswordExtras {
  /** Why the password must be changed. */
  info?: string
  /** The screen beneath: a login screen (`loginVC`) or none (`indexVC`). */
  fromVC?: 'loginVC' | 'indexVC'
}

const screens = {
  center: page(() => import('./center.vue')),
  qdrSelectCity: popup(() => import('./qdrSelectCity.vue')),

  'page/personal/oneSetup': page(() => import('./profile/oneSetup.vue')),
  'page/personal/searchSeller': page<{ cityId: string }, MemberManager>(
    () => import('./profile/searchSeller.vue'),
  ),
  'page/personal/teasing': page(() => import('./feedback/teasing.vue')),

  'page/personal/message': page(() => import('./messages/message.vue')),
  'page/personal/infoList': page<{ noReadNum?: number }>(() => import('./messages/MessageList.vue'), {
    kind: 'notices',
  }),
  'page/personal/deliveryInform': page<{ noReadNum?: number }>(() => import('./messages/MessageList.vue'), {
    kind: 'deliveries',
  }),
  'page/personal/infoDetail': page<{ infoid: number | string }>(() => import('./messages/infoDetail.vue')),

  'page/personal/shezhi': page(() => import('./settings/shezhi.vue')),
  'page/about': page(() => import('./settings/about.vue')),
  'page/personal/qdrDelegate': page(() => import('./settings/qdrDelegate.vue')),
  'page/personal/qdrTips': page<{ type: string }>(() => import('./settings/qdrTips.vue')),

  'page/personal/accountSafe': page(() => import('./security/accountSafe.vue')),
  'page/personal/accountWeixin': page<BindingExtras>(() => import('./security/accountWeixin.vue')),
  'page/personal/changeAccount': popup<{ titleName: string }>(() => import('./security/changeAccount.vue')),
  'page/personal/editPhone': page(() => import('./security/editPhone.vue')),
  'page/personal/edit_password': page(() => import('./security/edit_password.vue')),
  'page/personal/fix_password': page<OldPasswordExtras>(() => import('./security/fix_password.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
  interface Events {
    /** Counts the pending audits (料单) again. */
    checkRf: undefined
    /** Counts the user's orders again. */
    OrderNumR: undefined
  }
}
declare module '@/platform/store' {
  interface Stored {
    /** Set if the user has switched off personal recommendations (个性化推荐). */
    disShowNoticeInfoForYou: 'disShowNoticeInfoForYou'
  }
}
