/*
 * Plays the repayment of debts through the app's screens, then checks the rules behind them
 * directly. The screen tests start the app with a simulated server (`world`), sign a user in, and
 * compare the texts on the screen with the requests in `sent`. Signing in comes before a screen is
 * opened or `me()` is read. The later tests call `debtDue`, `findDebts`, `isRepayableDebt` and
 * `repaymentRows` with the fixtures `debt`, `funds` and `bill`, which they copy instead of
 * changing.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { balanceOf } from '../../../backend/wallet/balances'
import { inView, pressBack, readAlert, screen, scrollUntil, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { post } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { me, type User } from '@/core/user'
import { page, registerScreens } from '@/platform/screens'
import { store } from '@/platform/store'
import { findView } from '@/platform/views'
import { debtDue, findDebts, isCouponDeposit, isRepayableDebt, type Debt } from './debts'
import { repaymentRows, type RepaymentDue } from '../due'
import RepaymentSheet from '../RepaymentSheet.vue'

/**
 * Only payments from a balance or credit limit go to this path. Payment apps use another one, so
 * `sent(payPath)` doesn't count them.
 */
const payPath = '/app/seller/arrearsAudit/repayment/pay'
const listPath = '/app/seller/arrearsAudit/list'

async function openDebts(who: string) {
  const app = await startTestApp()
  await signInAs(who)
  const view = await app.open({ view: 'page/guide/debtsQuery', id: 'debateQuery' })
  const tap = async (text: string | RegExp) => app.user.click(await screen.findByText(text))
  /** Finds the row of a debt by the customer's name and the amount. */
  const find = (name: string, amount: string) =>
    vi.waitFor(() => {
      // A customer can have several debts, so the name alone doesn't identify a row. The amount
      // decides between them.
      const rows = view.getAllByText(name).map(one => one.closest<HTMLElement>('.debt')!)
      return within(rows.find(row => within(row).queryByText(amount))!)
    })
  const choose = async (name: string, amount: string) =>
    app.user.click((await find(name, amount)).getByRole('radio'))
  return { ...app, view, tap, find, choose }
}

test('a debt is repaid in part from the pre-deposit, the rest by Alipay after a cancelled try', async () => {
  const { view, world, user, tap, choose, sent } = await openDebts('seller')
  await view.findByText('¥4,183.20')
  // Read before the payment, so that the check below measures what the server really deducted, not
  // what the screen says.
  const before = balanceOf(world, 'seller 100')
  await choose('李小龙', '¥482.00')
  await tap('分批还款')
  // Paying 82 of 482 leaves 400 on this debt, and lowers the total from 4,183.20 to 4,101.20.
  await user.type(await screen.findByPlaceholderText('还款金额'), '82')
  await tap('确定')
  await tap('客户经理预存款')
  expect(await readAlert()).toBe('还款成功！')
  await view.findByText('¥4,101.20')
  expect(balanceOf(world, 'seller 100')).toBe(before - 82)

  // After the repayment, no debt is chosen.
  expect(view.getByText('立即还款').closest('button')!.disabled).toBe(true)
  await choose('李小龙', '¥400.00')
  await tap('立即还款')
  await tap('支付宝')
  const alipay = (await screen.findByText('支付成功')).closest<HTMLElement>('.van-action-sheet')!
  // The search is limited to the Alipay sheet, because the repayment sheet below it stays open and
  // is used again after the cancelled try.
  await user.click(within(alipay).getByText('取消'))
  expect(await readAlert()).toBe('支付失败')
  await tap('支付宝')
  await tap('支付成功')
  expect(await readAlert()).toBe('还款成功！')
  await view.findByText('¥3,701.20')
  // Waiting for another customer first proves that the list is filled again. While it is still
  // loading, 李小龙 would be missing anyway.
  await view.findByText('叶青')
  expect(view.queryByText('李小龙')).toBeNull()
  // The 400 went through Alipay, so just the payment of 82 is found here. Sent fields are compared
  // as text.
  expect(sent(payPath)).toEqual([expect.objectContaining({ payType: 'SELLER_PREPAY', payAmount: '82' })])
})

