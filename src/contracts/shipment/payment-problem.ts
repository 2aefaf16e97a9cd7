import type { ProblemMessage } from '@/checkout/submission/problems'
import { checkoutTotals, payingReceipt } from '@/checkout/totals'
import { minus, roundTo, sum } from '@/core/texts/format'
import type { ShipmentDraft } from './draft'

/**
 * Returns a message if the amounts that pay a part of the shipment are higher than its price. The price can have fallen
 * after the user typed them. `tooMuch` names an amount that isn't needed at all: the form then clears it.
 */
export function shipmentPaymentProblem(
  draft: ShipmentDraft,
): (ProblemMessage & { tooMuch?: 'preDeposit' }) | undefined {
  const { subtotal, fromContract, balances } = checkoutTotals(draft)
  const left = minus(subtotal, sum([fromContract, payingReceipt(draft)?.payAmount]))
  // `left` is negative if an advance receipt is higher than the price. This is allowed, unless the money already paid
  // for the contract (工程款) pays a part, too.
  const excess = roundTo(minus(balances, fromContract ? left : Math.max(0, left)))
  if (excess <= 0) return undefined
  return fromContract && excess === Number(draft.amounts.preDeposit)
    ? { text: '工程款余额充足，不必使用预存款！', isAlert: true, tooMuch: 'preDeposit' }
    : { text: '付款金额有错，请检查后重新输入！', isAlert: true }
}
