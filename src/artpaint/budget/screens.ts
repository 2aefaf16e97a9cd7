import type { ArtLine } from '@/core/trade/art-lines'
import type { ArtPaintPayment } from '@/core/trade/constants'
import { page, popup } from '@/platform/screens'
import type { EffectLine, ChosenEffects, Decoration, EffectCarts } from '../cart'
import type { Trial } from '../trial'
import type { BudgetExtras, ShopExtras } from './budget'
import type { CatalogueExtras, FoundEffect } from './catalogue'

// The screens on which effects are chosen and priced.

/** The effects of an order, with the lines that charge the design of murals. */
interface OrderedEffects extends EffectCarts {
  /** The lines that raise the order's price to the minimum. */
  buchaList?: EffectLine[]
  trialInfo?: Trial
  orderType: ArtPaintPayment
}

interface GuideExtras {
  /** The product line that the shop shows. */
  currentBrandFlag?: ArtLine
  isDispatcher?: boolean
  /**
   * The distance between the top of the screen and a list of orders, in pixels. If given, the guide explains
   * the row of order states.
   */
  tempTop?: number
}

interface ShownTrial {
  titleName: string
  /**
   * The view that opens the popup. If it is `myOrderDetail`, the popup shows no heading, because that view has its own.
   */
  fromViewId?: string
  trialInfo?: Trial
  /** The effects, with the lines that charge the design of murals. */
  snCartList?: EffectLine[]
  isShowRetailPrice?: boolean
}

const screens = {
  'page/artPaint/artPaintStoreNew': page<ShopExtras, EffectLine[]>(() => import('./artPaintStoreNew.vue')),
  'page/artPaint/artPaintSNList': page<CatalogueExtras, FoundEffect>(() => import('./artPaintSNList.vue')),
  'page/artPaint/artPaintPreBuyList': page<BudgetExtras>(() => import('./artPaintPreBuyList.vue')),
  'page/artPaint/artPaintPreBuyListDiscount': page<BudgetExtras, Decoration>(
    () => import('./artPaintPreBuyListDiscount.vue'),
  ),
  'page/artPaint/artPaintPreBuyListIntent': page<{ goodsList: EffectLine[]; decoration?: Decoration }>(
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
    /** The user goes back from the budget to the shop, which gets the changed effects. */
    budgetLeft: ChosenEffects
  }
}
