import { qdrMaxArea } from '@/core/trade/constants'
import { alert, toast } from '@/platform/dialogs'

/** A typed number. One that is too large can only be a slip: its last digit is taken back, or all that came at once. */
export function withinLimit(text: string) {
  if (Number(text) < qdrMaxArea) return text
  const kept = text.slice(0, -1)
  toast(`${kept}超出上限，请检查是否输入错误！`)
  return Number(kept) < qdrMaxArea ? kept : ''
}

/**
 * Asks whether a large number is meant, once the tap that ended it has done its work: an alert that comes under the finger
 * would swallow it, and nothing be saved.
 */
export const askIfMeant = (number: string) =>
  setTimeout(() => void alert(`${number}，请确认是否输入有误？`), 500)
