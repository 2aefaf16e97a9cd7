/*
 * Runs the confirmation screen of art-paint orders from the first tap to the order that the test
 * backend then holds. openNewOrder and openLaterPayment reach the screen as a given user, both
 * through openStep, and return helpers that tap and type in it. The tests compare what the user
 * sees (toasts, alerts, questions, open views) with the requests sent and the payments recorded.
 * Many replace an answer with world.answer before the tap that triggers the request, chiefly to
 * prove that no order or payment is made twice.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { artOrders } from '../../../backend/artpaint/orders'
import type { ArtOrder } from '../../../backend/artpaint/order'
import { balanceOf } from '../../../backend/wallet/balances'
import { inView, pressBack, readAlert, screen, waitUntilSettled, startTestApp } from '../../../test/app'
import { waitUntilClosed } from '../../../test/art-order'
import { setNow } from '../../../test/clock'
import { openViewIds } from '../../../test/launched'
import { comeBackAt } from '../../../test/phone'
import { givePhotos } from '../../../test/photos'
import { signInAs } from '../../../test/sign-in'
import { turnBack } from '../../../test/turn-back'
import { formatMoment } from '@/core/texts/dates'
import { artRights } from '@/core/server/feeds'
import { isShown } from '@/core/app/hidden'
import { serveForOneOrder, type ServedCustomer } from '@/core/user/staff'
import { userId, type User } from '@/core/user'
import { isAppCovered, questions, toasts } from '@/platform/dialogs'
import * as simulated from '@/platform/simulated'
import { store } from '@/platform/store'
import { closeView, findView, openView } from '@/platform/views'
import { storeChosenEffects, type EffectLine } from '../cart'
import { loadArtOrder, orderRequestFields } from '../order'
import type { StepExtras } from './step'

const wall = {
  id: '7001',
  companyFlag: 'MV',
  sku: 'MV1001',
  goodsName: '流沙绒艺术漆',
  colorNumber: 'A1',
  area: '客厅',
  materialQty: '40',
  retailPrice: 198,
  markPrice: 218,
} as const

const create = '/app/order/create'
const currentPay = '/app/order/go/currentPay'
const refund = '/app/order/payTailOrder/returnMoney'

/**
 * Searches the whole document, not one view. The `!` only quiets the type checker: if no field has
 * this name, the result is null and the next use of it throws.
 */
const field = (name: string) => document.querySelector<HTMLInputElement>(`[name=${name}]`)!

type App = Awaited<ReturnType<typeof startTestApp>>

/** Signs in, opens the confirmation of a payment with `lead`, and returns the test's helpers for it. */
async function openStep(as: string, lead: (app: App) => Promise<unknown>, fields?: Partial<User>) {
  const app = await startTestApp()
  await signInAs(as, fields)
  // The rights are loaded after the sign-in and before `lead` opens any view, so the screen under
  // test finds them ready.
  await artRights.load()
  await lead(app)
  const step = await inView('artPaintSureOrder')
  // The heading of the bill marks the point from which the tests may type and tap. A test in which
  // the settlement fails can't use this helper, because it would wait here in vain.
  await step.findByText('账单明细')
  return {
    ...app,
    step,
    tap: async (text: string | RegExp) => app.user.click(await step.findByText(text)),
    field,
    // Typing adds to the text already in the field. A test that replaces an entry must clear the
    // field first, or '461' followed by '460' would become '461460'.
    type: (name: string, text: string) => app.user.type(field(name), text),
  }
}

const openConfirmation = (app: App, extrasobj: StepExtras) =>
  app.open({ view: 'page/artPaint/artPaintSureOrder', extrasobj })

/** Opens the confirmation of a new order for this customer, and chooses the site. */
async function openNewOrder(
  as: string,
  customer: ServedCustomer,
  extras: Partial<StepExtras> = {},
  user?: Partial<User>,
) {
  const { cusId, customerType } = customer
  const goods = { mvCartList: [wall], list: [wall] }
  // The customer is set first, then the customer chooser is opened beneath the confirmation. That
  // is the view that remains when a test turns back. `extras` is spread last, so a test can
  // replace the order type or the goods.
  const lead = (one: App) => {
    serveForOneOrder(customer)
    openView({ view: 'page/order/chooseCustom', extrasobj: { orderType: 'DEPOSIT_ORDER' } })
    return openConfirmation(one, { orderType: 'DEPOSIT_ORDER', cusId, customerType, ...goods, ...extras })
  }
  const app = await openStep(as, lead, user)
  await app.tap('请选择施工地址')
  const book = await inView('address')
  await book.findByText(`正在为【${customer.cusName}】下单`)
  // Any of the three sites will do, and the first match is taken. The wait for the owner's details
  // afterwards makes sure that the choice has reached the confirmation.
  await app.user.click((await book.findAllByText(/益州名邸|天府花园|东湖花园/))[0]!)
  await app.step.findByText(/业主信息/)
  return app
}

