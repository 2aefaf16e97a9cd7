import { money } from '@/buying/lines'
import { lengthProblem } from '@/checkout/submission/problems'
import { isAmount, sum, yuan } from '@/core/texts/format'
import { asksForReferrer, needsSalesNumber } from '@/core/rules'
import { dueOf } from './amounts'
import { rebateProblem } from './people'
import { isNew, type Step } from './step'

/** What speaks against submitting a step. `field` is the name of what the user has to fill in. */
export interface Problem {
  text: string
  field?: string
  isAlert?: boolean
}

/** The first problem, in the order in which the user can solve them. */
export const findProblem = (step: Step): Problem | undefined =>
  couponProblem(step) ??
  paymentProblem(step) ??
  siteProblem(step) ??
  cashRebateProblem(step) ??
  salesNumberProblem(step) ??
  agreementProblem(step) ??
  rebateProblem(step) ??
  referrerProblem(step) ??
  remarkProblem(step)

/** What is due is not known before that. */
const couponProblem = ({ coupons }: Step): Problem | undefined =>
  coupons.asked && { text: '正在计算优惠券，请稍候！' }

/** The first payment, where the user decides how much it is. */
function paymentProblem(step: Step): Problem | undefined {
  if (step.kind !== 'first') return undefined
  const { least, most = 0, isOpen } = dueOf(step)
  const paid = sum([step.payment])
  const tell = (text: string) => ({ text, field: 'payment' })
  if (!isOpen) return undefined
  if (!isAmount(step.payment, { min: 0 })) return tell('请输入付款金额!')
  if (paid < least) return tell(`付款金额不能小于${yuan(least, money)},请重新输入!`)
  return paid > most ? tell(`付款金额不能大于${yuan(most, money)},请重新输入!`) : undefined
}

function siteProblem(step: Step): Problem | undefined {
  if (!isNew(step)) return undefined
  if (!step.site?.person) return { text: '还未选择施工地址哦！', field: 'site' }
  return step.deposit ? depositProblem(step) : { text: '请输入支付定金!', field: 'deposit' }
}

export function depositProblem(step: Step): Problem | undefined {
  const { least, most } = dueOf(step)
  const deposit = sum([step.deposit])
  const tell = (text: string) => ({ text, field: 'deposit' })
  if (deposit < least) return tell(`定金金额必须大于或等于${money(least)}元`)
  return most && deposit > most ? tell(`定金金额必须小于或等于${money(most)}元`) : undefined
}

/** A firm's rebate pays at most what is due: nothing of it is paid out. */
function cashRebateProblem(step: Step): Problem | undefined {
  const rebate = sum([step.cashRebate])
  const { amount, subtotal, isOpen, waitsForTail } = dueOf(step)
  const tell = (text: string) => ({ text, field: 'cashRebate', isAlert: true })
  if (step.cashRebate && !isAmount(step.cashRebate, { min: 0 })) return tell('请输入正确的现金返利金额！')
  if (!rebate) return undefined
  if (rebate > sum([step.settlement.maxSubvention])) return tell('不能大于当前项的最大额度')
  const isWaiting = isOpen && !step.payment
  const isTooMuch = step.kind === 'tail' || isWaiting ? rebate > subtotal : amount < 0 || waitsForTail
  return isTooMuch ? tell('您输入的金额大于应付金额哦') : undefined
}

/** The number of the paper sales note. */
function salesNumberProblem({ settlement, salesNumber }: Step): Problem | undefined {
  const isMissing = settlement.isShowNumber && needsSalesNumber() && !/^[a-z\d]+$/i.test(salesNumber)
  return isMissing ? { text: '请填写正确的纸质销货单号', field: 'salesNumber' } : undefined
}

export const remarkProblem = ({ remark }: Step): Problem | undefined =>
  lengthProblem('备注', remark, 120, 'remark')

const agreementProblem = ({ isAgreed }: Step): Problem | undefined =>
  isAgreed ? undefined : { text: '请阅读，并同意《服务单下单协议》' }

/** Some customers were recommended by somebody. */
export const namesReferrer = (step: Step) => asksForReferrer() && isNew(step)

function referrerProblem(step: Step): Problem | undefined {
  const { recommender, recommenderPhone } = step
  if (!namesReferrer(step) || Boolean(recommender) === Boolean(recommenderPhone)) return undefined
  return recommender
    ? { text: '请输入推荐人电话', field: 'recommenderPhone' }
    : { text: '请输入推荐人姓名', field: 'recommender' }
}