test('without an answer the user is warned, and sees what is owed now before he can pay again', async () => {
  const { view, world, tap, choose, sent } = await openDebts('seller')
  await choose('李小龙', '¥482.00')
  await tap('立即还款')
  // The failures are set up only now, because the screen has to load its debts normally first.
  // Each one serves a single request, so the retry below gets the real list.
  world.answer(payPath, { status: 502 })
  // The endless delay holds this answer back until `answerList()` is called. That gives the test
  // time to look at the screen while the list is being loaded again.
  const answerList = world.answer(listPath, { delay: Infinity, status: 502 })
  world.answer('/app/seller/arrearsAudit/storeOrSalaer/num', { status: 502 })
  await tap('客户经理预存款')
  expect(await readAlert()).toContain('【还款记录】')
  await vi.waitFor(() => expect(screen.queryByText('客户经理预存款')).toBeNull())
  // As long as the new list is on its way, no debt can be chosen. Otherwise the user could pay a
  // second time on the strength of the old amounts.
  expect(view.queryByRole('radio')).toBeNull()
  answerList()
  await view.findByText('¥--')
  await tap('重试')
  await view.findByText('¥4,183.20')
  await choose('李小龙', '¥482.00')
  // The debt can be chosen again, but the app hasn't repeated the payment by itself.
  expect(sent(payPath)).toHaveLength(1)
})

test('who is refused because another phone has repaid a part sees what is left', async () => {
  const { view, tap, choose, find, sent } = await openDebts('seller')
  await choose('李小龙', '¥482.00')
  await tap('立即还款')
  const orderNumber = (await find('李小龙', '¥482.00')).getByText(/^XS/).textContent
  // This request bypasses the screen and plays the other phone. The open sheet still offers 482,
  // although the server now expects no more than 400.
  await post(payPath, { ...me(), orderNumber, payAmount: 82, payType: 'SELLER_PREPAY' })
  await tap('客户经理预存款')
  expect(await readAlert()).toBe('还款金额错误！')
  await find('李小龙', '¥400.00')
  await view.findByText('¥4,101.20')
  // The sheet is still open, and pays the new amount.
  await tap('客户经理预存款')
  expect(await readAlert()).toBe('还款成功！')
  // The 82 comes from the direct request, 482 was refused, and 400 is what the sheet offered after
  // the list was loaded again.
  expect(sent(payPath).map(({ payAmount }) => payAmount)).toEqual(['82', '482', '400'])
})

test('what is owed for coupons is taken from the credit limit, which is owed from then on', async () => {
  const { view, tap, find, sent } = await openDebts('subsidy')
  await tap('定金明细')
  const [radio] = await view.findAllByRole('radio')
  const row = radio!.closest<HTMLElement>('.debt')!
  // The amount and the name are read before the payment, because the row disappears with it.
  const owed = within(row).getByText(/^¥/).textContent
  const name = within(row).getByText('会员名称').nextElementSibling!.textContent.trim()
  radio!.click()
  await tap('立即还款')
  await tap('信用额度')
  await readAlert()
  // Both conditions must hold: the old row has left the page, and the loading text is gone.
  // Checking earlier could miss a text that appears only after loading.
  await vi.waitFor(() => expect(row.isConnected || view.queryByText('加载中...')).toBeFalsy())
  // The text for an empty list isn't shown, because the tab '订单明细' contains debts.
  expect(view.queryByText(/没有您的欠款信息/)).toBeNull()
  expect(sent(payPath)).toEqual([expect.objectContaining({ payType: 'EMP_CREDIT' })])
  await tap('订单明细')
  // The customer still owes the same amount. Since the credit limit has paid, `isCouponDeposit` is
  // now false, which moves the debt to the other tab.
  await find(name, owed)
})

test('a chosen debt stays what it is when another member is unfolded', async () => {
  const { view, tap, user } = await openDebts('seller')
  await tap('会员明细')
  await tap('王建国')
  const earmarked = (await view.findByText('¥638.00')).closest<HTMLElement>('.debt')!
  await user.click(within(earmarked).getByRole('radio'))
  await tap('李小龙')
  // The second member's orders must have arrived before the test goes on, because it is their
  // loading that could disturb the choice.
  await vi.waitFor(() => expect(view.getAllByText('¥482.00').length).toBeGreaterThan(2))
  await tap('立即还款')
  // This message belongs to the earmarked debt of 638. Had the choice moved to the debt of 482,
  // the sheet would offer Alipay.
  await screen.findByText('“专供商品订单”，请联系收银处理哦！')
  expect(screen.queryByText('支付宝')).toBeNull()
})

