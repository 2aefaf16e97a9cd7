import { computed, watch } from 'vue'
import { totalsOf } from '@/checkout/totals'
import { confirm } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import type { ShipmentDraft } from './draft'

const question =
  '由于阶梯促销政策，您本次出货订单金额为负数，请您选择继续出货（提交后退款）？还是增加出货商品数量？'

/**
 * A shipment can make all earlier ones cheaper, and bring money back. As soon as its freight is known, the user is asked
 * once whether he wants that; otherwise he is back in the cart.
 */
export function useRefund(draft: ShipmentDraft) {
  const view = useView()
  const isDue = computed(() => totalsOf(draft).refund > 0)
  let answer: Promise<boolean> | undefined

  async function ask() {
    const goesOn = (await confirm(question, { title: '温馨提示', yes: '继续出货', no: '增加数量' })) === 'yes'
    if (!goesOn) view.close()
    return goesOn
  }

  const isSettled = computed(() => {
    const { warehouse, store, problem } = draft.delivery
    return Boolean(warehouse ?? store) && !problem
  })
  watch([isDue, isSettled], ([due, settled]) => {
    if (due && settled) answer ??= ask()
  })

  return {
    isDue,
    /** Waits for the answer where one is needed. */
    isAccepted: async () => !isDue.value || (answer ??= ask()),
  }
}

export type Refund = ReturnType<typeof useRefund>
