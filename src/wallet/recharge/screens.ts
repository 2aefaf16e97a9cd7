import { page } from '@/platform/screens'
import type { RechargePromotion } from './promotion'
import type { TopUpExtras } from './top-up'

interface PromotionExtras {
  list?: RechargePromotion[]
  /** Those behind a single top-up, with their name: they are shown in place of all. */
  tempList?: RechargePromotion[]
  promotionTitle?: string
}

const screens = {
  'page/personal/recharge': page<TopUpExtras>(() => import('./recharge.vue')),
  /** Sellers have their customers pay in, too. */
  'page/personal/rechargeShowCode': page<TopUpExtras>(() => import('./rechargeShowCode.vue')),
  'page/myPromotion': page<PromotionExtras>(() => import('./myPromotion.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
