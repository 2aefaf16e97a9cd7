import { minus, roundTo, sum } from '@/core/texts/format'
import { alert, questions } from '@/platform/dialogs'
import type { BalanceField, OrderDraft } from './order-draft'
import { amountsOf, balancesOf, totalsOf } from './totals'
import { checkCollection } from './typed-anew'

// How much of each balance an order takes: no more than there is, and no more than is left to pay.

/** What speaks against the amount typed for a balance; an empty text when the order takes it. */
export function balanceProblem(draft: OrderDraft, field: BalanceField) {
  const typed = amountsOf(draft)[field]
  const { subtotal, fromContract, promotionMoney, balances } = totalsOf(draft)
  // The user goes by what he sees of it.
  const cost = minus(roundTo(subtotal), roundTo(fromContract))
  const left = Math.max(0, minus(cost, sum([promotionMoney, minus(balances, typed)])))
  if (typed > left) return `您输入的金额大于应付金额${left}元哦！`
  const { max = 0 } = balancesOf(draft).find(one => one.field === field) ?? {}
  return typed > max ? `输入金额不能大于当前项的最大额度${max}` : ''
}

/**
 * Takes back typed amounts that the order has no room for, as after its total went down, and what the driver would
 * collect of another sum; the user reads it. True when there was nothing to take back.
 */
export async function checkBalances(draft: OrderDraft, fields = balancesOf(draft).map(({ field }) => field)) {
  let isFine = true
  for (const field of fields) {
    const problem = balanceProblem(draft, field)
    if (!problem) continue
    isFine = false
    // Whoever taps the order's button from within a field reads it once, and orders nothing.
    if (!questions.some(({ text }) => text === problem)) await alert(problem)
    draft.amounts[field] = ''
  }
  return (await checkCollection(draft)) && isFine
}
