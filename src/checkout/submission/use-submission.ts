import { materialListChanged } from '@/buying/material-list'
import { minus, roundTo } from '@/core/texts/format'
import type { KnownPrice } from '@/core/money/known-price'
import { settings } from '@/core/app/settings'
import { paysFirmsPrice } from '@/core/rules'
import { useAction } from '@/core/server/work'
import type { Payable } from '@/payment/payable'
import { alert, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { closeView } from '@/platform/views'
import { showYearTipsAction } from '@/popups/holiday-notice'
import { askInput } from '@/popups/input-dialogs'
import { askWhetherToChoose } from '@/popups/persons'
import { checkBalances } from '../balance-limits'
import { isInTime } from '../delivery/slots'
import { buysCoupons, isSelfTake, onlySubmits, type OrderDraft } from '../order-draft'
import { amountsOf, totalsOf } from '../totals'
import { chooseServiceManager, namesServiceManager, serviceManagerTitle } from '../people'
import { projectProblem } from '../project-credit'
import { usableReceipts } from '../receipt-choice'
import { remarkKeeper } from '../remark'
import { uploadVouchers } from '../vouchers'
import { finishCheckout } from './clean-up'
import { findProblem, type Problem } from './problems'
import { creationOf, type Creation } from './request'
import { areOrderedAgain, findSecondOrder, keepOrderedLines, useSecondOrder } from './second-try'
import { showOrders } from './show-orders'
import { usePlacing } from './use-placing'

/**
 * Places the order, once. From then on `payable` stands for what is to be paid. `missing` learns the name of a field that
 * the user has to fill in, and `placed` hears when there is an order.
 */
export function useSubmission(
  draft: OrderDraft,
  known: KnownPrice,
  { missing, placed }: { missing: (field: string) => void; placed: () => void },
) {
  const view = useView()
  const { customerType = '', customerId = '' } = draft.extras
  const orders = useSecondOrder(
    () => `${customerType}${customerId}`,
    () => showOrders(view, { isCertain: false }),
  )
  if (areOrderedAgain()) orders.mayExist()
  const keepRemark = remarkKeeper(draft.extras)

  const { place, payable, leave } = usePlacing({
    orders,
    refused: known.renew,
    // Should there be no order, the next one begins with the same remark. Should there be one, whoever turns back finds
    // the material list without its goods.
    unanswered() {
      keepRemark(draft.remark)
      keepOrderedLines()
      closeView('chooseGift')
      void materialListChanged()
    },
    placed() {
      known.settled()
      placed()
      closeView('chooseGift')
      finishCheckout()
    },
    // A franchise store takes the money when its customer fetches the goods.
    paysNow: () => !onlySubmits() && !isSelfTake(draft),
    showSuccess: (orderNo, money, isUnpaid = onlySubmits()) =>
      view.open({
        view: 'page/order/orderSuccess',
        extrasobj: { orderNo, money, fromView: 'order', resetTitle: isUnpaid ? '提交成功' : undefined },
      }),
    showOrders: () => showOrders(view),
  })

  const { run: submit } = useAction(async ({ withDeposit = false } = {}) => {
    if (!(await view.still(known.isCurrent()))) return
    const problem = findProblem(draft)
    if (problem) return tell(problem)
    const checks = Promise.all([isInTime(draft), findSecondOrder(buysCoupons(draft))])
    const [isPunctual, doubt] = await view.still(checks)
    if (!isPunctual || !(await view.still(checkBalances(draft)))) return
    await orders.mustBeWanted(doubt)
    const deposit = withDeposit ? await askDeposit() : undefined
    if (withDeposit && !deposit) return
    if (!(await isAllowed()) || !(await hasSeller())) return
    const vouchers = draft.subsidy === '参加' ? await view.still(uploadVouchers(draft.vouchers)) : ''
    const creation = { vouchers, deposit }
    const timeout = settings.isLongTimeOut
    const request = { ...creationOf(draft, creation), timeout, due: dueIn(draft, creation) }
    await place(request, created => toPayable(draft, created, creation))
  })

  function tell(problem: Problem) {
    if (problem === 'storeOwes')
      return view.open({ view: 'consultTel', extrasobj: { itemType: 'storePreDeposit' } })
    if (problem.field) missing(problem.field)
    return problem.isAlert ? alert(problem.text) : toast(problem.text)
  }

  const askDeposit = () =>
    askInput(view, 'amount', { for: 'deposit', title: '预付定金', max: roundTo(totalsOf(draft).payable) })

  async function isAllowed() {
    if (isSelfTake(draft)) return true
    const refusal = await view.still(projectProblem(draft))
    if (refusal) await alert(refusal)
    return !refusal && (buysCoupons(draft) || view.still(showYearTipsAction(view)))
  }

  /** Where orders name a service manager, the user can do without him. */
  async function hasSeller() {
    if (!namesServiceManager(draft) || draft.seller?.assistEmpId) return true
    const answer = await view.still(askWhetherToChoose(serviceManagerTitle))
    if (answer === 'yes') await chooseServiceManager(view, draft)
    return answer === 'no'
  }

  return { submit, payable, leave }
}

/** What the user takes to be due once there is an order. Who pays his firm's price sees another amount then. */
const dueIn = (draft: OrderDraft, { deposit }: Creation) =>
  onlySubmits() || paysFirmsPrice() ? undefined : Number(deposit) || totalsOf(draft).payable

/** The order as the pay sheet takes it. The customer is served no longer: all that it must know of him stands here. */
function toPayable(draft: OrderDraft, created: Payable, { deposit }: Creation): Payable {
  const { order, extras, subsidy, receipt } = draft
  const used = amountsOf(draft)
  return {
    ...created,
    customerType: extras.customerType,
    coupons: buysCoupons(draft) ? (deposit ? 'deposit' : 'whole') : undefined,
    isZKZY: order.isZKZY,
    advOrderList: usableReceipts(draft),
    subsidyReceipt: subsidy === '参加' ? receipt?.advOrderNo : undefined,
    creditMoney: minus(order.creditMoney, used.creditLimit),
    storeCreditMoney: minus(order.storeCreditMoney, used.creditFund),
  }
}
