/*
 * Checks that goods are priced by whole pieces or by area, and at the reduced price where one
 * applies.
 */
import { expect, test } from 'vitest'
import { linePricesAndQuantity } from './goods-lines'

// A `qty` of '2.9' counts as 2 pieces, so 38 × 2 = 76. An area wins over `qty`: 30 × 12.5 = 375,
// though 13 is shown.
test.each([
  [
    { retailPrice: 38, qty: '2.9' },
    { price: 38, total: 76 },
  ],
  [
    { retailPrice: 38, qty: 0, decimalsQty: 12.5 },
    { quantity: 12.5, total: 475 },
  ],
  [
    { retailPrice: 38, actualPrice: 30, qty: 13, decimalsQty: 12.5 },
    { before: 38, quantity: 13, total: 375 },
  ],
])('goods %o cost %o', (line, expected) =>
  expect(linePricesAndQuantity({ goodsId: 1, ...line })).toMatchObject(expected),
)
