/*
 * Runs effectChangeProblem on small carts built from four sample lines and matches the returned
 * text, which is empty when the effects can be saved.
 */
import { expect, test } from 'vitest'
import type { ArtLine } from '@/core/trade/art-lines'
import type { EffectLine } from './cart'
import { effectChangeProblem } from './goods-change'

const wall: EffectLine = {
  id: '12',
  companyFlag: 'MV',
  goodsName: '流沙绒',
  colorNumber: 'A1',
  materialQty: '10',
}
const mural: EffectLine = { ...wall, id: '55_2', companyFlag: 'SN', goodsName: '山水' }
/**
 * Has neither colour nor area, so it passes only while lineId is set; the case that clears lineId
 * gets the incomplete text.
 */
const ofNewLine: EffectLine = { id: '60', lineId: 1, companyFlag: 'NEW' as ArtLine, goodsName: '新品' }
const fee: EffectLine = { id: '77', companyFlag: 'SN', sku: 'SNXG-DZF' }

test.each<[string, EffectLine[], string | RegExp]>([
  ['whole effects, with the fee for a design', [wall, mural, fee], /^$/],
  ['one of a new line, of which the order knows no colour and no area', [wall, ofNewLine], /^$/],
  ['one of a new line that was just chosen', [{ ...ofNewLine, lineId: '' }], /^新品中，基检信息不完整/],
  ['nothing but the fee', [fee], '您还没有添加商品信息哦！'],
  ['no colour', [mural, { ...wall, colorNumber: '' }], '流沙绒中，基检信息不完整，请先完善信息！'],
  ['a wall without an area', [{ ...mural, materialQty: '0.00' }], /^面积不能为0哦/],
  ['the same effect twice', [wall, { ...wall, id: '12-1' }], /存在重复的【A1】色号/],
])('the effects of an order are saved only as a whole: %s', (_, lines, text) => {
  // A string only has to occur somewhere in the result, so an expected '' would match any text;
  // hence /^$/ for success.
  expect(effectChangeProblem(lines)).toMatch(text)
})
