/*
 * Checks the texts and tables shown for a contract, from the fields as the server sends them to
 * the finished strings. Contracts pass through prepareContract first, because the functions under
 * test rely on its lists and site numbers. Discounts, order numbers and promotion tables need no
 * whole contract and are tested on small objects.
 */
import { expect, test } from 'vitest'
import { prepareContract, type ContractPromotion, type SentContract } from './contract'
import {
  advanceBalanceText,
  contractFacts,
  goodsDiscountText,
  moneyFacts,
  shipmentCountTable,
  shortOrderNumber,
} from './contract-facts'
import { promotionTable } from './promotion'

/**
 * Gives undefined if no fact has the label, so a renamed label fails the test too.
 */
const valueOf = (facts: { label: string; value: string }[], label: string) =>
  facts.find(fact => fact.label === label)?.value

test('what the server leaves out is empty, and goods can be shipped only while they are on the market', () => {
  const contract = prepareContract({
    contractPhotos: 'a.png,b.png',
    contractGoodsResponseList: [
      { gid: 1, isDelist: true },
      { gid: 2, isDelist: true, goodsStatus: '0' },
      { gid: 3, isDelist: true, goodsStatus: 2 },
      { gid: 4 },
    ],
    deliveryAddressList: [
      { delivererName: '李业主', deliveryProvince: '重庆市', deliveryCity: '重庆市', estateInfo: '3栋' },
    ],
  })
  // A missing status counts as 1 and the text '0' as 0. Status 0 overrules isDelist, and a missing
  // isDelist becomes false even with status 1.
  expect(
    contract.contractGoodsResponseList.map(({ goodsStatus, isDelist }) => [goodsStatus, isDelist]),
  ).toEqual([
    [1, true],
    [0, false],
    [2, true],
    [1, false],
  ])
  // Province and city are the same here, and the joined address names them once.
  expect(contract.deliveryAddressList).toMatchObject([
    { id: 1, deliveryName: '李业主', shipmentAddress: '重庆市3栋' },
  ])
  expect(contract.contractPhotos).toEqual(['a.png', 'b.png'])
  expect(contract.operationLogs).toEqual([])
  expect(valueOf(contractFacts(contract), '生效日期')).toBe('--')
})

test.each<[SentContract, string, string]>([
  [{ totalGoodsAmount: 1000, discountPrice: 50.125, payAmount: '300', onlinePay: 99.9 }, '¥549.97', '300.00'],
  [{ totalGoodsAmount: 100, payAmount: 3000, shippedAmount: 1200.4 }, '¥-2,900.00', '1,799.60'],
  [{}, '¥0.00', '0.00'],
])('of %o is to be paid %s, and %s is left of the advance payment', (sent, due, balance) => {
  const contract = prepareContract(sent)
  expect(valueOf(moneyFacts(contract), '应付金额')).toBe(due)
  expect(advanceBalanceText(contract)).toBe(balance)
})

test('shipments that were made are those that are no longer open', () => {
  const contract = prepareContract({
    deliveryNum: 8,
    surplusDeliveryNum: 5,
    selfTakeNum: 2,
    surplusSelfTakeNum: 2,
  })
  // 8 - 5 = 3 and 2 - 2 = 0. The third kind has no counts at all and gives 0, not NaN.
  expect(shipmentCountTable(contract).已出次数).toEqual([3, 0, 0])
})

test.each([
  ['XS202612345', 'XS**612345'],
  ['XS123456', 'XS123456'],
  [undefined, '--'],
])('the number %s is shown as %s', (number, shown) => expect(shortOrderNumber(number)).toBe(shown))

test.each([
  [{ discountType: 'SUB', subPrice: 5, goodsUnit: 'POT' }, '5元/桶'],
  [{ discountType: '固定总价', goodsUnit: '袋' }, '固定总价0元/袋'],
  [{ discountType: '打折', discount: '9.5' }, '9.5折'],
  [{}, '--'],
])('the discount %o reads %s', (goods, text) => expect(goodsDiscountText({ gid: 1, ...goods })).toBe(text))

const goods = [{ gid: 1, sku: '8001', goodsUnit: '桶' }]
/**
 * All steps share the same maximum and differ in their minimum amount: 0, 10000, 20000. The field
 * name decides which kind of advantage the values stand for.
 */
const steps = (field: string, values: number[]) =>
  values.map((value, place) => ({ minAmount: place * 10000, maxAmount: 50000, maxQty: 100, [field]: value }))

test.each<[ContractPromotion, string[], string[], number]>([
  [
    {
      sku: '8001',
      conditionType: 'LADDERQTY',
      promotionType: 'SUB',
      subPrice: '8',
      ladderDOList: steps('subAmount', [5, 8, 8]),
    },
    ['促销阶梯（桶）', '立减（元/桶）'],
    ['0 < n ≤ 100', '5'],
    1,
  ],
  [
    {
      conditionType: 'LADDERAMO',
      promotionType: 'DIS',
      discount: 7,
      ladderDOList: steps('discount', [9.5, 9]),
    },
    ['促销阶梯（金额-元）', '打折'],
    ['0 < n ≤ 50,000', '9.5'],
    -1,
  ],
  [
    {
      conditionType: 'LADDERAMO',
      promotionType: 'FIX',
      fixedPrice: 12000,
      ladderDOList: steps('fixedAmount', [12000]),
    },
    ['促销阶梯（金额-元）', '固定总价（元）'],
    ['0 < n ≤ 50,000', '12,000'],
    0,
  ],
  [{ ladderDOList: [{ minQty: 1 }] }, ['促销阶梯（-）', '立减（元/-）'], ['', ''], -1],
])('the steps of the promotion %o', (promotion, columns, first, current) => {
  const tiers = promotionTable(promotion, goods)
  expect(tiers.columns).toEqual(columns)
  expect([tiers.rows[0]?.range, tiers.rows[0]?.benefit]).toEqual(first)
  // findIndex gives the first current step: with subPrice '8' and steps of 5, 8 and 8 that is 1.
  // It gives -1 if no step matches, as with a discount of 7 against 9.5 and 9.
  expect(tiers.rows.findIndex(({ isCurrent }) => isCurrent)).toBe(current)
})
