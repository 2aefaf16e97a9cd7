/*
 * Drives the checkout through its screens against a simulated backend, and checks what becomes of
 * an order that is refused, left without an answer, tapped repeatedly or repriced on the way. A
 * test opens a checkout, sets up the trouble in `world` or with `loseAnswersOf`, and only then
 * taps the button, because the request goes out with the tap. The outcome is read in three places:
 * the requests in `sent`, the backend's own data, and the screens in `viewStack`. `store` carries
 * what earlier screens left behind, such as the lines an order came from, and `prepare` fills it
 * where a test needs that.
 */
import { expect, test, vi } from 'vitest'
import { balanceOf, changeBalance } from '../../../backend/wallet/balances'
import { coinBalance } from '../../../backend/loyalty/coins'
import { addCartLine, materialListOf } from '../../../backend/cart/material-list'
import { expireTokens } from '../../../backend/login/sign-in'
import { orders } from '../../../backend/orders/orders'
import { findGoods } from '../../../backend/company/catalogue'
import { promotionDeposits, promotions } from '../../../backend/goods/promotions'
import { inView, pressBack, readAlert, screen, waitUntilSettled } from '../../../test/app'
import { loseAnswersOf } from '../../../test/lost-answer'
import { openOrder } from '../../../test/order'
import { setNow } from '../../../test/clock'
import { comeBackAt } from '../../../test/phone'
import { isAppCovered, questions } from '@/platform/dialogs'
import { loadMaterialList } from '@/buying/material-list'
import { store } from '@/platform/store'
import { closeView, viewStack } from '@/platform/views'

/**
 * Goods that are collected from a franchise store are ordered at a longer path below this one, so
 * their test counts that path instead.
 */
const create = '/app/order/create'

/**
 * Taken from `openOrder` itself, so that the helpers below follow when its result changes.
 */
type App = Awaited<ReturnType<typeof openOrder>>

/** Chooses an address from the user's address book, and returns the button that places the order. */
async function deliverTo(address: RegExp, total: string, { order, user }: Pick<App, 'order' | 'user'>) {
  await user.click(await order.findByText('请选择收货地址'))
  await user.click(await (await inView('address')).findByText(address))
  // The total is the sign that the order is priced for this address. A button pressed earlier
  // could meet an order that is still being calculated.
  await order.findByText(total)
  return order.getByRole('button', { name: '提交订单' })
}

/**
 * Opens a checkout with an address already chosen. The returned button belongs to this one
 * checkout: after `orderAgain` has closed it, the next checkout has a button of its own.
 */
async function openDelivery(address: RegExp, total: string, how?: Parameters<typeof openOrder>[0]) {
  const app = await openOrder(how)
  return { ...app, button: await deliverTo(address, total, app) }
}

/** Orders the same goods in another checkout. */
async function orderAgain(address: RegExp, total: string, { open, user }: App, extrasobj = {}) {
  // Walks over a copy, because closing a view can shorten `viewStack`, and a loop over the
  // shrinking array would skip some.
  viewStack.slice().forEach(closeView)
  // The old checkout must have left the page first, or a search could still find its elements
  // beside those of the new one.
  await vi.waitFor(() => expect(document.querySelector('[data-view=order]')).toBeNull())
  const order = await open({ view: 'page/order/order', extrasobj })
  await user.click(await deliverTo(address, total, { order, user }))
}

test('one order, however often a member taps; turning back from its payment leads to his orders', async () => {
  const { order, button, sent, world } = await openDelivery(/天府花园/, '566.00')
  // Holds the answer back until `answer()` is called, so that the taps and the turning back below
  // happen while the order is on its way.
  const answer = world.answer(create, { delay: Infinity })
  // Uses the plain `click()` of the element, which doesn't wait: the second tap comes before the
  // first could have changed anything on the screen.
  button.click()
  button.click()
  await vi.waitFor(() => expect(sent(create)).toHaveLength(1))
  // Turning back and a third tap while the request is out must neither close the checkout nor send
  // a second order: the payment still appears in the same screen below.
  pressBack()
  button.click()
  answer()
  await order.findByText('应付金额：')
  await vi.waitFor(() => expect(isAppCovered.value).toBe(false))
  pressBack()
  expect(await readAlert()).toMatch('此订单将放入您的待付款订单中')
  await (await inView('myOrderList')).findByText('¥566.00')
  expect(viewStack.map(({ id }) => id)).toEqual(['myOrderList'])
  expect(orders(world)[0]).toMatchObject({ amountPayable: 566, status: 'UNPAID' })
  // Counts once more at the end, since a repeated request from the later taps would show only
  // after the answer.
  expect(sent(create)).toHaveLength(1)
})

