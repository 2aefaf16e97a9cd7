import { computed, watch } from 'vue'
import { useEntered } from '@/core/entry/entries-by-line'
import { useLoad } from '@/core/server/work'
import { alert, questions, toast } from '@/platform/dialogs'
import { mostOf, offersOf, totalsOf, type Offer, type Wish } from './exchange'
import type { Accounts } from './use-accounts'

export const tooFewPoints = '您的积分不够了，请重新修改兑换商品或数量！'

/** What a store gives for points, and what the customer wants of it. */
export function useWishes({ shown: account, round }: Accounts) {
  const offers = useLoad(() => offersOf(account.value!), { later: true })
  const quantities = useEntered(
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

  const quantityOf = (offer: Offer) => quantities.of(offer) ?? 0
  const wishes = computed(() =>
    (offers.data.value ?? [])
      .map((offer): Wish => ({ ...offer, exchangeQty: quantityOf(offer) }))
      .filter(({ exchangeQty }) => exchangeQty),
  )

  function wish(offer: Offer, quantity: number) {
    const most = mostOf(offer, account.value!, wishes.value)
    if (quantity > most) {
      if (!quantityOf(offer)) toast(tooFewPoints)
      // A button held down goes on beneath the alert.
      else if (!questions.length) void alert(tooFewPoints)
    }
    quantities.set(offer, Math.min(quantity, most))
  }

  return {
    offers,
    wishes,
    quantityOf,
    wish,
    /** He has got them. */
    clear: () => wishes.value.forEach(offer => quantities.set(offer, 0)),
    totals: computed(() => totalsOf(account.value ?? {}, wishes.value)),
  }
}
