import { alert, questions } from '@/platform/dialogs'
import type { OrderDraft } from './order-draft'
import { amountsOf, totalsOf } from './totals'

// What the user had chosen or typed before the order came to cost something else.

interface Emptied {
  /** By their names. */
  amounts?: string[]
  hadCoupons?: boolean
}

const toType = (...amounts: string[]) => `请重新填写：${amounts.join(' ')} 金额吧！`

/** Has the user enter again what was taken from him, if anything was. */
export function tellEmptied({ amounts = [], hadCoupons }: Emptied) {
  const texts = [hadCoupons && '请重新选择优惠券！', amounts.length > 0 && toType(...amounts)].filter(Boolean)
  if (texts.length) void alert(texts.join('\n'))
}

/**
 * The driver collects what was due when the amount was typed. Once it is something else, the amount is taken back. True
 * when it can stay, also while the sum is still being counted.
 */
export async function checkCollection(draft: OrderDraft) {
  const { collection } = amountsOf(draft)
  const { payable } = totalsOf(draft)
  if (!collection || draft.delivery.problem || draft.coupons.asked) return true
  if (payable === draft.dueWhenTyped || payable === collection) return true
  const text = toType('代收金额')
  // Whoever taps the order's button from within a field reads it once, and orders nothing.
  if (!questions.some(question => question.text === text)) await alert(text)
  draft.amounts.collection = ''
  return false
}
