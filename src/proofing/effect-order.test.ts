import { expect, test } from 'vitest'
import type { CartLine } from '@/artpaint/cart'
import { inBoardColours } from './effect-order'

const wall = (effect: string, colorNumber: string, index: number): CartLine => ({
  id: `${effect}-${index}`,
  companyFlag: 'MV',
  sku: effect,
  colorNumber,
  area: String(index),
})
const walls = (text: string) => text.split(' ').map((one, index) => wall(one[0]!, one.slice(1), index))

// An effect is a letter, its colour a number.
test.each([
  ['one is proofed in its colour, one in another', 'A1 B1 C1', 'A1 B2', 'A1 B2 C1'],
  ['only one of its colours is proofed', 'A1 A2', 'A1', 'A1 A2'],
  ['several walls share the colour', 'A1 A1 B1', 'A2', 'A2 A2 B1'],
  ['one of its colours is replaced', 'A1 A2', 'A2 A3', 'A3 A2'],
  ['the customer has seen several new colours', 'A1 A2', 'A3 A4', 'A3 A4'],
])('the effects of an order when %s', (_, ordered, proofed, expected) => {
  const boards = walls(proofed).map(({ sku, colorNumber }, id) => ({
    id,
    sku,
    colorNumber,
    samplePlate: '1',
  }))
  const lines = inBoardColours(walls(ordered), boards)
  expect(lines.map(({ sku, colorNumber }) => `${sku}${colorNumber}`).join(' ')).toBe(expected)
  const isShown = ({ sku, colorNumber }: CartLine) =>
    boards.some(board => board.sku === sku && board.colorNumber === colorNumber)
  expect(lines.map(({ samplePlate }) => Boolean(samplePlate))).toEqual(lines.map(isShown))
})
