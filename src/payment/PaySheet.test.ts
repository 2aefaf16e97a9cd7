/*
 * Runs the pay sheet against the test server, with a small view around it that records each
 * outcome the sheet reports. Every test signs somebody in, places an order and opens the sheet
 * with that person's balances. It then checks three things: what was sent, whether the order on
 * the server has become paid, and when the outcome is reported. The order of events matters most
 * after a lost answer, where the user must read a warning before the sheet reports anything.
 */
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { payerBalances } from '../../backend/wallet/balances'
import { orders, placeOrder } from '../../backend/orders/orders'
import type { Order } from '../../backend/orders/order'
import { findUser } from '../../backend/company/people'
import { usableReceipts } from '../../backend/wallet/receipts'
import { inView, readAlert, screen, startTestApp } from '../../test/app'
import { sharedLink } from '../../test/shared-link'
import { signInAs } from '../../test/sign-in'
import { isShown } from '@/core/app/hidden'
import { settings } from '@/core/app/settings'
import { questions, toasts } from '@/platform/dialogs'
import { page, registerScreens } from '@/platform/screens'
import { findView, goBack } from '@/platform/views'
import type { Payable, PayOutcome, PaySurface } from './payable'
import PaySheet from './PaySheet.vue'

let app: Awaited<ReturnType<typeof startTestApp>>
let outcomes: PayOutcome[]
/**
 * Has to be set before the view opens, because the wrapper passes it on as the sheet's props.
 */
let shown: { order: Payable; surface: PaySurface }
let placedOrder: Order

const onDone = (outcome: PayOutcome) => outcomes.push(outcome)
/**
 * The inner function reads `shown` at each rendering, so this one component, registered once,
 * serves every test with its own order.
 */
const paying = defineComponent(() => () => h(PaySheet, { ...shown, onDone }))
registerScreens({ paying: page(async () => ({ default: paying })) })

/** Opens the pay sheet for a new order of 300 yuan. */
async function openSheet(
  who: string,
  { surface = 'order' as PaySurface, amount = 300, customerId = 0, funds = {} as Partial<Payable> } = {},
) {
  // Each call starts a new app and empties the outcomes, so a test can open the sheet several
  // times without results carried over.
  app = await startTestApp()
  outcomes = []
  const { userId, type = 6, storeId } = await signInAs(who)
  const creator = { userId, identityType: Number(type) }
  // An existing order serves as the pattern. Creator, status and amount are replaced, so that it
  // belongs to the person signed in and is still to be paid.
  const order = { ...orders(app.world)[0]!, creator, status: 'UNPAID' as const, amountPayable: amount }
  placedOrder = placeOrder(app.world, {
    ...order,
    customer: customerId ? { userId: customerId, identityType: 6 } : undefined,
  })
  // `funds` comes last and so overrides the balances from the test server, which lets a test set
  // up accounts that no test user has.
  shown = {
    surface,
    order: {
      orderNumber: placedOrder.orderNumber,
      amountPayable: amount,
      isCashDelivery: true,
      advOrderList: usableReceipts(app.world, storeId, customerId),
      ...payerBalances(app.world, findUser(app.world, creator)!, { customerId }),
      ...funds,
    },
  }
  await app.open({ view: 'paying' })
}

const tap = async (text: string | RegExp) => app.user.click(await screen.findByText(text))

const timeoutWarning = '您的支付超时了，为了避免重复支付，请到【我的订单】查看此订单状态！'

test('after a refused and a cancelled try the order is paid in the app of Alipay', async () => {
  await openSheet('member')
  const path = '/app/tonglianPay/order/pay'
  app.world.answer(path, { body: { code: -1, message: '系统繁忙' } })
  await tap('支付宝')
  expect(await readAlert()).toBe('系统繁忙')
  await tap('支付宝')
  await tap('取消')
  expect(await readAlert()).toBe('支付失败')
  // Neither a refusal nor a cancelled payment counts as an outcome. The sheet stays open for
  // another try.
  expect(outcomes).toEqual([])

  await tap('支付宝')
  await tap('支付成功')
  await vi.waitFor(() => expect(outcomes).toEqual(['paid']))
  expect(placedOrder.status).toBe('PENDING_SHIPMENT')
  const { orderNumber } = placedOrder
  // The sent values are compared as strings, so the amount 300 appears as `'300'`.
  expect(app.sent(path).at(-1)).toEqual({
    userId: '600',
    identityType: '6',
    orderNumber,
    amountPayable: '300',
    payMethod: 'ZFBAPP',
  })
})

