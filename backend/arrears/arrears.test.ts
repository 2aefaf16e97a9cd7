/*
 * Each test starts a fresh app, signs in one role and acts through the client's own functions or
 * raw posts. It then reads a different view of the same data, such as the debt list, the total, a
 * wallet balance or the repayment list, to see the effect arrive there. Figures that a payment
 * will change are read beforehand, because the later checks are differences from them. Steps
 * within a test build on one another and can't be reordered.
 */
import { expect, test } from 'vitest'
import type { BillDetail } from '../../src/arrears/credit/bills'
import type { CreditBalance } from '../../src/arrears/credit/credit'
import { findDebts, findDebtTotal } from '../../src/arrears/debts/debts'
import { findRepayments } from '../../src/arrears/repayments/repayments'
import type { ReportedArrears } from '../../src/arrears/repayments/reported'
import { post, type ListPage } from '../../src/core/server/request'
import { me } from '../../src/core/user'
import { findProductCoupons } from '../../src/loyalty/product-coupons/coupons'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { balanceOf } from '../wallet/balances'

// These tests check that a change in one part of the stand-in also shows in the others.

const path = '/app/seller/arrearsAudit'
/**
 * `fields` is spread last, so a test can add to the identity from `me()` or override it.
 */
const pay = (orderNumber: string, fields: object) =>
  post(`${path}/repayment/pay`, { ...me(), orderNumber, ...fields })
/**
 * Looks on the first page only. An order without a debt isn't listed, so `undefined` here means
 * that nothing is owed on it.
 */
const debtOf = async (number: string) =>
  (await findDebts(1)).list!.find(({ orderNumber }) => orderNumber === number)

test('a debt is repaid in parts, from what is there and never beyond what is owed', async () => {
  const { world } = await startTestApp()
  await signInAs('seller')
  const debts = (await findDebts(1)).list!
  // The negation accepts a missing `empCreditMoney` as well as 0, so the debt found has no part
  // lent from the manager's limit.
  const { orderNumber, arrearageMoney = 0 } = debts.find(one => one.repaymentable && !one.empCreditMoney)!
  const total = Number(await findDebtTotal('EMPLOYEE'))
  const balance = balanceOf(world, 'seller 100')
  const fromDeposit = (payAmount: number) => pay(orderNumber, { payType: 'SELLER_PREPAY', payAmount })

  await fromDeposit(100)
  expect((await debtOf(orderNumber))?.arrearageMoney).toBe(arrearageMoney - 100)
  expect(await findDebtTotal('EMPLOYEE')).toBeCloseTo(total - 100)
  expect(balanceOf(world, 'seller 100')).toBe(balance - 100)
  // Index 0 is the repayment just made, because the list is sorted with the newest first.
  expect((await findRepayments(1))?.list![0]).toMatchObject({ orderNumber, repaymentMoney: 100 })
  // After the 100 above, the debt is `arrearageMoney - 100`. The original sum is now 100 too much
  // and has to be refused.
  await expect(fromDeposit(arrearageMoney)).rejects.toThrow('还款金额错误')

  const early = debts.find(one => one.repaymentable === false)!
  // Without `payAmount` the whole debt is meant, so the amount is valid and the refusal can come
  // only from the status of the order.
  await expect(pay(early.orderNumber, { payType: 'SELLER_PREPAY' })).rejects.toThrow('订单未完成')
})

