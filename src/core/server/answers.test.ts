/*
 * Checks how server answers become lists, numbers, booleans and ids before the app relies on them.
 * The strict readers throw a Refusal on a wrong form, while the converters walk through nested
 * answers and change only the named fields. A missing id must neither match another id nor be
 * offered for choice.
 */
import { expect, test } from 'vitest'
import {
  requiredAmount,
  isSameId,
  parseList,
  recordsWithId,
  parseNumber,
  withBooleans,
  withNumbers,
  yuanAsReceived,
} from './answers'
import { Refusal } from './request'

test('lists and amounts are read in every form that they come in; any other is a failure', () => {
  const line = { id: 1 }
  for (const form of [[line], { 0: line }, { list: [line] }, { list: { 0: line } }])
    expect(parseList(form)).toEqual([line])
  expect(parseList('')).toEqual([])
  // Unlike the empty text, an empty object is no list, and the text '[]' isn't parsed into one.
  for (const form of [undefined, {}, line, '[]' as unknown as object])
    expect(() => parseList(form)).toThrow(Refusal)

  expect([0, '0', '1,234.50', -3].map(requiredAmount)).toEqual([0, 0, 1234.5, -3])
  for (const form of [undefined, '', ' ', '--', NaN, {} as string]) {
    expect(() => requiredAmount(form)).toThrow(Refusal)
    expect(parseNumber(form)).toBeUndefined()
  }
})

test('an answer has numbers where they came as text, and leaves codes and names alone', () => {
  const sent = { money: '0', sku: '007', lines: [{ money: '', id: '5' }, { money: '--' }] }
  // '--' stays because parseNumber gives undefined and the text itself is the fallback; '' is
  // falsy, so it ends as undefined.
  expect(withNumbers(sent, ['money', 'id'])).toEqual({
    money: 0,
    sku: '007',
    lines: [{ money: undefined, id: 5 }, { money: '--' }],
  })
})

test.each([
  [['true', 1, true], true],
  [['false', 0, '0', false], false],
  [['', undefined], undefined],
  [['MAYBE'], 'MAYBE'],
])('%j as yes or no is %s', (values, read) => {
  for (const mayPay of values)
    expect(withBooleans({ name: 'false', lines: [{ mayPay }] }, ['mayPay'])).toEqual({
      name: 'false',
      lines: [{ mayPay: read }],
    })
})

test('records without an id are not one, and none of them can be chosen', () => {
  const [none, one, other] = [[undefined, 0, '0', ''], 7, '7']
  for (const id of none) expect([isSameId(id, id), isSameId(one, id)]).toEqual([false, false])
  expect(isSameId(one, other)).toBe(true)
  const named = [{ id: one }, { id: 0, code: 'MD1' }]
  // The record with id 0 is kept for its code: firstId skips the 0 and finds 'MD1'.
  const sent: { id?: number | string; code?: string }[] = [...none.map(id => ({ id })), ...named]
  expect(recordsWithId(sent, 'id', 'code')).toEqual(named)
  expect(recordsWithId(undefined, 'id')).toEqual([])
})

// The amount isn't parsed here, so '1.50' keeps its last zero.
test('an amount that isn’t known is written as none', () =>
  expect([0, '1.50', '', undefined].map(amount => yuanAsReceived(amount))).toEqual([
    '¥0',
    '¥1.50',
    '¥-',
    '¥-',
  ]))
