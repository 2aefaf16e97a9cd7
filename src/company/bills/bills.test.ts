/*
 * Plays a company's repayments through the app's screens against a simulated back-end, and checks
 * both what the screens show and which requests were sent. An app with a signed-in buyer starts
 * before each test. `openBill` stores the bill view that `boxes` and `openPayment` then work on,
 * so it has to run before them. Some tests also call the functions of the bill module directly, to
 * learn the expected amounts or to repay while a screen is still open. Those calls count in
 * `app.sent` too.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { inView, pressBack, readAlert, screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { balanceOf } from '../../../backend/wallet/balances'
import { sum, yuan } from '@/core/texts/format'
import { toasts } from '@/platform/dialogs'
import { findView } from '@/platform/views'
import { billLineTotal, findCurrentBill, prepareBillRepayment, repayBill } from './bills'

let app: Awaited<ReturnType<typeof startTestApp>>
let bill: Awaited<ReturnType<typeof inView>>

beforeEach(async () => {
  app = await startTestApp()
  await signInAs('monthly')
})

const tap = async (text: string | RegExp) => app.user.click(await screen.findByText(text))
const openBill = async () => (bill = await app.open({ view: 'page/manager/billList' }))
/**
 * Matches the boxes of orders; the labels of returns start with 选择TH. It rejects if there is no
 * such box, so it can't prove that a list is empty.
 */
const boxes = () => bill.findAllByLabelText(/^选择XS/)
/** Waits until the payment has closed and the bill was loaded again. */
const waitForBill = async (requests: number) => {
  // The number covers all loads since the test began. In the first test it is 3: one by the test
  // itself, one on opening the bill and one after the payment.
  await vi.waitFor(() => expect(app.sent('/app/bill/look')).toHaveLength(requests))
  expect(findView('payBill')).toBeUndefined()
}
const openPayment = async () => {
  await app.user.click(bill.getByText('还款'))
  return inView('payBill')
}

test('two orders are repaid by Alipay after a refused try, then all that is left from the pre-deposit', async () => {
  const lines = (await findCurrentBill())!.notPayOrderDetails!
  const orders = lines.filter(({ returnNo }) => !returnNo)
  await openBill()
  const total = () => bill.getByText('合计').textContent
  for (const box of (await boxes()).slice(0, 2)) await app.user.click(box)
  const two = sum(orders.slice(0, 2).map(billLineTotal))
  expect(total()).toContain(yuan(two))
  // Returns can't be chosen alone. They are included when all orders are chosen.
  await app.user.click(bill.getByLabelText(/^选择TH/))
  expect(total()).toContain(yuan(two))

  const payment = await openPayment()
  await app.user.click(await payment.findByText(`使用 ¥${two}`))
  // `getByText` throws if the text is absent, so this checks that the tap has switched the
  // pre-deposit off. The second payment below leaves it on.
  payment.getByText('不使用预存款')
  await tap('立即还款')
  await tap('支付宝')
  await tap('支付失败')
  expect(await readAlert()).toBe('支付失败')
  await tap('支付宝')
  await tap('支付成功')
  expect(await readAlert()).toBe('还款成功')
  await waitForBill(3)
  await vi.waitFor(async () => expect(await boxes()).toHaveLength(orders.length - 2))

  for (const box of await boxes()) await app.user.click(box)
  // Choosing all orders that are left brings in the returns as well, so the two repayments
  // together must come to the sum of all lines.
  const left = sum([...lines.map(billLineTotal), -two])
  expect(total()).toContain(yuan(left))
  const before = balanceOf(app.world, 'firm 30002')
  await openPayment()
  await tap('立即还款')
  expect(await readAlert()).toBe('还款成功')
  await bill.findByText('暂无未还款的订单')
  expect(balanceOf(app.world, 'firm 30002')).toBeCloseTo(before - left)
  // The failed Alipay try and its repetition belong to one repayment, so there are two requests
  // and not three. Amounts arrive as text: '0' for the online payment, the full rest for the
  // pre-deposit.
  expect(app.sent('/app/bill/pay').map(({ stPreDepositAmount }) => stPreDepositAmount)).toEqual([
    '0',
    String(left),
  ])
})

test('what may have been repaid is not repaid again before the bill tells what is true', async () => {
  await openBill()
  await boxes()
  await app.user.click(bill.getByText('全选'))
  const payment = await openPayment()
  const button = await payment.findByText('立即还款')
  const shown = (await findCurrentBill())!
  // Repays all lines while the payment screen is still open. This has to happen before the 502
  // answers are set, or the first of them would meet this call instead of the app's.
  await repayBill(await prepareBillRepayment(shown, shown.notPayOrderDetails!), true)
  app.world.answer('/app/bill/pay', { status: 502 })
  app.world.answer('/app/bill/look', { status: 502 })
  await app.user.click(button)
  expect(await readAlert()).toContain('避免重复支付')

  // The third load is the one that got the 502, so the bill still offers its old lines. The next
  // tap on 还款 has to discover that nothing is left, and must not open a payment.
  await waitForBill(3)
  await app.user.click(bill.getByText('全选'))
  await app.user.click(bill.getByText('还款'))
  await bill.findByText('暂无未还款的订单')
  expect(findView('payBill')).toBeUndefined()
})

