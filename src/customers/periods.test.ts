/*
 * Sets the clock to a fixed day, then checks the first and last days found for a period name, in
 * general and for one customer.
 */
import { expect, test } from 'vitest'
import { setNow } from '../../test/clock'
import { findPeriod, findPeriodForCustomer } from './periods'

test.each([
  ['2026-01-15', '1个月', '2025-12-15', '2026-01-15'],
  ['2026-03-31', '1个月', '2026-02-28', '2026-03-31'],
  ['2028-02-29', '12个月', '2027-02-28', '2028-02-29'],
  ['2026-05-31', '3个月', '2026-02-28', '2026-05-31'],
  ['2026-05-31', '本月', '2026-05-01', '2026-05-31'],
  ['2026-05-31', '去年', '2025-01-01', '2025-12-31'],
  ['2026-05-31', '休眠', '', '2025-05-31'],
  ['2026-05-31', '', '', ''],
])('on %s "%s" is from "%s" to "%s"', (today, name, startTime, endTime) => {
  setNow(`${today} 12:00`)
  // `toMatchObject` ignores the caption, which is also returned.
  expect(findPeriod(name)).toMatchObject({ startTime, endTime })
})

test('the dormant time of a customer begins with his registration, unless he came later', () => {
  setNow('2026-05-31 00:00')
  const dormant = (createTime: string) => findPeriodForCustomer({ createTime }, '休眠')
  expect(dormant('2024-02-03 10:00:00')).toMatchObject({
    startTime: '2024-02-03',
    isBeforeRegistration: false,
  })
  // Seen from 2026-05-31, the dormant period ends on 2025-05-31. Registration one day later falls
  // outside it, so the start stays open.
  expect(dormant('2025-06-01 10:00:00')).toMatchObject({ startTime: '', isBeforeRegistration: true })
})
