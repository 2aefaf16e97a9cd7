/*
 * Checks that `payableOrder` turns an empty `amountPayable1` into undefined, not 0, while the
 * required amount becomes the number 100.
 */
import { expect, test } from 'vitest'
import { payableOrder } from './payable'

test('an amount of his own that the server leaves empty is none: nobody pays 0', () => {
  const order = { orderNo: 'XS1', status: 'UNPAID', amountPayable: '100', amountPayable1: '' } as const
  expect(payableOrder(order, false)).toMatchObject({ amountPayable: 100, amountPayable1: undefined })
})
