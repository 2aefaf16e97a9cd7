/*
 * Pins which ways to pay waysToPayOrder offers, in which sequence and with which amounts, for
 * combinations of role, store, order and screen, and which amount orderAmountDue asks for. Each
 * case lays its own fields over one shared order and compares the rows as a single text. The rules
 * read the signed-in user, so signing in has to come before the call.
 */
import { beforeEach, expect, test } from 'vitest'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { isShown } from '@/core/app/hidden'
import type { User } from '@/core/user'
import { orderAmountDue, waysToPayOrder } from './order-rows'
import type { Payable, PaySurface } from './payable'

// Vitest would run a function returned from here as a cleanup, so `void` drops the result.
beforeEach(async () => void (await startTestApp()))

/** An order with all balances from which any role could pay. */
const order: Payable = {
  orderNumber: 'XS1',
  amountPayable: 100,
  amountPayable1: 80,
  isCashDelivery: true,
  payWarrant: true,
  preDeposit: 1,
  companyStorePreDeposit: 2,
  stPreDeposit: 3,
  sellerPreDeposit: 4,
  stCreditMoney: 5,
  creditMoney: 6,
  storeCreditMoney: 7,
  advOrderList: [{ id: 1, advOrderNo: 'YS1', payAmount: 10 }],
}

const online = '支付宝 微信'
/**
 * Each balance of the order has a digit of its own, which shows the field that a row has read: 6
 * is creditMoney, 5 stCreditMoney, 3 stPreDeposit, 4 sellerPreDeposit.
 */
const ofManager = '信用额度6 小装额度5 门店预存款3 客户经理预存款4'

