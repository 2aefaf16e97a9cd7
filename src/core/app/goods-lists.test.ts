/*
 * Opens both goods layouts, each as the tab and as a page, stores a choice, and checks that
 * closing the other layout leaves the chosen pair.
 */
import { expect, test } from 'vitest'
import { store } from '@/platform/store'
import { viewStack, View } from '@/platform/views'
import { closeUnchosenGoodsLayout } from './goods-lists'

test.each([
  ['V2.0', 'qdrGoodsListV2'],
  ['V1.0', 'qdrGoodsList'],
] as const)('with the layout %s only %s stays open', (version, kept) => {
  const ids = ['qdrGoodsList.html', 'qdrGoodsList', 'qdrGoodsListV2.html', 'qdrGoodsListV2']
  viewStack.push(...ids.map(id => new View(id, id, {}, undefined)))
  store.set('goodsListVersion', version)
  closeUnchosenGoodsLayout()
  // Comparing the whole list also proves that the tab still comes before its page.
  expect(viewStack.map(view => view.id)).toEqual([`${kept}.html`, kept])
})
