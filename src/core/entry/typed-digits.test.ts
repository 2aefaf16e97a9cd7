/*
 * Puts phone and code texts into a field in one step and compares what the field then holds. Each
 * row writes the field as one string with "|" for the caret; `fieldText` splits it for the
 * function under test and `shown` joins the result again, so a row checks the caret as well as the
 * digits.
 */
import { expect, test } from 'vitest'
import { digitsFieldAfterInput, phoneFieldAfterInput } from './typed-digits'
import type { FieldText } from './typed-numbers'

/** Splits the text of a field at the caret, which is written as "|". */
const fieldText = (field: string): FieldText => {
  const [before = '', after = ''] = field.split('|')
  return { before, after }
}
/**
 * Passes `undefined` through, so a refused text stays distinct from an emptied field, which would
 * read "|".
 */
const shown = (held?: FieldText) => held && `${held.before}|${held.after}`

// `undefined` means refused. Without `landline`, "028-85556666分机801" is refused, because its
// extension counts as a second number.
test.each<[field: string, entered: string, held: string | undefined, form?: { landline: boolean }]>([
  ['|', '1.李业主 13800000006', '13800000006|'],
  ['|', '17栋301 李业主 138-0000 0006', '13800000006|'],
  ['|', '1203 +86 138 0000 0006 转801', '13800000006|'],
  ['13900000007|', '李业主 13800000006 12栋301', '13800000006|'],
  ['13900000007|', '13800000006', '13800000006|'],
  ['|', '13800000006 或13900000007', undefined],
  ['|', '5栋1203 李业主', undefined],
  // A number that was cut would be somebody else's.
  ['|', '138000000061', undefined],
  ['|', '电话：028-80001004', '02880001004|'],
  ['|', '李业主 5栋1203 028-80001004转12', '028-80001004转12|', { landline: true }],
  ['|', '028-85556666分机801', '028-85556666分机801|', { landline: true }],
  ['|', '028-85556666 转分机：801', '028-85556666转分机:801|', { landline: true }],
  ['|', '028-85556666分机801', undefined],
  // The text is entered in several pieces, or into the middle of a number.
  ['138|', '0000 0006', '13800000006|'],
  ['138|0006', '０', '1380|0006'],
  ['138|00000006', '5', undefined],
  ['86138000000|', '06', '13800000006|'],
  ['028-8000|', '1004', '028-80001004|', { landline: true }],
])('a phone field with %s holds, after "%s", %s', (field, entered, held, form) => {
  // With 11 as the limit, "5" typed into "138|00000006" makes 12 digits and is refused.
  expect(shown(phoneFieldAfterInput(fieldText(field), entered, { maxlength: 11, ...form }))).toBe(held)
})

test.each([
  ['|', '【验证码】5分钟内有效：123456。', '123456|'],
  ['123|', '456', '123456|'],
  ['12|3456', '9', undefined],
  ['111111|', '123 456', '123456|'],
  ['|', '1234567', undefined],
  ['|', '123456，13800000006', '123456|'],
  ['12|', '好', undefined],
])('a field for six digits with %s holds, after "%s", %s', (field, entered, held) => {
  expect(shown(digitsFieldAfterInput(fieldText(field), entered, 6))).toBe(held)
})
