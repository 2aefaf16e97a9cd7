import { stringToDate, thisMoment } from './dates'

const minute = 60_000
const day = 24 * 60 * minute

const units: [milliseconds: number, text: string][] = [
  [30 * day, '月前'],
  [7 * day, '周前'],
  [day, '天前'],
  [60 * minute, '小时前'],
  [minute, '分钟前'],
]

/**
 * Returns how long ago a moment was, in the largest whole unit: "2小时前". A month has 30 days. A moment that can't be
 * read becomes "刚刚".
 */
export function timeAgo(moment: number | string | undefined, now = thisMoment()) {
  const time = typeof moment === 'string' ? stringToDate(moment)?.getTime() : moment
  const past = now - (time ?? now)
  const [length = 0, text] = units.find(([unit]) => past >= unit) ?? []
  return text ? `${Math.floor(past / length)}${text}` : '刚刚'
}