// Each row gives the user, the options for the sheet, the texts to tap in turn, the end of the
// request's path and the fields it must contain. Two taps are needed where a way to pay first
// opens a choice, such as the customer's advance receipts. From the details of an order, the
// seller pays by `payForAnother` instead of `payCredit`.
test.each([
  ['foreman', {}, ['信用金'], 'payCredit', { payType: 'STORE_CREDIT_MONEY' }],
  [
    'seller',
    { customerId: 102 },
    ['预收款', '¥12,000'],
    'payCredit',
    { payType: 'ADVORDER', advOrderNo: 'YS20265102' },
  ],
  [
    'franchise',
    {},
    ['加盟下单额度', '可用¥30,000.00'],
    'payCredit',
    { payType: 'STCREDITLIMIT', accountType: 'UNIVERSAL' },
  ],
  [
    'seller',
    { surface: 'orderDetail' as const },
    ['客户经理预存款'],
    'payForAnother',
    { payType: 'SELLER_PREPAY' },
  ],
])('%s %j pays by %j', async (who, options, taps, path, fields) => {
  await openSheet(who, options)
  for (const text of taps) await tap(text)
  await vi.waitFor(() => expect(outcomes).toEqual(['paid']))
  expect(placedOrder.status).toBe('PENDING_SHIPMENT')
  expect(app.sent(`/app/order/handle/${path}`)).toEqual([expect.objectContaining(fields)])
})

test('a single credit account pays at once, unless it holds too little', async () => {
  // One yuan less than the 300 of the order, so the account is shown but can't be used, and
  // nothing is sent.
  const account = { status: true, creditLimitAvailable: 299 }
  await openSheet('franchise', { funds: { creditLimitDOList: [account] } })
  await tap('余额不足，不可使用')
  expect(app.sent('/app/order/handle/payCredit')).toEqual([])

  // A single account can pay without a type. If there are several, only those with a type can be chosen.
  const another = { ...account, accountType: 'UNIVERSAL' }
  // In both cases one usable account remains, so the sheet pays without asking for a choice. The
  // lone account sends an empty type.
  for (const [accounts, accountType] of [
    [[account], ''],
    [[account, another], 'UNIVERSAL'],
  ] as const) {
    // The amount equals what the account holds: a balance that is just enough must be accepted.
    await openSheet('franchise', { amount: 299, funds: { creditLimitDOList: [...accounts] } })
    await tap('加盟下单额度')
    await vi.waitFor(() => expect(outcomes).toEqual(['paid']))
    const fields = { payType: 'STCREDITLIMIT', accountType }
    expect(app.sent('/app/order/handle/payCredit')).toEqual([expect.objectContaining(fields)])
  }
})

test('too small a balance leaves the choice; the driver can collect the money', async () => {
  await openSheet('member', { amount: 2000 })
  await tap('客户预存款')
  // The sheet refuses by itself and reports no outcome, so another way to pay can follow.
  expect(await readAlert()).toBe('余额不足，请选择其他支付方式！')
  await tap('货到付款')
  await vi.waitFor(() => expect(outcomes).toEqual(['onDelivery']))
})

test('whoever may have paid reads so before he is led to his orders', async () => {
  await openSheet('member')
  // After a failed answer nobody knows whether the server took the money. The sheet therefore
  // reports `unanswered` rather than a failure that invites a second payment.
  app.world.answer('/app/order/handle/payCredit', { status: 502 })
  await tap('客户预存款')
  await vi.waitFor(() => expect(questions[0]?.text).toBe(timeoutWarning))
  // The outcome waits until the warning has been read, because the user is led away afterwards.
  expect(outcomes).toEqual([])
  expect(await readAlert()).toBe(timeoutWarning)
  await vi.waitFor(() => expect(outcomes).toEqual(['unanswered']))

  await tap('微信')
  // After a payment with an unknown result, a further try has to be confirmed first.
  await tap('再次付款')
  await tap('返回应用，没有结果')
  expect(await readAlert()).toBe(timeoutWarning)
  await vi.waitFor(() => expect(outcomes).toHaveLength(2))

  // A short time limit together with an answer that never comes brings about a real timeout, which
  // must end in the same warning.
  vi.spyOn(settings, 'requestTimeout', 'get').mockReturnValue(10)
  app.world.answer('/app/tonglianPay/order/pay', { delay: Infinity })
  await tap('微信')
  await tap('再次付款')
  expect(await readAlert()).toBe(timeoutWarning)
  await vi.waitFor(() => expect(outcomes).toHaveLength(3))
})

