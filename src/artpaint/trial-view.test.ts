/*
 * Checks how `trialView` turns a price calculation into blocks, and how `hasTopUp` matches lines.
 * The tests of the view go through `showTrial`, which signs a user in first because the blocks
 * depend on who is looking. They share one entry and vary the map's keys, the lines and the kind
 * of price.
 */
import { expect, test } from 'vitest'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import type { EffectLine } from './cart'
import { hasTopUp, type Trial, type TrialEntry } from './trial'
import { trialView } from './trial-view'

/**
 * The numbers fit together, so the expected texts can be checked by hand: 18 + 2 reaches the least
 * area of 20, and the top-up of 2 costs 2 x 200 = 400 at retail or 2 x 250 = 500 at the other
 * price.
 */
const entry: TrialEntry = {
  materialQty: 18,
  totalMoney: 3600,
  totalMarkMoney: 4500,
  trialQty: 2,
  trialTotalMoney: 400,
  trialTotalMarkMoney: 500,
  totalLeastPfm: 20,
  retailPrice: 200,
  markPrice: 250,
}
/**
 * The two prices differ on purpose: the note about the discount budget depends on it.
 */
const paint: EffectLine = {
  id: '12',
  companyFlag: 'MV',
  sku: 'MV9',
  goodsName: '夯土',
  goodsLevelType: '尊享',
  retailPrice: 300,
  markPrice: 280,
}
const fee: EffectLine = {
  id: '9_0',
  companyFlag: 'SN',
  sku: 'SNXG-DZF',
  materialQty: 2,
  retailPrice: 150,
  markPrice: 160,
}

async function showTrial(
  map: Trial['trialTotalInfoMap'],
  lines: EffectLine[],
  isRetail: boolean,
  as = 'seller',
) {
  await startTestApp()
  await signInAs(as)
  return trialView({ trialTotalInfoMap: map, totalPrice: 4000, totalMarkPrice: 5000 }, lines, isRetail).blocks
}

test('a line brought up to its least area says how, at either price', async () => {
  const [retail] = await showTrial({ QDR: entry }, [], true)
  expect(retail).toMatchObject({
    title: '公装艺术漆信息',
    rule: '每单最低平方米数：20',
    money: 3600,
    totalArea: 20,
    totalMoney: 4000,
    explanation: '补单金额(400) = 补单面积(2) x 该产品线最高单价(200)',
  })
  // The total is now 4500 + 500 = 5000, and a second minimum joins the rule.
  const [mark] = await showTrial({ QDR: { ...entry, eachLeastPfm: 5 } }, [], false)
  expect(mark).toMatchObject({
    totalMoney: 5000,
    rule: '每个（一个效果）最低平方米数：5；每单最低平方米数：20',
  })
})

// The fee adds 2 x 150 = 300, so the murals come to 3600 + 400 + 300 = 4300, while the other line
// stays at 4000.
test('the design of murals counts in the sum of their line alone', async () => {
  const [murals, others] = await showTrial({ SN: entry, ZP: entry }, [fee], true)
  expect(murals).toMatchObject({ designs: { count: 2, money: 300 }, totalMoney: 4300 })
  expect(others).toMatchObject({ designs: undefined, totalMoney: 4000 })
})

test('where the store shows another price, the discount budget explains a minimum charge', async () => {
  const map = {
    TOTAL1: { ...entry, minCharge: 4000 },
    MV9: { ...entry, minCharge: 4000 },
    MV_A: entry,
    GQ: entry,
  }
  // `MV_A` and `GQ` get no block, which is why `others` is empty.
  const [together, alone, ...others] = await showTrial(map, [paint], false)
  expect(others).toEqual([])
  expect(together!.rule).toBeUndefined()
  // The charge shown is 4500 + 500 = 5000, not the `minCharge` of 4000, which applies to retail
  // prices.
  expect(together!.explanation).toMatch(
    /^补单金额\(500\) = 最低收费金额\(5000\) - 商品计算金额\(4500\)\s+请参考/,
  )
  // This block keeps its rule because the level of `paint` is not 单效果, so the line doesn't count
  // as charged by it.
  expect(alone).toMatchObject({ heading: '单效果信息', title: 'MV9（夯土）', rule: '最低收费金额：4000元' })
  const [retail] = await showTrial(map, [paint], true)
  expect(retail!.explanation).toBe('补单金额(400) = 最低收费金额(4000) - 商品计算金额(3600)')
})

test('only Westvale counts the whole house together', async () => {
  // Once `ALL` is present, `MV` gets no block for either user.
  const map = { ALL: entry, MV: entry }
  expect(await showTrial(map, [], true)).toEqual([])
  const blocks = await showTrial(map, [], true, 'westvale')
  expect(blocks.map(({ title }) => title)).toEqual(['全屋信息'])
})

test('a top-up belongs to the very line that it was made for', () => {
  const added = { trialQty: 2, trialTotalMoney: 400 }
  const trial = {
    goodsList: [
      { id: 12, colorNumber: 'A1', ...added },
      { id: 57, styleId: 3, ...added },
    ],
  }
  // '123' guards against matching by prefix alone, and '57_4' against ignoring the style.
  const topped = ['12', '12-1', '123', '57_3', '57_4'].filter(id =>
    hasTopUp(trial, { ...paint, id, colorNumber: id.startsWith('57') ? undefined : 'A1' }),
  )
  expect(topped).toEqual(['12', '12-1', '57_3'])
})
