import { checkAndClearTypedAmounts } from '@/checkout/balance-limits'
import { checkDeliveryTime } from '@/checkout/delivery/slots'
import { checkoutEntries } from '@/checkout/order-draft'
import { usableReceipts } from '@/checkout/receipt-choice'
import { useOrderCreationWithoutDuplicates } from '@/checkout/submission/second-try'
import { useOrderSending } from '@/checkout/submission/use-placing'
import { checkoutTotals } from '@/checkout/totals'
import { closeScreensOfFinishedTask } from '@/core/entry/close-finished'
import type { AmountChangeCheck } from '@/core/money/known-price'
import { useUnsavedForm } from '@/core/entry/unsaved'
import { useAction } from '@/core/server/work'
import type { Payable } from '@/payment/payable'
import { alert, questions, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { confirmHolidayNotice } from '@/popups/holiday-notice'
import type { ShipmentDraft } from './draft'
import { showOrdersAfterShipment, showShipmentSuccess } from './end'
import { findShipmentDraftProblem } from './problems'
import type { ShipmentRefund } from './refund'
import { shipmentRequestFields } from './request'

/**
 * Orders the shipment, and asks the user before it could be ordered twice. After that, `payable` holds the order that
 * is to be paid. `goToMissing` gets the name of a field that the user has to fill in.
 */
export function useShipmentSubmission(
  draft: ShipmentDraft,
  currentPrice: AmountChangeCheck,
  refund: ShipmentRefund,
  goToMissing: (field: string) => void,
) {
  const view = useView()
  const { contractId, contractDetail } = draft.cart
  const orders = useOrderCreationWithoutDuplicates(
    // Returns the number of the contract, so that the app recognises a second order for it. `contractId` isn't always
    // the same: some screens pass on the id, others the number.
    () => `${contractDetail.contractNumber ?? contractId}`,
    () => showOrdersAfterShipment(view, { isCertain: false }),
  )
  const { saved } = useUnsavedForm(() => [checkoutEntries(draft), draft.remark])
  const { place, payable, leave } = useOrderSending({
    orders,
    placed() {
      currentPrice.settled()
      saved()
    },
    refused: currentPrice.renew,
    // The server may have ordered the shipment without answering. Closes the cart, so that the user goes back to the
    // contract and sees its present state.
    unanswered: () => closeScreensOfFinishedTask(view, ['contractCart']),
    isDueUnlessPaid: true,
    paysNow: () => true,
    showSuccess: (orderNo, money, isUnpaid = refund.isDue.value) =>
      showShipmentSuccess(view, { orderNo, money, isUnpaid }),
    showOrders: () => showOrdersAfterShipment(view),
  })

  const { run: submit } = useAction(async () => {
    // The tap has also ended the typing of an amount. If this amount was too high, a message about it is open: the user
    // must read it first.
    if (questions.length) return
    if (!(await view.still(currentPrice.isCurrent()))) return
    const problem = findShipmentDraftProblem(draft)
    if (problem) return tell(problem)
    if (!(await view.still(checkDeliveryTime(draft)))) return
    if (!(await view.still(checkAndClearTypedAmounts(draft)))) return
    if (!(await view.still(refund.askWhetherToOrder()))) return
    if (!(await view.still(confirmHolidayNotice(view)))) return
    const request = {
      path: '/app/engineering/order/create',
      fields: shipmentRequestFields(draft),
      due: checkoutTotals(draft).payable,
    }
    await place(request, created => toPayable(draft, created))
  })

  async function tell({
    text,
    field,
    isAlert,
    tooMuch,
  }: NonNullable<ReturnType<typeof findShipmentDraftProblem>>) {
    if (field) goToMissing(field)
    if (!isAlert) return toast(text)
    await alert(text)
    if (tooMuch) draft.amounts[tooMuch] = ''
  }

  return { submit, payable, leave }
}

const toPayable = (draft: ShipmentDraft, created: Payable): Payable => ({
  ...created,
  isShipment: true,
  advOrderList: usableReceipts(draft),
  creditMoney: draft.settlement.creditMoney,
  storeCreditMoney: draft.settlement.storeCreditMoney,
  // A shipment under a contract has no special price for some users (`amountPayable1`), and can't be paid from the
  // credit of a franchise store (`creditLimitDOList`).
  amountPayable1: undefined,
  creditLimitDOList: undefined,
})
