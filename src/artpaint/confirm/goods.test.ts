/*
 * Checks which goods a payment step yields: the lists sent to price and place a new order, and the
 * list shown for a later payment. Both tests build a step from cart lines, then compare selected
 * fields, so the other fields go unchecked.
 */
import { expect, test } from 'vitest'
import { makePaymentStep } from '../../../test/art-step'
import type { EffectLine } from '../cart'
import { goodsForNewOrder, goodsForPriceRequest, shownGoods } from './goods'

const line = (id: string, more: Partial<EffectLine> = {}): EffectLine => ({
  id,
  companyFlag: 'MV',
  colorNumber: 'A1',
  area: '客厅',
  materialQty: '10',
  ...more,
})

test('goods are priced and ordered with the area that is charged for each', () => {
  const mural = { companyFlag: 'SN', height: '250', width: '400', styleNumber: 'S5' } as const
  const mvCartList = [line('12'), line('112-3'), line('13', { materialQty: '', actualPrice: 90 })]
  const snCartList = [line('55_2-1', { ...mural, samplePlate: 'YB1' })]
  // Item 12 has a trial quantity of 2.5, so 10 + 2.5 is charged and sent as the text '12.50'. Item
  // 55 has 0, so its own area goes out as the number 10.
  const trialInfo = {
    goodsList: [
      { id: 12, colorNumber: 'A1', area: '客厅', trialQty: 2.5 },
      { id: 55, styleId: 2, colorNumber: 'A1', area: '客厅', trialQty: 0 },
    ],
  }
  const step = makePaymentStep({}, { orderType: 'DEPOSIT_ORDER', mvCartList, snCartList, trialInfo })
  step.fee = [line('77', { companyFlag: 'SN', sku: 'SNXG-DZF', materialQty: 1 })]
  expect(goodsForPriceRequest(step)).toMatchObject([
    { id: '12', qty: 10, acreage: 10, doubleQty: '12.50' },
    { id: '112', qty: 10 },
    { id: '13', qty: 1, acreage: 1, actualPrice: 90 },
    { id: '55', doubleQty: 10 },
    { id: '77', qty: 1, doubleQty: 1, colorNumber: '无', area: '无' },
  ])
  // The trial has no goods 112 or 13, so their decimalsQty falls back to '1', while the price
  // request leaves doubleQty out.
  expect(goodsForNewOrder(step)).toMatchObject([
    { id: '12', qty: '0', acreage: 10, decimalsQty: '12.50' },
    { id: '112', decimalsQty: '1' },
    { id: '13', acreage: 1, decimalsQty: '1', actualPrice: 90 },
    { id: '55', height: 250, width: 400, styleNumber: 'S5', decimalsQty: 10, samplePlate: 'YB1' },
    { id: '77', qty: 1, decimalsQty: 1, styleNumber: '图案定制' },
  ])
})

test('a later payment shows the area that was measured, and what brings it up to the least', () => {
  const effect = { brandId: 158, sku: 'MV1', colorNumber: 'A1', area: '客厅' }
  const topUp = { gid: 9, companyFlag: 'MV', skuName: '艺术漆补差', decimalsQty: 3 }
  const settlement = {
    orderGoodsInfos: [{ ...effect, gid: 12, decimalsQty: 10, baseInspectAcreage: 9 }, topUp],
  }
  // The first line's 8 equals neither 10 nor 9, so the measured 9 replaces it. The second line
  // matches no ordered goods and keeps its '7'.
  const list = [line('12', { ...effect, materialQty: '8' }), line('12-1', { area: '主卧', materialQty: '7' })]
  const shown = (more: object = {}) =>
    shownGoods(
      makePaymentStep({}, { orderType: 'FIRST_ORDER', list }, { settlement: { ...settlement, ...more } }),
    ).map(({ goodsName, materialQty }) => [goodsName, materialQty])
  const walls = [
    [undefined, 9],
    [undefined, '7'],
  ]
  expect(shown()).toEqual([...walls, ['艺术漆补差', 3]])
  // Once the settlement has xiaoguobucha, top-ups among the ordered goods aren't appended to the
  // list.
  expect(shown({ xiaoguobucha: { MV: topUp } })).toEqual(walls)
})