test('a refused order can be tried again; one without an answer may exist, and leads to the orders', async () => {
  const { button, user, world, sent } = await openDelivery(/天府花园/, '566.00')
  world.answer(create, { body: { code: -1, message: '商品库存不足，请重新确认！' } })
  await user.click(button)
  await user.click(await screen.findByText('知道了'))

  // A code of -1 is a clear refusal, so the same checkout may send again. A 504 leaves open
  // whether the server made the order, so this second request ends at the orders instead.
  world.answer(create, { status: 504 })
  await user.click(button)
  await screen.findByText(/操作可能已经成功/)
  expect(sent(create)).toHaveLength(2)
  await inView('myOrderList')
  // The order confirmation stays open: if the order doesn't exist, the user turns back and tries again.
  expect(viewStack.map(({ id }) => id)).toEqual(['order', 'myOrderList'])
})

test('an order stays whole while nobody can be signed in again, and is placed once', async () => {
  const { button, user, world } = await openDelivery(/天府花园/, '566.00')
  const { length } = orders(world)
  // The order now needs a new sign-in first, and that fails with a 503. The first tap must
  // therefore leave the checkout as it was, ready for a second one.
  expireTokens(world)
  world.answer('/app/customer/login', { status: 503 })
  await user.click(button)
  await screen.findByText(/503/)
  setNow(Date.now() + 60_000)
  await user.click(button)
  await screen.findByText('应付金额：')
  // The member has a history of orders, so the count is compared with the one before: one more,
  // although the button was tapped twice.
  expect(orders(world)).toHaveLength(length + 1)
})

test('a new order that doesn’t say what is due is paid from the orders', async () => {
  const { button, user, world } = await openDelivery(/天府花园/, '566.00')
  // `isPayUp: false` makes a payment due, but `amountPayable` is missing. `useOrderSending` then
  // has no amount to hand to the payment, and shows the orders instead.
  world.answer(create, { body: { code: 0, content: { orderNumber: 'XS2026', isPayUp: false } } })
  await user.click(button)
  await inView('myOrderList')
})

test('what the server says of the ways to pay holds also when it comes as text', async () => {
  const extras = { customerId: 102, customerType: 'COMPANY' } as const
  const { button, user, world } = await openDelivery(/益州名邸/, '539.20', { as: 'seller', extras })
  // The text 'false' counts as true in a condition and isn't equal to `false`. Unless it is
  // parsed, `isPayUp === false` fails, and the seller never gets to the payment.
  const content = { orderNumber: 'XS2026', amountPayable: 539.2, isPayUp: 'false' }
  const rights = { isCashDelivery: 'false', payWarrant: 'false', isZKZY: 'false' }
  world.answer(create, { body: { code: 0, content: { ...content, ...rights } } })
  await user.click(button)
  // Waits for a way to pay that must be there. Before the sheet is filled, the absence of the
  // other two would prove nothing.
  await screen.findByText('支付宝')
  expect(['货到付款', '装饰公司预存款'].map(way => screen.queryByText(way))).toEqual([null, null])
})

test('when only the answer is lost, the material list no longer offers what was ordered', async () => {
  const { button, user, world } = await openDelivery(/天府花园/, '566.00')
  // Puts the same goods on the member's material list that the checkout orders, so that the order
  // takes something off the list.
  addCartLine(world, { userId: 600, identityType: 6 }, { goodsId: 1001, qty: 2 })
  await loadMaterialList()
  const listed = Number(store.get('cartNums'))
  loseAnswersOf(create)
  await user.click(button)
  await readAlert()
  // The count can only fall if the list is read anew although no answer came. `unanswered` sees to
  // that by announcing a change of the list.
  await vi.waitFor(() => expect(Number(store.get('cartNums'))).toBeLessThan(listed))
})

test('an order without an answer is asked about in the next checkout, until the user has seen his orders', async () => {
  const app = await openDelivery(/天府花园/, '566.00')
  const { button, user, world, sent } = app
  // Both failures are needed: the 504 leaves the order in doubt, and the 502 keeps the user from
  // finding out. Each serves one request, so later requests to the same paths succeed.
  world.answer(create, { status: 504 })
  world.answer('/app/order/list', { status: 502 })
  await user.click(button)
  await readAlert()
  await (await inView('myOrderList')).findByText('重试')

  await orderAgain(/天府花园/, '566.00', app)
  // The second checkout asks before it sends, so the number of requests stays at one. Looking at
  // the orders, which load this time, settles the doubt.
  await user.click(await screen.findByText('查看订单'))
  expect(sent(create)).toHaveLength(1)
  await (await inView('myOrderList')).findAllByRole('article')

  // With the doubt settled, the third checkout sends without a question, and this is the second
  // request.
  await orderAgain(/天府花园/, '566.00', app)
  await screen.findByText('应付金额：')
  expect(sent(create)).toHaveLength(2)
})

