import { checkBalances } from '@/checkout/balance-limits'
import { isInTime } from '@/checkout/delivery/slots'
import { enteredIn } from '@/checkout/order-draft'
import { usableReceipts } from '@/checkout/receipt-choice'
import { useSecondOrder } from '@/checkout/submission/second-try'
import { usePlacing } from '@/checkout/submission/use-placing'
import { totalsOf } from '@/checkout/totals'
import { closeFinished } from '@/core/entry/close-finished'
import type { KnownPrice } from '@/core/money/known-price'
import { useUnsavedForm } from '@/core/entry/unsaved'
import { useAction } from '@/core/server/work'
import type { Payable } from '@/payment/payable'
import { alert, questions, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { showYearTipsAction } from '@/popups/holiday-notice'
import type { ShipmentDraft } from './draft'
import { showOrders, showSuccess } from './end'
import { findProblem } from './problems'
import type { Refund } from './refund'
import { creationOf } from './request'

/**
 * Orders the shipment, once. From then on `payable` stands for what is to be paid. `missing` learns the name of a field
 * that the user has to fill in.
 */
export function useSubmission(
  draft: ShipmentDraft,
  known: KnownPrice,
  refund: Refund,
  missing: (field: string) => void,
) {
  const view = useView()
  const { contractId, contractDetail } = draft.cart
  const orders = useSecondOrder(
    // Some screens open a contract by its number.
    () => `${contractDetail.contractNumber ?? contractId}`,
    () => showOrders(view, { isCertain: false }),
  )
  const { saved } = useUnsavedForm(() => [enteredIn(draft), draft.remark])
  const { place, payable, leave } = usePlacing({
    orders,
    placed() {
      known.settled()
      saved()
    },
    refused: known.renew,
    // Whoever turns back from here finds the contract as it is now, not the goods that he may have ordered.
    unanswered: () => closeFinished(view, ['contractCart']),
    isDueUnlessPaid: true,
    paysNow: () => true,
    showSuccess: (orderNo, money, isUnpaid = refund.isDue.value) =>
      showSuccess(view, { orderNo, money, isUnpaid }),
    showOrders: () => showOrders(view),
  })

  const { run: submit } = useAction(async () => {
    // The tap has left an amount that the shipment has no room for: the user reads that first.
    if (questions.length) return
    if (!(await view.still(known.isCurrent()))) return
    const problem = findProblem(draft)
    if (problem) return tell(problem)
    if (!(await view.still(isInTime(draft)))) return
    if (!(await view.still(checkBalances(draft)))) return
    if (!(await view.still(refund.isAccepted()))) return
    if (!(await view.still(showYearTipsAction(view)))) return
    const request = {
      path: '/app/engineering/order/create',
      fields: creationOf(draft),
      due: totalsOf(draft).payable,
    }
    await place(request, created => toPayable(draft, created))
  })

  async function tell({ text, field, isAlert, tooMuch }: NonNullable<ReturnType<typeof findProblem>>) {
    if (field) missing(field)
    if (!isAlert) return toast(text)
    await alert(text)
    if (tooMuch) draft.amounts[tooMuch] = ''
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
