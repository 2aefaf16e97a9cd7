import { computed, watch } from 'vue'
import { useEntryPerLine } from '@/core/entry/entries-by-line'
import { useLoad } from '@/core/server/work'
import { alert, questions, toast } from '@/platform/dialogs'
import { highestWishQuantity, loadPointsOffers, wishTotals, type PointsOffer, type Wish } from './exchange'
import type { PointsAccounts } from './use-accounts'

export const tooFewPointsText = '您的积分不够了，请重新修改兑换商品或数量！'

/** Loads what a store gives for points, and keeps which goods the customer wants. */
export function usePointsWishes({ shown: account, round }: PointsAccounts) {
  const offers = useLoad(() => loadPointsOffers(account.value!), { later: true })
  const quantities = useEntryPerLine(
    () => offers.data.value,
    ({ id }) => `${account.value?.id} ${id}`,
    () => 0,
  )

  watch(
    () => account.value?.id,
    () => (offers.data.value = undefined),
    { flush: 'sync' },
  )
  watch(round, () => account.value && void offers.renew())

  const quantityOf = (offer: PointsOffer) => quantities.of(offer) ?? 0
  const wishes = computed(() =>
    (offers.data.value ?? [])
      .map((offer): Wish => ({ ...offer, exchangeQty: quantityOf(offer) }))
      .filter(({ exchangeQty }) => exchangeQty),
  )

  function wish(offer: PointsOffer, quantity: number) {
    const most = highestWishQuantity(offer, account.value!, wishes.value)
    if (quantity > most) {
      if (!quantityOf(offer)) toast(tooFewPointsText)
      // Opens only one alert: if the user holds the plus button down, it goes on counting behind the alert.
      else if (!questions.length) void alert(tooFewPointsText)
    }
    quantities.set(offer, Math.min(quantity, most))
  }

  return {
    offers,
    wishes,
    quantityOf,
    wish,
    /** Called after the customer has got the goods. */
    clear: () => wishes.value.forEach(offer => quantities.set(offer, 0)),
    totals: computed(() => wishTotals(account.value ?? {}, wishes.value)),
  }
}
