import { dateMonthsAgo, today } from '@/core/texts/dates'

/** The first and the last day of a period. */
export interface DaySpan {
  /** Days like "2026-03-05". An empty text means no limit at this end. */
  startTime: string
  endTime: string
}

export interface PurchasePeriod extends DaySpan {
  /** The heading above the figures of this period. */
  caption: string
}

export const daySpanText = ({ startTime, endTime }: DaySpan) => `${startTime || '-'} ～ ${endTime || '至今'}`

export const filterPeriods = ['本月', '1个月', '3个月', '6个月', '12个月', '休眠']

/**
 * Returns the days of a period, such as "今年", as seen from today. Without a name: all time. "休眠" ends a year ago, as
 * dormant customers have bought nothing since then.
 */
export function findPeriod(name = ''): PurchasePeriod {
  const endTime = today()
  const year = Number(endTime.slice(0, 4))
  const months = Number(/^\d+/.exec(name)?.[0])
  if (months) return { caption: `最近${name}信息`, startTime: dateMonthsAgo(months), endTime }
  const thisYear = { startTime: `${year}-01-01`, endTime }
  const periods: Record<string, PurchasePeriod> = {
    本月: { caption: '本月信息', startTime: `${endTime.slice(0, 8)}01`, endTime },
    休眠: { caption: '1年前信息', startTime: '', endTime: dateMonthsAgo(12) },
    今年: { caption: '今年信息', ...thisYear },
    本年: { caption: '本年信息', ...thisYear },
    去年: { caption: '去年信息', startTime: `${year - 1}-01-01`, endTime: `${year - 1}-12-31` },
  }
  return periods[name] ?? { caption: '全部信息', startTime: '', endTime: '' }
}

/**
 * Returns the days of a period for one customer. "休眠" begins on the day of registration, unless the customer registered
 * after the end of the period.
 */
export function findPeriodForCustomer(
  { createTime: registrationTime = '' }: { createTime?: string },
  name?: string,
) {
  const period = findPeriod(name)
  const registered = registrationTime.length > 10 ? registrationTime.slice(0, 10) : ''
  const isBeforeRegistration = Boolean(period.endTime) && registered > period.endTime
  const startTime = name === '休眠' && !isBeforeRegistration ? registered : period.startTime
  return { ...period, startTime, isBeforeRegistration }
}
