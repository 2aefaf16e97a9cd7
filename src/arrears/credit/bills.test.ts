/*
 * Follows the credit of a franchise store through three views: the accounts, the bills of an
 * account, and one bill. The tests repay a bill, lose the answer to a repayment, and look at a
 * store as staff above it. They compare what the views show with the requests that were sent.
 */
import { expect, test, vi } from 'vitest'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { creditBills } from '../../../backend/wallet/credit-accounts'

const accounts = 'creditLimitJMS'
const bills = 'creditLimitJMSList'
const detail = 'creditLimitJMSDetail'
const payPath = '/app/stBill/handle/payPrepay'

const openAccounts = (app: Awaited<ReturnType<typeof startTestApp>>) =>
  app.open({ view: `page/guide/${accounts}` })

test('a repaid bill gives the store its credit back, and is not repaid again', async () => {
  const app = await startTestApp()
  const { user, sent } = app
  await signInAs('franchise')
  const shown = await openAccounts(app)
  await shown.findAllByText(/^¥30,000/)
  await user.click(shown.getAllByText('总计账单')[0]!)
  await user.click(await (await inView(bills)).findByText('¥5,400'))
  const bill = await inView(detail)
  // The same amount has three forms: ¥5,400 in the list, 5,400.00 in the bill, and 5400 in the
  // payment request.
  await bill.findByText('5,400.00')
  await user.click(bill.getByText('立即还款'))
  await user.click(await bill.findByText('支付宝'))
  await user.click(await screen.findByText('支付成功'))

  expect(await readAlert()).toBe('还款成功！')
  await bill.findByText('0.00')
  expect(bill.getByText('立即还款').closest('button')!.disabled).toBe(true)
  expect(sent('/app/tonglianPay/stBill/pay')).toEqual([
    expect.objectContaining({ payMethod: 'ZFBAPP', totalFeeParse: '5400' }),
  ])
  // The view of the accounts, open since the start, must show the new credit: 30,000 + 5,400 =
  // 35,400.
  await shown.findAllByText(/^¥35,400/)
})

test('a repayment without an answer is not repeated before the bill says what is true', async () => {
  const app = await startTestApp()
  const { user, world, sent } = app
  await signInAs('franchise')
  // This is the test server's own record, so changing it below changes what the server says of the
  // bill later.
  const due = creditBills(world).find(one => one.currentUnpaidAmount === 5400)!
  const extrasobj = { typeName: 'all', billNo: due.billNo }
  const bill = await app.open({ view: `page/guide/${detail}`, extrasobj })
  await bill.findByText('5,400.00')
  await user.click(bill.getByText('立即还款'))
  const way = await bill.findByText('客户经理预存款')

  // Both the payment and the reading of the bill after it fail, so the app can't know whether the
  // money was taken.
  world.answer(payPath, { status: 502 })
  world.answer('/app/stBill/findStBillDetailByBillNo', { status: 502 })
  // The payment did succeed on the server; only its answer is lost.
  due.currentUnpaidAmount = 0
  await user.click(way)
  expect(await readAlert()).toContain('请先核对账单的未还金额')
  await bill.findByText('--')
  // With the unpaid amount unknown, this tap must not offer a payment. The bill shows 0.00
  // instead, and no way to pay appears.
  await user.click(bill.getByText('立即还款'))
  await bill.findByText('0.00')
  expect(bill.queryByText('客户经理预存款')).toBeNull()
  expect(sent(payPath)).toHaveLength(1)
})

test('staff above the stores see the accounts and bills of the one that they choose', async () => {
  const app = await startTestApp()
  const { user, sent } = app
  await signInAs('region')
  const shown = await openAccounts(app)
  const choose = async (row: string, name: string) => {
    await user.click(await shown.findByText(row))
    await user.click(await (await inView('sortItemList')).findByText(name))
  }
  await choose('分公司', 'Eastmere城区分公司')
  await shown.findByText('选择门店')
  await choose('门店', '龙泉加盟店')
  // The accounts are asked for three times: at the start, after the company and after the store. A
  // company alone gives no storeId, so the first two requests carry an empty one.
  await vi.waitFor(() =>
    expect(sent('/app/stCreditLimit/accountList').map(({ storeId }) => storeId)).toEqual(['', '', '20011']),
  )
  await user.click((await shown.findAllByText('总计额度'))[0]!)
  const changes = await inView(bills)
  await changes.findByText('额度变更记录')
  await changes.findByText('龙泉加盟店')
  // A change that takes credit away keeps its minus, which stands after the yuan sign.
  await changes.findByText('¥-4,600')
  expect(sent('/app/stCreditLimit/log/page')).toEqual([expect.objectContaining({ storeId: '20011' })])
})
