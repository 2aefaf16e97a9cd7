import { page } from '@/platform/screens'
import type { RechargePromotion } from './promotion'
import type { TopUpExtras } from './top-up'

interface PromotionExtras {
  list?: RechargePromotion[]
  /** The promotions of a single top-up. If they are set, the screen shows only them, with `promotionTitle`. */
  tempList?: RechargePromotion[]
  promotionTitle?: string
}

const screens = {
  'page/personal/recharge': page<TopUpExtras>(() => import('./recharge.vue')),
  /** The top-up of a seller's own account. The seller's customers can pay, too. */
  'page/personal/rechargeShowCode': page<TopUpExtras>(() => import('./rechargeShowCode.vue')),
  'page/myPromotion': page<PromotionExtras>(() => import('./myPromotion.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
