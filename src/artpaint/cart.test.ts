/*
 * Checks the cart's rules on plain objects: first problems, ids, areas and price limits, then what
 * becomes of lines and dispatch records that come from the server. The cart tests share two base
 * lines and spread changes over them, so no row affects another.
 */
import { expect, test } from 'vitest'
import {
  areaOfWall,
  copyLine,
  findEffectProblem,
  goodsIdOf,
  joinCarts,
  cartsByProductLine,
  type EffectLine,
} from './cart'
import { dispatchRecordText } from './dispatch'
import type { DispatchRecord } from './order'
import { effectLinesOf } from './order-lines'
import { allowedPrice } from './prices'
import type { ArtLine } from '@/core/trade/art-lines'

/**
 * The defaults pass every check of `findEffectProblem`, so a row fails only through the fields it
 * overrides.
 */
const line = (fields: Partial<EffectLine> = {}): EffectLine => ({
  id: '12',
  companyFlag: 'MV',
  goodsName: '流沙绒',
  colorNumber: 'A1',
  materialQty: '10',
  ...fields,
})
const mural = line({ id: '77_5', companyFlag: 'SN', goodsName: '山水' })

// The first two rows look like duplicates but aren't: `12` and `12-1` differ in area, `123` merely
// begins with the same digits, and `77_5` and `77_6` are different effects.
test.each<[EffectLine[], string | undefined]>([
  [[line(), line({ id: '12-1', area: '电视墙' }), line({ id: '123' })], undefined],
  [[mural, { ...mural, id: '77_6' }], undefined],
  [[line({ colorNumber: '' })], '请输入【流沙绒】色号！'],
  [[{ ...mural, colorNumber: undefined }], '请选择【山水】配色方案！'],
  [[line({ materialQty: undefined })], '请输入【流沙绒】面积！'],
  [[line({ materialQty: '.' })], '请输入【流沙绒】面积！'],
  [[line(), line({ id: '12-1' })], '已选【流沙绒】存在重复的【A1】色号、【】施工区域，请重新编辑！'],
])('what stands in the way of a budget (%#): %2$s', (lines, text) => {
  expect(findEffectProblem(lines)?.text).toBe(text)
})

// For effect `12` the numbers in use are 0 (no suffix) and 2, so the copy gets 3. The 7 of `123-7`
// belongs to another effect. An emptied `lineId` keeps the copy from posing as the order's
// existing line.
test('a further line of an effect has a number that no other one has', () => {
  const lines = [line({ lineId: 5 }), line({ id: '12-2' }), line({ id: '123-7' })]
  expect(copyLine(lines[1]!, lines)).toMatchObject({ id: '12-3', lineId: '', colorNumber: 'A1' })
  expect(copyLine(mural, [mural]).id).toBe('77_5-1')
  expect(goodsIdOf('77_5-1')).toBe('77')
})

// 250 cm × 400 cm = 100,000 cm², divided by 10,000 gives 10.00 m².
test('the area of a wall comes from its height and width', () => {
  expect(areaOfWall('250', '400')).toBe('10.00')
  expect(areaOfWall('250', undefined)).toBe('0.00')
})

// The lower limit depends on the fields given: the member price 80, 90% of 99 = 89.1 without one,
// or 158 × 0.85 = 134.30 for `YJ`. `toEqual` also tells the text `'90'` from the number 90.
test.each<[Partial<EffectLine>, string, number | string, string | undefined]>([
  [{ retailPrice: 100, vipPrice: 80 }, '90', '90', undefined],
  [{ retailPrice: 100, vipPrice: 80 }, '70', 80, '不能低于会员价80'],
  [{ retailPrice: 99 }, '', 89.1, '不能低于89.1(零售价的9折)'],
  [{ retailPrice: 100, vipPrice: 80 }, '120', 100, '不能高于零售价100'],
  [{ retailPrice: 100, vipPrice: 130 }, '90', 100, '不能高于零售价100'],
  [{ companyFlag: 'YJ', retailPrice: 158, minRetailPrice: 0.85 }, '100', '134.30', '不能低于134.30'],
  [{}, '0', '0', undefined],
])('of an effect with %o the price %s becomes %s', (fields, typed, price, reason) => {
  expect(allowedPrice(line(fields), typed)).toEqual({ price, reason })
})

// `cartsByProductLine` puts the unknown line into the first cart but leaves its `companyFlag`
// alone, so joining the carts gives back equal lines.
test('effects of a line that the app doesn’t know yet stay in their order, and their records can be read', () => {
  const companyFlag = 'NEW' as ArtLine
  const order = { status: 'UNDER_CONSTRUCTION', structureCode: '', cityName: '' } as const
  const lines = effectLinesOf([{ id: 1, gid: 9, companyFlag, skuName: '新品' }], order)
  expect(lines).toMatchObject([{ companyFlag, goodsName: '新品' }])
  expect(joinCarts(cartsByProductLine(lines))).toEqual(lines)
  expect(dispatchRecordText({ companyFlag, fwDispatchType: 'DISTRIBUTION' }).progress).toBe('基检派单')
})

test.each([
  [undefined, 'MV'],
  ['', 'MV'],
  ['172', 'SN'],
  [114, 'ZP'],
])('an old line of the brand %s is of the line %s', (brandId, companyFlag) => {
  // Without a `companyFlag`, the product line has to come from `brandId`, which may be text or a
  // number.
  const order = { status: 'COMPLETED' } as const
  expect(effectLinesOf([{ id: 1, gid: 9, brandId }], order)).toMatchObject([{ companyFlag }])
})

test.each([
  ['QUALIFIED', '找平合格'],
  ['UNQUALIFIED', '找平不合格'],
  ['PARTLY', '-'],
  [undefined, '-'],
])('an inspection with the result %s reads %s', (deliveryResult, text) => {
  // The cast lets the table pass a result such as `PARTLY`, which reads `-` just like a missing
  // one.
  const record = { fwDispatchType: 'BASIC_INSPECTION', companyFlag: 'ZP', deliveryResult } as DispatchRecord
  expect(dispatchRecordText(record).result).toBe(text)
})