test('a company’s list still holds what was ordered without an answer: the user is asked though he has seen his orders', async () => {
  const extras = { customerId: 102, customerType: 'COMPANY' } as const
  const prepare = () => store.set('doneOrderDeleteGoodsList', ['7'])
  const app = await openDelivery(/益州名邸/, '539.20', { as: 'seller', extras, prepare })
  const { button, user, world } = app
  world.answer(create, { status: 504 })
  await user.click(button)
  await readAlert()
  // For the member in the test before, seeing the orders was enough to end the questions. Here the
  // order came from a company's list, so the doubt must outlive this look at the orders.
  await (await inView('myOrderList')).findAllByRole('article')

  // Passes the same `extras` again, because the doubt is kept for each customer under a key of
  // type and number, here 'COMPANY102'.
  await orderAgain(/益州名邸/, '539.20', app, extras)
  await screen.findByText(/订单可能已经生成/)
})

test('a list that was ordered on another phone meanwhile is not ordered twice unasked', async () => {
  const account = { userId: 600, identityType: 6 }
  const { button, user, world, sent } = await openDelivery(/天府花园/, '566.00', {
    prepare(world) {
      for (const goodsId of [1001, 1002]) addCartLine(world, account, { goodsId, qty: 2 })
      // Only the first of the two lines is noted as the source of this order; the other one
      // staying on the list must not hide that the first is gone.
      const ids = [materialListOf(world, account).lines[0]!.id]
      store.set('listedLines', { account: { userId: '600', identityType: '6' }, ids })
    },
  })
  const { lines } = materialListOf(world, account)
  // Takes the line off the backend's list, just as an order from another phone would, while this
  // checkout still believes in it.
  const [ordered] = lines.splice(0, 1)
  await user.click(button)
  await screen.findByText(/这些商品已不在下料清单中，可能已经下单/)
  await user.click(screen.getByText('查看订单'))
  await inView('myOrderList')
  closeView('myOrderList')
  expect(sent(create)).toEqual([])

  // With the line back on the list, the same button orders without asking. The list is thus
  // checked at each tap, and an earlier warning doesn't stick.
  lines.unshift(ordered!)
  await user.click(button)
  await screen.findByText('应付金额：')
})

test('an order is placed though neither its list nor the delivery days can be read anew, unless the line is gone', async () => {
  const { button, user, world, sent } = await openDelivery(/天府花园/, '566.00', {
    prepare: () => store.set('listedLines', { account: { userId: '600', identityType: '6' }, ids: [1] }),
  })
  const precautions = ['/app/materialList/list', '/app/city/get/order/deliveryTime']
  // Opening the checkout may already have asked for both, so the counts before the tap are the
  // basis for the comparison at the end.
  const before = precautions.map(path => sent(path).length)
  // Here the whole connection is gone, which is different from one failing check: the order itself
  // must not be sent into the void, and the user is told to try again.
  const reconnect = loseAnswersOf('/app/')
  await user.click(button)
  await screen.findByText('网络连接中断，请重试！')
  reconnect()
  expect(sent(create)).toEqual([])

  // Two different failures, a 502 and a lost answer. Both checks are mere precautions, so neither
  // may keep the order back while the connection works.
  world.answer('/app/materialList/list', { status: 502 })
  loseAnswersOf('/app/city/get/order/deliveryTime')
  await user.click(button)
  await screen.findByText('应付金额：')
  // Shows that both checks were really made. If they were skipped, the order would go through as
  // well, and the test would prove nothing.
  expect(precautions.map((path, place) => sent(path).length > before[place]!)).toEqual([true, true])
})

test('whoever orders at a price that has just risen reads so before he pays', async () => {
  const { button, user, world } = await openDelivery(/天府花园/, '566.00')
  // The checkout holds two pieces, so the server now wants 566 + 2 × 100 = 766. `place` compares
  // that with the expected 566 and shows the alert before it sets `payable`.
  findGoods(world, 1001).price += 100
  await user.click(button)
  expect(await readAlert()).toBe('应付金额已由¥566.00变为¥766.00，请核对后再支付！')
  await screen.findByText('应付金额：')
})

