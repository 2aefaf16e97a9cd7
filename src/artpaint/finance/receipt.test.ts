/*
 * Checks when finance may settle a payment with its vouchers, and on which terms a boss may pay.
 * The finance cases build a settlement entry from a few short values and pass it to the real
 * functions, with neither a server nor a screen. They look first at gaps in the vouchers and the
 * pre-deposits, then at the balance that remains, and last at the total against the amount due.
 */
import { expect, test } from 'vitest'
import { createVoucher, type VoucherRecord } from '@/wallet/vouchers/voucher'
import { bossPaymentTerms } from './boss'
import type { DelegatedPayment, PaymentRecord } from './payment'
import { preDepositAfter, voucherProblem, voucherTotalProblem, type SettlementEntry } from './receipt'

/**
 * Kinds with bank details need all three fields besides the money. Cash needs only the day, and a
 * pre-deposit nothing more.
 */
const documented = { payTime: '2026-03-05', beneficiaryBank: '建设银行', posNumber: '88' }
const transfer = (money: string) => ({ payType: 'TRANSFER_ACCOUNTS', money, ...documented })
const cash = (money: string) => ({ payType: 'CASH', money, payTime: '2026-03-05' })
const fromStore = (money: string) => ({ payType: 'ST_PREPAY', money })

/**
 * `record` is spread last, so a `fwOrderUnpaidInfo` in it would replace the one built from
 * `payment`.
 */
const entryWith = (
  vouchers: VoucherRecord[],
  payment: Partial<DelegatedPayment> = {},
  record: PaymentRecord = {},
  kind: SettlementEntry['kind'] = 'receipt',
): SettlementEntry => {
  // The row and the payment must have the same type: repairs are recognized by the row, tail
  // orders by the payment.
  const orderType = payment.orderType ?? 'FIRST_ORDER'
  return {
    row: { orderNumber: 'XS1', orderType },
    record: { fwOrderUnpaidInfo: { orderNo: 'XS1', status: 'UNPAID', ...payment, orderType }, ...record },
    kind,
    vouchers: vouchers.map(createVoucher),
  }
}

// The first gap found is reported, so each row fills in what is checked earlier. Pre-deposits are
// added up by account: 300 + 300 exceeds 500, while 300 + 200 just fits. A missing balance counts
// as 0. If two accounts are short, the later one in `prepaidKinds` is named, here the customer
// manager's.
test.each<[string | undefined, VoucherRecord[], balances?: PaymentRecord]>([
  ['请添加凭证！', []],
  ['请选择收款方式！', [{ money: '5' }, { payType: 'CASH' }]],
  ['请选择收款日期！', [{ payType: 'POS' }]],
  ['请输入收款金额！', [{ payType: 'POS', payTime: '2026-03-05' }]],
  ['请选择收款银行！', [{ payType: 'POS', payTime: '2026-03-05', money: '5' }]],
  ['请输入交易凭证！', [{ ...transfer('5'), posNumber: ' ' }]],
  ['请输入收款金额！', [cash('-')]],
  ['请输入收款金额！', [fromStore('.')]],
  [undefined, [cash('-100'), transfer('0')]],
  ['门店预存款金额大于可用余额，请重新输入！', [fromStore('300'), fromStore('300')], { ST_PREPAY: 500 }],
  [
    '客户经理预存款金额大于可用余额，请重新输入！',
    [fromStore('1'), { payType: 'SELLER_PREPAY', money: '1' }],
  ],
  [undefined, [fromStore('300'), fromStore('200')], { ST_PREPAY: 500 }],
])('%s is said of the vouchers %o', (problem, vouchers, balances) =>
  expect(voucherProblem(entryWith(vouchers, { minPayMoney: 500 }, balances))).toBe(problem),
)

test('nobody confirms a payment of which the server does not say how much is due', () => {
  const problem = (payment: Partial<DelegatedPayment>, kind?: SettlementEntry['kind']) =>
    voucherProblem(entryWith([cash('500')], payment, {}, kind))
  // A receipt depends on `minPayMoney` alone, so the `orderMoney` of 500 doesn't help. A refund
  // falls back to `orderMoney`.
  expect(problem({ orderMoney: 500 })).toBe('未获取到收款金额，请刷新重试！')
  expect(problem({}, 'refund')).toBe('未获取到退款金额，请刷新重试！')
  expect(problem({ orderMoney: -500 }, 'refund')).toBeUndefined()
})

