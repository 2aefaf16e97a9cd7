import { ref, watch, type Ref } from 'vue'
import { is } from '@/core/user'
import { askYesOrNo } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { findTopUpPromotion, type RechargePromotion } from './promotion'

/** Offers a member the promotion that fits the typed amount. A new amount can have another promotion. */
export function useTopUpPromotion(money: Ref<string>) {
  const view = useView()
  const promotion = ref<RechargePromotion>()
  const joins = ref(true)
  watch(money, () => (promotion.value = undefined), { flush: 'sync' })

  /**
   * Asks whether the member wants to read about the promotion before paying. Doesn't ask again while the promotion is
   * shown.
   */
  async function offerPromotion() {
    if (!is('member') || promotion.value) return false
    const found = await view.still(findTopUpPromotion(money.value))
    if (!found) return false
    const question = '您的充值金额符合”充值送预存款”的活动条件，了解一下促销吗？'
    const answer = await askYesOrNo(question, { yes: '了解更多，参与促销', no: '不参加，直接充值' })
    if (answer === 'no') return false
    promotion.value = found
    joins.value = true
    return true
  }

  /** Returns no fields if the member doesn't take part. */
  function giftFields() {
    const { actId, handselAmount } = (joins.value && promotion.value) || {}
    return actId ? { actId, handselAmount } : {}
  }

  return { promotion, joins, offerPromotion, giftFields }
}
