import { roundTo } from '@/core/texts/format'
import { alert, questions } from '@/platform/dialogs'
import type { OrderDraft } from './order-draft'
import { amountsOf, totalsOf } from './totals'

// What the user had chosen or typed before the order came to cost something else.

interface Emptied {
  /** By their names. */
  amounts?: string[]
  hadCoupons?: boolean
}

/** What the last alert told. */
let told: (Required<Emptied> & { text: string }) | undefined

/** Has the user enter again what was taken from him, if anything was. Until he has read it, one alert tells it all. */
export async function tellEmptied({ amounts = [], hadCoupons = false }: Emptied) {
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
 * The driver collects what was due when the amount was typed. Once it is something else, the amount is taken back. True
 * when it can stay, also while the sum is still being counted.
 */
export async function checkCollection(draft: OrderDraft) {
  const { collection } = amountsOf(draft)
  const { payable } = totalsOf(draft)
  if (!collection || draft.delivery.problem || draft.coupons.asked) return true
  if (payable === draft.dueWhenTyped || roundTo(payable) === collection) return true
  // Whoever taps the order's button from within a field reads it once, and orders nothing.
  await tellEmptied({ amounts: ['代收金额'] })
  draft.amounts.collection = ''
  return false
}