const woman: ServedCustomer = {
  cusId: 4001,
  cusName: '王女士',
  cusPhone: '13800004001',
  customerType: 'MEMBER',
  memberType: 'MEMBER',
}
const largeFirm: ServedCustomer = {
  cusId: 300020,
  cusName: '刘经理',
  cusPhone: '13700300020',
  identityType: '2',
  customerType: 'COMPANY-DZ',
}

/** Opens the first order of the signed-in user that `wanted` accepts. */
async function openDetail(app: App, wanted: (order: ArtOrder) => unknown) {
  // Ids are compared as strings, since the backend's id is converted to match what userId()
  // returns. If no order fits, the `!` lets undefined through and the next line throws.
  const order = artOrders(app.world).find(one => String(one.creator.userId) === userId() && wanted(one))!
  const extrasobj = { artLacquerNo: order.number }
  return { order, detail: await app.open({ view: 'page/artPaint/artPaintDetail', extrasobj }) }
}

/** Opens the confirmation of a later payment with a button of the order. */
async function openLaterPayment(
  as: string,
  button: '付首款' | '付尾款',
  wanted: (order: ArtOrder) => unknown,
) {
  // Assigned inside the callback, which openStep awaits before it returns, so it is set by the
  // time it is used below. It is the backend's own record, so tests see its payments and status
  // change.
  let order!: ArtOrder
  const app = await openStep(as, async one => {
    const opened = await openDetail(one, wanted)
    order = opened.order
    await one.user.click(await opened.detail.findByText(button))
    // The button for the last payment asks once more before it opens the confirmation. The one for
    // the first payment doesn't.
    if (button === '付尾款') await one.user.click(await screen.findByText('继续付尾款'))
  })
  return { ...app, order }
}

test('effects that have become dearer over night say so, and nothing that was entered is lost', async () => {
  setNow('2027-03-10 10:00')
  const { step, type, world } = await openNewOrder('seller', woman)
  await type('deposit', '2000')
  // A function rather than a value, because the text has to be read again after the new settlement
  // has arrived.
  const total = () => step.getByText('订单金额小计').closest('.van-cell')!.textContent
  const before = total()
  const content = { totalOrderAmount: 8320, depositOrderLeast: 1664, depositOrderMost: 8320 }
  // The deposit of 2000 entered before lies between the new limits of 1664 and 8320, so the new
  // settlement gives no reason to reject it.
  world.answer('/app/order/enter', { body: { code: 0, content } })
  comeBackAt('2027-03-11 08:00')
  expect(await readAlert()).toMatch(/^订单金额小计已由¥[\d,.]+变为¥8,320.00，请核对后再提交！$/)
  expect([total(), field('deposit').value]).toEqual(['订单金额小计¥8,320.00', '2000'])
  // Guards the test itself: if the first total were 8,320.00 already, the checks above would prove
  // nothing about a change.
  expect(before).not.toBe(total())
})

test('a customer manager leaves a deposit to finance, with a proof of what has arrived', async () => {
  const { step, tap, type, user, world, sent } = await openNewOrder('seller', woman)
  await tap('财务代付款')
  expect(toasts[0]?.text).toBe('请输入支付定金!')
  await type('deposit', '2000')
  await type('recommender', '赵先生')
  await tap('财务代付款')
  // A recommender's name without a phone number is refused, though the recommender as a whole may
  // be left out, as other tests do.
  expect(toasts[0]?.text).toBe('请输入推荐人电话')
  await type('recommenderPhone', '13800000009')
  // The brackets and the emoji are there to be removed: the order is sent with the remark '先做客厅急'.
  await user.type(step.getByPlaceholderText(/^备注信息/), '先做客厅（急）😀')
  await user.click(step.getByLabelText('添加图片'))
  await user.click(await screen.findByText(/相册/))
  await givePhotos('receipt.jpg')
  await step.findByAltText('图片1')
  await tap('财务代付款')
  // With a picture attached, the tap first asks for the day the money arrived. The transferTime
  // checked below is the date confirmed here.
  expect(await screen.findByText('请选择到账日期')).toBeTruthy()
  await user.click(screen.getByText('确定'))
  await user.click(await screen.findByText('确认'))
  // The picture is uploaded only on submission. This failure must stop the order, and the next tap
  // must upload again. The single create request checked below shows that the failed try sent
  // none.
  world.answer('/app/goods/uploadImg', { body: { code: -1, message: '上传失败' } })
  await tap('财务代付款')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('上传失败'))
  await tap('财务代付款')
  await (await inView('orderSuccess')).findAllByText('提交成功')
  expect(openViewIds()).toEqual(['orderSuccess'])
  const [deposit] = artOrders(world)[0]!.payments
  expect(deposit).toMatchObject({ total: 2000, status: 'UNPAID' })
  // The payment must hold the address that the upload returned, not the local picture.
  expect(deposit!.artPayment).toMatchObject({
    leftTo: 'FINANCE',
    transferTime: formatMoment(),
    voucherPicture: expect.stringMatching(/^http/),
  })
  expect(sent(create)).toMatchObject([{ remark: '先做客厅急' }])
  expect(store.record('customerInfo')).toBeUndefined()
})

