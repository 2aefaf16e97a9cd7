/*
 * Checks that nobody unknowingly pays twice after a payment was left without an outcome. The first
 * tests use the real screens: `kinds` tells how each kind of payment is reached and paid, and
 * `payAnew` leaves one open in WeChat, restarts the app and pays in another way. Later tests call
 * `askWhetherToPayAgain` and `payOnce` directly, with open payments that are put into the store or
 * noted there by earlier calls. These notes outlast a restart, and are compared with what is due
 * now to tell whether the money has come in.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { artOrders } from '../../../backend/artpaint/orders'
import { repairs } from '../../../backend/artpaint/repair-records'
import { expireTokens } from '../../../backend/login/sign-in'
import { orders } from '../../../backend/orders/orders'
import { proofings } from '../../../backend/proofing/records'
import { creditBills } from '../../../backend/wallet/credit-accounts'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { waitUntilClosed } from '../../../test/art-order'
import { decide, signInAs } from '../../../test/sign-in'
import { choices, questions, toasts } from '@/platform/dialogs'
import { loadStoredValues, store } from '@/platform/store'
import { closeView, allOpenViews } from '@/platform/views'
import { artRights } from '../server/feeds'
import { askWhetherToPayAgain, payWithoutApp, payOnce } from './payments'
import { TransportFailure } from '../server/request'
import { me, userId } from '../user'

type App = Awaited<ReturnType<typeof startTestApp>>

const tap = async ({ user }: App, text: string | RegExp) => user.click(await screen.findByText(text))
const type = async ({ user }: App, field: string, text: string) =>
  user.type(await screen.findByPlaceholderText(field), text)
/**
 * The back-end has the id as a number and `userId` returns a text, so without `String` the two
 * would never be equal.
 */
const isOwn = ({ creator }: { creator: { userId: number } }) => String(creator.userId) === userId()

/**
 * Tests call `reach` again after a restart, when no screen is open, and `pay` again on a screen
 * that an earlier try has left open. Both must work from either state, and `reach` must come to
 * the same record each time.
 */
interface Kind {
  who: string
  /** Opens the screen with the ways to pay. */
  reach: (app: App) => Promise<unknown>
  pay: (app: App, way: string) => Promise<unknown>
  /** Another way to pay than WeChat. */
  other: string
  /** True if the user can pay again after the payment was received, such as the rest of a debt. */
  hasMore?: boolean
  /** What the user reads on a second try to pay, after the payment was received. */
  refusal?: string
}