test('the head finds debts beyond the first page, adds up what a search finds, and keeps his place', async () => {
  const { view, user, tap, sent } = await openDebts('head')
  await tap('定金明细')
  await scrollUntil(() => expect(sent(listPath).at(-1)!.page).not.toBe('1'))
  await view.findByText('没有更多了')
  // The last number in the list comes from a later page, so opening it also tests debts that were
  // loaded by scrolling.
  const number = view.getAllByText(/^XS/).at(-1)!
  await user.click(number)
  const order = await inView('myOrderDetail')
  await order.findByText('欠款订单详情')
  pressBack()
  expect(findView('myOrderDetail')).toBeUndefined()
  // The very same element is still in the document. If the list had been built anew on return, the
  // user would have lost his place.
  expect(number.isConnected).toBe(true)

  await user.type(view.getByPlaceholderText('欠款人姓名、电话或订单号'), '王建国{Enter}')
  // The total includes a debt from the tab '订单明细'.
  await view.findByText('¥1,878.00')
})

test('a friend gets a card with which he can pay; the sheet goes once it is sent', async () => {
  // Without `settings.cashier`, `repaymentRows` leaves out the friend's row that this test taps.
  vi.spyOn(settings, 'cashier', 'get').mockReturnValue({ id: 'gh_cashier', path: 'pages/pay/pay', type: 2 })
  // The user wants to pay 20 of the 900 that are owed.
  const due = debtDue(debt, funds, 20)
  const done = vi.fn()
  const sheet = defineComponent(() => () => h(RepaymentSheet, { due, onDone: done }))
  registerScreens({ repaying: page(async () => ({ default: sheet })) })
  const app = await startTestApp()
  await signInAs('franchise', { number: 'ZOD001' })
  const view = await app.open({ view: 'repaying' })
  const send = async (outcome: string) => {
    await app.user.click(await view.findByText('好友代付'))
    const card = await screen.findByText(/^页面：/)
    await app.user.click(await screen.findByText(outcome))
    return card.textContent
  }
  // A failed share must leave the sheet open, so that the user can try again.
  await send('分享失败')
  expect(done).not.toHaveBeenCalled()

  // The user isn't asked about a payment that the server has received meanwhile.
  const payment = { amount: 885, by: '支付宝', time: Date.now(), left: { 'debt XS1': 15 }, isPaid: true }
  // The stored payment of 885 leaves 15 of the 900. The server's answer below names the same rest,
  // which shows that the payment has arrived.
  store.set('openPayments', [payment])
  const isLeft = { body: { code: 0, content: { arrearageList: [{ ...debt, arrearageMoney: 15 }] } } }
  // One answer serves one request, so three are laid ready for the times the app may ask for the
  // debt.
  for (let asked = 0; asked < 3; asked++) app.world.answer(listPath, isLeft)
  await app.user.click(await view.findByText('好友代付'))
  await view.findByText('¥15.00')
  // Only 15 are left, less than the 20 the user wanted to pay, so the card asks for 15.
  expect(await send('分享成功')).toMatch(/pay\?path=%2Frepayment%2Fpay&.*orderNumber=XS1&payAmount=15&/)
  await vi.waitFor(() => expect(done).toHaveBeenCalledExactlyOnceWith('later'))
})

test('the older list repays a debt whole, and leads to what was repaid', async () => {
  const { open, user, sent } = await startTestApp()
  await signInAs('seller')
  const view = await open({ view: 'page/guide/debateQuery' })
  const row = (await view.findByText('李小龙')).closest<HTMLElement>('.debt')!
  const mark = within(row).getByRole('radio')
  await user.click(mark)
  // A second click takes the choice back, which disables the button. The third click chooses the
  // debt again.
  await user.click(mark)
  expect(view.getByText('立即还款').closest('button')!.disabled).toBe(true)
  await user.click(mark)
  await user.click(view.getByText('立即还款'))
  await user.click(await screen.findByText('客户经理预存款'))
  expect(await readAlert()).toBe('还款成功！')
  const [paid] = sent(payPath)
  // There is no `payAmount`, because `repaymentRequest` names no amount for a `wholeDebt`.
  expect(Object.keys(paid!)).toEqual(['userId', 'identityType', 'orderNumber'])
  await (await inView('repayment')).findAllByText(paid!.orderNumber!)
  expect(findView('debateQuery')).toBeUndefined()
})

/**
 * No credit has been used and 50 is available, so both credit limits can pay this debt as long as
 * it is repaid whole.
 */
