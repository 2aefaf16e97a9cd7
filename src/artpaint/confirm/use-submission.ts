import { shallowRef } from 'vue'
import { uploadVouchers } from '@/checkout/vouchers'
import { forgetPlacedOrderAndCustomer } from '@/checkout/submission/clean-up'
import { useOrderCreationWithoutDuplicates } from '@/checkout/submission/second-try'
import { parseNumber } from '@/core/server/answers'
import { sum, yuan } from '@/core/texts/format'
import { useAmountChangeCheck } from '@/core/money/known-price'
import type { PaymentEnd } from '@/core/money/online-payment'
import {
  askWhetherToPayAgain,
  nothingDueRefusal,
  payWithoutApp,
  payOnce,
  usePaymentAction,
} from '@/core/money/payments'
import { postAllowingRefusal } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { me } from '@/core/user'
import { useUnsavedForm } from '@/core/entry/unsaved'
import { useAction } from '@/core/server/work'
import {
  artStepPaymentKeys,
  withParsedPaymentFields,
  type CreatedOrder,
  type Payable,
  type PayOutcome,
} from '@/payment/payable'
import { alert, askYesOrNo, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { markStoredEffectsAsMaybeOrdered, removeStoredEffects } from '../cart'
import { loadOrderByNumber } from '../order'
import { dueAmounts } from './amounts'
import { openOrdersAndLeave, openSuccessAndLeave } from './end'
import {
  isZeroAmountSettledByCredit,
  canLeavePaymentToOthers,
  needsNoPayment,
  stepPayer,
  payerCode,
} from './payer'
import { confirmMissingSeller } from './people'
import { findStepProblem, type StepProblem } from './problems'
import { paymentRequest, zeroOrRefundFields, type Submission } from './request'
import { loadStepPrices } from './settlement'
import { customerIdOf, paymentEntries, isNewOrder, type PaymentStep } from './step'

/**
 * Submits a payment: the user pays it, leaves it to finance or the boss, or nothing is due.
 * `payable` has a value while the user chooses how to pay. `goToField` gets the name of a field that the user must fill
 * in.
 */
export function useStepSubmission(step: PaymentStep, goToField: (field: string) => void) {
  const view = useView()
  const { extras } = step
  const payable = shallowRef<Payable>()
  const { saved } = useUnsavedForm(() => paymentEntries(step))
  const goToOrders = () => openOrdersAndLeave(view)
  // If a request gets no answer, the order may exist. The app then asks the user before it sends another payment for
  // this order, or another new order for this customer.
  const orders = useOrderCreationWithoutDuplicates(
    () => `art ${isNewOrder(step) ? customerIdOf(extras) : extras.artLacquerNo}`,
    goToOrders,
  )

  const { artLacquerNo, orderType: fwPayType } = extras
  const owed = {
    records: artStepPaymentKeys({ artLacquerNo, fwPayType }),
    /**
     * Throws if the order doesn't accept this payment at present. Returns no amount, because the user decides how much
     * to pay.
     */
    async find() {
      const order = await loadOrderByNumber(artLacquerNo!)
      if (order?.enableFwPayType?.includes(fwPayType) === false) throw nothingDueRefusal()
      return {}
    },
  }

  const knownPrice = useAmountChangeCheck({
    label: '订单金额小计',
    amount: () => yuan(dueAmounts(step).subtotal),
    renew: () => loadStepPrices(step, { anew: true }),
  })

  const { run: submit } = useAction(
    async ({ fromCredit = false } = {}) => {
      if (!(await view.still(knownPrice.isCurrent()))) return
      const problem = findStepProblem(step)
      if (problem) return showProblem(problem)
      if (fromCredit && dueAmounts(step).amount > sum([step.settlement.storeCreditMoney]))
        return alert('支付金额大于信用金余额，请重新输入或更换其他支付方式！')
      if (!fromCredit && !(await confirmMissingSeller(view, step))) return
      const isFree = needsNoPayment(step)
      if (!isFree && !(await confirmProof())) return
      // A second payment would cancel the first, whose money may be on its way.
      if (!(await view.still(askWhetherToPayAgain(owed)))) return
      await orders.mustBeWanted()
      const method = fromCredit ? '' : payerCode(step)
      if (isFree) return settleWithoutPayment({ method })
      const isCredit = fromCredit || isZeroAmountSettledByCredit(step)
      const vouchers = await view.still(uploadVouchers(step.vouchers))
      await createPayment({ method: isCredit ? '' : method, isCredit, vouchers })
    },
    { changes: ['artOrder', artLacquerNo] },
  )

  function showProblem({ text, field, isAlert }: StepProblem) {
    if (field) goToField(field)
    return isAlert ? alert(text) : toast(text)
  }

  /** Checks the proof of a payment outside the app: it needs a date and pictures, or neither. */
  async function confirmProof() {
    const { arrivalDate, vouchers } = step
    if (Boolean(arrivalDate) === vouchers.length > 0) return true
    const [text, field] = arrivalDate ? ['请上传凭证信息', 'vouchers'] : ['请选择到账日期', 'arrivalDate']
    const answer = await view.still(askYesOrNo(text, { title: '提示' }))
    if (answer === 'yes') goToField(field)
    return false
  }

  /** Shows why the server has refused the payment. Then loads the prices again, as they may have changed. */
  const { run: explainRefusal } = useAction(async (reason: string) => {
    await view.still(alert(reason))
    await loadStepPrices(step, { anew: true })
  })

  const { run: createPayment } = useAction(
    async (submission: Submission & { isCredit: boolean }) => {
      const { path, fields } = paymentRequest(step, submission)
      const timeout = settings.longRequestTimeout
      const { envelope } = await orders.create(() =>
        postAllowingRefusal<CreatedOrder>(path, fields, { timeout }),
      )
      const { code, message, content } = withParsedPaymentFields(envelope)
      if (code !== 0) return explainRefusal(message || '订单提交失败，请重试！')
      saved()
      knownPrice.settled()
      if (isNewOrder(step)) {
        // The user's own list of effects stays if the order was made from sample boards.
        if (!extras.proofingOrderInfo) removeStoredEffects()
        forgetPlacedOrderAndCustomer()
      }
      const { orderNumber, isPayUp } = content ?? {}
      // The server has created the order, even if its answer lacks the number.
      if (!orderNumber) return goToOrders()
      if (isPayUp !== false) {
        toast('订单提交成功！！！')
        return finish({ orderNo: orderNumber, money: 0 })
      }
      // For a first payment, the amount on the form counts, not the server's.
      const chosen = step.kind === 'first' ? dueAmounts(step).amount : undefined
      const amountPayable = parseNumber(content?.amountPayable) ?? chosen
      if (amountPayable === undefined) return goToOrders()
      if (!isNewOrder(step) && amountPayable <= 0) return settleWithoutPayment(submission)
      const created = { ...content, orderNumber, amountPayable, artLacquerNo, fwPayType }
      if (submission.isCredit) return payFromCredit(created)
      if (stepPayer(step) !== 'user' && canLeavePaymentToOthers()) {
        toast('订单提交成功！！！')
        return finish({ orderNo: orderNumber, money: 0, userPaysNothing: true })
      }
      payable.value = {
        ...created,
        amountPayable: chosen ?? amountPayable,
        customerType: extras.customerType,
      }
    },
    {
      unanswered: () =>
        step.kind === 'deposit' && !extras.proofingOrderInfo && markStoredEffectsAsMaybeOrdered(),
    },
  )

  const { run: settleWithoutPayment } = useAction(async (submission: Submission) => {
    if (step.vouchers.length || step.arrivalDate)
      await alert('付款金额等于0或者退款时，不提交打款日期和凭证信息！', { title: '请知晓' })
    const settled = orders.create(() =>
      postAllowingRefusal('/app/order/payTailOrder/returnMoney', zeroOrRefundFields(step, submission)),
    )
    const { code, message } = (await view.still(settled)).envelope
    if (code !== 0) return explainRefusal(message || '提交失败，请重试！')
    toast('订单提交成功！')
    finish({ orderNo: extras.depositOrderNo ?? '', money: 0, userPaysNothing: true })
  })

  /**
   * Pays with the decoration firm's credit. If this fails for a new order, the user can pay it from the list
   * of orders: submitting the form again would create a second order.
   */
  const payFromCredit = (created: Payable) =>
    payNow(async () => {
      const { orderNumber, amountPayable: amount } = created
      const fields = { ...me(), payType: 'STORE_CREDIT_MONEY', orderNumber }
      const order = { records: [`order ${orderNumber}`, ...artStepPaymentKeys(created)], due: amount }
      let end: PaymentEnd = 'unpaid'
      try {
        const by = { way: fields.payType, label: '信用金' }
        end = await payOnce(order, { amount, by }, () => payWithoutApp('/app/order/handle/payCredit', fields))
      } finally {
        if (end === 'paid') leave(end, created)
        if (end === 'unpaid' && isNewOrder(step)) goToOrders()
      }
      return end
    })
  const payNow = usePaymentAction(end => end === 'unanswered' && goToOrders(), { changes: 'order' })

  /** Continues after the payment has ended, or after the user has closed the sheet for it. */
  function leave(outcome: PayOutcome, { orderNumber, amountPayable } = payable.value!) {
    if (outcome === 'paid' || outcome === 'onDelivery')
      finish({ orderNo: orderNumber, money: amountPayable, paysOnDelivery: outcome === 'onDelivery' })
    else if (outcome === 'unanswered' || isNewOrder(step)) goToOrders()
    else payable.value = undefined
  }

  function finish(success: Parameters<typeof openSuccessAndLeave>[2]) {
    if (!isNewOrder(step)) forgetPlacedOrderAndCustomer()
    openSuccessAndLeave(view, extras, success)
  }

  return { submit, payable, leave }
}
