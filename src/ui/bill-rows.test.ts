/*
 * Sends readable, unreadable and zero amounts through the row makers, then through the filter for
 * zero rows.
 */
import { expect, test } from 'vitest'
import { billRow, rowUnlessZero, deductionRow } from './bill-rows'

test('an amount that can’t be read stands in a bill as it came, and not for 0', () => {
  const rows = [
    billRow('货款', '700元'),
    deductionRow('优惠', '30元'),
    billRow('运费', '0.00'),
    billRow('合计', '670'),
  ]
  // "运费" is dropped for its 0; the unreadable rows also have 0 but stay because of `unknown`.
  expect(rows.flatMap(rowUnlessZero)).toEqual([
    { label: '货款', amount: 0, unknown: '¥700元' },
    { label: '优惠', amount: 0, unknown: '-¥30元' },
    { label: '合计', amount: 670 },
  ])
})