const kinds: Record<string, Kind> = {
  order: {
    who: 'member',
    async reach(app) {
      const { orderNumber } = orders(app.world).find(one => one.status === 'UNPAID' && isOwn(one))!
      const list = await app.open({ view: 'page/personal/myOrderList' })
      // Other cards can have a button with the same text, and `findByText` throws if it finds
      // several. The search is therefore limited to the card of this order.
      const card = (await list.findByText(orderNumber)).closest('article')!
      await app.user.click(within(card).getByText('去支付'))
    },
    pay: tap,
    other: '客户预存款',
  },
  'step of art paint': {
    who: 'head',
    async reach(app) {
      await artRights.load()
      const isDue = ({ status }: { status: string }) => status === 'PENDING_INSPECTION_COMPLETED'
      const artLacquerNo = artOrders(app.world).find(one => isDue(one) && isOwn(one))!.number
      await app.open({ view: 'page/artPaint/artPaintDetail', extrasobj: { artLacquerNo } })
      await tap(app, '付首款')
      // `querySelector` doesn't wait as the `find` functions do, so the screen must have appeared
      // before the field is looked up.
      await screen.findByText('账单明细')
      await app.user.type(document.querySelector('[name=payment]')!, '3000')
    },
    async pay(app, way) {
      // The ways to pay can still be on the screen after an earlier try. They are only opened if
      // they aren't.
      if (!screen.queryByText(way)) await tap(app, '去支付')
      // The question comes before a new payment is prepared.
      await vi.waitFor(() =>
        expect(questions.length || toasts.length || screen.queryByText(way)).toBeTruthy(),
      )
      // If a question or a toast has come instead of the ways to pay, nothing is chosen here, and
      // the test goes on to check what the user reads.
      if (screen.queryByText(way)) await tap(app, way)
    },
    other: '支付宝',
  },
  'step that was left to the boss': {
    who: 'boss',
    async reach(app) {
      const list = await app.open({ view: 'page/artPaint/artPaintManagerFinance' })
      await app.user.click((await list.findAllByText('首款单'))[0]!)
      await type(app, '输入支付金额', '1000')
    },
    async pay(app, way) {
      await tap(app, way)
      await tap(app, '支付')
    },
    other: '门店预存款',
  },
  repair: {
    who: 'seller',
    async reach(app) {
      await artRights.load()
      const repairOrderNo = repairs(app.world).find(one => one.status === 'SUBMIT' && isOwn(one))!.number
      const extrasobj = { status: 'detail', orderInfo: { repairOrderNo } }
      await app.open({ view: 'page/artPaint/artPaintRepairDetail', extrasobj })
    },
    async pay(app, way) {
      await tap(app, way)
      await tap(app, '去支付')
    },
    other: '客户经理预存款',
  },
  board: {
    who: 'seller',
    async reach(app) {
      const isDue = ({ base, creator }: { base: { status: string }; creator: { userId: number } }) =>
        base.status === 'UNPAID' && isOwn({ creator })
      const { proofingNo } = proofings(app.world).find(isDue)!.base
      await app.open({ view: 'page/proofing/proofingDetail', extrasobj: { proofingNo } })
    },
    async pay(app, way) {
      await tap(app, way)
      await tap(app, '付款')
    },
    other: '支付宝',
  },
  'part of a debt': {
    who: 'seller',
    async reach(app) {
      const list = await app.open({ view: 'page/guide/debtsQuery', id: 'debateQuery' })
      const debt = (await list.findAllByText('李小龙'))[0]!.closest<HTMLElement>('.debt')!
      await app.user.click(within(debt).getByRole('radio'))
      await tap(app, '分批还款')
      await type(app, '还款金额', '100')
      await tap(app, '确定')
    },
    pay: tap,
    other: '客户经理预存款',
    hasMore: true,
  },
  'bill of a store': {
    who: 'franchise',
    async reach(app) {
      // The bill is found by its full unpaid amount. Once it is paid, `reach` finds it again only
      // if the test sets the amount back to 5400.
      const { billNo } = creditBills(app.world).find(one => one.currentUnpaidAmount === 5400)!
      await app.open({ view: 'page/guide/creditLimitJMSDetail', extrasobj: { typeName: 'all', billNo } })
      await screen.findByText('5,400.00')
      await tap(app, '立即还款')
    },
    pay: tap,
    other: '客户经理预存款',
    refusal: '该款项已支付或已取消，请核对后再试！',
  },
  'bill of a firm': {
    who: 'monthly',
    async reach(app) {
      const bill = await app.open({ view: 'page/manager/billList' })
      await app.user.click((await bill.findAllByLabelText(/^选择XS/))[0]!)
      await app.user.click(bill.getByText('还款'))
      await inView('payBill')
    },
    async pay(app, way) {
      // The other way needs only the button "立即还款". WeChat has to be brought up first with two
      // more taps, unless an earlier try has left it on the screen.
      if (way === '微信' && !screen.queryByText(way)) {
        await tap(app, /^使用 ¥/)
        await tap(app, '立即还款')
      }
      await tap(app, way)
    },
    other: '立即还款',
  },
  requisition: {
    who: 'franchise',
    async reach(app) {
      const extrasobj = { orderNo: 'YHD202600022' }
      await app.open({ view: 'page/myJMSOrder/myJMSOrderDetail', extrasobj })
    },
    async pay(app, way) {
      // While "去支付" is on the screen, `way` is ignored and the payment goes on with the way and
      // the amount chosen before. To pay in another way, a test must reach the screen anew.
      if (!screen.queryByText('去支付')) {
        await tap(app, way)
        await type(app, '付款金额', '500')
      }
      await tap(app, '去支付')
    },
    other: '支付宝',
    hasMore: true,
  },
  'top-up': {
    who: 'member',
    async reach(app) {
      await app.open({ view: 'page/personal/recharge' })
      await type(app, '请输入充值金额', '100')
    },
    async pay(app, way) {
      await tap(app, way === '微信' ? '微信支付' : way)
      await app.user.click(screen.getByRole('button', { name: '充值' }))
    },
    other: '支付宝',
    hasMore: true,
  },
}