test('one order, however often a store head taps, paid by Alipay after a cancelled try', async () => {
  const { step, tap, type, user, world, sent } = await openNewOrder('head', woman)
  await type('deposit', '2000')
  // Holds the answer back until answer() is called, which leaves time for a second tap and the
  // back button while the request is on its way.
  const answer = world.answer(create, { delay: Infinity })
  const button = step.getByText('去支付')
  // Two plain clicks with nothing awaited between them, so the second comes before the screen can
  // have answered the first. Exactly one request may follow.
  button.click()
  button.click()
  await vi.waitFor(() => expect(sent(create)).toHaveLength(1))
  // Going back must not leave the screen while the order is being created. The payment methods
  // still appear in it after the answer.
  pressBack()
  answer()
  await tap('支付宝')
  await user.click(await screen.findByText('取消'))
  expect(await readAlert()).toBe('支付失败')
  // After the cancelled try the same order is paid again. The last check proves this, as create
  // was sent only once.
  await tap('支付宝')
  await user.click(await screen.findByText('支付成功'))
  await (await inView('orderSuccess')).findAllByText('支付成功')
  expect(artOrders(world)[0]!.payments).toMatchObject([{ total: 2000, status: 'FINISHED' }])
  expect(sent(create)).toHaveLength(1)
})

test('the deposit of an order is not lost without a word', async () => {
  const { type } = await openNewOrder('head', woman)
  await type('deposit', '2000')
  expect(await turnBack()).toBe(true)
  // This is the view that openNewOrder put beneath the confirmation.
  expect(openViewIds()).toEqual(['chooseCustom'])
})

test('whoever turns back from the payment of a new order finds it in his orders', async () => {
  const { tap, type, world } = await openNewOrder('head', woman)
  await type('deposit', '2000')
  await tap('去支付')
  await screen.findByText('支付宝')
  pressBack()
  // The order was created before the payment methods appeared, so leaving them can't undo it. The
  // screen says where it went and gives way to the list of orders, where its deposit of 2000 is
  // still unpaid.
  expect(await readAlert()).toMatch('此订单将放入您的待付款订单中')
  const [order] = artOrders(world)
  await (await inView('myOrderList')).findByText(order!.number)
  expect(openViewIds()).toEqual(['myOrderList'])
  expect(order!.payments).toMatchObject([{ total: 2000, status: 'UNPAID' }])
})

test('the credit of a decoration company pays its deposit, after a refusal too', async () => {
  // A wall of 2 m² costs a top-up, at the firm's own prices.
  const small = { ...wall, materialQty: '2' }
  const { tap, type, world } = await openNewOrder('interior', largeFirm, {
    mvCartList: [small],
    list: [small],
  })
  const before = balanceOf(world, 'fund 30002')
  await type('deposit', '2000')
  // Replaces one answer only, so the second tap reaches the backend. The refused order must not
  // touch the credit: the balance falls by 2000 once, not twice.
  world.answer(create, { body: { code: -1, message: '系统繁忙' } })
  await tap('信用金支付')
  expect(await readAlert()).toBe('系统繁忙')
  await tap('信用金支付')
  await (await inView('orderSuccess')).findAllByText('支付成功')
  expect(balanceOf(world, 'fund 30002')).toBe(before - 2000)
})

test('a budget that was made for a firm has the prices of whoever buys, in its list too', async () => {
  // The price of 188.1 is 95% of 198 and belongs to the firm that the budget was made for. The
  // buyer here is a member, so the confirmation, the goods list and the finished order must all go
  // back to 198.
  const small = { ...wall, materialQty: '2', retailPrice: 188.1 }
  const trialInfo = {
    buyer: { userId: 102, identityType: '2' },
    goodsList: [{ id: 7001, colorNumber: 'A1', area: '客厅', trialQty: 8.63 }],
  }
  const goods = { mvCartList: [small], list: [small], trialInfo }
  const { step, tap, type, world } = await openNewOrder('seller', woman, goods)
  await tap('明细')
  const list = await inView('artPaintGoodsList')
  // The small area brings a top-up, and both views have to show it.
  for (const view of [step, list]) await view.findByText('艺术漆补差')
  expect(findView('artPaintGoodsList')!.extras).toMatchObject({ mvCartList: [{ retailPrice: 198 }] })
  closeView('artPaintGoodsList')
  await type('deposit', '2000')
  await tap('财务代付款')
  await inView('orderSuccess')
  expect(artOrders(world)[0]!.lines).toMatchObject([{ price: 198 }])
})