// An explicit undefined removes a field of the shared order: without storeCreditMoney the
// foreman's 信用金 falls back to stCreditMoney, from 7 to 5. An empty text means that no way is
// offered.
test.each<[who: string, fields: Partial<User>, order: Partial<Payable>, rows: string, surface?: PaySurface]>([
  ['member', {}, {}, `${online} 好友代付 货到付款 客户预存款1`],
  ['member', { number: 'PCC001' }, { isCashDelivery: false, preDeposit: undefined }, `${online} 客户预存款0`],
  // Only a cashier takes the money for goods with 专款专用, unless a member pays.
  ['member', {}, { isZKZY: true }, `${online} 好友代付 货到付款 客户预存款1`],

  ['seller', {}, {}, `${online} 好友代付 货到付款 ${ofManager} 客户预存款1 预收款`],
  [
    'seller',
    {},
    { customerType: 'COMPANY' },
    `${online} 好友代付 货到付款 ${ofManager} 装饰公司预存款2 预收款`,
  ],
  ['seller', {}, { payWarrant: false }, `${online} 好友代付 货到付款 ${ofManager} 预收款`],
  ['seller', {}, { isZKZY: true }, ''],
  // A store of the Ashcombe branch with rules of its own.
  ['seller', { storeId: 297 }, {}, '好友代付 货到付款 信用额度6 小装额度5 客户预存款1 预收款'],
  ['seller', { storeId: 20011 }, {}, `${online} 货到付款 门店预存款3 客户经理预存款4 客户预存款1`],
  // Home-decoration units.
  [
    'seller',
    { storeId: 20031 },
    { customerType: 'COMPANY' },
    `${online} 货到付款 信用金5 门店预存款3 客户经理预存款4 装饰公司预存款2 预收款`,
  ],
  ['seller', { storeId: 20021 }, {}, `${online} 好友代付 货到付款 门店预存款3 客户经理预存款4 预收款`],
  // Product coupons.
  ['seller', { storeId: 69 }, { coupons: 'deposit' }, '货到付款 预收款'],
  [
    'seller',
    { storeId: 69 },
    { coupons: 'whole' },
    `${online} 好友代付 货到付款 门店预存款3 客户经理预存款4 客户预存款1 预收款`,
  ],
  ['seller', { storeId: 69 }, { coupons: 'whole' }, '货到付款 预收款', 'orderList'],

  ['head', {}, {}, `${online} 好友代付 货到付款 预收款`],
  ['foreman', {}, {}, `${online} 好友代付 货到付款 信用金7 装饰公司预存款3`],
  [
    'foreman',
    {},
    { storeCreditMoney: undefined },
    `${online} 好友代付 货到付款 信用金5 装饰公司预存款3`,
    'orderList',
  ],
  ['foreman', { storeId: 581 }, {}, `${online} 好友代付 货到付款 信用金7 装饰公司预存款****`],
  ['foreman', { number: 'ZOD001', sellerType: 'WORKING_GROUP' }, {}, `${online} 好友代付 货到付款`],
  ['foreman', {}, { isZKZY: true }, ''],
  // Art paint.
  ['member', {}, {}, `${online} 货到付款`, 'artPaint'],
  ['seller', {}, {}, `${online} 货到付款 信用额度6 门店预存款3 客户经理预存款4 客户预存款1`, 'artPaint'],
  [
    'seller',
    { storeId: 71 },
    { payWarrant: false },
    `${online} 货到付款 信用额度6 客户经理预存款4`,
    'artPaint',
  ],
  [
    'seller',
    { storeId: 20031 },
    { customerType: 'COMPANY-DZ' },
    `${online} 货到付款 信用金5 门店预存款3 客户经理预存款4 装饰公司预存款2`,
    'artPaint',
  ],
  ['foreman', {}, {}, `${online} 货到付款 信用金5 客户预存款3`, 'artPaint'],
  // Goods of a contract.
  [
    'seller',
    {},
    { isShipment: true, customerType: 'COMPANY' },
    `${online} 好友代付 货到付款 信用额度6.00 门店预存款3.00 客户经理预存款4.00 客户预存款1.00 预收款`,
  ],
  [
    'seller',
    { storeType: 'JM' },
    { isShipment: true, payWarrant: false },
    `${online} 好友代付 货到付款 门店预存款3.00 客户经理预存款4.00`,
  ],
  ['foreman', {}, { isShipment: true }, `${online} 好友代付 货到付款 信用金7.00 客户预存款3.00`],

  [
    'seller',
    {},
    { isForAnother: true },
    `${online} 好友代付 客户经理预存款4 客户预存款1 预收款`,
    'orderDetail',
  ],
  [
    'head',
    {},
    { isUseEmpCredit: true, isUseStorePre: true },
    `${online} 好友代付 信用额度6 门店预存款3 预收款`,
    'orderDetail',
  ],
])('%s %j pays an order %j by %s', async (who, fields, own, rows, surface = 'order') => {
  await signInAs(who, fields)
  const shown = waysToPayOrder({ ...order, ...own }, surface)
  // Only what follows ¥ in a note counts: "¥6" under 信用额度 gives "信用额度6", and a note without ¥
  // leaves the label alone. A row in the wrong place fails too.
  expect(shown.map(({ label, note }) => label + (note?.split('¥')[1] ?? '')).join(' ')).toBe(rows)

  // Turned on only after the comparison above, because it adds a row that the table doesn't list.
  isShown.bankCard = true
  const takesCards = waysToPayOrder({ ...order, ...own }, surface).some(({ way }) => way === 'bankCard')
  // The bank card depends on the same condition as the payment apps, except for art paint, whose
  // rows never include it.
  expect(takesCards).toBe(rows.includes(online) && surface !== 'artPaint')
})

test('who may pay in the Chengdu home-decoration unit pays an amount of his own', async () => {
  await signInAs('foreman', { number: 'ZOD001' })
  const withoutFirmPrice = { ...order, amountPayable1: undefined }
  // 80 is the user's own price, 100 the fallback when it is missing, and 100 again because the
  // order's own screen ignores it.
  expect([
    orderAmountDue(order, 'order'),
    orderAmountDue(withoutFirmPrice, 'order'),
    orderAmountDue(order, 'orderDetail'),
  ]).toEqual([80, 100, 100])
  await signInAs('seller', { storeId: 20021 })
  expect(orderAmountDue(order, 'order')).toBe(100)
})
