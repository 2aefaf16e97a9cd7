import { markRaw } from 'vue'
import { money } from '@/buying/lines'
import { minus, yuan } from '@/core/texts/format'
import { useKnownPrice } from '@/core/money/known-price'
import { useView } from '@/platform/use-view'
import type { Delivery } from './delivery/use-delivery'
import type { EnteredOrder, OrderDraft } from './order-draft'
import { totalsOf } from './totals'
import type { Coupons } from './use-coupons'

/** What an order costs, and what its buyer has to pay with, while it lies open. */
export function useOrderPrice(
  draft: OrderDraft,
  { price, delivery, coupons }: { price: () => Promise<EnteredOrder>; delivery: Delivery; coupons: Coupons },
) {
  const view = useView()

  function amount() {
    const { subtotal, refund } = totalsOf(draft)
    return draft.delivery.problem ? undefined : yuan(minus(subtotal, refund), money)
  }

  async function renew() {
    const before = draft.order
    if (!before.totalGoodsInfo) return
    const order = await view.still(price())
    // The user has had it priced meanwhile.
    if (draft.order !== before) return
    draft.order = markRaw(order)
    draft.coins = { ...order.quenCoin, isUsed: draft.coins.isUsed }
    await view.still(delivery.renewFreight())
    await coupons.renew()
  }

  return useKnownPrice({ label: '订单金额小计', amount, renew })
}
