import { designFee } from '@/core/constants'
import type { useView } from '@/platform/use-view'
import type { Decoration } from '../cart'
import { isIntent, roleIn } from '../order'
import { depositNumber, effectsOf, type OrderDraft } from './draft'

// Other effects for an order are chosen in the store, which answers the detail.

export async function changeEffects(view: ReturnType<typeof useView>, draft: OrderDraft) {
  const { order, opener } = draft
  view.open({
    view: 'page/artPaint/artPaintStoreNew',
    id: 'artPaintStore',
    extrasobj: {
      // The fee for designs follows from the effects.
      goodsList: effectsOf(draft).filter(({ sku }) => sku !== designFee),
      decoration: order.decoration as Decoration | undefined,
      orderInfo: order,
      orderType: isIntent(order) ? 'INTENT_ORDER' : undefined,
      isDispatcher: roleIn(order, opener).isDispatcher,
      depositOrderNo: depositNumber(draft),
    },
    reOpen: true,
  })
}
