import { isDesignFee } from '@/core/trade/art-lines'
import { store } from '@/platform/store'
import type { useView } from '@/platform/use-view'
import type { Decoration } from '../cart'
import { needEffects } from '../goods-change'
import { isIntent } from '../order'
import type { Rights } from './actions'
import { depositNumber, effectsOf, roleOf, takeChosen, type ChosenForOrder, type OrderDraft } from './draft'
import { save } from './order-steps'

// Other effects for an order are chosen in the store, which answers the detail.

type View = ReturnType<typeof useView>

export async function changeEffects(view: View, draft: OrderDraft) {
  const { order } = draft
  view.open({
    view: 'page/artPaint/artPaintStoreNew',
    id: 'artPaintStore',
    extrasobj: {
      // The fee for designs follows from the effects.
      goodsList: effectsOf(draft).filter(line => !isDesignFee(line)),
      decoration: order.decoration as Decoration | undefined,
      orderInfo: order,
      orderType: isIntent(order) ? 'INTENT_ORDER' : undefined,
      isDispatcher: roleOf(draft).isDispatcher,
      depositOrderNo: depositNumber(draft),
    },
    reOpen: true,
  })
}

/** An intent order gets its effects before anything else: the store opens for whoever may choose them. */
export const chooseEffectsFirst = (view: View, draft: OrderDraft, { effects }: Rights) =>
  needEffects(effectsOf(draft), () => effects && changeEffects(view, draft))

declare module '@/platform/store' {
  interface Stored {
    sureCommitUpdateGoods: '1'
  }
}

/** The user has confirmed the effects that come: they are saved at once. */
function areConfirmed() {
  const confirmed = store.get('sureCommitUpdateGoods')
  store.remove('sureCommitUpdateGoods')
  return Boolean(confirmed)
}

/** Takes over the effects that the user has chosen. */
export async function takeEffects(draft: OrderDraft, chosen: ChosenForOrder) {
  if (chosen.goodsList.length) takeChosen(draft, chosen)
  if (areConfirmed()) await save(draft)
}
