/*
 * Checks the sums behind a payment step: what dueAmounts returns for deposits, first payments and
 * last payments, and that findStepProblem refuses a rebate where nothing is payable. Each table
 * row gives a settlement, the user's entries and the part of the result that matters, and
 * makePaymentStep builds the step from them.
 */
import { expect, test } from 'vitest'
import { makePaymentStep } from '../../../test/art-step'
import { dueAmounts, type DueAmounts } from './amounts'
import { findStepProblem } from './problems'
import type { Billing, StepSettlement, PaymentStep, StepExtras } from './step'

/**
 * The deposit comes in two halves, one a number and one a string, so the sums must cope with both.
 * The last entry has no orderMoney and must count as nothing.
 */
const paid = (deposit: number, first = 0): StepSettlement['artLacquerOrderInfoDOList'] => [
  { fwPayType: 'DEPOSIT_ORDER', orderMoney: deposit / 2 },
  { fwPayType: 'DEPOSIT_ORDER', orderMoney: String(deposit / 2) },
  { fwPayType: 'FIRST_ORDER', orderMoney: first },
  { fwPayType: 'FIRST_ORDER' },
]
const goods: Billing = { totalGoodsPrice: 5000 }
const coupon = (denomination: number, typeValue = 'CASH') => ({ id: denomination, denomination, typeValue })
/**
 * With 1000 and 2500 paid and a top-up of 30, a tail owes 1690: 5200 for goods + 220 + 10 + 30 =
 * 5460, less 130 of discounts, 140 of coupons and 3500 paid. The rebate of 400 entered there
 * changes nothing.
 */
const everything: Billing = {
  ...goods,
  addProcedure: 300,
  subtractProcedure: '100',
  memberDiscount: 50,
  promotionDiscount: 20,
  totalActualPriceDiscount: 60,
  upstairsFee: 10,
  surcharge: 220,
  productCouponDiscount: 40,
  cashCouponDiscount: 100,
}

// In the first-payment row, 3000 − 1000 paid gives the least of 2000, and 2500 − 400 of rebate
// gives 2100. Where coupons leave only 3500, below the least of 4000, the typed '1' is ignored and
// all 3500 are due.
test.each<[string, StepExtras['orderType'], StepSettlement, Partial<PaymentStep>, Partial<DueAmounts>]>([
  ['a deposit', 'DEPOSIT_ORDER', { totalOrderAmount: 5000 }, { deposit: '700' }, { amount: 700, least: 600 }],
  [
    'a first payment leaves a part to the tail',
    'FIRST_ORDER',
    { orderBillingDetails: goods, artLacquerOrderInfoDOList: paid(1000), firstOrderPayTotalMoney: 3000 },
    { payment: '2500', cashRebate: '400' },
    { subtotal: 5000, amount: 2100, least: 2000, most: 4000, canChooseAmount: true },
  ],
  [
    'coupons leave less than the least',
    'FIRST_ORDER',
    {
      orderBillingDetails: goods,
      artLacquerOrderInfoDOList: paid(1000),
      firstOrderPayTotalMoney: 5000,
      chooseCashCouponList: [coupon(500), coupon(30, 'BUCHA')],
    },
    { payment: '1' },
    { subtotal: 4500, amount: 3500, least: 4000, canChooseAmount: false },
  ],
  [
    'the least is the whole',
    'FIRST_ORDER',
    { orderBillingDetails: goods, artLacquerOrderInfoDOList: paid(1000), firstOrderPayTotalMoney: 6000 },
    {},
    { amount: 4000, canChooseAmount: false },
  ],
  [
    'the deposit was more than the price',
    'FIRST_ORDER',
    { orderBillingDetails: goods, artLacquerOrderInfoDOList: paid(6000) },
    {},
    { amount: 0, most: -1000, waitsForTail: true },
  ],
  [
    'a tail takes all that is left',
    'TAIL_ORDER',
    { orderBillingDetails: everything, artLacquerOrderInfoDOList: paid(1000, 2500), buchaMoney: 30 },
    { cashRebate: '400' },
    { amount: 1690 },
  ],
  [
    'coins take something off a tail',
    'TAIL_ORDER',
    { orderBillingDetails: { ...goods, quencoinQuantity: 80, quencoinCashDiscount: 8 } },
    { usesCoins: true },
    { amount: 4992 },
  ],
  [
    'a tail gives back what was too much',
    'TAIL_ORDER',
    { orderBillingDetails: goods, artLacquerOrderInfoDOList: paid(1000, 4120.5) },
    {},
    { amount: -120.5 },
  ],
])('%s', (_, orderType, settlement, entries, due) => {
  expect(dueAmounts(makePaymentStep({}, { orderType }, { settlement, ...entries }))).toMatchObject(due)
})

test('a rebate is not spent where the rest waits for the tail', () => {
  const settlement = {
    orderBillingDetails: goods,
    artLacquerOrderInfoDOList: paid(6000),
    maxSubvention: 500,
  }
  // The rebate of 400 is below maxSubvention, but 6000 paid for goods of 5000 leaves an amount of
  // 0 now.
  const step = makePaymentStep({}, { orderType: 'FIRST_ORDER' }, { settlement, cashRebate: '400' })
  expect(findStepProblem(step)?.text).toBe('您输入的金额大于应付金额哦')
})
