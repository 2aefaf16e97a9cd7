/*
 * Checks the lookups between order codes and their texts in both directions, and that input
 * without a match gives an empty text.
 */
import { expect, test } from 'vitest'
import { translateOrderCodeOrText, requisitionStatusText } from './order-status'

test.each([
  ['UNPAID', undefined, '待付款'],
  ['STOREHOUSE_LOGISTICS', '', '物流发货'],
  ['DELIVERY_FINISHED', '', ''],
  ['', '物流发货', 'STOREHOUSE_LOGISTICS'],
  ['UNPAID', '待付款', ''],
  ['', '', ''],
])('code "%s" and text "%s" give "%s"', (code, text, expected) =>
  expect(translateOrderCodeOrText(code, text)).toBe(expected),
)

// `x` parses to NaN, which finds nothing, while `undefined` counts as status 0.
test.each([
  ['领用单', 5, '待收货'],
  ['领用单', '5', '待收货'],
  ['领用单', undefined, '保存'],
  ['领用单', 7, ''],
  ['领用单', 'x', ''],
  ['销售单', 1, ''],
])('a %s with status %s is "%s"', (type, status, expected) =>
  expect(requisitionStatusText(type, status)).toBe(expected),
)
