import { computed, ref, watch } from 'vue'
import { useLoad } from '@/core/work'
import { alert, questions, toast } from '@/platform/dialogs'
import { mostOf, noExchange, offersOf, totalsOf, type Offer, type Wish } from './exchange'
import type { Accounts } from './use-accounts'

const tooFewPoints = '您的积分不够了，请重新修改兑换商品或数量！'

/** What a store gives for points, and what the customer wants of it. */
export function useWishes({ shown: account, round }: Accounts) {
  const offers = useLoad(() => offersOf(account.value!), { later: true, fallback: noExchange })
  const quantities = ref(new Map<number, number>())

  watch(round, () => {
    quantities.value.clear()
    offers.data.value = undefined
    if (account.value) void offers.load()
  })

  const quantityOf = ({ id }: Offer) => quantities.value.get(id) ?? 0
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
    quantities.value.set(offer.id, Math.min(quantity, most))
  }

  return {
    offers,
    wishes,
    quantityOf,
    wish,
    totals: computed(() => totalsOf(account.value ?? {}, wishes.value)),
  }
}