/** Restarts the app as if the phone had ended it. Only stored data stays. */
async function startAnew() {
  // The dialogs are removed without an answer, so a payment that waits for one never learns its
  // outcome. `splice` empties the arrays in place, because the dialogs and this test share them.
  for (const open of [choices, questions]) open.splice(0)
  for (const { id } of allOpenViews()) closeView(id)
  await waitUntilClosed('')
  await loadStoredValues()
}

const isInWeChat = () => vi.waitFor(() => expect(choices[0]?.title).toBe('模拟微信支付'))

/** Leaves WeChat without an answer, restarts the app and pays in another way. */
async function payAnew({ who, reach, pay, other }: Kind) {
  const app = await startTestApp()
  await signInAs(who)
  await reach(app)
  await pay(app, '微信')
  await isInWeChat()
  // Leaving WeChat like this counts as not paid. The next try must get to WeChat without a
  // question, which shows that such a payment isn't kept as open.
  choices[0]!.answer(undefined)
  expect(await readAlert()).toBe('支付失败')

  await pay(app, '微信')
  await isInWeChat()
  // The second payment still waits for WeChat here. After the restart, only its stored note can
  // tell that it may have been paid.
  await startAnew()
  await reach(app)
  await pay(app, other)
  return app
}

const isAsked = () =>
  vi.waitFor(() => expect(questions[0]?.text).toMatch(/^微信 ¥[\d,.]+（.+没有收到支付结果/))

test.each(Object.entries(kinds))(
  'a %s may have been paid in WeChat: whoever pays it otherwise is asked until it shows so',
  async (_, kind) => {
    const { reach, pay, other, hasMore, refusal } = kind
    const app = await payAnew(kind)
    await isAsked()
    questions[0]!.answer('no')

    await decide('已到账')
    // Where more can be paid, the screen is opened anew and shows what is due now. The other
    // screens stay open with the old amount, and must notice on the next try that it has been
    // paid.
    if (hasMore) {
      await startAnew()
      await reach(app)
    }
    // A toast from before would end the wait below at once, and could be taken for the refusal.
    toasts.splice(0)
    await pay(app, other)
    // The user is still asked: what is due doesn't tell whose payment was received, as another person can have paid the
    // same amount.
    if (hasMore) return isAsked()
    // The user reads what has changed.
    await vi.waitFor(() => expect([...toasts, ...choices, ...questions]).not.toEqual([]))
    if (refusal) expect(toasts[0]?.text).toBe(refusal)
    // Only questions that can be declined have a `no`. None may be open, because the user must not
    // be offered to pay again what was received in full.
    expect(questions.filter(({ no }) => no)).toEqual([])
  },
)

const isOver = '该款项已支付或已取消，请核对后再试！'
const isChanged = '应付金额已变更，请核对后再支付！'

// The payment comes in between the question and the answer, so the user's "yes" rests on an amount
// that no longer holds. A debt of which only 100 was repaid still has a rest, so its amount has
// changed. The others are settled as a whole and are over.
test.each([
  ['order', isOver],
  ['step of art paint', isOver],
  ['step that was left to the boss', isOver],
  ['repair', isOver],
  ['board', isOver],
  ['part of a debt', isChanged],
  ['bill of a store', isOver],
  ['bill of a firm', isOver],
])('a %s whose payment comes in while the user is asked is not paid twice', async (name, said) => {
  await payAnew(kinds[name]!)
  await isAsked()
  await decide('已到账')
  questions[0]!.answer('yes')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe(said))
  // No payment app may have opened after the "yes".
  expect(choices).toEqual([])
})

