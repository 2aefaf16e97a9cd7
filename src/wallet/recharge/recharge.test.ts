import { expect, test, vi } from 'vitest'
import { balanceOf } from '../../../backend/wallet/balances'
import { inView, pressBack, readAlert, screen, startTestApp } from '../../../test/app'
import { breakLineAfter } from '../../../test/lost-answer'
import { openEmptyScreen } from '../../../test/opener'
import { decide, signInAs } from '../../../test/sign-in'
import { isShown } from '@/core/app/hidden'
import { questions, toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { findView } from '@/platform/views'
import { searchPromotionGoods } from './promotion'
import type { TopUpExtras } from './top-up'

/**
 * `openTopUp` sets both variables. Tests that start the app themselves set only `app`, so they
 * must not rely on `account`.
 */
let app: Awaited<ReturnType<typeof startTestApp>>
let account: ReturnType<typeof openEmptyScreen>

/** Opens the form for a top-up from the screen of an account. */
async function openTopUp(who: string, extras: TopUpExtras = {}) {
  app = await startTestApp()
  await signInAs(who)
  // The account's screen has to be there before the form opens, because it records the `changed`
  // events that the form causes.
  account = openEmptyScreen(extras.fromView ?? 'wallet', 'changed')
  const form = await app.open({ view: 'page/personal/recharge', extrasobj: extras })
  // Waiting for the field lets the tests query the form directly afterwards.
  await form.findByPlaceholderText('请输入充值金额')
}

const path = '/app/tonglianPay/recharge/pay'
const tap = async (text: string) => app.user.click(await screen.findByText(text))
const submit = () => app.user.click(screen.getByRole('button', { name: '充值' }))

/**
 * Replaces the amount in the field, so a test can call this again on the same form with another
 * amount.
 */
async function pay(money: string) {
  const field = screen.getByPlaceholderText('请输入充值金额')
  await app.user.clear(field)
  if (money) await app.user.type(field, money)
  await submit()
}

/**
 * Compared with `toEqual`, this means that the account's screen has been told to reload exactly
 * once.
 */
const refreshed = [['changed', { kind: 'account' }]]

test('a member reads about a promotion, cancels the payment, and earns the gift with the next', async () => {
  await openTopUp('member', { myBalance: 1280.5 })
  expect(screen.getByText('¥1,280.50')).toBeTruthy()
  const deposits = () => (['deposit 600', 'gift 600'] as const).map(part => balanceOf(app.world, part, 11))
  // The balances are read before paying, so the end of the test checks the increase and not fixed
  // totals.
  const [own = 0, gift = 0] = deposits()
  await pay('1200')
  await tap('了解更多，参与促销')
  const reached = await screen.findByText('送 ¥100.00')
  expect(reached.closest('li')!.className).toBe('reached')
  // Reading about the promotion must not start a payment.
  expect(app.sent(path)).toEqual([])

  await submit()
  await tap('取消')
  expect(await readAlert()).toBe('支付失败')
  // Even a cancelled payment makes the account reload. `splice(0)` also empties the record, so the
  // check after the second payment sees only new events.
  expect(account.heard.splice(0)).toEqual(refreshed)
  await submit()
  await tap('支付成功')
  expect(await account.answered('recharge')).toEqual(refreshed)
  expect(app.sent(path).at(-1)).toEqual({
    userId: '600',
    identityType: '6',
    cityId: '1',
    paymentType: 'CUS_PRE_DEPOSIT',
    money: '1200',
    actId: '11',
    handselAmount: '100',
    customerName: '',
    remarks: '',
    payMethod: 'ZFBAPP',
  })
  // The 1200 and the gift of 100 are booked as separate balances, both under promotion 11.
  expect(deposits()).toEqual([own + 1200, gift + 100])
})

// The member opts out in two ways: on the promotion's page for 1200, and by paying directly for
// 2300. The server is asked about promotions once per amount, so twice in all; submitting 1200
// again reuses the earlier answer.
test('without the promotion nothing of it is sent, and another amount asks again', async () => {
  await openTopUp('member')
  await pay('1200')
  await tap('了解更多，参与促销')
  await tap('参与充值送预存款')
  await submit()
  await tap('取消')
  await readAlert()

  await pay('2300')
  await tap('不参加，直接充值')
  await tap('支付成功')
  await account.answered('recharge')
  expect(app.sent('/app/act/find/act')).toHaveLength(2)
  expect(app.sent(path)).toEqual([
    expect.not.objectContaining({ actId: expect.anything() }),
    expect.not.objectContaining({ actId: expect.anything() }),
  ])
})

// The screen that the form comes from decides which account is topped up. Without one, it depends
// on who is signed in: the foreman gets `DEC_PRE_DEPOSIT`.
test.each<[string, TopUpExtras, object]>([
  ['seller', { fromView: 'sellerPreDepositb', storeId: 297 }, { paymentType: 'SELLER_PRE_DEPOSIT' }],
  ['head', { fromView: 'storePreDepositb', storeId: 297 }, { paymentType: 'ST_PRE_DEPOSIT', storeId: '297' }],
  ['foreman', {}, { paymentType: 'DEC_PRE_DEPOSIT' }],
])('%s tops up the account that %j names', async (who, extras, fields) => {
  await openTopUp(who, extras)
  const customer = '选填，会员姓名或电话'
  const isOwn = extras.fromView === 'sellerPreDepositb'
  expect(screen.queryByPlaceholderText(customer) !== null).toBe(isOwn)
  if (isOwn) await app.user.type(screen.getByPlaceholderText(customer), '王女士')
  await tap('微信支付')
  await pay('1500')
  await tap('支付成功')
  expect(await account.answered('recharge')).toEqual(refreshed)
  const { storeId, ...sent } = app.sent(path)[0]!
  expect({ ...sent, ...(storeId && { storeId }) }).toMatchObject(fields)
  expect(sent).toMatchObject({ customerName: isOwn ? '王女士' : '', payMethod: 'WXAPP' })
  // `toMatchObject` ignores surplus fields, so the store's id is checked separately. The seller's
  // form is given 297 too, but must not send it; the head's form sends it as the text '297'.
  expect(storeId).toBe((fields as { storeId?: string }).storeId)
  expect(app.sent('/app/act/find/act')).toEqual([])
})

// Switching from the seller's to the store's account keeps the amount of 1500 but drops the
// customer's name, which belongs only to the seller's account.
test('whoever chooses the other account there tops up that one, by the amount that he has typed', async () => {
  isShown.accountChoice = true
  await openTopUp('head', { fromView: 'sellerPreDepositb', myBalance: 600, storeBalance: 0 })
  await app.user.type(screen.getByPlaceholderText('选填，会员姓名或电话'), '王女士')
  await app.user.type(screen.getByPlaceholderText('请输入充值金额'), '1500')
  await tap('门店账户')
  // The store's balance on the screen shows that the switch is complete; submitting earlier could
  // still concern the first account.
  await screen.findByText('¥20,000.00')
  await submit()
  await tap('支付成功')
  await account.answered('recharge')
  expect(app.sent(path)).toEqual([
    expect.objectContaining({ paymentType: 'ST_PRE_DEPOSIT', money: '1500', customerName: '' }),
  ])
})

// A lone point is no number and gets the same text as an empty field, whereas 0 is a number and
// gets its own. Neither a question about promotions nor a payment may leave the phone.
test('amounts that can’t be paid in stay on the phone', async () => {
  await openTopUp('member')
  for (const [money, reason] of [
    ['', '请输入充值金额'],
    ['.', '请输入充值金额'],
    ['0', '请输入充值金额！'],
    ['50000', '充值金额较大，请分批充值哦！'],
  ] as const) {
    await pay(money)
    await vi.waitFor(() => expect(toasts[0]?.text).toBe(reason))
  }
  expect([app.sent('/app/act/find/act'), app.sent(path)]).toEqual([[], []])
})

test('two quick taps pay once; whoever may have paid sees his account before he can try again', async () => {
  await openTopUp('member')
  // An endless delay holds the form between the tap and the payment until `answer()` is called.
  // Both taps and the press on back fall into this gap.
  const answer = app.world.answer('/app/act/find/act', { delay: Infinity })
  await app.user.type(screen.getByPlaceholderText('请输入充值金额'), '100')
  const button = screen.getByRole('button', { name: '充值' })
  // Direct clicks follow each other without a pause, so the second comes before the form can have
  // reacted to any answer.
  button.click()
  button.click()
  pressBack()
  answer()
  await tap('返回应用，没有结果')
  const warning = '您的支付超时了，为了避免重复支付，请先核对【充值记录】！'
  await vi.waitFor(() => expect(questions[0]?.text).toBe(warning))
  // The form stays open while the warning is shown. Dismissing the warning then leads back to the
  // account, which has been told to reload.
  expect(findView('recharge')).toBeDefined()
  pressBack()
  expect(await account.answered('recharge')).toEqual(refreshed)
  expect(app.sent(path)).toHaveLength(1)
})

test('who may have paid in is asked before the next top-up', async () => {
  await openTopUp('member')
  await app.user.type(screen.getByPlaceholderText('请输入充值金额'), '100')
  await submit()
  await tap('返回应用，没有结果')
  await readAlert()
  await account.answered('recharge')

  await app.open({ view: 'page/personal/recharge' })
  await app.user.type(screen.getByPlaceholderText('请输入充值金额'), '100')
  await submit()
  await vi.waitFor(() => expect(questions[0]?.text).toContain('支付宝 ¥100.00'))
  pressBack()
  // Going back from the question counts as a refusal, so there is still only the first payment.
  expect(app.sent(path)).toHaveLength(1)

  // The app still asks after the money has arrived: another person can have paid in the same amount.
  await decide('已到账')
  await submit()
  await tap('再次付款')
  await tap('支付成功')
  expect(app.sent(path)).toHaveLength(2)
})

// The line breaks once the server has booked the payment, so the app can't load the new balance.
// Until the connection is back, tapping the top-up again shows an error. Afterwards the form opens
// with ¥3,580.50, which includes the 100 just paid.
test('who has paid in as the line breaks reads so, and sees what the account holds before he pays in more', async () => {
  app = await startTestApp()
  await signInAs('member')
  const wallet = await app.open({ view: 'page/wallet' })
  await app.user.click(await wallet.findByText('我要充值'))
  await inView('recharge')
  await tap('微信支付')
  await pay('100')
  const reconnect = breakLineAfter('/phone-payments/paid')
  await tap('支付成功')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('操作成功'))
  await app.user.click(wallet.getByText('我要充值'))
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('网络连接中断，请重试！'))
  reconnect()
  await app.user.click(wallet.getByText('我要充值'))
  await (await inView('recharge')).findByText('¥3,580.50')
})