test('what was repaid on another phone is refused, and leaves the bill', async () => {
  await openBill()
  await app.user.click((await boxes())[0]!)
  const shown = (await findCurrentBill())!
  // From here on the screen is out of date: its box is still ticked, but the back-end has all
  // lines as repaid.
  await repayBill(await prepareBillRepayment(shown, shown.notPayOrderDetails!), true)
  await app.user.click(bill.getByText('还款'))
  await bill.findByText('暂无未还款的订单')
  expect(toasts[0]?.text).toContain('已还款')
})

test('a payment of which the back-end has yet to hear is not made twice, whatever else is chosen', async () => {
  // The app returns the lines of a repayment unchanged, so the server may leave out their ids.
  const field = 'content.billorderDetailsRequests.0.id'
  app.world.rough = [{ path: '/app/bill/pay/page', field, as: 'missing' }]
  await openBill()
  await app.user.click((await boxes())[0]!)
  const payment = await openPayment()
  await app.user.click(await payment.findByText(/^使用 ¥/))
  await tap('立即还款')
  // Answers the report of the payment in place of the back-end, which therefore doesn't learn of
  // it and keeps the line in the bill.
  app.world.answer('/phone-payments/paid', { body: { code: 0 } })
  await tap('支付宝')
  await tap('支付成功')
  expect(await readAlert()).toBe('还款成功')
  await waitForBill(2)

  await app.user.click(bill.getByText('全选'))
  await openPayment()
  await tap('立即还款')
  await screen.findByText(/^支付宝 ¥[\d.]+（.+已支付/)
  pressBack()
  // The new choice contains the line paid before, so the second tap on 立即还款 shows the earlier
  // payment and sends no further request.
  expect(app.sent('/app/bill/pay')).toHaveLength(1)
})

test('what the user says he has paid at his bank is chosen no longer, though the bill still has it', async () => {
  // Keeps the bank's form from really being submitted, which would lead away from the app.
  vi.spyOn(HTMLFormElement.prototype, 'submit').mockReturnValue()
  await openBill()
  await app.user.click((await boxes())[0]!)
  const payment = await openPayment()
  await app.user.click(await payment.findByText(/^使用 ¥/))
  await tap('立即还款')
  await tap('银联支付')
  await (await inView('UnionPayYGoPay')).findByTitle('银联支付')
  pressBack()
  await tap('已支付')
  await waitForBill(2)
  expect(bill.queryAllByRole('checkbox', { checked: true })).toEqual([])
})

test('a pre-deposit that is too small pays nothing', async () => {
  const { notPayOrderDetails: lines } = (await findCurrentBill())!
  // Replaces the balance in a genuine answer and hands it straight to the payment view, so the
  // bill screen isn't needed here.
  const content = { ...(await prepareBillRepayment((await findCurrentBill())!, lines!)), stPreDiposit: '2.5' }
  const payment = await app.open({ view: 'page/manager/payBill', extrasobj: { content, lines: lines! } })
  await app.user.click(await payment.findByText('不可使用预存款'))
  expect(toasts[0]?.text).toBe('预存款不足，请使用第三方支付')
  await tap('立即还款')
  await screen.findByText('支付宝')
  expect(app.sent('/app/bill/pay')).toEqual([expect.objectContaining({ stPreDepositAmount: '0' })])
})

test('files of a bill are downloaded, viewed and deleted; what was not billed yet is none of them', async () => {
  const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue()
  // A download clicks a link, and the spy records each clicked link as the `this` of its call. The
  // names are therefore in the order of the steps: the PDF first, then the Excel file twice.
  const names = () => saved.mock.contexts.map(link => (link as HTMLAnchorElement).download)
  await openBill()
  await app.user.click(await bill.findByLabelText('账单文件'))
  await tap('下载PDF账单')
  await vi.waitFor(() => expect(names()).toEqual([expect.stringContaining('（未出账）.pdf')]))

  const list = await app.open({ view: 'page/manager/billHistory' })
  await app.user.click((await list.findAllByText(/月账单$/))[0]!)
  const past = await inView('billHistoryList')
  const files = await past.findByLabelText('账单文件')
  const open = async (step: string) => {
    await app.user.click(files)
    await tap(step)
  }
  await open('下载Excel账单')
  await vi.waitFor(() => expect(names()[1]).toMatch(/月账单\.xls$/))
  await open('查看Excel账单')
  await vi.waitFor(() => expect(names()[2]).toBe(names()[1]))
  await open('删除Excel账单')
  await vi.waitFor(() => expect(toasts[0]?.text).toMatch(/月账单已删除!$/))
  await open('下载Excel账单')
  // Two requests for four steps: the first download and the one after the deletion. Viewing used
  // the copy that was already on the phone.
  await vi.waitFor(() => expect(app.sent('/app/bill/down/billExcel')).toHaveLength(2))
})