test.each([
  ['a refusal', { body: { code: -1, message: '信用金已冻结' } }, '信用金已冻结'],
  ['an expired login', { body: { code: 1000, message: 'TOKEN过期' } }, /登录信息失效/],
  ['no answer', { status: 504 }, /为了避免重复支付/],
])('a new order that credit has not paid waits in the orders: %s', async (_, answer, text) => {
  const { tap, type, world, sent } = await openNewOrder('interior', largeFirm)
  await type('deposit', '2000')
  // By now the order has been created and only its payment fails. Staying on the form would invite
  // a second order, so all three failures must end in the list of orders with a single create
  // request.
  world.answer('/app/order/handle/payCredit', answer)
  await tap('信用金支付')
  expect(await readAlert()).toMatch(text)
  await inView('myOrderList')
  await vi.waitFor(() => expect(openViewIds()).toEqual(['myOrderList']))
  expect(sent(create)).toHaveLength(1)
})

test('in Zhengzhou an order can name who serves it, and whoever names nobody is asked', async () => {
  const { step, tap, type, user, world, sent } = await openNewOrder('seller', woman, {}, { storeId: 71 })
  await type('deposit', '2000')
  await tap('财务代付款')
  // The first tap only asks and sends nothing. Even after the staff have been chosen the order
  // waits for a second tap, as the empty list of requests below shows.
  await screen.findByText(/您还没有选择【服务经理\/方案设计师】/)
  await user.click(screen.getByText('去选择'))
  const picker = await inView('chooseDesigner')
  await user.click(await picker.findByText(/丁一凡/))
  await user.click(picker.getByText(/石磊/))
  await user.click(picker.getByText('确定'))
  await step.findByText('丁一凡,石磊,')
  expect(sent(create)).toEqual([])
  await tap('财务代付款')
  await inView('orderSuccess')
  // The names are joined with a comma after each, the last one included, and are stored in that
  // form.
  expect(artOrders(world)[0]).toMatchObject({ assistEmpName: '丁一凡,石磊,' })
})

test('a Westvale store begins an intent order at its own price', async () => {
  // The cast allows a line with only the fields that matter here. The actual price of 900 differs
  // from the retail price of 1000, and a deposit of 900 must be accepted.
  const deposit = { id: '7900', sku: 'XIAOGUO-DJ', retailPrice: 1000, actualPrice: '900' } as EffectLine
  const extras: Partial<StepExtras> = { orderType: 'INTENT_ORDER', list: [deposit], mvCartList: [] }
  const { tap, type, world } = await openNewOrder('westvale', woman, extras)
  await type('deposit', '900')
  await tap('财务代付款')
  await inView('orderSuccess')
  expect(artOrders(world)[0]).toMatchObject({ status: 'TO_BE_CONFIRMED', payments: [{ total: 900 }] })
})

const isFirst = ({ status }: ArtOrder) => status === 'PENDING_INSPECTION_COMPLETED'
const isTail = ({ status }: ArtOrder) => status === 'COMPLETED'
const isFirms = ({ customer }: ArtOrder) => customer.userId === 102

test('a part of the first payment: closing the sheet keeps the screen, and it is one payment', async () => {
  const { tap, type, user, order } = await openLaterPayment('head', '付首款', isFirst)
  await tap('去支付')
  // The whole sum isn't fixed here, so the user has to enter an amount before anything else
  // happens.
  expect(toasts[0]?.text).toBe('请输入付款金额!')
  await type('payment', '3000')
  await tap('去支付')
  await screen.findByText(/确定且准确无误/)
  // Closes the question about the amount. The screen and the 3000 typed into it must survive,
  // because the next tap goes on without typing again.
  pressBack()
  await tap('去支付')
  await tap('支付宝')
  await user.click(await screen.findByText('支付成功'))
  await inView('orderSuccess')
  expect(openViewIds()).toEqual(['orderSuccess'])
  expect(order.status).toBe('NOT_CONSTRUCTION')
  // The empty object stands for the deposit, which may look like anything. The array must still
  // have exactly two entries, so a payment begun twice would fail here.
  expect(order.payments).toMatchObject([{}, { total: 3000, status: 'FINISHED' }])
  expect(order.payments).toHaveLength(2)
})