test('the bank’s page does not tell how it ended: the account is loaded anew, and shown to who says he has paid', async () => {
  // Submitting the bank's form would load another page, so the submission is replaced by a call
  // that does nothing.
  vi.spyOn(HTMLFormElement.prototype, 'submit').mockReturnValue()
  await openTopUp('foreman')
  await tap('银联支付')
  for (const answer of ['未支付', '已支付']) {
    await pay('300')
    await (await inView('UnionPayYGoPay')).findByTitle('银联支付')
    // The first press asks whether the user has paid, the second dismisses that question without
    // an answer, and the bank's page stays. Only the third press, with an answer, closes it.
    pressBack()
    pressBack()
    await vi.waitFor(() => expect(questions).toEqual([]))
    expect(findView('UnionPayYGoPay')).toBeDefined()
    pressBack()
    await tap(answer)
    await account.answered('UnionPayYGoPay')
    expect(account.heard.splice(0)).toContainEqual(refreshed[0])
    // After 未支付 the form is still there, and the next round pays from it again. After 已支付 it
    // closes and the account is shown.
    expect(findView('recharge') !== undefined).toBe(answer === '未支付')
  }
  const sent = app.sent('/app/unionpay/recharge/pay/html')[0]
  expect(sent).toMatchObject({ payableAmount: '300', paymentType: 'DEC_PRE_DEPOSIT' })

  // The user has said that this top-up is paid, so the app asks nothing about it before the next one.
  await app.open({ view: 'page/personal/recharge' })
  await tap('银联支付')
  await pay('200')
  await (await inView('UnionPayYGoPay')).findByTitle('银联支付')
})

