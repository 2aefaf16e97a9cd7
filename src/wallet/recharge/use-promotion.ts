import { ref, watch, type Ref } from 'vue'
import { is } from '@/core/user'
import { confirm } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { findPromotion, type RechargePromotion } from './promotion'

/** The promotion that a member reads about before he pays in an amount. Another amount may earn another one. */
export function usePromotion(money: Ref<string>) {
  const view = useView()
  const promotion = ref<RechargePromotion>()
  const joins = ref(true)
  watch(money, () => (promotion.value = undefined), { flush: 'sync' })

  /** Whether he wants to read about what the amount earns. He is asked once. */
  async function offer() {
    if (!is('member') || promotion.value) return false
    const found = await view.still(findPromotion(money.value))
    if (!found) return false
    const question = '您的充值金额符合”充值送预存款”的活动条件，了解一下促销吗？'
    const answer = await confirm(question, { yes: '了解更多，参与促销', no: '不参加，直接充值' })
    if (answer === 'no') return false
    promotion.value = found
    joins.value = true
    return true
  }

  /** What a top-up says of the promotion, if he takes part. */
  function gift() {
    const { actId, handselAmount } = (joins.value && promotion.value) || {}
    return actId ? { actId, handselAmount } : {}
  }

  return { promotion, joins, offer, gift }
}
