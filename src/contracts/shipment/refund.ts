import { computed, watch } from 'vue'
import { checkoutTotals } from '@/checkout/totals'
import { askYesOrNo } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import type { ShipmentDraft } from './draft'

const question =
  '由于阶梯促销政策，您本次出货订单金额为负数，请您选择继续出货（提交后退款）？还是增加出货商品数量？'

/**
 * Asks the user whether to order a shipment for which the customer gets money back. This happens if a promotion makes
 * earlier shipments cheaper, too. The question comes once, when the freight is known. If the user says no, the cart is
 * shown again.
 */
export function useShipmentRefundQuestion(draft: ShipmentDraft) {
  const view = useView()
  const isDue = computed(() => checkoutTotals(draft).refund > 0)
  let answer: Promise<boolean> | undefined

  async function ask() {
    const goesOn =
      (await askYesOrNo(question, { title: '温馨提示', yes: '继续出货', no: '增加数量' })) === 'yes'
    if (!goesOn) view.close()
    return goesOn
  }

  const isFreightKnown = computed(() => {
    const { warehouse, store, problem } = draft.delivery
    return Boolean(warehouse ?? store) && !problem
  })
  watch([isDue, isFreightKnown], ([due, freightKnown]) => {
    if (due && freightKnown) answer ??= ask()
  })

  return {
    isDue,
    /** Asks only if the customer gets money back. */
    askWhetherToOrder: async () => !isDue.value || (answer ??= ask()),
  }
}

export type ShipmentRefund = ReturnType<typeof useShipmentRefundQuestion>
