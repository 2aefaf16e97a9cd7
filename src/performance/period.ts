import { dateInWords, today } from '@/core/texts/dates'

/** What figures are asked for: from one day to another, like "2026-03-05". For a month both are "2026-03". */
export interface Period {
  start: string
  end: string
}

/** This month: up to today, or as a whole. */
export function thisMonth(asWhole = false): Period {
  const month = today().slice(0, 7)
  return asWhole ? { start: month, end: month } : { start: `${month}-01`, end: today() }
}

/** The first day of this month a year ago. */
export function yearAgo() {
  const [year, month] = today().split('-')
  return `${Number(year) - 1}-${month}-01`
}

/** What the user reads where only the days since then can be chosen. */
export const lastYearOnly = () =>
  `筛选日期：仅支持查询近1年的数据（${dateInWords(yearAgo())}～${dateInWords(today())}），更多数据请从后台报表查看！`

export function sentPeriod({ start, end }: Period) {
  const [year, month, day] = start.split('-')
  return day ? { startTime: start, endTime: end } : { year: Number(year), month: Number(month) }
}

/** As headlines name it: what lies within a month goes by the month. */
export const monthOrDays = ({ start, end }: Period) =>
  start.slice(0, 7) === end.slice(0, 7)
    ? `${dateInWords(start.slice(0, 7))} 本月`
    : `${dateInWords(start)}~${dateInWords(end)}`
