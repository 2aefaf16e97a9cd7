/*
 * Checks the arithmetic of the checkout on drafts that `makeDraft` builds from a user and the few
 * fields a case changes. Tables of cases pass these drafts to the functions for totals, coins,
 * balances and bill rows, and compare the results with numbers or with rows flattened to text. The
 * users and amounts declared between the tests are shared by many cases, so changing one of them
 * shifts several expected results.
 */
import { expect, test } from 'vitest'
import { makeDraft, type DraftChanges } from '../../test/draft'
import { isShown } from '@/core/app/hidden'
import type { User } from '@/core/user'
import { balanceProblem } from './balance-limits'
import { checkoutBillRows, prepaidRows } from './bill'
import type { BillRow } from '@/ui/bill-rows'
import type { CheckoutDraft } from './order-draft'
import { offeredBalances, canUseCoins, offersCoins, checkoutTotals } from './totals'

const customerManager = { type: 0, number: 'PCC001', storeId: 510 } as const
/**
 * Differs from `customerManager` only in `type`, so a different result comes from the role alone:
 * a `proCouponDiscount` of 4 is taken off for the manager but ignored for the store head.
 */
const storeHead = { ...customerManager, type: 4 }
/** A manager who can add a fee to orders, but can't use the store's pre-deposit. */
const subsidyManager = { type: 0, number: 'ASC001', storeId: 297 } as const
/**
 * Without a `type` the user counts as a member. The balances test relies on this too.
 */
const member = {}

const freight = (changeAmount: number) => ({ freight: [{ changeType: 'BASIC_FREIGHT', changeAmount }] })
/**
 * `isUsed` must be true for the 5 to come off, which turns 100 into 95. With false the price stays
 * 100.
 */
const coins = { quantity: 50, rebate: 5, isUsed: true }
const franchise = { totalPrice: 100, storeFitCompayType: 'ZYJM' }

// The two numbers are the price before any payment and what is still to pay. In the first case 100
// + 10 freight + 20 fee = 130, and a balance of 50 leaves 80. In the second, 100 - 1 - (2 + 0.1) -
// 8 - 16 - 4 = 68.9. In the last, the promotion pays 50 + 20 and the receipt 25, which leaves 5.
test.each<[string, Partial<User>, DraftChanges, number, number]>([
  [
    'freight and another fee come on top, a balance pays',
    subsidyManager,
    { order: { creditMoney: 80 }, delivery: freight(10), amounts: { otherFee: '20', creditLimit: '50' } },
    130,
    80,
  ],
  [
    'what is taken off',
    customerManager,
    {
      order: { memberDiscount: 1, orderDiscount: 2, proCouponDiscount: 4 },
      delivery: { discount: 0.1 },
      coupons: { discount: 8, deposit: 16 },
    },
    68.9,
    68.9,
  ],
  [
    'a store head has no discount by product coupons',
    storeHead,
    { order: { proCouponDiscount: 4 } },
    100,
    100,
  ],
  ['never less than nothing', member, { order: { orderDiscount: 120 } }, 0, 0],
  ['coins', member, { coins }, 95, 95],
  ['coins left untouched', member, { coins: { ...coins, isUsed: false } }, 100, 100],
  [
    'what was chosen before the customer collects the goods at a franchise store, and is hidden then',
    customerManager,
    {
      coins,
      order: { ...franchise, creditMoney: 80, cusUnCashPreDeposit: 10 },
      extras: { isUseProMoney: '1' },
      delivery: { way: 'SELF_TAKE' },
      amounts: { creditLimit: '50' },
      receipt: { payAmount: 20 },
    },
    100,
    100,
  ],
  [
    'money that the driver collects',
    customerManager,
    { delivery: { way: 'HOUSE_DELIVERY' }, amounts: { collection: '30' } },
    100,
    100,
  ],
  [
    'a pre-deposit promotion and a receipt',
    customerManager,
    {
      extras: { isUseProMoney: '1' },
      order: { cusUnCashPreDeposit: 50, cusDonationPreDeposit: 20 },
      receipt: { payAmount: 25 },
    },
    100,
    5,
  ],
])('totals: %s', (_, user, settled, subtotal, payable) => {
  // The order is merged separately, because spreading `settled` alone would let a case's `order`
  // replace the default price of 100.
  const totals = checkoutTotals(makeDraft(user, { ...settled, order: { totalPrice: 100, ...settled.order } }))
  expect([totals.subtotal, totals.payable]).toEqual([subtotal, payable])
})

test('an order takes no more of a larger receipt than the balances leave to pay', () => {
  const order = { totalPrice: 100, creditMoney: 80 }
  const draft = makeDraft(customerManager, {
    order,
    amounts: { creditLimit: '30' },
    receipt: { payAmount: 6000 },
  })
  // The balance pays 30 first, so the receipt of 6000 covers only the remaining 70.
  expect(prepaidRows(draft).map(({ amount }) => amount)).toEqual([-70, -30])
})

// The pair holds whether the coins are seen and whether they can be used. A missing `rebate`
// counts as 0, which is enough to show the coins but not to use them; a negative one hides them.
test.each([
  [{ quantity: 36, rebate: 3.6 }, [true, true]],
  // The server can leave out the `rebate` if the coins take nothing off.
  [{ quantity: 36 }, [true, false]],
  [{ quantity: 36, rebate: -1 }, [false, false]],
  [{}, [false, false]],
])('%j are seen and can be used: %j', (coins, shown) => {
  const draft = makeDraft(member, { coins })
  expect([offersCoins(draft), canUseCoins(draft)]).toEqual(shown)
})

