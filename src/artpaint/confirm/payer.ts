import { sum } from '@/core/texts/format'
import {
  mayPayAsDispatcher,
  mayFirmCreditPayArtOrder,
  franchiseArtPayerRules,
  canLeaveArtPaymentsToFinance,
  isHomeDecorationUser,
  sellsOnlyToLargeFirms,
} from '@/core/rules'
import { is } from '@/core/user'
import { couponDependentAmounts, dueAmounts, isRefundDue } from './amounts'
import { isLaterPayment, type PaymentStep } from './step'

// Decides who pays: the user, finance, the boss of a franchise store or nobody.

/** "nobody" means that the customer gets money back. */
export type StepPayer = 'user' | 'finance' | 'boss' | 'nobody'

export const submitButtonTexts: Record<StepPayer, string> = {
  user: '去支付',
  finance: '财务代付款',
  boss: '老板代付款',
  nobody: '提交',
}

/** Returns whether the user can leave payments to finance or to the boss. */
export const canLeavePaymentToOthers = () =>
  canLeaveArtPaymentsToFinance() && (is('seller') || mayPayAsDispatcher())

const isBossPay = () => {
  const { isOpenAuth, isBossPay } = franchiseArtPayerRules()
  return isOpenAuth && isBossPay
}

export function stepPayer(step: PaymentStep): StepPayer {
  if (isRefundDue(step)) return 'nobody'
  if (!canLeavePaymentToOthers()) return 'user'
  if (canPayFromCredit(step) || !isBossPay()) return 'finance'
  const { isJxSettlement } = step.settlement
  if (isJxSettlement === 'ONLINE') return 'boss'
  return !isJxSettlement || isJxSettlement === 'FINANCE' ? 'finance' : 'user'
}

/** Returns whether the decoration company's credit can pay, as an alternative to finance. */
export const canPayFromCredit = (step: PaymentStep) =>
  canLeavePaymentToOthers() && (isHomeDecorationUser() || mayFirmCreditPayArtOrder(step.extras.customerType))

/**
 * Returns the code of who pays: `FINANCE`, `ONLINE` for the boss, or an empty text for the user.
 * A last payment in a franchise store can have another code, which the server has sent.
 */
export function payerCode(step: PaymentStep) {
  const payer = stepPayer(step)
  if (payer === 'finance') return 'FINANCE'
  if (payer === 'boss') return 'ONLINE'
  return step.kind === 'tail' && isBossPay() ? (step.settlement.isJxSettlement ?? '') : ''
}

/** Returns whether nothing is due and the credit of a large decoration firm settles the payment. */
export const isZeroAmountSettledByCredit = (step: PaymentStep) =>
  sellsOnlyToLargeFirms() && dueAmounts(step).amount === 0

/**
 * Returns whether a payment for an existing order ends without money: nothing is due, or the customer gets money back.
 * In a franchise store, only the dealer's minimum payment decides: it must be 0.
 * A first payment that a firm's cash rebate covers still counts as a payment.
 */
export function needsNoPayment(step: PaymentStep) {
  if (!isLaterPayment(step)) return false
  const { dealer } = couponDependentAmounts(step)
  const hasDealerRule =
    franchiseArtPayerRules().isOpenAuth && Boolean(step.settlement.orderBillingDetails?.isJxSettlement)
  if (hasDealerRule && dealer && sum([dealer.least]) <= 0) return true
  return !hasDealerRule && dueAmounts(step).amount <= 0 && !(step.kind === 'first' && sum([step.cashRebate]))
}
