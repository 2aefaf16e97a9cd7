/*
 * Checks how typed texts are tidied without joining what must stay apart. The removed part leaves
 * a separator or nothing, depending on the characters on either side of it.
 */
import { expect, test } from 'vitest'
import {
  placeSearchText,
  withoutSpecialCharacters,
  tidyAddress,
  tidyRemark,
  withoutBreaks,
  withPlainSigns,
} from './text'

test('full-width signs become plain ones, and nothing else changes', () => {
  expect(withPlainSigns('（＋８６）１３８－０００，３５．６㎡，￥5。')).toBe('(+86)138-000,35.6㎡,￥5。')
})

// The last case ends in a space because a digit may still be typed after the bracket. Between "A"
// and "B" nothing is left, since no digit follows.
test.each([
  ['3栋-2单元, 门口有"狗"', '3栋-2单元, 门口有狗'],
  ['<b>A&B</b>（“东”）', 'bAB/b东'],
  ['家👨‍👩‍👧3️⃣❤️☎①©3号', '家3号'],
  ['重庆 𠮷 m² 50%', '重庆 𠮷 m² 50%'],
  ['8012（“18L”）8013(', '8012 18L 8013 '],
])('cleans what was typed: %s', (typed, cleaned) => {
  expect(withoutSpecialCharacters(typed)).toBe(cleaned)
})

test.each([
  [withoutBreaks, '8012 客厅\r\n8013 卧室 \n\n周末送，\n有电梯\n', '8012 客厅 8013 卧室 周末送，有电梯'],
  [tidyRemark, ' A1021 3桶 8012 5桶\n客厅 灰色 ', 'A1021 3桶 8012 5桶 客厅灰色'],
  [tidyRemark, '8012.\n5L', '8012. 5L'],
  [tidyRemark, '５Ｌ\u3000８０１２', '５Ｌ ８０１２'],
  [tidyAddress, '天府花园5 2 301 ', '天府花园5-2-301'],
  [tidyAddress, '天府花园 A座\n1201', '天府花园A座1201'],
])('$0.name never makes one thing of two: $1', (tidy, typed, sent) => {
  expect(tidy(typed)).toBe(sent)
})

// Runs of hyphens shrink before slashes, underscores and brackets are handled, so "a/-b" still
// ends up with two.
test.each([
  ['锦江区#12号（东门）, 3/4栋', '锦江区12号东门 3-4栋'],
  ['a---b', 'a-b'],
  ['a___b', 'a--b'],
  ['a/-b', 'a--b'],
  ['a-(-b', 'a--b'],
  [undefined, ''],
])('searches by an address without punctuation: %s', (address, searched) => {
  expect(placeSearchText(address)).toBe(searched)
})