test('switched on: the tax is paid for all but the freight', () => {
  // Nothing sets this back, so the tests below run with it on as well. They type no tax rate.
  isShown.taxRate = true
  const draft = makeDraft(member, {
    delivery: freight(10),
    amounts: { taxRate: '13', preDeposit: '50' },
    order: { preDeposit: 60 },
  })
  // 100 + 10 freight - 50 pre-deposit leaves 60. Without the freight that is 50, and 13% of it is
  // 6.5, so 66.5 is due.
  expect(checkoutTotals(draft)).toMatchObject({ tax: 6.5, payable: 66.5 })
})

test.each([
  ['as much as is left to pay', { preDeposit: '30', creditLimit: '70' }, ''],
  ['more than is left', { preDeposit: '30', creditLimit: '80' }, '您输入的金额大于应付金额70元哦！'],
  ['more than there is', { creditLimit: '90.5' }, '输入金额不能大于当前项的最大额度90'],
])('a typed balance: %s', (_, amounts, problem) => {
  // The user sees the total as ¥100.00.
  const order = { totalPrice: 99.996, creditMoney: 90, storePreDeposit: 500 }
  // The first case types 30 + 70 = 100, slightly more than 99.996, and must pass because it
  // matches the total the user sees. The 70 in the second message is 100 less the other balance of
  // 30. In the third, 90.5 is below the total but above the credit of 90.
  expect(balanceProblem(makeDraft(customerManager, { order, amounts }), 'creditLimit')).toBe(problem)
})

const order = { totalPrice: 100, storePreDeposit: 500, preDeposit: 60, creditMoney: 90, storeSubvention: 40 }
const firm = { type: 2, number: 'ASC001', storeId: 30001, fitCompayType: 'CASH' } as const

// Each row reads label, balance/max. A suspended pre-deposit keeps its row with a maximum of 0,
// while a closed one has no row at all.
test.each<[string, Partial<User>, CheckoutDraft['extras'], string[]]>([
  ['a member has his own', member, {}, ['预存款 60/60']],
  ['a seller has his store’s', customerManager, {}, ['信用额度 90/90', '预存款 500/500']],
  ['it is suspended', { ...customerManager, storeId: 71 }, {}, ['信用额度 90/90', '预存款 500/0']],
  ['it is closed', subsidyManager, {}, ['信用额度 90/90']],
  ['a small firm has a rebate', firm, {}, ['现金返利 40/25', '信用额度 90/90', '预存款 500/500']],
  ['its manager may not pay', { ...firm, fitCompayType: 'MONTHLY', isPermitManagePay: false }, {}, []],
  ['coupons are not bought on credit', firm, { orderType: 'COUPON' }, ['预存款 500/500']],
])('balances: %s', (_, user, extras, rows) => {
  // A credit row appears whenever `creditMoney` is defined, whoever the user is, so it must be
  // removed for the member.
  const creditMoney = user.type === undefined ? undefined : order.creditMoney
  // `maxSubvention` caps the rebate of 40 at 25. If it were missing, the cap would be 0.
  const draft = makeDraft(user, { extras, order: { ...order, maxSubvention: 25, creditMoney } })
  expect(offeredBalances(draft).map(({ label, balance, max }) => `${label} ${balance}/${max}`)).toEqual(rows)
})

/**
 * At list price the three pieces cost 300 and at retail price 270, hence the discount row of -30.
 */
const bargained = { goodsLineType: 'GOODS', goodsQty: 3, markPrice: 100, retailPrice: 90 }

test.each<[string, Partial<User>, DraftChanges, string]>([
  [
    'goods stand at their list price',
    storeHead,
    { order: { totalPrice: 270, totalGoodsInfo: [bargained] }, delivery: freight(8) },
    '商品金额 300, 门店优惠 -30, 冲账户余额 0, 订单优惠 0, 运费 8 = 基础运费 8',
  ],
  [
    'a price above the list price is no discount',
    storeHead,
    { order: { totalPrice: 360, totalGoodsInfo: [{ ...bargained, retailPrice: 120 }] } },
    '商品金额 360, 冲账户余额 0, 订单优惠 0, 运费 0',
  ],
  [
    'all that is taken off',
    member,
    {
      coins,
      order: { totalPrice: 100, memberDiscount: 1, orderDiscount: 2, proCouponDiscount: 3, upstairsFee: 7 },
      coupons: { discount: 4, deposit: 6 },
    },
    '商品金额 100, 冲账户余额 -1, 订单优惠 -2, 产品券优惠 -3, 优惠券 -4, 优惠券定金 -6, Quencoin -5, 运费 0, 上楼费 7',
  ],
  [
    'coupons are not delivered',
    member,
    { extras: { orderType: 'COUPON' }, order: { totalPrice: 100, upstairsFee: 7, proCouponDiscount: 3 } },
    '商品金额 100, 冲账户余额 0, 订单优惠 0',
  ],
])('bill: %s', (_, user, settled, bill) => {
  // Nested parts follow their row after an equals sign, as in `运费 8 = 基础运费 8`.
  const text = ({ label, amount, parts = [] }: BillRow): string =>
    [`${label} ${amount}`, ...parts.map(text)].join(' = ')
  // Joining all rows into one string also checks their sequence, and that no unexpected row
  // appears.
  expect(checkoutBillRows(makeDraft(user, settled)).map(text).join(', ')).toBe(bill)
})