test('coupons bought for a deposit are paid from the credit limit, which is owed until it is repaid', async () => {
  await startTestApp()
  await signInAs('subsidy')
  const { list = [] } = await findDebts(1)
  const { orderNumber, arrearageMoney: owed = 0 } = list.find(({ orderType }) => orderType === 'COUPON')!
  // The cast below lets this partial holder pass the type check of `findProductCoupons`.
  const holder = { ...me(), productCouponSubjectType: '', cusId: 4011, cusType: 'MEMBER' }
  const coupons = async (state: 'notRepayment' | 'notUsed') =>
    (await findProductCoupons(holder as never, state)).list
  const available = async () =>
    (await post<CreditBalance>('/app/employee/creditMoney/balance', me())).availableBalance!
  const before = await available()

  expect(await coupons('notRepayment')).toHaveLength(1)
  await pay(orderNumber, { payType: 'EMP_CREDIT', payAmount: owed })
  // Paying from the limit doesn't lower the debt. The same sum is still owed, but now to the
  // credit limit.
  expect(await debtOf(orderNumber)).toMatchObject({ arrearageMoney: owed, empCreditMoney: owed })
  expect(await coupons('notRepayment')).toEqual([expect.objectContaining({ empCreditMoney: owed })])
  expect(await available()).toBe(before - owed)
  // The whole price is already covered by credit, so no unpaid price is left that the limit could
  // pay for.
  await expect(pay(orderNumber, { payType: 'EMP_CREDIT' })).rejects.toThrow('不能使用额度')

  await pay(orderNumber, { payType: 'ADVORDER', advOrderNo: 'YS20265107', payAmount: 900 })
  // The 900 from the receipt goes back to the limit. With 2000 owed, for example, the limit would
  // stand at 1100 below its starting point.
  expect(await available()).toBe(before - owed + 900)
})

test('what a driver has reported becomes a debt once', async () => {
  await startTestApp()
  await signInAs('head')
  const find = async (list: string) =>
    (await post<ListPage<ReportedArrears>>(`${path}/${list}/list`, { ...me(), page: 1, size: 10 })).list!
  const [one] = await find('auditing')
  const decide = (result: boolean) => post(`${path}/audit`, { ...me(), arrearsAuditId: one!.id, result })
  expect(await debtOf(one!.orderNumber)).toBeUndefined()
  await decide(true)
  // The first decision has moved the report out of its pending state, so a second one is refused
  // even if it says the same.
  await expect(decide(true)).rejects.toThrow('已审核')
  expect(await debtOf(one!.orderNumber)).toMatchObject({ arrearageMoney: one!.arrearsMoney })
  expect((await find('audited')).map(({ id }) => id)).toContain(one!.id)
})

test('a repaid bill gives its store the credit back', async () => {
  const { world } = await startTestApp()
  await signInAs('franchise')
  const listed = { ...me(), page: 1, size: 5, keywords: '', storeId: '', accountType: '' }
  const bills = await post<ListPage<{ billNo: string; currentUnpaidAmount: number }>>(
    '/app/stBill/list/page',
    {
      ...listed,
      startTime: '',
      endTime: '',
    },
  )
  // The checks below depend on this bill: 5400 is unpaid, and the 6400 paid at the end means that
  // 1000 had been paid before.
  const { billNo, currentUnpaidAmount: due } = bills.list!.find(one => one.currentUnpaidAmount === 5400)!
  const repay = (totalFeeParse: number) =>
    post('/app/stBill/handle/payPrepay', { ...me(), billNo, payType: 'ST_PREPAY', totalFeeParse })
  // A store bill can't be repaid in parts, unlike a customer's debt, so even 1 less than the
  // unpaid amount is refused.
  await expect(repay(due - 1)).rejects.toThrow('金额有变化')
  await repay(due)
  // The backend tests for a settled bill before it compares amounts, which is why this message
  // differs from the one above.
  await expect(repay(due)).rejects.toThrow('已还清')
  const { billInfoDO } = await post<BillDetail>('/app/stBill/findStBillDetailByBillNo', { ...me(), billNo })
  expect(billInfoDO).toMatchObject({ currentPaidAmount: 6400, currentUnpaidAmount: 0 })
  const [account] = await post<{ creditLimitAvailable: number }[]>('/app/stCreditLimit/accountList', {
    ...me(),
    storeId: '',
  })
  expect(account!.creditLimitAvailable).toBe(35400)
  // The payment may empty the store's balance but must not overdraw it.
  expect(balanceOf(world, 'store 20011')).toBeGreaterThanOrEqual(0)
})
