import { chineseDate, today } from '@/core/texts/dates'

/** The period of the figures: its first and last day, such as "2026-03-05". For a whole month, both are "2026-03". */
export interface PerformancePeriod {
  start: string
  end: string
}

/** Returns this month: from its first day to today, or as a whole month. */
export function thisMonth(asWhole = false): PerformancePeriod {
  const month = today().slice(0, 7)
  return asWhole ? { start: month, end: month } : { start: `${month}-01`, end: today() }
}

export function startOfThisMonthLastYear() {
  const [year, month] = today().split('-')
  return `${Number(year) - 1}-${month}-01`
}

export const oneYearLimitText = () =>
  `筛选日期：仅支持查询近1年的数据（${chineseDate(startOfThisMonthLastYear())}～${chineseDate(today())}），更多数据请从后台报表查看！`

export function periodFields({ start, end }: PerformancePeriod) {
  const [year, month, day] = start.split('-')
  return day ? { startTime: start, endTime: end } : { year: Number(year), month: Number(month) }
}

/** Returns a period as text. If both days are in the same month, the text only names the month. */
export const monthOrDaysText = ({ start, end }: PerformancePeriod) =>
  start.slice(0, 7) === end.slice(0, 7)
    ? `${chineseDate(start.slice(0, 7))} 本月`
    : `${chineseDate(start)}~${chineseDate(end)}`
