import { alert } from '@/platform/dialogs'
import type { Asker } from '@/platform/use-view'
import { joinCarts, type CartLine, type Decoration, type EffectCarts } from '../cart'
import type { BudgetFor } from '../goods'
import { hasDiscount } from '../trial'

// What the store, the catalogue and the budgets hand on to each other.

export interface BudgetExtras extends BudgetFor, EffectCarts {
  /** The screen that the budget is made for. The detail of an order gets the changed effects. */
  parentViewId?: string
  orderType?: 'INTENT_ORDER' | 'DEPOSIT_ORDER'
  decoration?: Decoration
  /** A dispatcher changes the order. */
  isDispatcher?: boolean
  /** The number of the order that exists. */
  depositOrderNo?: string
}

export interface StoreExtras extends Omit<BudgetExtras, keyof EffectCarts | 'parentViewId'> {
  /** The effects of an order, or of a request for sample boards. */
  goodsList?: CartLine[]
}

/**
 * The user changes the effects of a request for sample boards, or of a budget that is made from one; nothing when he turns
 * back.
 */
export const chooseEffects = (
  view: Asker,
  goodsList: CartLine[],
  budget: Pick<BudgetExtras, 'orderInfo' | 'depositOrderNo' | 'proofingOrderInfo'> = {},
) =>
  view.ask({
    view: 'page/artPaint/artPaintStoreNew',
    id: 'artPaintStore',
    extrasobj: { goodsList, ...budget },
    reOpen: true,
  })

/** The same budget at retail prices. The answer is the kind of decoration, which can be changed there. */
export async function openDiscount(view: Asker, budget: BudgetExtras) {
  if (joinCarts(budget).some(hasDiscount))
    return view.ask({ view: 'page/artPaint/artPaintPreBuyListDiscount', extrasobj: budget })
  await alert('门店标价与零售价一致，无折扣预算哦！', { title: '提示' })
  return undefined
}
