/*
 * Checks the price rows of an order and the rows that tell how it was paid, mostly as maps from
 * label to amount. The viewer decides which payment rows appear and under which names. The tests
 * therefore either sign somebody in and let `billAudience` work out the audience, or pass an
 * audience directly. Signing in has to come before the rows are built.
 */
import { beforeEach, expect, test } from 'vitest'
import type { BillRow } from '@/ui/bill-rows'
import { store } from '@/platform/store'
import { orderCostRows } from './bill'
import type { OrderBill, OrderDetail } from './order-detail'
import { billAudience, paymentRows } from './payments'

const order = (fields: Partial<OrderDetail> = {}) =>
  ({ orderNo: 'XS1', status: 'FINISHED', ...fields }) as const
const signInAs = (identityType: number, user: object = {}) => {
  store.set('$identityType', { identityType })
  store.set('userInfo', { userId: 1, ...user })
}
/**
 * Rows with the same label collapse into the last one, so lists that can share a label, such as
 * 退款, are read separately.
 */
const read = (rows: BillRow[]) => Object.fromEntries(rows.map(({ label, amount }) => [label, amount]))
const partsOf = (rows: BillRow[], name: string) => rows.find(({ label }) => label === name)?.parts

// Each test starts as a member, whatever role the one before has signed in.
beforeEach(() => signInAs(6))

test('a bill names its discounts and surcharges, and its total without the tax', () => {
  const rows = orderCostRows(
    order({
      customerBillingDetailResponse: '' as OrderBill,
      managerBillingDetailResponse: {
        totalPrice: '1,000',
        totalActualPriceDiscount: 99.9,
        freight: 50,
        couponDiscount: 20,
        orderAmountSubtotal: 3224.6,
      },
      taxAmount: 60,
      taxRate: 3,
      extraCharge: 900,
      buyCashCouponMoney: 100,
      freightChange: { changeAmount: 30 },
      freightChanges: [{ changeType: '远程费', changeAmount: 20 }],
      orderSurchargeInfoVOList: [
        { companyFlag: 'MV', surchargeType: '搭架', unitPrice: 60, unit: '平米', qty: 3, totalPrice: 180 },
        { surchargeType: '保护', totalPrice: 1054.5 },
      ],
    }),
  )
  // The goods cost 1000 - 99.9 = 900.1, the other costs are 900 + 100 = 1000, and the total is
  // 3224.6 less 60 of tax. Some deductions show even at 0.
  expect(read(rows)).toEqual({
    商品原价: 1000,
    产品优惠: -99.9,
    商品总额: 900.1,
    运费: 50,
    冲账户余额: 0,
    促销抵扣: 0,
    产品券抵扣: 0,
    优惠券抵扣: -20,
    附加费: 1234.5,
    其他费用: 1000,
    订单总价: 3164.6,
    '税额（税率：3%）': 60,
  })
  expect(partsOf(rows, '运费')).toMatchObject([{ label: '初始运费', amount: 30 }, { label: '远程费' }])
  // A missing price or quantity reads as 0 in the note, though the row still takes its amount from
  // `totalPrice`.
  expect(partsOf(rows, '附加费')).toMatchObject([
    { label: '艺术漆｜搭架', note: '¥60平米*3 =' },
    { label: '保护', note: '¥0*0 =' },
  ])
})

test('payments stand by themselves under the names that their viewer knows', () => {
  const shown = order({
    managerBillingDetailResponse: { isPayUp: true, totalPay: 1 },
    billingPaymentDetails: [
      { payType: 'ST_PREPAY', payTypeDesc: '门店预存款', amount: 300.1 },
      { payType: 'CUS_UN_CASH_PREPAY', amount: -20 },
      { payType: 'WECHAT', amount: -0.2 },
      { payType: 'STORE_CREDIT_MONEY', payTypeDesc: '门店信用金', amount: 500 },
      { payType: 'EMP_CREDIT', amount: -200 },
    ],
  })
  const { credit, paid } = paymentRows(shown, billAudience(shown, 'dai'))
  expect(read(credit)).toEqual({ 小装额度: 500, 退款: -200, 额度使用合计: 300 })
  // The total adds up the listed payments, 300.1 - 20 - 0.2 = 279.9, and ignores the bill's
  // `totalPay` of 1.
  expect(read(paid)).toEqual({
    客户预存款: 300.1,
    '会员预存款(不可提现)': -20,
    退款: -0.2,
    '实付款合计(已结清)': 279.9,
  })
  expect(read(paymentRows({ ...shown, number: 'ZOD001' }, 'staff').credit)).toHaveProperty('门店信用金')
  expect(read(paymentRows(shown, 'member').paid)).toHaveProperty('门店预存款')
})

test('an older order knows how much was paid in each way', () => {
  const bill: OrderBill = {
    stPreDeposit: 5,
    sellerStoreDeposit: 6,
    storeCash: '0',
    creditMoney: 7,
    totalCreditMoney: 7,
  }
  const shown = order({ sellerBillingDetailResponse: { ...bill, posMoney: 8, totalPay: 11 } })
  const amounts = (role: number) => {
    signInAs(role)
    const { credit, paid } = paymentRows(shown, billAudience(shown))
    return { ...read(credit), ...read(paid) }
  }
  // The paid total is 11 for all three roles, although the rows shown to a manager add up to 8 + 5
  // + 6 = 19.
  const totals = { 额度使用合计: 7, '实付款合计(未结清)': 11 }
  expect(amounts(0)).toEqual({ 信用额度抵扣: 7, 客户预存款: 5, 门店预存款: 6, ...totals })
  expect(amounts(2)).toEqual({ POS: 8, 客户预存款: 5, 门店预存款: 6, ...totals })
  expect(amounts(6)).toEqual({ 门店POS: 8, 门店预存款: 5, ...totals })
})

test('in the Chengdu home-decoration unit only those who buy learn how an order was paid', () => {
  const shown = order({ billingPaymentDetails: [{ payType: 'WECHAT', amount: 1 }] })
  signInAs(2, { number: 'ZOD001', sellerType: 'WORKING_GROUP' })
  // This seller type gets an empty list, without even a total row.
  expect(paymentRows(shown, 'firm').paid).toEqual([])
  signInAs(2, { number: 'ZOD001', sellerType: 'COMPANY_BOSS' })
  expect(paymentRows(shown, 'firm').paid).toHaveLength(2)
})
