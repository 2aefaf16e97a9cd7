/*
 * Runs two tables of cases against the payer rules: who pays a last payment, and whether a step
 * ends without money. Cases become a step through the same helper, and the second table uses the
 * franchise user throughout. Results depend on the order of checks in stepPayer, where a refund
 * comes before the rules about the user.
 */
import { expect, test } from 'vitest'
import { makePaymentStep } from '../../../test/art-step'
import type { User } from '@/core/user'
import { needsNoPayment, stepPayer, payerCode, canPayFromCredit, type StepPayer } from './payer'
import type { Billing, StepSettlement, PaymentStep, StepExtras } from './step'

const franchise = { storeType: 'JM', number: 'PCC001' } as const
const due: StepSettlement = { orderBillingDetails: { totalGoodsPrice: 500 } }
/**
 * A deposit of 900 with no goods price makes the step a refund, so the payer is 'nobody' for a
 * seller and a franchise store alike.
 */
const tooMuch: StepSettlement = {
  artLacquerOrderInfoDOList: [{ fwPayType: 'DEPOSIT_ORDER', orderMoney: 900 }],
}

// The last two columns default to '' and false. The code can differ from the payer: a franchise
// store that pays back has the payer 'nobody' but the code 'ONLINE', because payerCode passes on
// the server's value for a last payment.
test.each<
  [string, Partial<User>, Partial<StepExtras>, StepSettlement, StepPayer, method?: string, credit?: boolean]
>([
  ['a store head', { type: 4, number: 'ASC001' }, {}, due, 'user'],
  ['a seller whose company has no finance payment', { number: 'NWC001' }, {}, due, 'user'],
  ['a seller', { number: 'ASC001' }, {}, due, 'finance', 'FINANCE'],
  ['a seller who pays back', { number: 'ASC001' }, {}, tooMuch, 'nobody'],
  ['a dispatcher', { type: 8, number: 'ZZC001', positionType: 'JFZX_DDY' }, {}, due, 'finance', 'FINANCE'],
  ['a franchise store', franchise, {}, { ...due, isJxSettlement: 'ONLINE' }, 'boss', 'ONLINE'],
  ['one that finance pays for', franchise, {}, due, 'finance', 'FINANCE'],
  ['one that pays back', franchise, {}, { ...tooMuch, isJxSettlement: 'ONLINE' }, 'nobody', 'ONLINE'],
  ['a home-decoration unit', { number: 'ZOD001' }, {}, due, 'finance', 'FINANCE', true],
  [
    'a large firm in Zhengzhou',
    { number: 'ZZC001' },
    { customerType: 'COMPANY-DZ' },
    due,
    'finance',
    'FINANCE',
    true,
  ],
])('who pays for %s', (_, user, extras, settlement, payer, method = '', credit = false) => {
  const step = makePaymentStep(user, { orderType: 'TAIL_ORDER', ...extras }, { settlement })
  expect([stepPayer(step), payerCode(step), canPayFromCredit(step)]).toEqual([payer, method, credit])
})

const dealers: Billing = { isJxSettlement: 'ONLINE' }

// A rebate of 500 covers the 500 due, yet a first payment with a rebate still counts as a payment.
// Where the billing has isJxSettlement, the amount due no longer decides, so the last case stays
// false although it has no goods price.
test.each<[string, StepExtras['orderType'], StepSettlement, Partial<PaymentStep>, boolean]>([
  ['nothing is due', 'FIRST_ORDER', {}, {}, true],
  ['a firm’s rebate pays all', 'FIRST_ORDER', due, { cashRebate: '500' }, false],
  ['a new order', 'DEPOSIT_ORDER', {}, {}, false],
  [
    'the dealer owes nothing',
    'FIRST_ORDER',
    { orderBillingDetails: { ...due.orderBillingDetails, ...dealers }, jxMinPayMoney: undefined },
    { payment: '500' },
    true,
  ],
  [
    'only the dealer owes something',
    'FIRST_ORDER',
    { orderBillingDetails: dealers, jxMinPayMoney: '500' },
    {},
    false,
  ],
  ['nobody says what the dealer owes', 'TAIL_ORDER', { orderBillingDetails: dealers }, {}, false],
])('whether a step ends without a payment: %s', (_, orderType, settlement, entries, ends) => {
  expect(needsNoPayment(makePaymentStep(franchise, { orderType }, { settlement, ...entries }))).toBe(ends)
})
