import type { ProblemMessage } from '@/checkout/submission/problems'
import { checkoutTotals, payingReceipt } from '@/checkout/totals'
import { minus, roundTo, sum } from '@/core/texts/format'
import type { ShipmentDraft } from './draft'

/**
 * Returns what is wrong with the amounts that pay a part of the shipment. They were right when the user typed them, but
 * the shipment can cost less by now. `tooMuch` names an amount that isn't needed at all.
 */
export function shipmentPaymentProblem(
  draft: ShipmentDraft,
): (ProblemMessage & { tooMuch?: 'preDeposit' }) | undefined {
  const { subtotal, fromContract, balances } = checkoutTotals(draft)
  const left = minus(subtotal, sum([fromContract, payingReceipt(draft)?.payAmount]))
  // If an advance receipt is higher than the price, `left` is negative. This is only a mistake if the contract's money
  // pays a part, too.
  const excess = roundTo(minus(balances, fromContract ? left : Math.max(0, left)))
  if (excess <= 0) return undefined
  return fromContract && excess === Number(draft.amounts.preDeposit)
    ? { text: '工程款余额充足，不必使用预存款！', isAlert: true, tooMuch: 'preDeposit' }
    : { text: '付款金额有错，请检查后重新输入！', isAlert: true }
}