test('an order that one balance can’t pay any more takes nothing from the others, and shows what is left of it', async () => {
  const { order, button, user, world } = await openDelivery(/天府花园/, '566.00')
  await user.click(order.getByRole('switch', { name: '使用Quencoin' }))
  await user.type(order.getByPlaceholderText('请输入使用金额'), '100')
  await user.tab()
  // Lowers the balance to exactly 99, whatever it was, after 100 has been entered: the amount was
  // possible when typed and is one too much when sent.
  changeBalance(world, 'member 600', 99 - balanceOf(world, 'member 600'), { type: '余额转出' })
  await user.click(button)
  expect(await readAlert()).toBe('余额不足，请选择其他支付方式！')
  await order.findByText('余额¥99.00')
  expect(order.getByDisplayValue('100')).toBeTruthy()
  // The coins were switched on too, yet all 36 are still there. A refused order must not keep a
  // part of its payment.
  expect([coinBalance(world, { userId: 600, identityType: 6 }), balanceOf(world, 'member 600')]).toEqual([
    36, 99,
  ])
})

test('goods that the customer of a franchise store collects are ordered without a payment', async () => {
  const { order, user, sent } = await openOrder({
    as: 'franchise',
    extras: { customerId: 4003, customerType: 'MEMBER' },
  })
  await user.click(await order.findByText('门店自提'))
  await order.findByText(/龙泉加盟店/)
  await user.click(order.getByRole('button', { name: '提交订单' }))
  await (await inView('orderSuccess')).findAllByText('下单成功')
  // `paysNow` is false for such an order, so it goes straight to the success screen, and the
  // checkout is closed behind it.
  expect(sent('/app/order/create/JMSelfTake')).toHaveLength(1)
  expect(viewStack.map(({ id }) => id)).toEqual(['orderSuccess'])
})

test('what a customer has paid in for a promotion pays his goods', async () => {
  const { button, user, world } = await openDelivery(/益州名邸/, '30.00', {
    as: 'seller',
    extras: { customerId: 4003, customerType: 'MEMBER', isUseProMoney: '1' },
    prepare: () => store.set('cusPreDepositPromotionList', [{ promotionId: 12 }]),
  })
  await user.click(button)
  await vi.waitFor(() => expect(orders(world)[0]).toMatchObject({ total: 566, amountPayable: 30 }))
  // Of 566 only 30 are left to pay, so 536 come from the deposits: 9464 is 10,000 less 536, and
  // the other deposit stays untouched.
  expect(promotionDeposits(world, 4003)).toMatchObject([{ unCashBalance: 5000 }, { unCashBalance: 9464 }])
})

test('the gifts that were chosen stand in the order, and cost nothing', async () => {
  const { button, user, world, open } = await openDelivery(/天府花园/, '566.00', {
    prepare() {
      const presentInfo = [{ id: 2015, qty: '1' }]
      store.set('giftList', [{ promotionId: 1, discount: '', enjoyTimes: 1, presentInfo }])
    },
  })
  await user.click(button)
  await vi.waitFor(() => expect(orders(world)[0]).toMatchObject({ total: 566 }))
  // The newest order stands first in the backend's list. Its total is the same 566 as without a
  // gift.
  const extrasobj = { orderNo: orders(world)[0]!.orderNumber }
  const detail = await open({ view: 'page/personal/myOrderDetail', extrasobj })
  await detail.findByText('赠品')
  expect(detail.getByText('Telmar 羊毛刷4寸')).toBeTruthy()
})

test('staff sell product coupons for a deposit', async () => {
  const { order, user, world } = await openOrder({
    as: 'seller',
    extras: { orderType: 'COUPON', customerId: 600, customerType: 'MEMBER' },
  })
  await user.click(await order.findByRole('button', { name: '付定金' }))
  const dialog = await inView('qdrCustomInputAlertView')
  await user.type(await dialog.findByRole('textbox'), '100')
  await user.click(dialog.getByText('去支付'))
  // `submit` asks for the deposit before it sends, and the order is due with the typed 100 instead
  // of the full price.
  await vi.waitFor(() => expect(orders(world)[0]).toMatchObject({ amountPayable: 100, buysCoupons: true }))
})

