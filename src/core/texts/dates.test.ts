/*
 * Checks that the date functions agree on one moment in all the forms the server may send, and
 * what they return for missing or unreadable input. Tests that depend on the current day set the
 * clock first, since the functions read it at each call.
 */
import { expect, test } from 'vitest'
import { setNow } from '../../../test/clock'
import {
  formatDateParts,
  dateOnly,
  todayNumber,
  chineseDateToNumber,
  formatServerMoment,
  toTimestamp,
  periodFromYearAgoOnward,
  withoutFractionalSeconds,
  stringToDate,
  formatMoment,
} from './dates'

const moment = new Date(2026, 2, 5, 9, 7, 4)
const text = '2026-03-05 09:07:04.0'
const record = { year: 2026, monthValue: 3, dayOfMonth: 5, hour: 9, minute: 7, second: 4 }

test('a date record that lacks its year has no text', () =>
  expect(formatServerMoment('isYMD', { ...record, year: undefined! })).toBe(''))

test.each([
  ['isYMD', '2026-03-05'],
  ['isHM', '2026-03-05 09:07'],
  ['isHMS', '2026-03-05 09:07:04'],
] as const)('writes every kind of moment in the form %s', (form, expected) => {
  // Milliseconds as a text don't match the pattern for local texts, so `toDate` converts them to a
  // number.
  for (const value of [moment, moment.getTime(), String(moment.getTime()), text])
    expect(formatMoment(value, form)).toBe(expected)
  for (const value of [record, text]) expect(formatServerMoment(form, value)).toBe(expected)
  expect(formatDateParts(record, form)).toBe(expected)
})

test('a missing or unreadable moment is now or an empty text', () => {
  setNow('2026-01-09 12:00')
  // Zero counts as missing too, because the functions test for a falsy value.
  for (const none of [undefined, '', 0]) {
    expect(formatMoment(none)).toBe('2026-01-09')
    expect(dateOnly(none)).toBe('')
    expect(formatServerMoment('isHMS', none)).toBe('')
  }
  expect(formatMoment('soon')).toBe('')
  expect(formatDateParts(text)).toBe('')
  // A text of 7 characters is too short for a date of 10, but the longer forms just cut it, which
  // leaves it whole.
  expect(formatServerMoment('isYMD', '2026-03')).toBe('')
  expect(formatServerMoment('isHM', '2026-03')).toBe('2026-03')
})

test('reads texts as local time', () => {
  expect(stringToDate('2026-03-05')).toEqual(new Date(2026, 2, 5))
  expect(stringToDate(text)).toEqual(moment)
  expect(stringToDate('2026-3')).toBeUndefined()
  expect(toTimestamp(text)).toBe(moment.getTime())
  expect(toTimestamp(text, true)).toBe(moment.getTime() / 1000)
  // With 10 characters instead of 19 the text has no seconds, and so gives 0.
  expect(toTimestamp('2026-03-05')).toBe(0)
  expect(withoutFractionalSeconds(text)).toBe('2026-03-05 09:07:04')
  expect(withoutFractionalSeconds('V2.0')).toBe('V2.0')
})

// Twelve months before 29 February 2028, `Date` rolls over to 1 March 2027. The changed day number
// reveals this, and `setDate(0)` steps back to 28 February.
test.each([
  ['2028-02-29', '2027-02-28 00:00:00'],
  ['2028-03-01', '2027-03-01 00:00:00'],
])('on %s the listed year begins on the same day, or the last one of a shorter month', (day, startTime) => {
  setNow(`${day} 12:00`)
  expect(periodFromYearAgoOnward().startTime).toBe(startTime)
})

test('today compares with the dates of notices', () => {
  setNow('2026-02-11 12:00')
  expect(todayNumber()).toBe(chineseDateToNumber('2026年02月11日'))
  expect(chineseDateToNumber('')).toBe(0)
})
