/*
 * Repays a monthly bill in two parts, first one order online and then the rest from the firm's
 * balance. It checks that no part can be repaid twice and that the full credit limit returns.
 */
import { expect, test } from 'vitest'
import { findCurrentBill, prepareBillRepayment, repayBill } from '../../src/company/bills/bills'
import { post } from '../../src/core/server/request'
import { me } from '../../src/core/user'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { balanceOf } from '../wallet/balances'

test('what is on a bill is repaid once, whichever way, and gives the credit back', async () => {
  const { world, backend } = await startTestApp()
  await signInAs('monthly')
  // Plays the payment processor's notice that an order was paid. The order's number is whatever
  // follows `out_trade_no=` in the payment text.
  const report = (order: string) =>
    backend.fetch(
      new Request('http://shop/servers/services/phone-payments/paid', {
        method: 'POST',
        body: new URLSearchParams({ number: order.split('out_trade_no=')[1]! }),
      }),
    )
  const unpaid = async () => (await findCurrentBill())!.notPayOrderDetails!
  const bill = (await findCurrentBill())!
  const [first] = await unpaid()
  const repayment = await prepareBillRepayment(bill, [first!])
  const online = await repayBill(repayment, false)
  if (online.isPaid) throw new Error('Nothing was paid yet')
  const pay = () => post<string>('/app/alipay/bill/pay', { ...me(), repaymentNo: online.repaymentNo })
  // Both payments are opened before either is reported, so two orders exist for one repayment. The
  // second report must not change the bill again.
  const [order, twice] = [await pay(), await pay()]
  await report(order)
  await report(twice)
  await expect(pay()).rejects.toThrow('请勿重复支付')
  // A repayment settled online cannot be paid from the balance either.
  await expect(repayBill(repayment, true)).rejects.toThrow('已还款')

  const left = await unpaid()
  expect(left).toHaveLength(bill.notPayOrderDetails!.length - 1)
  const rest = await prepareBillRepayment(bill, left)
  // Read just before the repayment, so that the difference is this payment alone.
  const before = balanceOf(world, 'firm 30002')
  await repayBill(rest, true)
  expect(before - balanceOf(world, 'firm 30002')).toBeCloseTo(Number(rest.totalPayAmount))
  expect(await findCurrentBill()).toMatchObject({
    notPayOrderDetails: [],
    currentShouldPayAmount: 0,
    creditLimitAvailable: bill.creditLimit,
  })
})
