import type { ArtLine } from '@/core/trade/art-lines'
import type { ArtPaintPayment } from '@/core/trade/constants'
import { page, popup } from '@/platform/screens'
import type { CartLine, ChosenEffects, Decoration, EffectCarts } from '../cart'
import type { Trial } from '../trial'
import type { BudgetExtras, StoreExtras } from './budget'
import type { CatalogueQuestion, FoundEffect } from './catalogue'

// Effects for walls, from the store to the budget.

/** The murals come with the line that their design costs. */
interface OrderedEffects extends EffectCarts {
  /** What the order's price was topped up by. */
  buchaList?: CartLine[]
  trialInfo?: Trial
  orderType: ArtPaintPayment
}

interface GuideExtras {
  /** The line whose effects the store shows. */
  currentBrandFlag?: ArtLine
  isDispatcher?: boolean
  /** A list of orders tells where it begins: then its states are explained. */
  tempTop?: number
}

interface ShownTrial {
  titleName: string
  /** The customer's order has a heading of its own. */
  fromViewId?: string
  trialInfo?: Trial
  /** The goods, with the line that the design of murals costs. */
  snCartList?: CartLine[]
  isShowRetailPrice?: boolean
}

const screens = {
  'page/artPaint/artPaintStoreNew': page<StoreExtras, CartLine[]>(() => import('./artPaintStoreNew.vue')),
  'page/artPaint/artPaintSNList': page<CatalogueQuestion, FoundEffect>(() => import('./artPaintSNList.vue')),
  'page/artPaint/artPaintPreBuyList': page<BudgetExtras>(() => import('./artPaintPreBuyList.vue')),
  'page/artPaint/artPaintPreBuyListDiscount': page<BudgetExtras, Decoration>(
    () => import('./artPaintPreBuyListDiscount.vue'),
  ),
  'page/artPaint/artPaintPreBuyListIntent': page<{ goodsList: CartLine[]; decoration?: Decoration }>(
    () => import('./artPaintPreBuyListIntent.vue'),
  ),
  'page/artPaint/artPaintGoodsList': page<OrderedEffects>(() => import('./artPaintGoodsList.vue')),
  'page/artPaint/artPaintOrderTrialInfo': popup<ShownTrial>(() => import('./artPaintOrderTrialInfo.vue')),
  'page/artPaint/artPaintGuide': popup<GuideExtras>(() => import('./artPaintGuide.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
  interface Events {
    /** The user turns back to the store, with what he has changed in the budget. */
    budgetLeft: ChosenEffects
  }
}
