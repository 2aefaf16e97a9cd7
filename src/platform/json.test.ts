/*
 * Checks how JSON from the server becomes records without `null`, and that such a record can be
 * written back unchanged.
 */
import { expect, test } from 'vitest'
import { readJson, writeJson } from './json'

test('what the server leaves open counts as absent, and goes back as it came', () => {
  const text = '{"id":5,"qty":0,"person":{"number":null,"tags":["",false]},"price":null}'
  const record = readJson<{ price?: number; person: { number?: string } }>(text)!
  // The default of 12 applies only to `undefined`; a `null` would get past it. The key itself must
  // stay, or `writeJson` would lose `"price":null`.
  const { price = 12, person } = record
  expect([price, person.number, 'price' in record]).toEqual([12, undefined, true])
  expect(writeJson(record)).toBe(text)
})

test('lists hold no gaps that would break a loop, and an empty text in place of one is empty', () => {
  expect(readJson('[null,{"lines":[null,1]}]')).toEqual([{ lines: [1] }])
  // `isDelist` keeps its empty text because the pattern for list names is case-sensitive and wants
  // `List` at the end.
  expect(readJson('{"list":"","goodsList":"","goodsInfoVOList":"","isDelist":"","remark":""}')).toEqual({
    list: [],
    goodsList: [],
    goodsInfoVOList: [],
    isDelist: '',
    remark: '',
  })
})

test.each([undefined, '', 'null', '<html>busy</html>'])('%j says nothing', text => {
  expect(readJson(text)).toBeUndefined()
})
