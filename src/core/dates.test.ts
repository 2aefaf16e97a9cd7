/*
 * Checks how dates are written, read and compared, using one local moment given as a Date, a
 * timestamp, a text and a record of its parts. Tests that depend on today first set a fake clock,
 * and the real one returns after each test.
 */
import { afterEach, expect, test, vi } from 'vitest'
import {
  checkDateInfo,
  fmtDate,
  formatDateWithCurrentDate,
  formatDateWithYMDDate,
  getFormatTime,
  getTimeStampWithDateString,
  getTimeWithParamDic,
  handleDateInfo,
  stringToDate,
  timeStampChangeDate,
} from './dates'

/**
 * Months count from 0 in a `Date`, so 2 is March, while `monthValue` in the record counts from 1.
 */
const moment = new Date(2026, 2, 5, 9, 7, 4)
const text = '2026-03-05 09:07:04.0'
const record = { year: 2026, monthValue: 3, dayOfMonth: 5, hour: 9, minute: 7, second: 4 }

const setNow = (time: string) => vi.useFakeTimers({ now: new Date(time) })
afterEach(() => void vi.useRealTimers())

test.each([
  ['isYMD', '2026-03-05'],
  ['isHM', '2026-03-05 09:07'],
  ['isHMS', '2026-03-05 09:07:04'],
] as const)('writes every kind of moment in the form %s', (form, expected) => {
  for (const value of [moment, moment.getTime(), text])
    expect(timeStampChangeDate(value, form)).toBe(expected)
  for (const value of [record, text]) expect(getFormatTime(form, value)).toBe(expected)
  expect(checkDateInfo(record, form)).toBe(expected)
})

test('a missing or unreadable moment is now or an empty text', () => {
  setNow('2026-01-09 12:00')
  // 0 counts as missing too, not as the first moment of 1970.
  for (const none of [undefined, '', 0]) {
    expect(timeStampChangeDate(none)).toBe('2026-01-09')
    expect(fmtDate(none)).toBe('')
    expect(getFormatTime('isHMS', none)).toBe('')
  }
  expect(timeStampChangeDate('soon')).toBe('')
  expect(checkDateInfo(text)).toBe('')
  expect(getFormatTime('isYMD', '2026-03')).toBe('')
  expect(getFormatTime('isHM', '2026-03')).toBe('2026-03')
})

test('reads texts as local time', () => {
  // `new Date('2026-03-05')` would give midnight UTC, which is 08:00 in China; local midnight is
  // expected here.
  expect(stringToDate('2026-03-05')).toEqual(new Date(2026, 2, 5))
  expect(stringToDate(text)).toEqual(moment)
  expect(stringToDate('2026-3')).toBeUndefined()
  expect(getTimeStampWithDateString(text)).toBe(moment.getTime())
  expect(getTimeStampWithDateString(text, true)).toBe(moment.getTime() / 1000)
  // A date without a time gives 0 here, although `stringToDate` reads it.
  expect(getTimeStampWithDateString('2026-03-05')).toBe(0)
  expect(handleDateInfo(text)).toBe('2026-03-05 09:07:04')
  expect(handleDateInfo('V2.0')).toBe('V2.0')
})

// 29 February 2028 has no counterpart in 2027 and falls back to the 28th; merely changing the year
// of a `Date` would roll over to 1 March.
test.each([
  ['2028-02-29', '2027-02-28 00:00:00'],
  ['2028-03-01', '2027-03-01 00:00:00'],
  ['2029-02-28', '2028-02-28 00:00:00'],
])('the year up to %s begins on the same day', (today, start) => {
  setNow(`${today} 12:00`)
  expect(getTimeWithParamDic('isLastYear')).toBe(start)
})

test('today compares with the dates of notices', () => {
  setNow('2026-02-11 12:00')
  expect(getTimeWithParamDic('isToday')).toBe('2026-02-11 23:59:59')
  expect(formatDateWithCurrentDate()).toBe(formatDateWithYMDDate('2026年02月11日'))
  expect(formatDateWithYMDDate('')).toBe(0)
})
