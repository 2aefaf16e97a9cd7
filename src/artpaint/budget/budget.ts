import { alert } from '@/platform/dialogs'
import type { Asker } from '@/platform/use-view'
import { joinCarts, type EffectLine, type Decoration, type EffectCarts } from '../cart'
import type { BudgetContext } from '../goods'
import { hasDiscount } from '../trial'

// What the shop, its catalogue and the budgets pass to each other.

export interface BudgetExtras extends BudgetContext, EffectCarts {
  /** The view that opened the shop. If it shows an order, the changed effects are sent to it. */
  parentViewId?: string
  orderType?: 'INTENT_ORDER' | 'DEPOSIT_ORDER'
  decoration?: Decoration
  /** Whether a dispatcher changes the order. */
  isDispatcher?: boolean
  /** The number of the existing order's deposit. */
  depositOrderNo?: string
}

export interface ShopExtras extends Omit<BudgetExtras, keyof EffectCarts | 'parentViewId'> {
  /** The effects of an order, or of a request for sample boards. */
  goodsList?: EffectLine[]
}

/**
 * Lets the user change the effects of a request for sample boards, or of a budget made from one. Returns
 * nothing if the user goes back.
 */
export const chooseEffects = (
  view: Asker,
  goodsList: EffectLine[],
  budget: Pick<BudgetExtras, 'orderInfo' | 'depositOrderNo' | 'proofingOrderInfo'> = {},
) =>
  view.ask({
    view: 'page/artPaint/artPaintStoreNew',
    id: 'artPaintStore',
    extrasobj: { goodsList, ...budget },
    reOpen: true,
  })

/** Opens the same budget at retail prices. Returns the kind of decoration, which the user can change there. */
export async function openRetailBudget(view: Asker, budget: BudgetExtras) {
  if (joinCarts(budget).some(hasDiscount))
    return view.ask({ view: 'page/artPaint/artPaintPreBuyListDiscount', extrasobj: budget })
  await alert('门店标价与零售价一致，无折扣预算哦！', { title: '提示' })
  return undefined
}