test('a decoration company’s list loses exactly what a seller has ordered for it', async () => {
  const firm = { userId: 102, identityType: 2 }
  const { button, user, world } = await openDelivery(/益州名邸/, '539.20', {
    as: 'seller',
    extras: { customerId: 102, customerType: 'COMPANY' },
    prepare(world) {
      for (const goodsId of [1001, 1002, 1003]) addCartLine(world, firm, { goodsId, qty: 2 })
      const [first, , third] = materialListOf(world, firm).lines
      // Names the first and the third line but leaves out the second, so that clearing the whole
      // list would fail the test just as clearing nothing would.
      store.set('doneOrderDeleteGoodsList', [first!.id, third!.id])
      store.set('auditNo', 'LD1')
      store.set('customerInfo', { cusId: 102, identityType: '2', customerType: 'COMPANY' })
    },
  })
  await user.click(button)
  await vi.waitFor(() => expect(materialListOf(world, firm).lines).toMatchObject([{ goodsId: 1002 }]))
  // The customer and the number must go too, or the seller's next order would still be made for
  // this company.
  expect([store.record('customerInfo'), store.get('auditNo')]).toEqual([undefined, undefined])
})

test('after a refusal the new prices stand there, what was entered stays, and the order can be placed', async () => {
  const { order, button, user, world } = await openDelivery(/天府花园/, '9430.00', {
    goods: [{ id: 2001, qty: 60 }],
  })
  await user.click(order.getByText('2张可用'))
  await user.click(order.getAllByText('现金券')[0]!)
  const chosen = await order.findByText(/已选1张/)
  await user.type(order.getByPlaceholderText('请输入使用金额'), '100')
  await user.type(order.getByPlaceholderText(/如果您需要调色/), '放门口')
  // Ends a promotion behind the checkout's back. The coupon had brought 9430 down to 9410; without
  // the promotion the goods cost 50 more, hence 9460.
  promotions(world).splice(1, 1)
  await user.click(button)
  expect(await readAlert()).toBe('订单金额有变化，请重新确认订单！')
  // The refusal calls `known.renew`, which has the order priced again. This second alert is its
  // result, and comes after the server's own message.
  expect(await readAlert()).toBe('订单金额小计已由¥9410.00变为¥9460.00，请核对后再提交！')
  expect([chosen.textContent, order.getByDisplayValue('放门口')]).toEqual([
    '已选1张，抵扣¥20.00',
    expect.anything(),
  ])
  await user.click(button)
  // The coupon is already taken off the 9460, and the 100 typed from the balance leaves 9360 to
  // pay.
  await vi.waitFor(() => expect(orders(world)[0]).toMatchObject({ total: 9460, amountPayable: 9360 }))
})

test('on another day the order is priced anew, and its user reads what it costs before he can place it', async () => {
  setNow('2027-03-10 10:00')
  const { order, button, user, world, sent } = await openDelivery(/天府花园/, '566.00')
  // Coming back on the same day asks for nothing new; the single request is the one from opening
  // the checkout.
  comeBackAt('2027-03-10 18:00')
  expect(sent('/app/order/enter')).toHaveLength(1)
  findGoods(world, 1001).price += 100
  const answer = world.answer('/app/order/enter', { delay: Infinity })
  comeBackAt('2027-03-11 08:00')
  // This tap falls into the time when the new prices are still on their way. `submit` stops at
  // `known.isCurrent()`, so nothing is sent at the old price.
  await user.click(button)
  expect(sent(create)).toEqual([])
  answer()
  expect(await readAlert()).toBe('订单金额小计已由¥566.00变为¥766.00，请核对后再提交！')
  await order.findByText('766.00')
  // The new price is accepted, but the delivery time was chosen the day before, so
  // `checkDeliveryTime` ends this try. Only the next tap places the order.
  await user.click(button)
  expect(await readAlert()).toMatch('原配送时间已不可选')
  await user.click(button)
  await vi.waitFor(() => expect(orders(world)[0]).toMatchObject({ total: 766 }))
  expect(sent('/app/order/enter')).toHaveLength(2)
})

test.each(['/app/order/enter', '/app/order/deliveryFee'])(
  'whoever leaves while %s is asked anew hears no more of it',
  async path => {
    setNow('2027-03-10 10:00')
    const { world, sent } = await openDelivery(/天府花园/, '566.00')
    // Compares with the count so far, since opening the checkout and choosing the address have
    // already sent such requests.
    const before = sent(path).length
    findGoods(world, 1001).price += 100
    const answer = world.answer(path, { delay: Infinity })
    comeBackAt('2027-03-11 08:00')
    // The request must be out before the view closes, or there would be no late answer to ignore.
    // The higher price makes sure that this answer would otherwise cause an alert.
    await vi.waitFor(() => expect(sent(path).length).toBeGreaterThan(before))
    closeView('order')
    answer()
    await waitUntilSettled()
    expect(questions).toEqual([])
  },
)