test('a payment that could not begin can be tried again', async () => {
  await openSheet('member')
  app.world.answer('/app/tonglianPay/order/pay', { status: 502 })
  await tap('微信')
  // Here the request that prepares the payment has failed, so WeChat was never opened and no money
  // can have moved. A short notice is enough, without the warning about paying twice.
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('操作失败，请重试！'))
  expect([questions, outcomes]).toEqual([[], []])
})

test('two quick taps pay once, and back waits for the answer', async () => {
  await openSheet('member')
  // The answer is held back until `answer()` is called, which keeps the payment under way during
  // all three clicks.
  const answer = app.world.answer('/app/order/handle/payCredit', { delay: Infinity })
  const row = await screen.findByText('客户预存款')
  // These are direct clicks without waiting in between, so the page has no time to disable the
  // rows. The sheet itself must ignore the second click and the one on another way to pay.
  row.click()
  row.click()
  screen.getByText('货到付款').click()
  answer()
  await vi.waitFor(() => expect(outcomes).toEqual(['paid']))
  expect(app.sent('/app/order/handle/payCredit')).toHaveLength(1)
  expect(app.sent('/app/order/handle/cashDelivery')).toEqual([])
})

test('back leaves a new order unpaid, once the user has read what becomes of it', async () => {
  await openSheet('member')
  await screen.findByText('代付款')
  goBack()
  // For a new order, the outcome comes only after the notice about the countdown has been read.
  expect(outcomes).toEqual([])
  expect(await readAlert()).toBe('此订单将放入您的待付款订单中，倒计时结束若未支付，系统将自动取消此订单！')
  await vi.waitFor(() => expect(outcomes).toEqual(['later']))

  await openSheet('member', { surface: 'orderList' })
  await screen.findByText('代付款')
  goBack()
  // From the list of orders there is no notice, and the outcome is reported at once.
  expect(outcomes).toEqual(['later'])
  // The sheet only reports the outcome. Closing the view is left to whoever has opened it.
  expect(findView('paying')).toBeDefined()
})

test('a friend gets a link that names the order and who has placed it', async () => {
  await openSheet('member')
  await tap('好友代付')
  const sheet = await inView('shareSheet')
  const { page: address, data } = await sharedLink()
  expect(address).toContain('/productPromotion/qdrOrderDetail')
  expect(data).toEqual({
    userId: 600,
    userType: 6,
    orderNo: placedOrder.orderNumber,
    orderType: '',
    structureName: 'Ashcombe分公司',
    number: 'ASC001',
    fitCompayType: '',
    isDebug: '0',
  })
  await app.user.click(await sheet.findByText('取消'))
  // Giving up on the share sheet also ends the payment for now, with the same outcome as going
  // back.
  await vi.waitFor(() => expect(outcomes).toEqual(['later']))
})

test('the bank is asked for its page, whose form leads to a payment', async () => {
  isShown.bankCard = true
  // The page submits the form into its frame by itself. This is held off, so that the test can
  // send the same fields and read the reply.
  vi.spyOn(HTMLFormElement.prototype, 'submit').mockReturnValue()
  await openSheet('member')
  const path = '/app/unionpay/order/pay/html'
  app.world.answer(path, { body: { code: -1, message: '银行系统维护中' } })
  await tap('银联支付')
  expect(await readAlert()).toBe('银行系统维护中')

  await tap('银联支付')
  const frame = await screen.findByTitle('银联支付')
  const form = frame.parentElement!.querySelector('form')!
  // The second request, as the first one was refused.
  expect(app.sent(path)[1]).toMatchObject({ orderNumber: placedOrder.orderNumber, payableAmount: '300' })
  // Posts the fields of the page's own form, so the check fails if the form lacks something the
  // bank needs.
  const send = (address: string) =>
    fetch(address, {
      method: 'POST',
      body: new URLSearchParams([...new FormData(form)] as [string, string][]),
    })
  expect(await (await send(form.action)).text()).toContain('应付 ¥300')
  // Replacing the end of the address, `pay`, by `paid` plays the user's confirmation on the bank's
  // page, which makes the order paid.
  await send(form.action.replace(/pay$/, 'paid'))
  expect(placedOrder.status).toBe('PENDING_SHIPMENT')
})
