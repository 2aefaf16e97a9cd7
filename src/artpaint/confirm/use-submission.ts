import { shallowRef } from 'vue'
import { uploadVouchers } from '@/checkout/vouchers'
import { forgetOrdering } from '@/checkout/submission/clean-up'
import { useSecondOrder } from '@/checkout/submission/second-try'
import { numberIn } from '@/core/server/answers'
import { sum, yuan } from '@/core/texts/format'
import { useKnownPrice } from '@/core/money/known-price'
import type { PaymentEnd } from '@/core/money/online-payment'
import { mayPay, nothingDue, payAtOnce, payOnce, usePayment } from '@/core/money/payments'
import { send } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { me } from '@/core/user'
import { useUnsavedForm } from '@/core/entry/unsaved'
import { useAction } from '@/core/server/work'
import { artStepsOf, readPayable, type CreatedOrder, type Payable, type PayOutcome } from '@/payment/payable'
import { alert, confirm, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { doubtEffects, forgetEffects } from '../cart'
import { loadOrderByNumber } from '../order'
import { dueOf } from './amounts'
import { showOrders, showSuccess } from './end'
import { isCreditForNothing, leavesPayments, needsNoPayment, payerOf, paymentMethod } from './payer'
import { hasSeller } from './people'
import { findProblem, type Problem } from './problems'
import { creationOf, refundOf, type Submission } from './request'
import { settle } from './settlement'
import { customerIdOf, enteredIn, isNew, type Step } from './step'

/**
 * Submits the step, once: it is paid, left to others, or settled without a payment. While `payable` is there the user
 * chooses how he pays. `missing` learns the name of a field that he has to fill in.
 */
export function useSubmission(step: Step, missing: (field: string) => void) {
  const view = useView()
  const { extras } = step
  const payable = shallowRef<Payable>()
  const { saved } = useUnsavedForm(() => enteredIn(step))
  const goToOrders = () => showOrders(view)
  // Other orders of the same customer don't stand in the way.
  const orders = useSecondOrder(
    () => `art ${isNew(step) ? customerIdOf(extras) : extras.artLacquerNo}`,
    goToOrders,
  )

  const { artLacquerNo, orderType: fwPayType } = extras
  const owed = {
    records: artStepsOf({ artLacquerNo, fwPayType }),
    /** How much of it is paid now is up to the user, as long as the order takes the step's payment. */
    async find() {
      const order = await loadOrderByNumber(artLacquerNo!)
      if (order?.enableFwPayType?.includes(fwPayType) === false) throw nothingDue()
      return {}
    },
  }

  const known = useKnownPrice({
    label: '订单金额小计',
    amount: () => yuan(dueOf(step).subtotal),
    renew: () => settle(step, { anew: true }),
  })

  const { run: submit } = useAction(
    async ({ fromCredit = false } = {}) => {
      if (!(await view.still(known.isCurrent()))) return
      const problem = findProblem(step)
      if (problem) return tell(problem)
      if (fromCredit && dueOf(step).amount > sum([step.settlement.storeCreditMoney]))
        return alert('支付金额大于信用金余额，请重新输入或更换其他支付方式！')
      if (!fromCredit && !(await hasSeller(view, step))) return
      const isFree = needsNoPayment(step)
      if (!isFree && !(await hasProof())) return
      // The next try would cancel the one whose money is on its way.
      if (!(await view.still(mayPay(owed)))) return
      await orders.mustBeWanted()
      const method = fromCredit ? '' : paymentMethod(step)
      if (isFree) return settleWithoutPayment({ method })
      const isCredit = fromCredit || isCreditForNothing(step)
      const vouchers = await view.still(uploadVouchers(step.vouchers))
      await create({ method: isCredit ? '' : method, isCredit, vouchers })
    },
    { changes: ['artOrder', artLacquerNo] },
  )

  function tell({ text, field, isAlert }: Problem) {
    if (field) missing(field)
    return isAlert ? alert(text) : toast(text)
  }

  /** Money that arrived outside the app has a date and pictures, or neither. */
  async function hasProof() {
    const { arrivalDate, vouchers } = step
    if (Boolean(arrivalDate) === vouchers.length > 0) return true
    const [text, field] = arrivalDate ? ['请上传凭证信息', 'vouchers'] : ['请选择到账日期', 'arrivalDate']
    const answer = await view.still(confirm(text, { title: '提示' }))
    if (answer === 'yes') missing(field)
    return false
  }

  /** The user reads why the step was refused: the order may cost something else by now. */
  const { run: settleAnew } = useAction(async (reason: string) => {
    await view.still(alert(reason))
    await settle(step, { anew: true })
  })

  const { run: create } = useAction(
    async (submission: Submission & { isCredit: boolean }) => {
      const { path, fields } = creationOf(step, submission)
      const timeout = settings.isLongTimeOut
      const { envelope } = await orders.create(() => send<CreatedOrder>(path, fields, { timeout }))
      const { code, message, content } = readPayable(envelope)
      if (code !== 0) return settleAnew(message || '订单提交失败，请重试！')
      saved()
      known.settled()
      if (isNew(step)) {
        // One made from sample boards leaves the user's own budget alone.
        if (!extras.proofingOrderInfo) forgetEffects()
        forgetOrdering()
      }
      const { orderNumber, isPayUp } = content ?? {}
      // It is there, whatever else the answer says.
      if (!orderNumber) return goToOrders()
      if (isPayUp !== false) {
        toast('订单提交成功！！！')
        return finish({ orderNo: orderNumber, money: 0 })
      }
      // How much is paid at first, the user has chosen.
      const chosen = step.kind === 'first' ? dueOf(step).amount : undefined
      const amountPayable = numberIn(content?.amountPayable) ?? chosen
      if (amountPayable === undefined) return goToOrders()
      if (!isNew(step) && amountPayable <= 0) return settleWithoutPayment(submission)
      const created = { ...content, orderNumber, amountPayable, artLacquerNo, fwPayType }
      if (submission.isCredit) return payFromCredit(created)
      if (payerOf(step) !== 'user' && leavesPayments()) {
        toast('订单提交成功！！！')
        return finish({ orderNo: orderNumber, money: 0, isLeft: true })
      }
      payable.value = {
        ...created,
        amountPayable: chosen ?? amountPayable,
        customerType: extras.customerType,
      }
    },
    {
      unanswered: () => step.kind === 'deposit' && !extras.proofingOrderInfo && doubtEffects(),
    },
  )

  const { run: settleWithoutPayment } = useAction(async (submission: Submission) => {
    if (step.vouchers.length || step.arrivalDate)
      await alert('付款金额等于0或者退款时，不提交打款日期和凭证信息！', { title: '请知晓' })
    const settled = orders.create(() =>
      send('/app/order/payTailOrder/returnMoney', refundOf(step, submission)),
    )
    const { code, message } = (await view.still(settled)).envelope
    if (code !== 0) return settleAnew(message || '提交失败，请重试！')
    toast('订单提交成功！')
    finish({ orderNo: extras.depositOrderNo ?? '', money: 0, isLeft: true })
  })

  /** A new order that the firm's credit has not paid can be paid later in another way: here it would be placed anew. */
  const payFromCredit = (created: Payable) =>
    payNow(async () => {
      const { orderNumber, amountPayable: amount } = created
      const fields = { ...me(), payType: 'STORE_CREDIT_MONEY', orderNumber }
      const order = { records: [`order ${orderNumber}`, ...artStepsOf(created)], due: amount }
      let end: PaymentEnd = 'unpaid'
      try {
        const by = { way: fields.payType, label: '信用金' }
        end = await payOnce(order, { amount, by }, () => payAtOnce('/app/order/handle/payCredit', fields))
      } finally {
        if (end === 'paid') leave(end, created)
        if (end === 'unpaid' && isNew(step)) goToOrders()
      }
      return end
    })
  const payNow = usePayment(end => end === 'unanswered' && goToOrders(), { changes: 'order' })

  /** The payment has ended, or the user has left it. */
  function leave(outcome: PayOutcome, { orderNumber, amountPayable } = payable.value!) {
    if (outcome === 'paid' || outcome === 'onDelivery')
      finish({ orderNo: orderNumber, money: amountPayable, isUnpaid: outcome === 'onDelivery' })
    else if (outcome === 'unanswered' || isNew(step)) goToOrders()
    else payable.value = undefined
  }

  function finish(success: Parameters<typeof showSuccess>[2]) {
    if (!isNew(step)) forgetOrdering()
    showSuccess(view, extras, success)
  }

  return { submit, payable, leave }
}
