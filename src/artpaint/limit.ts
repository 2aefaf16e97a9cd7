import { areaLimit } from '@/core/trade/constants'
import { alert, toast } from '@/platform/dialogs'

/**
 * Removes the last digit of a typed number that is too large, or the whole number if that isn't enough. Shows the user
 * a message about it.
 */
export function shortenTooLargeNumber(text: string) {
  if (Number(text) < areaLimit) return text
  const kept = text.slice(0, -1)
  toast(`${kept}超出上限，请检查是否输入错误！`)
  return Number(kept) < areaLimit ? kept : ''
}

/**
 * Asks the user to check a large number. The alert waits half a second: otherwise it would catch the tap that
 * ended the entry, and nothing would be saved.
 */
export const showLargeNumberWarning = (entryText: string) =>
  setTimeout(() => void alert(`${entryText}，请确认是否输入有误？`), 500)
