/*
 * Checks who may settle a payment and in which direction, when a payment of a cancelled order goes
 * back, and which dealer amounts must be present before a boss can settle. Each case lays a few
 * fields over a plain unpaid payment, so a table row shows only what makes it different. The app
 * is started and an account signed in before each check, because the answer depends on the current
 * user as well as on the record and the opener.
 */
import { expect, test } from 'vitest'
import { startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { dueOrRefundAmount } from './display'
import {
  mustHaveBossAmounts,
  settlementRights,
  type DelegatedPayment,
  type PastPayment,
  type PaymentOpener,
  type PaymentRecord,
} from './payment'

const finance = { configArtInfo: { unpaidinfo: true } }
/**
 * Payments with this method are the ones the boss can settle. Finance may settle them too, as a
 * row below shows.
 */
const online = { paymentMethod: 'ONLINE' } as const

// The last column reads as who settles, in which direction, and whether cancelling is offered;
// empty text means no rights. A negative `jxMinPayMoney` turns finance's receipt into a refund
// only if the order has `isJxSettlement`. For the boss it does so on a tail payment, but not on a
// first payment, where he simply pays nothing. Deposits and refunds of a whole order can't be
// cancelled.
test.each<
  [string, Partial<DelegatedPayment>, order: object, opener: Partial<PaymentOpener>, offered: string]
>([
  ['finance', { orderType: 'DEPOSIT_ORDER' }, {}, finance, 'finance receipt'],
  ['finance', {}, {}, finance, 'finance receipt or cancel'],
  ['finance', {}, {}, { ...finance, qdrActive: '已处理' }, ''],
  ['finance', { status: 'PAID' }, {}, finance, ''],
  ['finance', { orderMoney: -300 }, {}, finance, 'finance refund or cancel'],
  ['finance', { jxMinPayMoney: -200 }, {}, finance, 'finance receipt or cancel'],
  ['finance', { jxMinPayMoney: -200 }, { isJxSettlement: true }, finance, 'finance refund or cancel'],
  ['finance', { orderType: 'CANCEL_ORDER' }, {}, finance, 'finance refund'],
  ['finance', online, {}, finance, 'finance receipt or cancel'],
  ['seller', {}, {}, {}, ''],
  ['boss', { paymentMethod: 'FINANCE' }, {}, {}, ''],
  ['boss', online, {}, finance, 'boss receipt or cancel'],
  ['boss', { ...online, jxMinPayMoney: -200 }, {}, {}, 'boss refund or cancel'],
  ['boss', { ...online, jxMinPayMoney: -1, orderType: 'FIRST_ORDER' }, {}, {}, 'boss receipt or cancel'],
  ['boss', { ...online, orderType: 'CANCEL_ORDER' }, {}, {}, 'boss refund'],
])('%s can settle %o of an order %o', async (name, fields, order, opener, offered) => {
  await startTestApp()
  await signInAs(name)
  const payment: DelegatedPayment = {
    orderNo: 'XS1',
    orderType: 'TAIL_ORDER',
    status: 'UNPAID',
    orderMoney: 500,
    ...fields,
  }
  const orderItem = { orderNumber: 'XS1', orderType: payment.orderType }
  // `opener` is spread last, so a row can replace the tab. An unpaid payment opened from "已处理"
  // gives no rights.
  const found = settlementRights(
    { fwOrderUnpaidInfo: payment, maOrderDetail: order },
    { orderItem, qdrActive: '待处理', ...opener },
  )
  expect(found ? `${found.by} ${found.kind}${found.canCancel ? ' or cancel' : ''}` : '').toBe(offered)
})

/**
 * The default of 500 equals the customer's amount in the test below, so it stands for a payment in
 * full.
 */
const received = (fwPayType?: PastPayment['fwPayType'], orderMoney = 500): PastPayment => ({
  fwPayType,
  orderMoney,
})

// Money counts for a payment if it belongs to the same step or names no step. A deposit of 600
// therefore doesn't make a first payment go back, but it does for an intent order. What went back
// is subtracted: 500 - 500 leaves nothing to return. For a payment that is itself a refund the
// status works the other way round: unpaid still goes back, paid is done.
test.each<[string, Partial<DelegatedPayment>, lists: PaymentRecord, goesBack: boolean]>([
  ['that nobody has paid', {}, {}, false],
  ['that the customer manager has taken back', { status: 'CANCELED' }, {}, false],
  ['of which he has sent proofs that nobody has confirmed', { voucherPicture: 'a.jpg' }, {}, false],
  ['beside an earlier step', {}, { payInfoList: [received('DEPOSIT_ORDER', 600)] }, false],
  ['that was paid', { status: 'PAID' }, {}, true],
  ['that came in in part', {}, { payInfoList: [received('FIRST_ORDER', 200)] }, true],
  ['that a dealer has paid', {}, { paymentDetailList: [{ fwPayType: 'FIRST_ORDER', amount: '350' }] }, true],
  ['whose money is there without a step', {}, { payInfoList: [received()] }, true],
  ['of a repair', {}, { repairPaymentDetailsDOList: [{ amount: 80 }] }, true],
  ['of an intent order', { orderType: 'INTENT_ORDER' }, { payInfoList: [received('DEPOSIT_ORDER')] }, true],
  [
    'that went back already',
    {},
    { payInfoList: [received('FIRST_ORDER'), received('FIRST_ORDER', -500)] },
    false,
  ],
  ['by which the customer gets money back', { orderMoney: -300, jxMinPayMoney: -200 }, {}, true],
  ['by which he got it', { status: 'PAID', orderMoney: -300, jxMinPayMoney: -200 }, {}, false],
  ['that pays the whole order back', { orderType: 'CANCEL_ORDER' }, {}, true],
  ['that did so', { orderType: 'CANCEL_ORDER', status: 'PAID' }, {}, false],
])('of a cancelled order a payment %s goes back, if it came in', async (_, fields, lists, goesBack) => {
  await startTestApp()
  // Each case must come out the same for both payers: finance with its own right, and the boss
  // without it on an online payment.
  for (const [name, paymentMethod, opener] of [
    ['finance', 'FINANCE', finance],
    ['boss', 'ONLINE', {}],
  ] as const) {
    await signInAs(name)
    const payment: DelegatedPayment = {
      orderNo: 'XS1',
      orderType: 'FIRST_ORDER',
      status: 'UNPAID',
      paymentMethod,
      orderMoney: 500,
      jxMinPayMoney: 350,
      ...fields,
    }
    // Here the order is cancelled, which is separate from the payment's own `status`. That one
    // stays `UNPAID` unless the row changes it.
    const record = { ...lists, fwOrderUnpaidInfo: payment, maOrderDetail: { orderStatus: 'CANCELED' } }
    const orderItem = { orderNumber: 'XS1', orderType: payment.orderType }
    const settlement = settlementRights(record, { orderItem, qdrActive: '待处理', ...opener })
    // A cancelled order must never offer a receipt, so the only kinds accepted are a refund or
    // none.
    expect(settlement?.kind).toBe(goesBack ? 'refund' : undefined)
    // A refund is shown only if somebody can pay it back, or has done so.
    const due = dueOrRefundAmount(record, orderItem, 'customer')
    // A refund already made has the label too, though nobody can settle it any more. With `status`
    // `PAID` and -300, `settlement` is undefined but the label is still there.
    expect(due?.label).toBe(goesBack || payment.status === 'PAID' ? '本次应退款金额' : undefined)
  }
})

// The amount needed depends on the step, as in `bossPaymentTerms`. A tail payment is fixed at
// `jxMinPayMoney`, so `jxOrderMoney` alone isn't enough. A deposit has `jxOrderMoney` as its upper
// limit, so there it is the other way round. A first payment may lack both, because it can be free
// for the boss.
test.each<[Partial<DelegatedPayment>, isSettled: boolean]>([
  [{ orderType: 'FIRST_ORDER' }, true],
  [{ orderType: 'FIRST_ORDER', jxOrderMoney: -300 }, true],
  [{ orderType: 'TAIL_ORDER', jxMinPayMoney: 500 }, true],
  [{ orderType: 'CANCEL_ORDER', jxMinPayMoney: -500 }, true],
  [{ orderType: 'TAIL_ORDER', jxOrderMoney: 500 }, false],
  [{ orderType: 'DEPOSIT_ORDER', jxOrderMoney: 500 }, true],
  [{ orderType: 'DEPOSIT_ORDER', jxMinPayMoney: 500 }, false],
])('whether a boss can settle %o, of which the server says no more: %s', async (fields, isSettled) => {
  await startTestApp()
  await signInAs('boss')
  const payment = { orderNo: 'XS1', orderType: 'TAIL_ORDER', status: 'UNPAID', ...online, ...fields } as const
  const orderItem = { orderNumber: 'XS1', orderType: payment.orderType }
  // The call is wrapped in a function so that `expect` can run it and catch the error.
  const check = () => mustHaveBossAmounts({ fwOrderUnpaidInfo: payment }, { orderItem, qdrActive: '待处理' })
  if (isSettled) expect(check).not.toThrow()
  else expect(check).toThrow()
})