const debt: Debt = {
  orderNumber: 'XS1',
  orderType: 'COUPON',
  arrearageMoney: 900,
  sellerId: 1,
  empCreditMoney: 0,
  stCreditMoney: 0,
  stCreditMoneyAvailable: 50,
  advOrderList: [{ id: 1, advOrderNo: 'YS1', payAmount: 10 }],
}
/**
 * These balances differ from each other and from the 50 above, so a balance beside the wrong way
 * to pay would be noticed.
 */
const funds = { sellerPreDeposit: 4, empCreditMoney: 6 }

test('a debt without an amount or a number can’t be repaid', async () => {
  await startTestApp()
  await signInAs('seller')
  // `isRepayableDebt` accepts only debts of the user's own customers. With the fixture's
  // `sellerId`, the result could be false for the wrong reason.
  const own = { ...debt, sellerId: Number(me().userId) }
  const others = [
    { ...own, arrearageMoney: undefined },
    { ...own, orderNumber: '' },
  ]
  expect([own, ...others].map(isRepayableDebt)).toEqual([true, false, false])
})

test('a debt is a deposit where no credit was used, also when that came as text', async () => {
  const { world } = await startTestApp()
  await signInAs('seller')
  // `isCouponDeposit` compares with the number 0, which the text '0.00' would never equal.
  // `findDebts` has to convert these fields first.
  const credits = { empCreditMoney: '0', stCreditMoney: '0.00', stCreditMoneyAvailable: '' }
  const arrearageList = [
    { ...debt, ...credits },
    { ...debt, ...credits, empCreditMoney: '5' },
  ]
  world.answer('/app/seller/arrearsAudit/list', { body: { code: 0, content: { arrearageList } } })
  const { list } = await findDebts(1)
  // Without the `storeType` 'ZS', `empCreditMoney` decides: 0 makes the first debt a deposit, 5
  // makes the second an order.
  expect(list.map(isCouponDeposit)).toEqual([true, false])
  expect(list[0]).toMatchObject({ stCreditMoney: 0 })
  expect(debtDue(list[0]!, funds).limits).toEqual(['EMP_CREDIT'])
})

const bill: RepaymentDue = {
  kind: 'bill',
  number: 'ZD1',
  amount: 9,
  limits: ['EMP_CREDIT', 'STORE_CREDIT_MONEY'],
}

// The table is built while the module loads, so `debt`, `funds` and `bill` have to be declared
// above it. A number after a label is the balance shown there. With a part of 100, `debtDue`
// passes no limits, so both credit rows vanish.
test.each<[what: string, RepaymentDue, who: string, Partial<User>, rows: string]>([
  ['debt', debtDue(debt, funds), 'seller', {}, '支付宝 微信 客户经理预存款4 预收款'],
  ['debt', debtDue(debt, funds), 'franchise', {}, '支付宝 微信 客户经理预存款4'],
  ['debt', debtDue(debt, funds), 'franchise', { number: 'ZOD001' }, '支付宝 微信 好友代付 客户经理预存款4'],
  ['earmarked debt', debtDue({ ...debt, isZKZY: true }, funds), 'seller', {}, ''],
  // The store of this user allows payments from credit limits.
  ['debt', debtDue(debt, funds), 'subsidy', {}, '信用额度6 小装额度50 预收款'],
  ['part', debtDue(debt, funds, 100), 'subsidy', {}, '预收款'],
  [
    'whole debt',
    { ...debtDue(debt, funds), kind: 'wholeDebt' },
    'subsidy',
    {},
    '支付宝 微信 客户经理预存款4',
  ],
  ['debt lent before', debtDue({ ...debt, empCreditMoney: 1 }, funds), 'subsidy', {}, '预收款'],
  ['bill', bill, 'subsidy', {}, '支付宝 微信 信用额度 小装额度 好友代付'],
  ['bill', bill, 'franchise', {}, '支付宝 微信 客户经理预存款'],
])('a %s %j is paid by %s %j from: %s', async (_, due, who, fields, rows) => {
  await startTestApp()
  await signInAs(who, fields)
  vi.spyOn(settings, 'cashier', 'get').mockReturnValue({ id: 'gh_cashier', path: 'pages/pay/pay', type: 2 })
  // A note with ¥4.00 adds 4 to its label, and a row without a balance keeps the bare label.
  const shown = repaymentRows(due).map(({ label, note = '' }) => label + (/¥(.+)\.00/.exec(note)?.[1] ?? ''))
  expect(shown.join(' ')).toBe(rows)
})
