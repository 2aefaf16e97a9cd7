import { expect, test } from 'vitest'
import { tidyNumber, numberFieldAfterInput, type NumberForm } from './typed-numbers'

/** Enters a text into a field. The caret is written as "|". */
function enter(field: string, entered: string, form?: NumberForm) {
  const [before = '', after = ''] = field.split('|')
  const held = numberFieldAfterInput({ before, after }, entered, form)
  return held && `${held.before}|${held.after}`
}

test.each<[text: string, number: string | undefined, form?: NumberForm]>([
  ['1800。5', '1800.5'],
  ['１２．５', '12.5'],
  ['1250元（2桶）', '1250'],
  ['油漆尾款金额：¥12,345.60', '12345.60'],
  ['￥ 1，250', '1250'],
  ['12 345.60 元', '12345.60'],
  ['12 50', '1250'],
  ['定金1250。', '1250'],
  ['3.5m2', '3.5'],
  ['35.6㎡', '35.6'],
  ['2 桶', '2'],
  ['2026-03-05 3桶 8012 共1250元', '1250'],
  ['1250元5角', '1250.5'],
  ['1,250元5角2分', '1250.52'],
  ['3元5分', '3.05'],
  ['12 元 5 毛（2桶）', '12.5'],
  ['3元5（2桶）', '3.5'],
  ['12元5桶', '12'],
  ['12块5', '12.5'],
  ['12块5毛（2桶）', '12.5'],
  ['3块5桶', undefined],
  ['12点5', '12.5'],
  ['×3', '3'],
  ['3桶×18L 共1250元', '1250'],
  // Texts with several numbers, or with a number that isn't the amount.
  ['5L 8012', undefined],
  ['12.5 3', undefined],
  ['1,25', undefined],
  ['1.250,00', undefined],
  ['12.345.6', undefined],
  ['100-200元', undefined],
  ['3×2.8', undefined],
  ['3x4', undefined],
  ['5X7米', undefined],
  ['3 * 4', undefined],
  ['1250x2', undefined],
  ['1250元 x 2', undefined],
  ['3桶×1250元', undefined],
  ['3桶 x ¥1250', undefined],
  ['1250到1300元', undefined],
  ['1250元至1300', undefined],
  ['1250元/桶×3', undefined],
  ['1250元+300', undefined],
  ['1250元 2', '1250'],
  ['5角', undefined],
  ['定金¥300，尾款¥900', undefined],
  ['2026-03-05', undefined],
  ['A1021', undefined],
  ['1.2万元', undefined],
  ['1.2w', undefined],
  ['两桶', undefined],
  ['12.345', '12.34'],
  ['12.5', '12', { decimals: 0 }],
  ['1,250.50', '1250', { decimals: 0 }],
  ['3桶 1250元/桶', '3', { decimals: 0, counts: true }],
  ['1250元', undefined, { decimals: 0, counts: true }],
  ['18L3桶', undefined, { decimals: 0, counts: true }],
  ['13800000000', undefined, { maxlength: 10 }],
  ['－20', '20'],
  ['－20', '-20', { signed: true }],
  ['-¥1,250.00', '-1250.00', { signed: true }],
  ['−¥20（退）', '-20', { signed: true }],
])('"%s", put in at once, is %s', (text, number, form) => {
  expect(enter('|', text, form)).toBe(number && `${number}|`)
})

test.each<[field: string, entered: string, held: string | undefined, form?: NumberForm]>([
  ['12|50', '元', undefined],
  ['12|50', '，', undefined],
  ['1|250', '.', undefined],
  ['12.|50', '.', undefined],
  ['12.34|', '5', undefined],
  ['12|50', '。', '12.|50'],
  ['12|50', '３', '123|50'],
  ['0|', '5', '5|'],
  // The first digit is changed.
  ['|000', '2', '2|000'],
  ['12.|', '5', undefined, { decimals: 0 }],
  ['20|', '-', undefined, { signed: true }],
  ['|20', '－', '-|20', { signed: true }],
  ['12|', '00', '1200|'],
  ['12|50', '3元（2桶）', '3|'],
  ['12.5|', '12.5', '12.5|'],
  ['12|50', '好的', undefined],
  // A spoken text arrives in pieces.
  ['1250|', '（2桶）', undefined],
  ['1250|', '2桶', undefined],
  ['1250|', '5角', undefined],
  ['12|', '点5', '12.5|'],
  ['12.3|', '点5', undefined],
  ['12|', '块5', '12.5|'],
  ['12|', '元5角', '12.5|'],
  ['1250|', '元（2桶）', '1250|'],
  ['300|', '加200', undefined],
  ['300|', '-200', undefined],
  ['300|', '加工费200', '200|'],
  ['3|', 'x4', undefined, { counts: true }],
  ['12|', '（2面墙）', undefined, { counts: true }],
  ['12|', '15平米', '15|', { counts: true }],
])('in a field with %s, %s makes %s', (field, entered, held, form) => {
  expect(enter(field, entered, form)).toBe(held)
})

test.each([
  ['050', '50'],
  ['12.', '12'],
  ['.5', '.5'],
  // Not a number: the screen tells the user.
  ['.', '.'],
])('%s is left as %s', (typed, finished) => {
  expect(tidyNumber(typed)).toBe(finished)
})