test('a step that is submitted anew may have been paid under its former number', async () => {
  const { who, reach, pay, other } = kinds['step that was left to the boss']!
  const app = await startTestApp()
  await signInAs(who)
  await reach(app)
  await pay(app, '微信')
  await isInWeChat()
  await startAnew()
  // All payments of art paint get another number, so the note can't be matched by the number it
  // was made under. The question must come all the same.
  for (const one of artOrders(app.world).flatMap(({ payments }) => payments)) one.orderNumber += '0'
  await reach(app)
  await pay(app, other)
  await isAsked()
})

test('whoever has left WeChat without paying a requisition is asked once', async () => {
  const { pay, other } = kinds.requisition!
  const app = await payAnew(kinds.requisition!)
  await isAsked()
  // This "yes" settles the matter of the WeChat payment for good. Alipay is then left without
  // paying, which leaves nothing open either, so the last try must open Alipay at once.
  questions[0]!.answer('yes')
  const isInAlipay = () => vi.waitFor(() => expect(choices[0]?.title).toBe('模拟支付宝'))
  await isInAlipay()
  choices[0]!.answer(undefined)
  expect(await readAlert()).toBe('支付失败')
  await pay(app, other)
  await isInAlipay()
})

test('a top-up that was reported as paid is over', async () => {
  const { who, reach, pay } = kinds['top-up']!
  const app = await startTestApp()
  await signInAs(who)
  // The second round must get to WeChat without a question. After a top-up without an answer there
  // would be one, as the tests of `kinds` show.
  for (const _ of ['first', 'second']) {
    await reach(app)
    await pay(app, '微信')
    await isInWeChat()
    choices[0]!.answer(0)
    await waitUntilClosed('recharge')
  }
})

test('a payment that never began, because the login server gave no answer, is not noted as open', async () => {
  const { world } = await startTestApp()
  await signInAs('interior')
  // Without a valid token, the app must sign in before it can send the payment, and that fails
  // with 503. As the payment itself was never sent, no money can have moved, and a note would only
  // lead to a needless question.
  expireTokens(world)
  world.answer('/app/employee/login', { status: 503 })
  const owed = { records: ['order XS1'], due: 5 }
  const fields = { ...me(), payType: 'STORE_CREDIT_MONEY', orderNumber: 'XS1' }
  const payment = payOnce(owed, { amount: 5, by: { way: fields.payType, label: '信用金' } }, () =>
    payWithoutApp('/app/order/handle/payCredit', fields),
  )
  await expect(payment).rejects.toThrow('网络链接异常：503')
  expect(store.list('openPayments')).toEqual([])
})

const hour = 3600_000
/**
 * An open payment for a debt of 482 yuan. `left` is what the record of the debt shows after the payment was received.
 */
const open = (amount: number, left: number, more = {}) => ({
  amount,
  by: `支付宝 ${amount}`,
  time: Date.now() - hour - amount,
  due: 482,
  left: { 'debt XS1': left },
  ...more,
})
/**
 * Marks a payment that was reported as paid. The record of the debt can still show the old amount.
 */
const isPaid = { isPaid: true }
const debt = { records: ['debt XS1'] }

