const minute = 60_000
const day = 24 * 60 * minute

const units: [milliseconds: number, text: string][] = [
  [30 * day, '月前'],
  [7 * day, '周前'],
  [day, '天前'],
  [60 * minute, '小时前'],
  [minute, '分钟前'],
]

/** How long ago a moment was, in the largest whole unit; a month counts 30 days. */
export function getDateDiff(milliseconds: number, now = Date.now()) {
  const past = now - milliseconds
  const [length = 0, text] = units.find(([unit]) => past >= unit) ?? []
  return text ? `${Math.floor(past / length)}${text}` : '刚刚'
}
