import type { Objection } from '@/checkout/submission/problems'
import { totalsOf, usedReceipt } from '@/checkout/totals'
import { minus, roundTo, sum } from '@/core/texts/format'
import type { ShipmentDraft } from './draft'

/**
 * What speaks against the amounts that pay a part of the shipment. They were fine when the user settled them; by now the
 * shipment can cost less. `tooMuch` is the amount that he doesn't need at all.
 */
export function paymentProblem(draft: ShipmentDraft): (Objection & { tooMuch?: 'preDeposit' }) | undefined {
  const { subtotal, fromContract, balances } = totalsOf(draft)
  const left = minus(subtotal, sum([fromContract, usedReceipt(draft)?.payAmount]))
  // A receipt pays a smaller shipment as a whole, unless the contract has paid a part.
  const excess = roundTo(minus(balances, fromContract ? left : Math.max(0, left)))
  if (excess <= 0) return undefined
  return fromContract && excess === Number(draft.amounts.preDeposit)
    ? { text: '工程款余额充足，不必使用预存款！', isAlert: true, tooMuch: 'preDeposit' }
    : { text: '付款金额有错，请检查后重新输入！', isAlert: true }
}
