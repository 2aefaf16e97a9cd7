/*
 * Checks which server fields make a line count as off the market.
 */
import { expect, test } from 'vitest'
import { materialListLines } from './server-list'

const line = { id: 1, goodsId: 2, skuName: '', qty: 1 }

// A true `isDelist` means still on sale, and a missing one counts as off the market. `goodsStatus`
// matters only outside the coupon cart: there '0' or '' delists the line.
test.each<[object, boolean, boolean]>([
  [{ isDelist: true }, false, false],
  [{ isDelist: true, goodsStatus: 2 }, false, false],
  [{ isDelist: true, goodsStatus: '0' }, true, false],
  [{ isDelist: true, goodsStatus: '' }, true, false],
  [{ isDelist: false, goodsStatus: 1 }, true, true],
  [{}, true, true],
])('a line with %o is off the market: %s, in the coupon cart: %s', (fields, isDelisted, inCouponCart) => {
  const list = { materialListRes: [{ ...line, ...fields }] }
  expect([false, true].map(buysCoupons => materialListLines(list, buysCoupons)[0]!.isDelisted)).toEqual([
    isDelisted,
    inCouponCart,
  ])
})
