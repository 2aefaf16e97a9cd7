import { sum } from '@/core/texts/format'
import {
  isPayingDispatcher,
  paysFromFirmsCredit,
  bossPayRights,
  canLeaveToFinance,
  isOfHomeDecoration,
  sellsToLargeFirms,
} from '@/core/rules'
import { is } from '@/core/user'
import { couponEffects, dueOf, paysBack } from './amounts'
import { isLater, type Step } from './step'

// Who pays a step.

/** "nobody": the customer gets money back. */
export type Payer = 'user' | 'finance' | 'boss' | 'nobody'

/** What the button says that submits the step. */
export const payerTexts: Record<Payer, string> = {
  user: '去支付',
  finance: '财务代付款',
  boss: '老板代付款',
  nobody: '提交',
}

/** Whether the user can leave payments to others. */
export const leavesPayments = () => canLeaveToFinance() && (is('seller') || isPayingDispatcher())

const isBossPay = () => {
  const { isOpenAuth, isBossPay } = bossPayRights()
  return isOpenAuth && isBossPay
}

export function payerOf(step: Step): Payer {
  if (paysBack(step)) return 'nobody'
  if (!leavesPayments()) return 'user'
  if (paysFromCredit(step) || !isBossPay()) return 'finance'
  const { isJxSettlement } = step.settlement
  if (isJxSettlement === 'ONLINE') return 'boss'
  return !isJxSettlement || isJxSettlement === 'FINANCE' ? 'finance' : 'user'
}

/** Whether the credit of the decoration company can pay, beside finance. */
export const paysFromCredit = (step: Step) =>
  leavesPayments() && (isOfHomeDecoration() || paysFromFirmsCredit(step.extras.customerType))

/** The same, as the server takes it. */
export function paymentMethod(step: Step) {
  const payer = payerOf(step)
  if (payer === 'finance') return 'FINANCE'
  if (payer === 'boss') return 'ONLINE'
  return step.kind === 'tail' && isBossPay() ? (step.settlement.isJxSettlement ?? '') : ''
}

/** For large firms their credit settles what costs nothing. */
export const isCreditForNothing = (step: Step) => sellsToLargeFirms() && dueOf(step).amount === 0

/**
 * Whether a later step ends without a payment: there is nothing to pay, or something to give back. In franchise stores
 * the least that the dealer pays decides it. What a firm's rebate covers is paid by that, and so is a payment.
 */
export function needsNoPayment(step: Step) {
  if (!isLater(step)) return false
  const { dealer } = couponEffects(step)
  const hasDealerRule =
    bossPayRights().isOpenAuth && Boolean(step.settlement.orderBillingDetails?.isJxSettlement)
  if (hasDealerRule && dealer && sum([dealer.least]) <= 0) return true
  return !hasDealerRule && dueOf(step).amount <= 0 && !(step.kind === 'first' && sum([step.cashRebate]))
}
