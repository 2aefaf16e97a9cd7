import { minus, roundTo, sum } from '@/core/texts/format'
import { alert, questions } from '@/platform/dialogs'
import type { BalanceKey, CheckoutDraft } from './order-draft'
import { typedAmounts, offeredBalances, checkoutTotals } from './totals'
import { checkAndClearCashOnDelivery } from './typed-anew'

// Limits what each balance may pay: at most the balance itself, and at most what is left to pay.

/** Returns why the amount typed for a balance is too high, or an empty text. */
export function balanceProblem(draft: CheckoutDraft, field: BalanceKey) {
  const typed = typedAmounts(draft)[field]
  const { subtotal, fromContract, promotionMoney, balances } = checkoutTotals(draft)
  // Uses rounded amounts, because the user sees these on the screen.
  const cost = minus(roundTo(subtotal), roundTo(fromContract))
  const left = Math.max(0, minus(cost, sum([promotionMoney, minus(balances, typed)])))
  if (typed > left) return `您输入的金额大于应付金额${left}元哦！`
  const { max = 0 } = offeredBalances(draft).find(one => one.field === field) ?? {}
  return typed > max ? `输入金额不能大于当前项的最大额度${max}` : ''
}

/**
 * Clears typed amounts that are too high, for example after the total has dropped, and tells the user. Also
 * clears what the driver collects if the amount due has changed. Returns true if nothing was cleared.
 */
export async function checkAndClearTypedAmounts(
  draft: CheckoutDraft,
  fields = offeredBalances(draft).map(({ field }) => field),
) {
  let isFine = true
  for (const field of fields) {
    const problem = balanceProblem(draft, field)
    if (!problem) continue
    isFine = false
    // If the user taps the order button while typing, this check runs twice: for leaving the field, and for the tap.
    // The user sees the message only once, and no order is sent.
    if (!questions.some(({ text }) => text === problem)) await alert(problem)
    draft.amounts[field] = ''
  }
  return (await checkAndClearCashOnDelivery(draft)) && isFine
}