/** Begins the first payment of the same order again, with another amount. */
async function beginFirstPaymentAgain(app: App) {
  // Opens the order and its confirmation from scratch, so nothing is left of the earlier entries.
  // The amount of 4000 differs from the first 3000 on purpose: a changed amount must not pass as a
  // new payment.
  const { detail } = await openDetail(app, isFirst)
  await app.user.click(await detail.findByText('付首款'))
  const step = await inView('artPaintSureOrder')
  await step.findByText('账单明细')
  await app.user.type(field('payment'), '4000')
  await app.user.click(step.getByText('去支付'))
}

test('a payment on its way is not begun anew, whatever the amount', async () => {
  const app = await openLaterPayment('head', '付首款', isFirst)
  const { tap, type, sent } = app
  // Reports a result without running the simulated payment. The app shows success, yet the order
  // still offers its first payment afterwards, which is the gap in which a user could pay twice.
  vi.spyOn(simulated.alipay, 'pay').mockResolvedValue({ status: '9000' })
  await type('payment', '3000')
  await tap('去支付')
  await tap('支付宝')
  await inView('orderSuccess')

  await beginFirstPaymentAgain(app)
  // The notice names the 3,000 of the payment on its way, not the 4,000 just entered.
  await screen.findByText(/^支付宝 ¥3,000\.00（.+已支付/)
  pressBack()
  expect(sent(currentPay)).toHaveLength(1)
})

test('nor is one that was made from the orders, and may have been paid, unless the user wants that', async () => {
  const app = await openLaterPayment('head', '付首款', isFirst)
  const { tap, type, user, sent, order } = app
  await type('payment', '3000')
  await tap('去支付')
  await screen.findByText('支付宝')
  // Leaves while the payment methods are open. The payment exists by now and can be found in the
  // list of orders.
  closeView('artPaintSureOrder')
  await waitUntilClosed('artPaintSureOrder')

  const list = await app.open({ view: 'page/personal/myOrderList' })
  // The newest payment's number finds the card, and the tap is limited to that card, so that the
  // button of another order can't be hit.
  const card = (await list.findByText(order.payments.at(-1)!.orderNumber)).closest('article')!
  await user.click(within(card).getByText('去支付'))
  await user.click(await screen.findByText('微信'))
  // Without a result nobody knows whether the money has gone. The app must therefore ask before it
  // begins another payment, and since the question stays unanswered here, no second request may
  // follow.
  await user.click(await screen.findByText('返回应用，没有结果'))
  await readAlert()

  await beginFirstPaymentAgain(app)
  await vi.waitFor(() => expect(questions[0]?.text).toContain('微信 ¥3,000.00'))
  expect(sent(currentPay)).toHaveLength(1)
})

test('the whole first payment, with another coupon and another rebate for the designer', async () => {
  const { step, tap, type, user, order, field, world } = await openLaterPayment('westvale', '付首款', isFirst)
  await tap('(抵扣金额¥50)')
  world.answer('/app/order/reEnter/ccp', { body: { code: -1, message: '优惠券已锁定' } })
  await tap('补差券')
  // A refused choice must leave the earlier one in place, so the discount of 50 is still shown.
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('优惠券已锁定'))
  expect(step.getByText('(抵扣金额¥50)')).toBeTruthy()
  // Coupons for top-ups take nothing off: the server may leave out the discount.
  world.answer('/app/order/reEnter/ccp', { body: { code: 0, content: { buchaMoney: 30 } } })
  await tap('补差券')
  await step.findByText('(补差金额¥30)')
  // Holds back the answer to the first of two quick taps. The second tap is answered at once with
  // 50 off and a top-up of 30. When the older answer comes in afterwards, it must not replace the
  // newer one.
  const late = world.answer('/app/order/reEnter/ccp', { delay: Infinity })
  await tap('补差券')
  await tap('补差券')
  await step.findByText('(抵扣金额¥50，补差金额¥30)')
  late()
  await waitUntilSettled()
  expect(step.getByText('(抵扣金额¥50，补差金额¥30)')).toBeTruthy()
  expect(field('designerRebate').value).toBe('15')
  await user.clear(field('designerRebate'))
  // One cent above the most that can be paid, to test the exact limit. The 5244 entered next is
  // accepted.
  await type('payment', '5244.01')
  await tap('财务代付款')
  expect(toasts[0]?.text).toBe('付款金额不能大于¥5244.00,请重新输入!')
  await user.clear(field('payment'))
  await type('payment', '5244')
  // A lone point is text but no number, so it must be refused like an empty field. A designer's
  // rebate of nothing has to be entered as 0.
  await type('designerRebate', '.')
  await tap('财务代付款')
  expect(toasts[0]?.text).toBe('请输入返佣比例(不返佣请输入0)！')
  await user.clear(field('designerRebate'))
  await type('designerRebate', '12.5')
  await tap('财务代付款')
  await inView('orderSuccess')
  // The percentage is stored as a fraction: 12.5 becomes '0.125'. Both coupons count as chosen, so
  // the last of the quick taps has won.
  expect(order).toMatchObject({ tessaryMoney: '0.125', couponIds: [7012, 7013] })
  expect(order.payments.at(-1)).toMatchObject({ total: 5244, artPayment: { leftTo: 'FINANCE' } })
})

