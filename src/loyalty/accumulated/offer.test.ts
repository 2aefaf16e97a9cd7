/*
 * Checks how an offer from the server becomes groups of choices, and how many pieces of each the
 * customer may take. Each row of the table runs through `exchangeChoices`, then
 * `hasExchangeChoice` and `highestGiftQuantity`.
 */
import { expect, test } from 'vitest'
import { highestGiftQuantity } from '@/checkout/gifts'
import { exchangeChoices, hasExchangeChoice, type AccumulationOffer } from './offer'

type Promotions = AccumulationOffer['promotionsListResponse']
const gifts = (...quantities: number[]) => quantities.map((qty, id) => ({ id, qty }))
/**
 * The gifts' own `qty` of 0 must not count here: `free(3)` still allows 3 of each.
 */
const free = (maxChooseNumber: number) => ({
  isGiftOptionalQty: true,
  maxChooseNumber,
  giftList: gifts(0, 0),
})
const fixed = (...quantities: number[]) => ({ giftList: gifts(...quantities) })
const reductions = [
  { enjoyTimes: 2, discountPrice: 50 },
  { enjoyTimes: 0, discountPrice: 80 },
]

// The last column lists the highest quantities of all groups in a row. For `fixed(0, 0)` and
// `free(2)` it is 0, 0, 2, 2, yet no exchange is possible, because only the first group decides.
// An empty `fixed()` gives way to the reductions, whereas `free(0)` still hides them.
test.each<[string, Promotions, boolean, number[]]>([
  ['nothing', undefined, false, []],
  ['free gifts', { promotionGiftList: [free(3)] }, true, [3, 3]],
  ['no free gift left', { promotionGiftList: [free(0)], promotionDiscountList: reductions }, false, [0, 0]],
  ['fixed gifts', { promotionGiftList: [fixed(1, 4)] }, true, [1, 4]],
  ['no fixed gift left', { promotionGiftList: [fixed(0, 0), free(2)] }, false, [0, 0, 2, 2]],
  ['reductions', { promotionGiftList: [fixed()], promotionDiscountList: reductions }, true, [2, 0]],
])('%s can be exchanged as far as they go', (_, promotionsListResponse, isPossible, most) => {
  const groups = exchangeChoices({ promotionsListResponse })
  expect(hasExchangeChoice(groups)).toBe(isPossible)
  expect(groups.flatMap(group => group.giftList.map(gift => highestGiftQuantity(gift, group)))).toEqual(most)
})
