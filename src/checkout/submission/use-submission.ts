import { tellMaterialListChange } from '@/buying/material-list'
import { minus, roundTo } from '@/core/texts/format'
import type { AmountChangeCheck } from '@/core/money/known-price'
import { settings } from '@/core/app/settings'
import { canHaveOwnPrice } from '@/core/rules'
import { useAction } from '@/core/server/work'
import type { Payable } from '@/payment/payable'
import { alert, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { closeView } from '@/platform/views'
import { confirmHolidayNotice } from '@/popups/holiday-notice'
import { askInput } from '@/popups/input-dialogs'
import { askWhetherToChooseBeforeSubmitting } from '@/popups/persons'
import { checkAndClearTypedAmounts } from '../balance-limits'
import { checkDeliveryTime } from '../delivery/slots'
import {
  isProductCouponOrder,
  isFranchisePickup,
  mayOrderButNotPay,
  type CheckoutDraft,
} from '../order-draft'
import { typedAmounts, checkoutTotals } from '../totals'
import { chooseServiceManager, asksForServiceManager, serviceManagerTitle } from '../people'
import { loadCreditProblem } from '../project-credit'
import { usableReceipts } from '../receipt-choice'
import { remarkSaver } from '../remark'
import { uploadVouchers } from '../vouchers'
import { cleanUpAfterOrder } from './clean-up'
import { findOrderProblem, type OrderProblem } from './problems'
import { orderCreationRequest, type CreationInput } from './request'
import {
  hasLinesOfUnansweredOrder,
  findRepeatedOrderWarning,
  rememberLinesOfUnansweredOrder,
  useOrderCreationWithoutDuplicates,
} from './second-try'
import { openOrderList } from './show-orders'
import { useOrderSending } from './use-placing'

/**
 * Checks the order and places it, at most once. Then `payable` is the order to pay.
 * Calls `missing` with the name of a field that the user has to fill in, and `placed` once the order exists.
 */
export function useCheckoutSubmission(
  draft: CheckoutDraft,
  known: AmountChangeCheck,
  { missing, placed }: { missing: (field: string) => void; placed: () => void },
) {
  const view = useView()
  const { customerType = '', customerId = '' } = draft.extras
  const orders = useOrderCreationWithoutDuplicates(
    () => `${customerType}${customerId}`,
    () => openOrderList(view, { isCertain: false }),
  )
  if (hasLinesOfUnansweredOrder()) orders.noteUnanswered()
  const keepRemark = remarkSaver(draft.extras)

  const { place, payable, leave } = useOrderSending({
    orders,
    refused: known.renew,
    // Prepares for both cases, because the order may exist. If it doesn't exist, the next try begins with the same
    // remark. If it exists, the ordered goods must disappear from the material list.
    unanswered() {
      keepRemark(draft.remark)
      rememberLinesOfUnansweredOrder()
      closeView('chooseGift')
      void tellMaterialListChange()
    },
    placed() {
      known.settled()
      placed()
      closeView('chooseGift')
      cleanUpAfterOrder()
    },
    // A franchise store takes the money when the customer collects the goods.
    paysNow: () => !mayOrderButNotPay() && !isFranchisePickup(draft),
    showSuccess: (orderNo, money, isUnpaid = mayOrderButNotPay()) =>
      view.open({
        view: 'page/order/orderSuccess',
        extrasobj: { orderNo, money, fromView: 'order', resetTitle: isUnpaid ? '提交成功' : undefined },
      }),
    showOrders: () => openOrderList(view),
  })

  const { run: submit } = useAction(async ({ withDeposit = false } = {}) => {
    if (!(await view.still(known.isCurrent()))) return
    const problem = findOrderProblem(draft)
    if (problem) return tell(problem)
    const checks = Promise.all([
      checkDeliveryTime(draft),
      findRepeatedOrderWarning(isProductCouponOrder(draft)),
    ])
    const [isPunctual, doubt] = await view.still(checks)
    if (!isPunctual || !(await view.still(checkAndClearTypedAmounts(draft)))) return
    await orders.mustBeWanted(doubt)
    const deposit = withDeposit ? await askDeposit() : undefined
    if (withDeposit && !deposit) return
    if (!(await isAllowed()) || !(await checkServiceManager())) return
    const vouchers = draft.subsidy === '参加' ? await view.still(uploadVouchers(draft.vouchers)) : ''
    const creation = { vouchers, deposit }
    const timeout = settings.longRequestTimeout
    const request = { ...orderCreationRequest(draft, creation), timeout, due: expectedDue(draft, creation) }
    await place(request, created => toPayable(draft, created, creation))
  })

  function tell(problem: OrderProblem) {
    if (problem === 'storeOwes')
      return view.open({ view: 'consultTel', extrasobj: { itemType: 'storePreDeposit' } })
    if (problem.field) missing(problem.field)
    return problem.isAlert ? alert(problem.text) : toast(problem.text)
  }

  const askDeposit = () =>
    askInput(view, 'amount', {
      for: 'deposit',
      title: '预付定金',
      max: roundTo(checkoutTotals(draft).payable),
    })

  async function isAllowed() {
    if (isFranchisePickup(draft)) return true
    const refusal = await view.still(loadCreditProblem(draft))
    if (refusal) await alert(refusal)
    return !refusal && (isProductCouponOrder(draft) || view.still(confirmHolidayNotice(view)))
  }

  /**
   * Returns whether the order has a service manager, or the user wants none. If nobody is chosen, offers the
   * choice.
   */
  async function checkServiceManager() {
    if (!asksForServiceManager(draft) || draft.seller?.assistEmpId) return true
    const answer = await view.still(askWhetherToChooseBeforeSubmitting(serviceManagerTitle))
    if (answer === 'yes') await chooseServiceManager(view, draft)
    return answer === 'no'
  }

  return { submit, payable, leave }
}

/**
 * Returns the amount that the user expects to pay. Returns nothing if the user doesn't pay, or can have a price of
 * their own: the server then names another amount.
 */
const expectedDue = (draft: CheckoutDraft, { deposit }: CreationInput) =>
  mayOrderButNotPay() || canHaveOwnPrice() ? undefined : Number(deposit) || checkoutTotals(draft).payable

/**
 * Returns the order for the pay sheet, with all data of the customer that the sheet needs: staff stop serving
 * the customer once the order exists.
 */
function toPayable(draft: CheckoutDraft, created: Payable, { deposit }: CreationInput): Payable {
  const { order, extras, subsidy, receipt } = draft
  const used = typedAmounts(draft)
  return {
    ...created,
    customerType: extras.customerType,
    coupons: isProductCouponOrder(draft) ? (deposit ? 'deposit' : 'whole') : undefined,
    isZKZY: order.isZKZY,
    advOrderList: usableReceipts(draft),
    subsidyReceipt: subsidy === '参加' ? receipt?.advOrderNo : undefined,
    creditMoney: minus(order.creditMoney, used.creditLimit),
    storeCreditMoney: minus(order.storeCreditMoney, used.creditFund),
  }
}