// After 400 of 482 is paid, the record should show 82. At 481 a reported payment is still on its
// way, as only 1 yuan has come from elsewhere. At 82 it has come in. Without a report, even 82
// proves nothing, because somebody else can have repaid 400. Such a payment still leads to a
// question after 49 hours, but not after 73. A note counts only for the same kind of record with
// the same number, and damaged notes must not keep anybody from paying.
test.each([
  [
    'reported, and 1 yuan was repaid elsewhere',
    [open(400, 82, isPaid)],
    481,
    /已支付，但.+482.00.+\n现在待付 ¥481/,
  ],
  ['reported, and come in', [open(400, 82, isPaid)], 82, undefined],
  ['without an answer, and as much was repaid', [open(400, 82)], 82, /没有收到.+482.00.+\n现在待付 ¥82/],
  [
    'two, of which one was reported and has come in',
    [open(82, 400), open(400, 82, isPaid)],
    82,
    /^支付宝 82 .+\n现/,
  ],
  ['two, and none has come in', [open(82, 400, isPaid), open(400, 82)], 482, /支付宝 82 .+\n支付宝 400 /],
  ['noted by an older version', [open(400, 82, { due: undefined })], 482, /可能已经扣款。\n现在待付 ¥482/],
  ['two days old by the phone’s clock', [open(400, 82, { time: Date.now() - 49 * hour })], 482, /没有收到/],
  ['older than any report', [open(400, 82, { time: Date.now() - 73 * hour })], 482, undefined],
  ['of another debt', [open(400, 82, { left: { 'debt XS2': 82 } })], 482, undefined],
  ['of an order with the same number', [open(400, 82, { left: { 'order XS1': 82 } })], 482, undefined],
  ['damaged', [open(400, 82, { left: 'debt XS1' }), null], 482, undefined],
])('payments of a debt: %s', async (_, payments, due, said) => {
  await startTestApp()
  // The cast lets in rows that break the stored type, such as `null` or a note without `due`.
  store.set('openPayments', payments as never)
  const answer = askWhetherToPayAgain({ ...debt, due })
  if (said) expect(await readAlert()).toMatch(said)
  // Rows without a text expect no question. If one came, nobody would answer it, and the test
  // would time out here.
  expect(await answer).toBe(true)
  // The user knows about the payment, and isn't asked again.
  expect(await askWhetherToPayAgain({ ...debt, due })).toBe(true)
})

test('a payment that has come in keeps a screen from paying until it shows what is due now', async () => {
  await startTestApp()
  store.set('openPayments', [open(400, 82, isPaid)])
  const find = async () => ({ due: 82 })
  // The second try shows that a refusal doesn't use up the note: the screen is refused for as long
  // as it says 482.
  for (const _ of ['first try', 'second try'])
    await expect(askWhetherToPayAgain({ ...debt, due: 482, find })).rejects.toThrow('应付金额已变更')
  expect(await askWhetherToPayAgain({ ...debt, due: 82, find })).toBe(true)
})

test('nobody pays again before the record could be loaded, and then he is asked', async () => {
  await startTestApp()
  store.set('openPayments', [open(400, 82)])
  // Only the first call fails. Later ones find 482, so the payment has not come in and the
  // question is due.
  const find = vi.fn(async () => ({ due: 482 })).mockRejectedValueOnce(new TransportFailure('abort'))
  await expect(askWhetherToPayAgain({ ...debt, due: 482, find })).rejects.toThrow('abort')
  const answer = askWhetherToPayAgain({ ...debt, due: 482, find })
  expect(await readAlert()).toMatch('没有收到支付结果')
  expect(await answer).toBe(true)
})

test('whoever is asked while his payment comes in is asked anew, with what is due since', async () => {
  await startTestApp()
  store.set('openPayments', [open(100, 382)])
  // The first look finds 482, as the screen shows, so the user is asked. The look after his answer
  // finds 382, because the 100 has come in meanwhile, and the payment is refused.
  const find = vi.fn(async () => ({ due: 382 })).mockResolvedValueOnce({ due: 482 })
  // The expectation is attached before the question is answered. Otherwise the promise could
  // reject with nobody listening, which Vitest reports as an error.
  const refused = expect(askWhetherToPayAgain({ ...debt, due: 482, find })).rejects.toThrow('应付金额已变更')
  await readAlert()
  await refused
  const answer = askWhetherToPayAgain({ ...debt, due: 382, find })
  expect(await readAlert()).toMatch(/当时待付 ¥482.+\n现在待付 ¥382/)
  expect(await answer).toBe(true)
})

