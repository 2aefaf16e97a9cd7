import { shallowRef } from 'vue'
import { checkBalances } from '@/checkout/balance-limits'
import { isInTime } from '@/checkout/delivery/slots'
import { usableReceipts } from '@/checkout/receipt-choice'
import { useSecondOrder } from '@/checkout/submission/second-try'
import { changed } from '@/core/changes'
import { send } from '@/core/request'
import { useAction } from '@/core/work'
import type { CreatedOrder, Payable, PayOutcome } from '@/payment/payable'
import { alert, questions, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { closeView } from '@/platform/views'
import { showYearTipsAction } from '@/popups/holiday-notice'
import { renewShipment, type ShipmentDraft } from './draft'
import { showOrders, showSuccess } from './end'
import { findProblem } from './problems'
import type { Refund } from './refund'
import { creationOf } from './request'

/**
 * Orders the shipment, once. From then on `payable` stands for what is to be paid. `missing` learns the name of a field
 * that the user has to fill in.
 */
export function useSubmission(draft: ShipmentDraft, refund: Refund, missing: (field: string) => void) {
  const view = useView()
  const payable = shallowRef<Payable>()
  const { contractId, contractDetail } = draft.cart
  const secondTry = useSecondOrder(
    // Some screens open a contract by its number.
    () => `${contractDetail.contractNumber ?? contractId}`,
    () => showOrders(view, { isCertain: false }),
  )

  const { run: submit } = useAction(async () => {
    // The tap has left an amount that the shipment has no room for: the user reads that first.
    if (questions.length) return
    const problem = findProblem(draft)
    if (problem) return tell(problem)
    if (!(await view.still(isInTime(draft)))) return
    if (!(await view.still(checkBalances(draft)))) return
    if (!(await view.still(refund.isAccepted()))) return
    if (!(await view.still(secondTry.isWanted()))) return
    if (await view.still(showYearTipsAction(view))) await create()
  })

  async function tell({ text, field, isAlert, tooMuch }: NonNullable<ReturnType<typeof findProblem>>) {
    if (field) missing(field)
    if (!isAlert) return toast(text)
    await alert(text)
    if (tooMuch) draft.amounts[tooMuch] = ''
  }

  const { run: create } = useAction(
    async () => {
      view.mustBeOpen()
      const path = '/app/engineering/order/create'
      const { envelope } = await secondTry.send(() => send<CreatedOrder>(path, creationOf(draft)))
      const { code, message, content } = envelope
      if (code !== 0) {
        void renewShipment(draft)
        return alert(message || '订单提交失败，请重试！')
      }
      changed('order', content?.orderNumber)
      const { orderNumber, isPayUp } = content ?? {}
      const amountPayable = parseFloat(String(content?.amountPayable))
      // It is there, whatever it costs.
      if (!orderNumber || (isPayUp === false && isNaN(amountPayable))) return showOrders(view)
      if (isPayUp === false)
        return (payable.value = toPayable(draft, { ...content, orderNumber, amountPayable }))
      toast('订单提交成功！！！')
      showSuccess(view, { orderNo: orderNumber, money: 0, isUnpaid: refund.isDue.value })
    },
    {
      // Whoever turns back from here finds the contract as it is now, not the goods that he may have ordered.
      reload() {
        closeView('contractCart')
        return secondTry.leaveOpen()
      },
    },
  )

  /** The user has left the pay sheet. */
  function leave(outcome: PayOutcome) {
    const { orderNumber, amountPayable } = payable.value!
    const isUnpaid = outcome === 'onDelivery'
    if (outcome !== 'paid' && !isUnpaid) return showOrders(view)
    showSuccess(view, { orderNo: orderNumber, money: amountPayable, isUnpaid })
  }

  return { submit, payable, leave }
}

/** The shipment as the pay sheet takes it. */
const toPayable = (draft: ShipmentDraft, created: Payable): Payable => ({
  ...created,
  isShipment: true,
  advOrderList: usableReceipts(draft),
  creditMoney: draft.settlement.creditMoney,
  storeCreditMoney: draft.settlement.storeCreditMoney,
  // A contract's goods are paid in full, and never from a franchise store's credit.
  amountPayable1: undefined,
  creditLimitDOList: undefined,
})