// With a balance of 500, the receipt leaves 500 - 300 = 200 and the refund makes 500 + 300 = 800.
// An unknown balance stays at 0 instead of falling to -300.
test.each<[SettlementEntry['kind'], balance: number | undefined, after: number]>([
  ['receipt', 500, 200],
  ['receipt', undefined, 0],
  ['refund', 500, 800],
])('a %s by two vouchers of 300 yuan turns a balance of %s into %d', (kind, ST_PREPAY, after) => {
  // Only the first voucher is asked about, but both from the store count. The 50 in cash must not.
  const receipt = entryWith([fromStore('100'), fromStore('200'), cash('50')], {}, { ST_PREPAY }, kind)
  const [fromBalance, inCash] = [receipt.vouchers[0]!, receipt.vouchers[2]!]
  expect([preDepositAfter(fromBalance, receipt), preDepositAfter(inCash, receipt)]).toEqual([
    after,
    undefined,
  ])
})

const cancelled = { maOrderDetail: { orderStatus: 'CANCELED' } }

test.each<
  [string, Partial<DelegatedPayment>, money: string[], record?: PaymentRecord, kind?: SettlementEntry['kind']]
>([
  ['', { minPayMoney: 500 }, ['600']],
  ['', { minPayMoney: 500 }, ['600', '-100']],
  ['收款金额必须大于或等于500.5元', { minPayMoney: 500.5 }, ['500.49']],
  ['尾款单收款金额必须等于0.3元', { minPayMoney: 0.3, orderType: 'TAIL_ORDER' }, ['0.31']],
  ['', { minPayMoney: 0.3, orderType: 'TAIL_ORDER' }, ['0.1', '0.2']],
  ['收款金额必须等于80元', { minPayMoney: 80, orderType: 'REPAIR_ORDER' }, ['90']],
  [
    '收款金额必须大于或等于400元',
    { minPayMoney: 500, jxMinPayMoney: 400, paymentMethod: 'FINANCE' },
    ['399'],
    { maOrderDetail: { isJxSettlement: true } },
  ],
  ['退款金额必须等于480元', { minPayMoney: -480 }, ['500'], {}, 'refund'],
  ['', { minPayMoney: 0, orderMoney: -500 }, ['200', '300'], {}, 'refund'],
  [
    '退款金额必须等于2000元',
    { minPayMoney: 600, orderMoney: 2000, status: 'PAID' },
    ['600'],
    cancelled,
    'refund',
  ],
  [
    '退款金额必须等于200元',
    { minPayMoney: 600, orderMoney: 2000 },
    ['2000'],
    { ...cancelled, payInfoList: [{ fwPayType: 'FIRST_ORDER', orderMoney: 200 }] },
    'refund',
  ],
])('"%s" is said when %o is settled with %o', (said, payment, money, record, kind) => {
  const problem = voucherTotalProblem(entryWith(money.map(cash), payment, record, kind))
  // An empty `said` stays empty and gets no ending, so it stands for no problem.
  expect(problem ?? '').toBe(said && `${said}，请重新编辑！`)
})

// A deposit may lie between the two amounts and is fixed if they are equal. A tail order is fixed
// at the lowest. A first payment is free here if its highest amount is 0 or negative.
test.each<[DelegatedPayment['orderType'], least: number, most: number, object]>([
  ['DEPOSIT_ORDER', 500, 2000, { isFixed: false, note: '[500.00，2,000.00]范围内' }],
  ['DEPOSIT_ORDER', 500, 500, { isFixed: true, least: 500, note: '' }],
  ['TAIL_ORDER', 500, 2000, { isFixed: true, most: 500 }],
  ['FIRST_ORDER', 0, 0, { isFree: true, note: '' }],
  ['FIRST_ORDER', -200, -300, { isFree: true, least: 0, note: '(尾款结算¥-300.00)' }],
  ['FIRST_ORDER', 0, 700, { isFree: false, isFixed: false, note: '[0.00，700.00]范围内' }],
])('a %s of %d to %d is paid by the boss on terms %o', (orderType, jxMinPayMoney, jxOrderMoney, terms) => {
  const payment = { orderNo: 'XS1', status: 'UNPAID', orderType, jxMinPayMoney, jxOrderMoney } as const
  expect(bossPaymentTerms(payment)).toMatchObject(terms)
})