test('of two equal parts of a debt one is still on its way while less than both has come in', async () => {
  await startTestApp()
  const by = { way: 'ZFBAPP', label: '支付宝' }
  const repay = () => payOnce({ ...debt, due: 482 }, { amount: 100, by }, async () => 'paid')
  await repay()
  // Not awaited yet: the second payment waits until the question about the first one is answered.
  const second = repay()
  await readAlert()
  await second
  // Both parts together would leave 482 - 200 = 282. At 382 only one of them has come in, so the
  // user is asked about the other. At 282 nothing is open any more.
  const answer = askWhetherToPayAgain({ ...debt, due: 382 })
  expect(await readAlert()).toMatch(/已支付，但.+当时待付 ¥482.+\n现在待付 ¥382/)
  await answer
  expect(await askWhetherToPayAgain({ ...debt, due: 282 })).toBe(true)
})

const online = { way: 'WXAPP', label: '微信' }
const balance = { way: 'SELLER_PREPAY', label: '客户经理预存款' }

test.each([
  ['one that got no answer', [{ amount: 100, by: online, end: 'unanswered' }], 382],
  [
    'one that was late, though a balance has paid as much',
    [
      { amount: 100, by: online, end: 'paid' },
      { amount: 100, by: balance, end: 'paid' },
    ],
    282,
  ],
] as const)('%s comes in: the next one is still on its way', async (_, payments, left) => {
  await startTestApp()
  let due = 482
  for (const { amount, by, end } of [...payments, { amount: 50, by: online, end: 'paid' } as const]) {
    // A note that the user has already answered for leads to no further question, so waiting for
    // one would fail.
    const isAsked = store.list('openPayments').some(noted => !noted.isAnswered)
    const payment = payOnce({ ...debt, due }, { amount, by }, async () => end)
    if (isAsked) await readAlert()
    expect(await payment).toBe(end)
    // Only the balance lowers the debt at once. Online payments come in later, so the next payment
    // still starts from the old amount.
    if (by === balance) due -= amount
  }
  // In the first case 482 - 100 = 382 is due, in the second 482 - 200 = 282. Either way the
  // earlier payments explain the whole drop, and the 50 is still missing.
  const answer = askWhetherToPayAgain({ ...debt, due: left })
  expect(await readAlert()).toMatch(/^微信 ¥50.00.+已支付，但/)
  await answer
})

test('a part of a debt is still on its way where less was owed than the user saw', async () => {
  await startTestApp()
  // The screen shows 482 but the server has 382, and the note must start from the latter. Paying
  // 82 then leaves 300, so at 382 the payment is still on its way. Counted from 482 it would leave
  // 400, and 382 would look as if it had come in.
  const owed = { ...debt, due: 482, find: async () => ({ due: 382 }) }
  await payOnce(owed, { amount: 82, by: { way: 'ZFBAPP', label: '支付宝' } }, async () => 'paid')
  const answer = askWhetherToPayAgain({ ...debt, due: 382 })
  expect(await readAlert()).toMatch(/^支付宝 ¥82.+当时待付 ¥382/)
  expect(await answer).toBe(true)
})

test('what a bill has grown by since it was paid can be paid, too', async () => {
  const { who, reach, pay } = kinds['bill of a store']!
  const app = await startTestApp()
  await signInAs(who)
  const bill = creditBills(app.world).find(one => one.currentUnpaidAmount === 5400)!
  await reach(app)
  await pay(app, '微信')
  await isInWeChat()
  choices[0]!.answer(0)
  expect(await readAlert()).toBe('还款成功！')

  // The bill has grown by as much as was paid, so the amount alone looks as if nothing had come
  // in. The payment was reported and the bill showed it, so WeChat must open without a question.
  bill.currentUnpaidAmount = 5400
  await startAnew()
  await reach(app)
  await pay(app, '微信')
  await isInWeChat()
})
