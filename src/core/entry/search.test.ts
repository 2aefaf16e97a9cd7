/*
 * Checks that typed or pasted text becomes a bare phone number only when it holds nothing else.
 */
import { expect, test } from 'vitest'
import { cleanSearchText } from './search'

// `138-0000-` is too short for a number and keeps its hyphens; the letters in `DD13800000006` make
// it a code.
test.each([
  ['138-0000-0006', '13800000006'],
  ['+86 138 0000 0006', '13800000006'],
  ['１３８００００００００', '13800000000'],
  ['\u202A138\u2011\u00A00000\u20110006\u202C。', '13800000006'],
  ['138-0000-', '138-0000-'],
  ['李业主。', '李业主'],
  ['ＰＰＲ２５锁扣（锁母）', 'PPR25锁扣（锁母）'],
  ['DD13800000006', 'DD13800000006'],
])('whoever searches for %s looks for %s', (typed, wanted) => {
  expect(cleanSearchText(typed)).toBe(wanted)
})
