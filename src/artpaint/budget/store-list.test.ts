/*
 * Checks that `shopCards` merges an ordered mural into its store card.
 */
import { expect, test } from 'vitest'
import { effectLinesOf } from '../order-lines'
import { shopCards } from './store-list'

test('a mural without styles stands once in the store, as the line of its order', () => {
  const ordered = effectLinesOf([{ id: 9, gid: 77, companyFlag: 'SN', colorNumber: '星空' }], {
    status: 'DISTRIBUTION',
  })
  // The array must have exactly one element, so the ordered line needs the id `77_0`; any other id
  // would leave a second card.
  const cards = shopCards([{ id: '77_0', companyFlag: 'SN' }], ordered, true)
  expect(cards).toMatchObject([{ lineId: 9, colorNumber: '星空' }])
})
