import { monthsAgo, today } from '@/core/texts/dates'

// The periods by which the customer book asks what was bought.

export interface Span {
  /** Days like "2026-03-05"; an empty text leaves the end open. */
  startTime: string
  endTime: string
}

export interface Period extends Span {
  /** What its figures are called. */
  caption: string
}

export const daysOf = ({ startTime, endTime }: Span) => `${startTime || '-'} ～ ${endTime || '至今'}`

/** By these the lists are narrowed down. */
export const listPeriods = ['本月', '1个月', '3个月', '6个月', '12个月', '休眠']

/** A period by its name, as it is today; without one, all time. Who is dormant has bought nothing for a year. */
export function periodNamed(name = ''): Period {
  const endTime = today()
  const year = Number(endTime.slice(0, 4))
  const months = Number(/^\d+/.exec(name)?.[0])
  if (months) return { caption: `最近${name}信息`, startTime: monthsAgo(months), endTime }
  const thisYear = { startTime: `${year}-01-01`, endTime }
  const periods: Record<string, Period> = {
    本月: { caption: '本月信息', startTime: `${endTime.slice(0, 8)}01`, endTime },
    休眠: { caption: '1年前信息', startTime: '', endTime: monthsAgo(12) },
    今年: { caption: '今年信息', ...thisYear },
    本年: { caption: '本年信息', ...thisYear },
    去年: { caption: '去年信息', startTime: `${year - 1}-01-01`, endTime: `${year - 1}-12-31` },
  }
  return periods[name] ?? { caption: '全部信息', startTime: '', endTime: '' }
}

/** What a period is for one customer: a dormant one's begins with his registration, unless that came later. */
export function periodOf({ createTime = '' }: { createTime?: string }, name?: string) {
  const period = periodNamed(name)
  const registered = createTime.length > 10 ? createTime.slice(0, 10) : ''
  const isLater = Boolean(period.endTime) && registered > period.endTime
  const startTime = name === '休眠' && !isLater ? registered : period.startTime
  return { ...period, startTime, /** He was no customer yet. */ isBeforeHim: isLater }
}
