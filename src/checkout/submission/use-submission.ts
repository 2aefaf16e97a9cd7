import { shallowRef } from 'vue'
import { materialListChanged } from '@/buying/material-list'
import { changed } from '@/core/changes'
import { minus } from '@/core/format'
import { send } from '@/core/request'
import { askWhetherToChoose } from '@/core/rules'
import { settings } from '@/core/settings'
import { useAction } from '@/core/work'
import type { CreatedOrder, Payable, PayOutcome } from '@/payment/payable'
import { alert, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { closeView } from '@/platform/views'
import { showYearTipsAction } from '@/popups/holiday-notice'
import { askInput } from '@/popups/input-dialogs'
import { checkBalances } from '../balance-limits'
import { isInTime } from '../delivery/slots'
import { buysCoupons, isSelfTake, onlySubmits, type OrderDraft } from '../order-draft'
import { amountsOf, totalsOf } from '../totals'
import { chooseServiceManager, namesServiceManager, serviceManagerTitle } from '../people'
import { projectProblem } from '../project-credit'
import { usableReceipts } from '../receipt-choice'
import { keepRemark } from '../remark'
import { uploadVouchers } from '../vouchers'
import { finishCheckout } from './clean-up'
import { findProblem, type Problem } from './problems'
import { creationOf, type Creation } from './request'
import { areOrderedAgain, keepOrderedLines, useSecondOrder } from './second-try'
import { showOrders } from './show-orders'

/**
 * Places the order, once. From then on `payable` stands for what is to be paid. `missing` learns the name of a field that
 * the user has to fill in, `refused` hears when the server takes no order like this.
 */
export function useSubmission(draft: OrderDraft, missing: (field: string) => void, refused: () => void) {
  const view = useView()
  const payable = shallowRef<Payable>()
  const { customerType = '', customerId = '' } = draft.extras
  const secondTry = useSecondOrder(
    () => `${customerType}${customerId}`,
    () => showOrders(view, { isCertain: false }),
  )
  if (areOrderedAgain()) secondTry.mayExist()

  const { run: submit } = useAction(async ({ withDeposit = false } = {}) => {
    const problem = findProblem(draft)
    if (problem) return tell(problem)
    if (!(await view.still(isInTime(draft)))) return
    if (!(await view.still(checkBalances(draft)))) return
    if (!(await view.still(secondTry.isWanted()))) return
    const deposit = withDeposit ? await askDeposit() : undefined
    if (withDeposit && !deposit) return
    if (!(await isAllowed()) || !(await hasSeller())) return
    const vouchers = draft.subsidy === '参加' ? await view.still(uploadVouchers(draft.vouchers)) : ''
    await create({ vouchers, deposit })
  })

  function tell(problem: Problem) {
    if (problem === 'storeOwes')
      return view.open({ view: 'consultTel', extrasobj: { itemType: 'storePreDeposit' } })
    if (problem.field) missing(problem.field)
    return problem.isAlert ? alert(problem.text) : toast(problem.text)
  }

  const askDeposit = () =>
    askInput(view, 'amount', { for: 'deposit', title: '预付定金', max: totalsOf(draft).payable })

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

  const { run: create } = useAction(
    async (creation: Creation) => {
      view.mustBeOpen()
      const { path, fields } = creationOf(draft, creation)
      const timeout = settings.isLongTimeOut
      const { envelope } = await secondTry.send(() => send<CreatedOrder>(path, fields, { timeout }))
      const { code, message, content } = envelope
      if (code !== 0) {
        refused()
        return alert(message || '订单提交失败，请重试！')
      }
      finishCheckout()
      changed('order', content?.orderNumber)
      const { orderNumber, isPayUp } = content ?? {}
      const amountPayable = parseFloat(String(content?.amountPayable))
      // It is there, whatever it costs.
      if (!orderNumber || (isPayUp === false && isNaN(amountPayable))) return showOrders(view)
      if (isPayUp === false && !onlySubmits())
        return (payable.value = toPayable(draft, { ...content, orderNumber, amountPayable }, creation))
      toast('订单提交成功！！！')
      showSuccess(orderNumber, 0, onlySubmits())
    },
    {
      // Should there be no order, the next one begins with the same remark. Should there be one, whoever turns back finds
      // the material list without its goods.
      reload() {
        keepRemark(draft)
        keepOrderedLines()
        closeView('chooseGift')
        void materialListChanged()
        secondTry.leaveOpen()
      },
    },
  )

  const showSuccess = (orderNo: string, money: number, isUnpaid: boolean) =>
    view.open({
      view: 'page/order/orderSuccess',
      extrasobj: { orderNo, money, fromView: 'order', resetTitle: isUnpaid ? '提交成功' : undefined },
    })

  /** The user has left the pay sheet. */
  function leave(outcome: PayOutcome) {
    const { orderNumber, amountPayable } = payable.value!
    if (outcome === 'paid' || outcome === 'onDelivery')
      showSuccess(orderNumber, amountPayable, outcome === 'onDelivery')
    else showOrders(view)
  }

  return { submit, payable, leave }
}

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
