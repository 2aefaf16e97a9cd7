/*
 * Finds the reason why a payment can't be submitted yet, as a message and often the field to
 * correct. The checks run in a fixed order and the first problem ends the search, so the user sees
 * one at a time. Checks of amounts take their limits from `dueAmounts`, and checks that don't fit
 * the kind of payment return undefined. Nothing here changes the step.
 */
import { tooLongTextProblem } from '@/checkout/submission/problems'
import { isAmount, sum, yuan, amountWithoutCommas } from '@/core/texts/format'
import { asksForArtOrderReferrer, needsSalesNoteNumber } from '@/core/rules'
import { dueAmounts } from './amounts'
import { designerRebateProblem } from './people'
import { isNewOrder, type PaymentStep } from './step'

/** The reason why a payment can't be submitted. `field` is the name of the field that the user must correct. */
export interface StepProblem {
  text: string
  field?: string
  isAlert?: boolean
}

/**
 * Coupons come first because the limits behind the later amount checks may still change. An empty
 * `coupons.asked` stops the search too, as when the user removes the last coupon.
 */
export const findStepProblem = (step: PaymentStep): StepProblem | undefined =>
  runningCouponCalculationProblem(step) ??
  firstPaymentProblem(step) ??
  siteProblem(step) ??
  cashRebateProblem(step) ??
  salesNumberProblem(step) ??
  agreementProblem(step) ??
  designerRebateProblem(step) ??
  referrerProblem(step) ??
  remarkProblem(step)

/** Stops the user while the server calculates coupons: the amount due is still unknown. */
const runningCouponCalculationProblem = ({ coupons }: PaymentStep): StepProblem | undefined =>
  coupons.asked && { text: '正在计算优惠券，请稍候！' }

function firstPaymentProblem(step: PaymentStep): StepProblem | undefined {
  if (step.kind !== 'first') return undefined
  // Without `most` the limit is 0 here, whereas `depositProblem` then sets no upper limit.
  const { least, most = 0, canChooseAmount } = dueAmounts(step)
  const paid = sum([step.payment])
  const tell = (text: string) => ({ text, field: 'payment' })
  if (!canChooseAmount) return undefined
  if (!isAmount(step.payment, { min: 0 })) return tell('请输入付款金额!')
  if (paid < least) return tell(`付款金额不能小于${yuan(least, amountWithoutCommas)},请重新输入!`)
  return paid > most ? tell(`付款金额不能大于${yuan(most, amountWithoutCommas)},请重新输入!`) : undefined
}

function siteProblem(step: PaymentStep): StepProblem | undefined {
  if (!isNewOrder(step)) return undefined
  if (!step.site?.person) return { text: '还未选择施工地址哦！', field: 'site' }
  // A typed "0" isn't empty, so it goes on to the limits.
  return step.deposit ? depositProblem(step) : { text: '请输入支付定金!', field: 'deposit' }
}

export function depositProblem(step: PaymentStep): StepProblem | undefined {
  const { least, most } = dueAmounts(step)
  const deposit = sum([step.deposit])
  const tell = (text: string) => ({ text, field: 'deposit' })
  if (deposit < least) return tell(`定金金额必须大于或等于${amountWithoutCommas(least)}元`)
  // Both limits are allowed: with 500 and 2000, 499 is refused and 2000 passes.
  return most && deposit > most ? tell(`定金金额必须小于或等于${amountWithoutCommas(most)}元`) : undefined
}

/** The rebate can't be more than the amount due, as no rebate is paid out. */
function cashRebateProblem(step: PaymentStep): StepProblem | undefined {
  const rebate = sum([step.cashRebate])
  const { amount, subtotal, canChooseAmount, waitsForTail } = dueAmounts(step)
  const tell = (text: string) => ({ text, field: 'cashRebate', isAlert: true })
  if (step.cashRebate && !isAmount(step.cashRebate, { min: 0 })) return tell('请输入正确的现金返利金额！')
  if (!rebate) return undefined
  if (rebate > sum([step.settlement.maxSubvention])) return tell('不能大于当前项的最大额度')
  const isWaiting = canChooseAmount && !step.payment
  // For a tail payment, or while the amount is still to be typed, the rebate is compared with
  // `subtotal`: for 250, a rebate of 250 passes and 251 is refused.
  const isTooMuch = step.kind === 'tail' || isWaiting ? rebate > subtotal : amount < 0 || waitsForTail
  return isTooMuch ? tell('您输入的金额大于应付金额哦') : undefined
}

function salesNumberProblem({ settlement, salesNumber }: PaymentStep): StepProblem | undefined {
  // Needs at least one character, only Latin letters and digits: "A12" passes, "A-12" doesn't.
  const isMissing = settlement.isShowNumber && needsSalesNoteNumber() && !/^[a-z\d]+$/i.test(salesNumber)
  return isMissing ? { text: '请填写正确的纸质销货单号', field: 'salesNumber' } : undefined
}

export const remarkProblem = ({ remark }: PaymentStep): StepProblem | undefined =>
  tooLongTextProblem('备注', remark, 120, 'remark')

const agreementProblem = ({ isAgreed }: PaymentStep): StepProblem | undefined =>
  isAgreed ? undefined : { text: '请阅读，并同意《服务单下单协议》' }

/**
 * `paymentRequest` uses the same condition and sends both fields empty when it is false.
 */
export const hasReferrerFields = (step: PaymentStep) => asksForArtOrderReferrer() && isNewOrder(step)

function referrerProblem(step: PaymentStep): StepProblem | undefined {
  const { recommender, recommenderPhone } = step
  // Name and phone are optional, but only together.
  if (!hasReferrerFields(step) || Boolean(recommender) === Boolean(recommenderPhone)) return undefined
  return recommender
    ? { text: '请输入推荐人电话', field: 'recommenderPhone' }
    : { text: '请输入推荐人姓名', field: 'recommender' }
}
