import { markRaw } from 'vue'
import { minus, amountWithoutCommas, yuan } from '@/core/texts/format'
import { useAmountChangeCheck } from '@/core/money/known-price'
import { useView } from '@/platform/use-view'
import type { OrderDelivery } from './delivery/use-delivery'
import type { CheckoutOrder, CheckoutDraft } from './order-draft'
import { checkoutTotals } from './totals'
import type { CashCouponChoice } from './use-coupons'

/** Keeps the price of an open order up to date, together with its freight and its coupons. */
export function useOrderPrice(
  draft: CheckoutDraft,
  {
    price,
    delivery,
    coupons,
  }: { price: () => Promise<CheckoutOrder>; delivery: OrderDelivery; coupons: CashCouponChoice },
) {
  const view = useView()

  function amount() {
    const { subtotal, refund } = checkoutTotals(draft)
    return draft.delivery.problem ? undefined : yuan(minus(subtotal, refund), amountWithoutCommas)
  }

  async function renew() {
    const before = draft.order
    if (!before.totalGoodsInfo) return
    const order = await view.still(price())
    // The user has already loaded newer prices: ignores this answer.
    if (draft.order !== before) return
    draft.order = markRaw(order)
    draft.coins = { ...order.quenCoin, isUsed: draft.coins.isUsed }
    await view.still(delivery.renewFreight())
    await coupons.renew()
  }

  return useAmountChangeCheck({ label: '订单金额小计', amount, renew })
}