test('on a test server payments can pass straight through Alipay', async () => {
  await openTopUp('seller', { fromView: 'sellerPreDepositb' })
  store.set('SURL', `${location.origin}/servers/test`)
  store.set('isPayMethodWithTL', 'YS')
  await pay('100')
  await tap('支付成功')
  expect(await readAlert()).toBe('支付成功')
  await account.answered('recharge')
  // The balance comes from the test server's books, so this proves that the money has been
  // credited and not just reported as paid.
  expect(balanceOf(app.world, 'seller 100')).toBe(700)
})

const goods = [
  { goodsName: 'Harlund 净味漆', sku: '80012' },
  { goodsName: 'Westvale 外墙漆', sku: 'AB-1' },
]

// An empty search returns the promotions unchanged, even the one without goods, hence `undefined`.
// Any other text drops promotions without a match. Spaces and case don't count: 'a b-1' becomes
// 'ab-1' and finds the code 'AB-1'.
test.each([
  ['', [goods, undefined]],
  ['HARLUND 净味', [goods.slice(0, 1)]],
  ['a b-1', [goods.slice(1)]],
  ['瓷砖', []],
])('the search "%s" finds %j', (text, found) => {
  const promotions = [{ goodsResponseVOList: goods }, {}]
  expect(searchPromotionGoods(promotions, text).map(one => one.goodsResponseVOList)).toEqual(found)
})

test('the promotions behind a top-up are named, and mark the steps that hold the gift', async () => {
  app = await startTestApp()
  await signInAs('member')
  const steps = [
    { minAmount: 0, maxAmount: 100, subAmount: 5 },
    { minAmount: 100, maxAmount: 500, subAmount: 20 },
    { minAmount: 500, maxAmount: 900, subAmount: 60 },
  ]
  const row = { handselAmount: 100, actLadderDOList: steps, goodsResponseVOList: goods }
  const extrasobj = { list: [{}, {}], tempList: [row], promotionTitle: '春季' }
  const page = await app.open({ view: 'page/myPromotion', extrasobj })
  await page.findByText('【春季】的促销详情')
  // The gift of 100 lies on the border between the ranges 0–100 and 100–500, so both are marked.
  // The third range begins at 500 and isn't.
  expect(page.getAllByText(/^送/).map(step => step.closest('li')!.className)).toEqual([
    'reached',
    'reached',
    '',
  ])

  // The space typed within the word is gone from the message, because the search uses the text
  // without spaces.
  await app.user.type(page.getByPlaceholderText('商品名称/编码'), '瓷 砖{Enter}')
  await page.findByText('没有搜索到【瓷砖】相关的商品的促销！')
  await app.user.click(page.getByText('取消'))
  await page.findByText('适用商品（2）')
})
