import { page, popup } from '@/platform/screens'
import type { HolderExtras } from '../holder'
import type { CustomerManager } from './accounts'
import type { LevelBenefitsExtras } from './benefits'

/**
 * With `fromView`, the screen shows the points of the customer in these extras. Without it, it shows the user's own.
 */
interface PointsScreenExtras extends HolderExtras {
  fromView?: 'customerHome'
  sellerInfo?: CustomerManager
}

const screens = {
  'page/personal/integralInfo': page<PointsScreenExtras>(() => import('./integralInfo.vue')),
  'page/personal/integralExchange': page<
    HolderExtras & { fromView?: 'myIntegral'; fromView2?: 'customerHome' }
  >(() => import('./integralExchange.vue')),
  'page/personal/integralCustomerAuth': page<HolderExtras>(() => import('./integralCustomerAuth.vue')),
  'page/personal/integralLevel': page<PointsScreenExtras>(() => import('./integralLevel.vue')),
  'page/personal/integralLevelBenefit': popup<LevelBenefitsExtras>(
    () => import('./integralLevelBenefit.vue'),
  ),
  'page/personal/integralLevelInfo': page(() => import('./integralLevelInfo.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
  interface Events {
    /** A customer has proved his identity. */
    doneAuthentication: undefined
  }
}
