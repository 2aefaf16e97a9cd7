/*
 * Tries the rules for a shipment on small contracts, without a screen or a server. One table
 * checks the quantity that a cart begins with, the other the verdict on a shipment and the goods
 * to fill up. The shipped goods are taken from the prepared contract, not from the constants in
 * the tables.
 */
import { expect, test } from 'vitest'
import { prepareContract, type ContractGoods } from './contract'
import { initialCartQuantity, checkContractShipment } from './shipment-rules'

/**
 * `contractWith` replaces these gids by the place in the contract, counted from 1. So `fills: [1,
 * 2]` means the first two lines.
 */
const paint: ContractGoods = { gid: 1, skuName: '面漆', isDelist: true }
const presale: ContractGoods = { gid: 2, skuName: '预售石膏', isDelist: true, isSellingForMining: true }
const levelling = { useMinShipQty: true, minShipQty: 650 }

/** Returns a contract with these goods. A shipment must contain at least 50 of them. */
const contractWith = (goods: [ContractGoods, left: number][], shipments = 2) =>
  prepareContract({
    minQty: 50,
    surplusSelfTakeNum: shipments,
    contractGoodsResponseList: goods.map(([line, remainQty], place) => ({
      ...line,
      gid: place + 1,
      remainQty,
    })),
  })

// The numbers are what is left and what the cart should begin with. For paint that is min(50, 200)
// = 50; levelling compound in presale has its own minimum, min(650, 1000) = 650.
test.each<[string, ContractGoods, number, number]>([
  ['less than the minimum is left', paint, 30, 30],
  ['more is left', paint, 200, 50],
  ['levelling compound in presale is left', { ...presale, ...levelling }, 1000, 650],
  ['little of it is left', { ...presale, ...levelling }, 300, 300],
])('a cart begins with the least that can be shipped: %s', (_, goods, left, quantity) => {
  const contract = contractWith([[goods, left]])
  expect(initialCartQuantity(contract, contract.contractGoodsResponseList[0]!)).toBe(quantity)
})

type Line = [ContractGoods, left: number, shipped: number]

// The text is a part of the expected message, and undefined means that no verdict is returned. Two
// shipments are left unless a case says otherwise. For example, 600 pieces of levelling compound
// are refused because 600 < min(2000, 650), although the whole shipment of 1100 is far above 50.
test.each<[string, Line[], string | undefined, { shipments?: number; fills?: number[] }?]>([
  ['nothing', [[paint, 500, 0]], '您还未选择要出货的商品哦！'],
  ['too little', [[paint, 500, 40]], '不能小于最低出货数50'],
  ['enough', [[paint, 500, 50]], undefined],
  ['a part of a small rest', [[paint, 30, 20]], '剩余数量30小于最低出货数量50'],
  ['a small rest', [[paint, 30, 30]], undefined],
  [
    'a small rest beside invalid goods',
    [
      [paint, 30, 30],
      [{ ...paint, isDelist: false }, 500, 0],
    ],
    undefined,
  ],
  ['a part with the last shipment', [[paint, 500, 400]], '剩余出货数为100', { shipments: 1 }],
  ['all with the last shipment', [[paint, 500, 500]], undefined, { shipments: 1 }],
  [
    'presale goods among others',
    [
      [presale, 500, 100],
      [paint, 500, 100],
    ],
    '“预售石膏”为预售商品，不能和其他商品混合出货',
  ],
  [
    'enough presale goods',
    [
      [presale, 500, 50],
      [paint, 500, 0],
    ],
    '“预售石膏”为预售商品，预计2～4天发货！',
  ],
  ['too few presale goods', [[presale, 500, 40]], '不能小于找平最低出货数50'],
  [
    'a part of the last presale goods',
    [
      [presale, 30, 20],
      [{ ...paint, ...levelling }, 500, 0],
    ],
    '总数30小于找平最低出货数50',
    { fills: [1] },
  ],
  [
    'too little levelling compound among enough goods',
    [
      [{ ...paint, ...levelling }, 2000, 600],
      [paint, 500, 500],
    ],
    '集团找平工程单出货规定，找平商品出货总数不能小于找平最低出货数650',
  ],
  [
    'a part of the last levelling compound',
    [
      [{ ...paint, ...levelling }, 300, 300],
      [{ ...paint, ...levelling }, 100, 0],
      [paint, 500, 0],
    ],
    '总数400小于找平最低出货数650',
    { fills: [1, 2] },
  ],
  [
    // Presale goods are shipped separately: the other goods needn't wait for them.
    'the last levelling compound, with more of it in presale',
    [
      [{ ...paint, ...levelling }, 300, 300],
      [{ ...presale, ...levelling }, 200, 0],
    ],
    undefined,
  ],
])('a shipment of %s', (_, lines, text, { shipments, fills } = {}) => {
  const contract = contractWith(
    lines.map(([goods, left]) => [goods, left]),
    shipments,
  )
  // A shipped quantity of 0 stands for goods that weren't chosen. They stay in the contract, where
  // they still count towards what is left.
  const shipped = contract.contractGoodsResponseList.flatMap((goods, place) => {
    const quantity = lines[place]![2]
    return quantity ? { goods, quantity } : []
  })
  const verdict = checkContractShipment(contract, shipped, false)
  expect(verdict?.text).toEqual(text && expect.stringContaining(text))
  // Only a refusal can name goods to fill up. For other verdicts, and for refusals without `rest`,
  // this compares undefined with undefined.
  expect(verdict?.kind === 'refused' ? verdict.rest?.map(({ gid }) => gid) : undefined).toEqual(fills)
})