test('a firm’s cash rebate pays a part of its first payment', async () => {
  const one = await openLaterPayment('seller', '付首款', order => isFirst(order) && isFirms(order))
  const { tap, type, user, field, order, world } = one
  await type('payment', '2000')
  await type('cashRebate', '.')
  await tap('财务代付款')
  expect(await readAlert()).toBe('请输入正确的现金返利金额！')
  await user.clear(field('cashRebate'))
  // One yuan more than the rebate allows. The 460 entered next passes: of the 2000 only 1540 are
  // left to pay, and the firm's rebate balance ends at 0.
  await type('cashRebate', '461')
  await tap('财务代付款')
  expect(await readAlert()).toBe('不能大于当前项的最大额度')
  await user.clear(field('cashRebate'))
  await type('cashRebate', '460')
  await tap('财务代付款')
  await inView('orderSuccess')
  expect(order.payments.at(-1)).toMatchObject({ total: 2000, amountPayable: 1540 })
  expect(balanceOf(world, 'rebate 30001')).toBe(0)
})

test('a step that costs more by now is settled anew once it was refused', async () => {
  const { tap, step, user, order } = await openLaterPayment('head', '付尾款', isTail)
  // Changes the order in the backend after the screen has read it, so the amount shown is out of
  // date.
  order.surcharges.push({ companyFlag: 'MV', surchargeType: 'OTHER', totalPrice: 100 })
  await tap('去支付')
  expect(await readAlert()).toMatch('请重新确认订单')
  // The refusal makes the screen load the bill again. The wait for the new surcharge keeps the
  // second tap from sending the old sum.
  await step.findByText('¥100.00')
  await tap('去支付')
  await tap('支付宝')
  await user.click(await screen.findByText('支付成功'))
  await inView('orderSuccess')
  expect(order.status).toBe('FINISHED')
})

/**
 * Finds an order by the size of its deposit, which leaves nothing to pay at the first payment.
 */
const isPaidWhole = ({ payments }: ArtOrder) => payments[0]!.total === 5904

test.each([
  [
    'what the customer has paid too much goes back',
    'seller',
    '付尾款',
    isFirms,
    '提交',
    -1354.32,
    'FINISHED',
  ],
  ['nothing is due', 'head', '付首款', isPaidWhole, '去支付', 0, 'NOT_CONSTRUCTION'],
] as const)('%s: the work goes on without a payment', async (_, as, kind, is, button, total, status) => {
  // Both conditions are needed: the status makes the order offer the right button, and `is` picks
  // the one with the wanted balance.
  const isOpen = kind === '付尾款' ? isTail : isFirst
  const { tap, order, sent } = await openLaterPayment(as, kind, one => isOpen(one) && is(one))
  await tap(button)
  await (await inView('orderSuccess')).findAllByText('提交成功')
  expect(order).toMatchObject({ status })
  // Even without money from the customer a finished payment is recorded, with a negative total for
  // a refund and 0 where nothing is due. No request to begin a payment may be sent for either.
  expect(order.payments.at(-1)).toMatchObject({ total, status: 'FINISHED' })
  expect(sent(currentPay)).toEqual([])
})

test('a franchise store goes on without a payment once its dealer owes nothing', async () => {
  const { tap, type, order } = await openLaterPayment(
    'boss',
    '付首款',
    one => isFirst(one) && one.lines[0]!.sku === 'MV2001',
  )
  // The store may enter 0 here. The order then moves on with a finished payment of 0, and no
  // payment methods are tapped.
  await type('payment', '0')
  await tap('老板代付款')
  await (await inView('orderSuccess')).findAllByText('提交成功')
  expect(order).toMatchObject({ status: 'NOT_CONSTRUCTION' })
  expect(order.payments.at(-1)).toMatchObject({ total: 0, status: 'FINISHED' })
})

test.each([
  [
    'a new order',
    create,
    async () => {
      const app = await openNewOrder('head', woman)
      await app.type('deposit', '2000')
      return app
    },
  ],
  [
    'a first payment',
    currentPay,
    async () => {
      const app = await openLaterPayment('head', '付首款', isFirst)
      await app.type('payment', '3000')
      return app
    },
  ],
  ['a refund', refund, () => openLaterPayment('seller', '付尾款', one => isTail(one) && isFirms(one))],
] as const)('%s without an answer may exist: it is not sent again', async (_, path, openOne) => {
  const { step, world, user, sent } = await openOne()
  // A timeout leaves open whether the request took effect. For all three kinds the screen must say
  // so and give way to the list of orders, because a second tap could order, charge or refund
  // twice.
  world.answer(path, { status: 504 })
  await user.click(step.getByText(/^(去支付|提交)$/))
  expect(await readAlert()).toMatch('操作可能已经成功')
  await inView('myOrderList')
  expect(openViewIds()).toEqual(['myOrderList'])
  expect(sent(path)).toHaveLength(1)
})

