import { roundTo } from '@/core/texts/format'
import { alert, questions } from '@/platform/dialogs'
import type { CheckoutDraft } from './order-draft'
import { typedAmounts, checkoutTotals } from './totals'

// Asks the user to enter amounts and choose coupons again after the price of the order has changed.

interface RemovedEntries {
  /** The names of the cleared amounts. */
  amounts?: string[]
  hadCoupons?: boolean
}

/** What the last message has told the user. */
let told: (Required<RemovedEntries> & { text: string }) | undefined

/**
 * Tells the user which amounts and coupons to enter again, if any were removed. If the last message is still
 * open, adds to its text.
 */
export async function tellRemovedEntries({ amounts = [], hadCoupons = false }: RemovedEntries) {
  if (!amounts.length && !hadCoupons) return
  const unread = questions.find(({ text }) => text === told?.text)
  if (unread && told) {
    amounts = [...new Set([...amounts, ...told.amounts])]
    hadCoupons ||= told.hadCoupons
  }
  const texts = [
    hadCoupons && '请重新选择优惠券！',
    amounts.length > 0 && `请重新填写：${amounts.join(' ')} 金额吧！`,
  ]
  const text = texts.filter(Boolean).join('\n')
  told = { amounts, hadCoupons, text }
  if (unread) unread.text = text
  else await alert(text)
}

/**
 * Clears what the driver collects if the amount due has changed since the user typed it. Returns true if the
 * typed amount can stay, and while the total is still being calculated.
 */
export async function checkAndClearCashOnDelivery(draft: CheckoutDraft) {
  const { collection } = typedAmounts(draft)
  const { payable } = checkoutTotals(draft)
  if (!collection || draft.delivery.problem || draft.coupons.asked) return true
  if (payable === draft.dueWhenTyped || roundTo(payable) === collection) return true
  // If the user taps the order button while typing, this check runs twice: for leaving the field, and for the tap. The
  // user sees the message only once, and no order is sent.
  await tellRemovedEntries({ amounts: ['代收金额'] })
  draft.amounts.collection = ''
  return false
}
