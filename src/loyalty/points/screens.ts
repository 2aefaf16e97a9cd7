import { page, popup } from '@/platform/screens'
import type { Customer } from '../holder'
import type { CustomerManager } from './accounts'
import type { LevelShown } from './benefits'

/** Whose points: a customer's when his pages open the screen, else the user's own. */
interface PointsOf extends Customer {
  fromView?: 'customerHome'
  sellerInfo?: CustomerManager
}

const screens = {
  'page/personal/integralInfo': page<PointsOf>(() => import('./integralInfo.vue')),
  'page/personal/integralExchange': page<Customer & { fromView?: 'myIntegral'; fromView2?: 'customerHome' }>(
    () => import('./integralExchange.vue'),
  ),
  'page/personal/integralCustomerAuth': page<Customer>(() => import('./integralCustomerAuth.vue')),
  'page/personal/integralLevel': page<PointsOf>(() => import('./integralLevel.vue')),
  'page/personal/integralLevelBenefit': popup<LevelShown>(() => import('./integralLevelBenefit.vue')),
  'page/personal/integralLevelInfo': page(() => import('./integralLevelInfo.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
  interface Events {
    /** The customer has proved who he is. */
    doneAuthentication: undefined
  }
}
