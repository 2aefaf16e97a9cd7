/*
 * Checks that `timeAgo` picks the largest unit that fits and rounds down.
 */
import { expect, test } from 'vitest'
import { timeAgo } from './date-diff'

const second = 1000
const day = 86_400 * second

test.each([
  [-day, '刚刚'],
  [59 * second, '刚刚'],
  [60 * second, '1分钟前'],
  [2.9 * 3600 * second, '2小时前'],
  [6 * day, '6天前'],
  [7 * day, '1周前'],
  [29 * day, '4周前'],
  [30 * day, '1月前'],
])('%i milliseconds ago reads %s', (past, text) => {
  // The moment is 0, so `now` equals the time passed: 29 days are 4 whole weeks, and a negative
  // value means a future moment.
  expect(timeAgo(0, past)).toBe(text)
})

test('a moment can come as a text', () => {
  expect(timeAgo('2026-03-05 09:07:04', new Date(2026, 2, 5, 12).getTime())).toBe('2小时前')
  expect(timeAgo('unknown')).toBe('刚刚')
})