test('a new order that may exist is not placed again for this customer before the user has seen his orders', async () => {
  const first = await openNewOrder('head', woman)
  // Puts the wall among the chosen effects as well, so that the shop has a selection to ask about
  // later.
  storeChosenEffects({ lines: [wall] })
  await first.type('deposit', '2000')
  first.world.answer(create, { status: 504 })
  // The list must fail too. If it loaded, the user would have seen his orders and could place a
  // new one without being asked.
  first.world.answer('/app/order/list', { status: 500 })
  await first.tap('去支付')
  expect(await readAlert()).toMatch('操作可能已经成功')
  await (await inView('myOrderList')).findByText('重试')
  closeView('myOrderList')
  const shop = await first.open({ view: 'page/artPaint/artPaintStoreNew', id: 'artPaintStore' })
  await vi.waitFor(() => expect(questions[0]?.text).toMatch('已选效果的订单可能已经生成'))
  questions[0]!.answer('yes')
  // The answer 'yes' empties the selection, so the shop has no total to show.
  await shop.findByText('合计：-')
  closeView('artPaintStore')

  // Passed along with the order, so the later confirmations have their site without a visit to the
  // address book.
  const site = {
    receiver: '赵先生',
    receiverPhone: '13800007777',
    ownerName: '赵先生',
    ownerPhone: '13800007777',
    deliveryProvince: '四川省',
    deliveryCity: '成都市',
    deliveryCounty: '武侯区',
    deliveryStreet: '城区',
    detailedAddress: '桐梓林路8号',
  }
  const extras = {
    orderType: 'DEPOSIT_ORDER',
    customerType: 'MEMBER',
    mvCartList: [wall],
    list: [wall],
  } as const
  const submit = async (cusId: number | string) => {
    closeView('artPaintSureOrder')
    // The old confirmation must be gone before the next one opens, or the fields and buttons of
    // the closing view could be found instead.
    await waitUntilClosed('artPaintSureOrder')
    const extrasobj = { ...extras, cusId, proofingOrderInfo: { baseInfo: site } }
    const view = await first.open({ view: 'page/artPaint/artPaintSureOrder', extrasobj })
    await view.findByText('账单明细')
    await first.type('deposit', '2000')
    await first.user.click(view.getByText('去支付'))
  }
  await submit(woman.cusId)
  await vi.waitFor(() => expect(questions[0]?.text).toMatch('可能已经生成'))
  // Dismissing the question must count as no: the number of requests stays at one.
  questions[0]!.answer('dismissed')
  expect(first.sent(create)).toHaveLength(1)
  // The doubt belongs to one customer. An order for somebody else goes out without a question.
  await submit(4002)
  await vi.waitFor(() => expect(first.sent(create)).toHaveLength(2))
})

test('who has seen in the order that a payment without an answer does not exist pays it without a question', async () => {
  const app = await openLaterPayment('head', '付首款', isFirst)
  await app.type('payment', '3000')
  app.world.answer(currentPay, { status: 504 })
  // As the list fails, only the visit to the order itself, further down, can settle whether the
  // payment exists.
  app.world.answer('/app/order/list', { status: 500 })
  await app.tap('去支付')
  await readAlert()
  await (await inView('myOrderList')).findByText('重试')

  const { detail } = await openDetail(app, one => one === app.order)
  await app.user.click(await detail.findByText('付首款'))
  const step = await inView('artPaintSureOrder')
  await step.findByText('账单明细')
  await app.type('payment', '3000')
  await app.user.click(step.getByText('去支付'))
  // No question is answered on the way, so the second request shows that seeing the order was
  // enough.
  await vi.waitFor(() => expect(app.sent(currentPay)).toHaveLength(2))
})

const change = '/app/artLacquer/changeArtLacquerOrderInfo'
const rest = '/app/artLacquer/submitArtOrderInfo'

