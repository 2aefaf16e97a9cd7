import { isDesignFee } from '@/core/trade/art-lines'
import { store } from '@/platform/store'
import type { useView } from '@/platform/use-view'
import type { Decoration } from '../cart'
import { mustHaveEffects } from '../goods-change'
import { isIntentOrder } from '../order'
import type { OrderRights } from './actions'
import {
  depositOrderNumber,
  draftEffects,
  userRole,
  addChosenEffects,
  type ChosenForOrder,
  type ArtOrderDraft,
} from './draft'
import { saveOrderChanges } from './order-steps'

// The user chooses other effects for an order in the shop, which sends them back to the screen of the order.

type View = ReturnType<typeof useView>

export async function openShopForEffects(view: View, draft: ArtOrderDraft) {
  const { order } = draft
  view.open({
    view: 'page/artPaint/artPaintStoreNew',
    id: 'artPaintStore',
    extrasobj: {
      // The fee for designs is left out, as it depends on the chosen effects.
      goodsList: draftEffects(draft).filter(line => !isDesignFee(line)),
      decoration: order.decoration as Decoration | undefined,
      orderInfo: order,
      orderType: isIntentOrder(order) ? 'INTENT_ORDER' : undefined,
      isDispatcher: userRole(draft).isDispatcher,
      depositOrderNo: depositOrderNumber(draft),
    },
    reOpen: true,
  })
}

/** Ends the action if an intent order has no effects. If the user may choose them, the shop opens first. */
export const mustHaveOrderEffects = (view: View, draft: ArtOrderDraft, { effects }: OrderRights) =>
  mustHaveEffects(draftEffects(draft), () => effects && openShopForEffects(view, draft))

declare module '@/platform/store' {
  interface Stored {
    sureCommitUpdateGoods: '1'
  }
}

/**
 * Returns whether the user has confirmed the effects in the shop, and deletes this mark. Confirmed effects are saved at
 * once.
 */
function takeConfirmation() {
  const confirmed = store.get('sureCommitUpdateGoods')
  store.remove('sureCommitUpdateGoods')
  return Boolean(confirmed)
}

/** Adds the effects from the shop to the user's changes. Saves them if the user has already confirmed them. */
export async function receiveShopEffects(draft: ArtOrderDraft, chosen: ChosenForOrder) {
  if (chosen.goodsList.length) addChosenEffects(draft, chosen)
  if (takeConfirmation()) await saveOrderChanges(draft)
}
