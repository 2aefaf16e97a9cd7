/*
 * Pins down how loosely the server's lists and numbers are read, and where reading ends in a
 * `Refusal` instead of an empty list or 0.
 */
import { expect, test } from 'vitest'
import { amountIn, listIn, numberIn, withNumbers, yuanAsSent } from './answers'
import { Refusal } from './request'

test('lists and amounts are read in every form that they come in; any other is a failure', () => {
  const line = { id: 1 }
  for (const form of [[line], { 0: line }, { list: [line] }, { list: { 0: line } }])
    expect(listIn(form)).toEqual([line])
  // The text `[]` looks like a list but isn't parsed; the cast only gets it past the parameter's
  // type.
  for (const form of [undefined, {}, line, '[]' as unknown as object])
    expect(() => listIn(form)).toThrow(Refusal)

  expect([0, '0', '1,234.50', -3].map(amountIn)).toEqual([0, 0, 1234.5, -3])
  for (const form of [undefined, '', ' ', '--', NaN, {} as string]) {
    expect(() => amountIn(form)).toThrow(Refusal)
    expect(numberIn(form)).toBeUndefined()
  }
})

test('an answer has numbers where they came as text, and leaves codes and names alone', () => {
  const sent = { money: '0', sku: '007', lines: [{ money: '', id: '5' }, { money: '--' }] }
  // An empty text becomes undefined and `--` stays text. `sku` isn't among the names, so it keeps
  // its zeros.
  expect(withNumbers(sent, ['money', 'id'])).toEqual({
    money: 0,
    sku: '007',
    lines: [{ money: undefined, id: 5 }, { money: '--' }],
  })
})

test('an amount that isn’t known is written as none', () =>
  expect([0, '1.50', '', undefined].map(amount => yuanAsSent(amount))).toEqual(['¥0', '¥1.50', '¥-', '¥-']))