/** Opens the form that adds effects to an intent order. They are not sent yet. */
async function openIntentOrderUpdate() {
  // The parameter hides the outer `app`, which has no value yet while this callback runs.
  const app = await openStep('head', async app => {
    const { order } = await openDetail(app, ({ status }) => status === 'TO_BE_CONFIRMED')
    // Loads the order as the backend has it now and hands it to the form. What changes in the
    // backend afterwards is unknown to the form, and the next test relies on that.
    const orderInfo = await loadArtOrder(orderRequestFields(order.number, {}))
    const depositOrderNo = order.payments[0]!.orderNumber
    const goods = { mvCartList: [wall], list: [wall] }
    await openConfirmation(app, { orderType: 'INTENT_ORDER', orderInfo, depositOrderNo, ...goods })
  })
  // The button itself is returned so that a test can click it again later without searching for
  // it.
  const button = await app.step.findByText('提交')
  await app.user.type(app.step.getByPlaceholderText(/备注信息/), '加急')
  return { ...app, button }
}

test('effects that somebody else has given an intent order meanwhile are not replaced', async () => {
  const { tap, world, sent } = await openIntentOrderUpdate()
  const [intent, other] = ['TO_BE_CONFIRMED', 'DISTRIBUTION'].map(status =>
    artOrders(world).find(order => order.creator.userId === 104 && order.status === status)!,
  )
  // The form is open by now and knows nothing of these lines. On submission it must notice them,
  // send no change and return to the order.
  intent!.lines = other!.lines
  await tap('提交')
  await vi.waitFor(() => expect(openViewIds()).toEqual(['artPaintDetail']))
  expect(toasts[0]?.text).toBe('订单状态已变更，请核对后再操作！')
  expect(sent(change)).toEqual([])
})

// The last number counts requests for the second step. If the answer to the effects is lost, that
// step is not sent. If its own answer is lost, trying again sends only that step once more, and
// turning back leaves it at one. The effects themselves are sent once in all three cases.
test.each([
  ['to them is lost', change, () => {}, 0],
  ['to what follows is lost and he tries again', rest, (button: HTMLElement) => button.click(), 2],
  ['to what follows is lost and he turns back', rest, async () => expect(await turnBack()).toBe(true), 1],
])('an intent order gets its effects once, though the answer %s', async (_, lost, goOn, count) => {
  const { tap, world, sent, button } = await openIntentOrderUpdate()
  world.answer(lost, { status: 504 })
  await tap('提交')
  expect(await readAlert()).toMatch('操作可能已经成功')
  // The alert must be gone before the test goes on, so that the click or the turn back meets the
  // form and not the alert.
  await vi.waitFor(() => expect(isAppCovered.value).toBe(false))
  await goOn(button)
  await vi.waitFor(() => expect(openViewIds()).toEqual(['artPaintDetail']))
  expect([sent(change).length, sent(rest).length]).toEqual([1, count])
})

test('without a settlement nothing can be submitted', async () => {
  const app = await startTestApp()
  await signInAs('head')
  // The settlement fails while the screen opens, so the bill never appears. That is why this test
  // opens the view directly instead of through openStep.
  app.world.answer('/app/order/enter', { body: { code: -1, message: '商品已下架' } })
  const extrasobj = { orderType: 'DEPOSIT_ORDER', cusId: 4001, mvCartList: [wall], list: [wall] }
  const step = await app.open({ view: 'page/artPaint/artPaintSureOrder', extrasobj })
  await step.findByText('商品已下架')
  expect(step.queryByText('去支付')).toBeNull()
  // The refusal was meant for one request. The retry gets a normal answer, and only then may the
  // button for paying appear.
  await app.user.click(step.getByText('重试'))
  await step.findByText('去支付')
})

test('an order whose bill can’t be read is no order to be paid back', async () => {
  const app = await startTestApp()
  const { user, world } = app
  await signInAs('head')
  await artRights.load()
  await openDetail(app, isTail)
  // This answer has a deposit of 2000 but no bill. Calculated as it stands, the order would cost 0
  // and 2000 would seem due back to the customer. The screen must report a failure instead and
  // offer no button that submits a refund.
  world.answer('/app/artLacquer/tailOrder', {
    body: {
      code: 0,
      content: { artLacquerOrderInfoDOList: [{ fwPayType: 'DEPOSIT_ORDER', orderMoney: 2000 }] },
    },
  })
  await user.click(await screen.findByText('付尾款'))
  await user.click(await screen.findByText('继续付尾款'))
  const step = await inView('artPaintSureOrder')
  await step.findByText('确认订单信息失败！')
  expect(step.queryByText('提交')).toBeNull()
})

test('the workers’ schedule opens with what the user may see of it', async () => {
  // Switched on before the confirmation opens, so the link to the schedule is there to be tapped.
  isShown.workSchedule = true
  const { tap } = await openLaterPayment('head', '付首款', isFirst)
  await tap('查看班表')
  await inView('artPaintWorkSchedule')
  // The schedule must be told which product lines the user may see, so the check looks at what the
  // view was opened with.
  expect(findView('artPaintWorkSchedule')!.extras).toMatchObject({ configArtInfo: { MV: 'MV' } })
})
