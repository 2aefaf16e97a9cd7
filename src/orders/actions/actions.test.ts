/*
 * Works through the list of orders as a user does: pays, cancels, rates, confirms and orders
 * again, and checks the cards, the messages, the requests and the balances. `openList` signs in,
 * opens the list and returns helpers that `act` on the card of an order. The orders that `find`
 * returns are the test server's own objects. A test that changes one after the list is drawn plays
 * the part of another device, and the app learns of it only with its next request. The timing of
 * such changes is therefore part of each test.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { tellChange } from '@/core/server/changes'
import { me } from '@/core/user'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { balanceOf } from '../../../backend/wallet/balances'
import { materialListOf } from '../../../backend/cart/material-list'
import { orders, ordersOf } from '../../../backend/orders/orders'
import type { Order } from '../../../backend/orders/order'
import { readAlert, screen, waitUntilSettled, startTestApp } from '../../../test/app'
import { breakLineAfter } from '../../../test/lost-answer'
import { signInAs } from '../../../test/sign-in'

/** Opens the list of an account's orders. `prepare` can change all orders before. */
async function openList(account: string, prepare?: (order: Order) => void) {
  const app = await startTestApp()
  await signInAs(account)
  // Fields are compared with `===`, so `{ isEvaluated: undefined }` finds the orders that have no
  // rating yet. `me()` needs the login above.
  const find = (fits: Partial<Order>) =>
    ordersOf(app.world, me()).filter(order =>
      Object.entries(fits).every(([name, value]) => order[name as keyof Order] === value),
    )
  // This must happen before the list opens, so that its first answer already has the changed
  // values.
  orders(app.world).forEach(order => prepare?.(order))
  const list = await app.open({ view: 'page/personal/myOrderList' })
  // Finds the card anew at each call, because the list may have been drawn again since the last
  // step.
  const card = async ({ orderNumber }: Order) =>
    within((await list.findByText(orderNumber)).closest('article')!)
  const act = async (order: Order, name: string) =>
    app.user.click(await (await card(order)).findByRole('button', { name }))
  const confirm = async () => app.user.click(await screen.findByRole('button', { name: '确定' }))
  return { ...app, list, find, card, act, confirm }
}

test('an unpaid order is paid once, however often its button is tapped; cancelled, it gives the money back', async () => {
  const { act, find, card, confirm, world, sent, user } = await openList('member')
  const [order] = find({ status: 'UNPAID' })
  const before = balanceOf(world, 'member 600')
  await act(order!, '去支付')
  const row = await screen.findByText('客户预存款')
  // The answer is held back until `answer` is called, so the second tap falls into the time when
  // the first payment is still open.
  const answer = world.answer('/app/order/handle/payCredit', { delay: Infinity })
  // Plain DOM clicks follow each other at once, while `user.click` would have to be awaited in
  // between.
  row.click()
  row.click()
  answer()
  await (await card(order!)).findByText('待发货')
  expect(sent('/app/order/handle/payCredit')).toHaveLength(1)
  expect(balanceOf(world, 'member 600')).toBeCloseTo(before - order!.total)

  await act(order!, '取消订单')
  // The first 确定 agrees to the cancellation and leads to the reasons. The second, without a
  // reason, is refused, and only the third cancels.
  await confirm()
  await screen.findByText('取消原因')
  await confirm()
  expect(await readAlert()).toBe('请选择原因')
  await user.click(await screen.findByText('不想要了'))
  await confirm()
  await (await card(order!)).findByText('已取消')
  // The balance is back where it was before the payment, so the whole total has been returned.
  expect(balanceOf(world, 'member 600')).toBeCloseTo(before)
})

test('what is paid on delivery counts as ordered, not as paid', async () => {
  const { act, find, card, user } = await openList('member')
  const [order] = find({ status: 'UNPAID' })
  await act(order!, '去支付')
  await user.click(await screen.findByText('货到付款'))
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('提交成功'))
  await (await card(order!)).findByText('待发货')
})

test('an order that was cancelled elsewhere can’t be paid, and the list shows it', async () => {
  const { act, find, card } = await openList('member')
  const [order] = find({ status: 'UNPAID' })
  // The card must be drawn while the order is still unpaid. Otherwise the list would show it as
  // cancelled from the start, without a button to pay.
  await card(order!)
  order!.status = 'CANCELED'
  await act(order!, '去支付')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('订单已超时，请重新下单！'))
  await (await card(order!)).findByText('已取消')
})

test('the ways to pay name what an order costs now, not when it was listed', async () => {
  const { act, find, card, world, user } = await openList('member')
  const [order] = find({ status: 'UNPAID' })
  await card(order!)
  // The list has been drawn with the old amount. Both the pay sheet and the card must now take
  // over 1265.
  Object.assign(order!, { amountPayable: 1265, total: 1265 })
  // The app renews an expired login, and asks again.
  world.answer('/app/order/verify/timeout', { body: { code: 1000, message: 'TOKEN过期' } })
  await act(order!, '去支付')
  // Reads the text from the screen at each call, because the amount changes while the pay sheet
  // stays open.
  const due = async () => (await screen.findByText('应付金额：')).textContent
  expect(await due()).toBe('应付金额：¥1,265.00')
  await (await card(order!)).findByText('¥1,265.00')

  // The amount changes once more under the open pay sheet. After the refusal, the sheet has to
  // load it again and show 1300 instead of 1265.
  order!.amountPayable = 1300
  world.answer('/app/tonglianPay/order/pay', { body: { code: -1, message: '付款金额错误！' } })
  await user.click(screen.getByText('支付宝'))
  expect(await readAlert()).toBe('付款金额错误！')
  await vi.waitFor(async () => expect(await due()).toBe('应付金额：¥1,300.00'))
})

// `shown` is the amount that the list gets. The order that is fetched before paying comes without
// one, so the app has to go by the list: 0 settles the order, and 300 opens the ways to pay.
test.each([
  ['nothing is to be paid', 0, /^支付成功/],
  ['what the screen shows is to be paid', 300, '应付金额：'],
])('where an order is found without an amount, %s', async (_, shown, then) => {
  const { act, find, world, sent, user } = await openList('member', order => (order.amountPayable = shown))
  const [order] = find({ status: 'UNPAID' })
  // Empties the amount in the answers of this one path; the list keeps its own.
  world.rough = [{ path: '/app/order/search', field: 'content.amountPayable', as: 'empty' }]
  await act(order!, '去支付')
  await screen.findByText(then)
  // Makes sure that an answer was really changed. Without this, the test could pass although the
  // case never came up.
  expect(world.rough[0]!.isMet).toBe(true)
  // An order with nothing to pay has a request of its own, which must not go out for one that
  // costs 300.
  expect(sent('/app/order/pay/zero/order')).toHaveLength(shown ? 0 : 1)
  if (!shown) return
  // The server still sends no amount, so a payment from a balance fails. The pay sheet keeps the amount from the list.
  await user.click(screen.getByText('客户预存款'))
  await screen.findByText('操作失败，请重试！')
  // Has the orders loaded again while the pay sheet is open. An answer without an amount must not
  // wipe out the 300.
  tellChange('order')
  // The old text is on the screen already, so a check before the loading has ended would prove
  // nothing.
  await waitUntilSettled()
  expect(screen.getByText('应付金额：').textContent).toBe('应付金额：¥300.00')
})

test('a balance pays only the amount that the user has seen', async () => {
  const { act, find, card, sent, world, user } = await openList('member')
  const [order] = find({ status: 'UNPAID' })
  const before = balanceOf(world, 'member 600')
  await act(order!, '去支付')
  const row = await screen.findByText('客户预存款')
  // The price rises after the pay sheet has shown the old one.
  Object.assign(order!, { amountPayable: 1265, total: 1265 })
  await user.click(row)
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('应付金额已变更，请核对后再支付！'))
  await vi.waitFor(() => expect(screen.getByText('应付金额：').textContent).toBe('应付金额：¥1,265.00'))
  // The first tap sends no payment. It only brings the new amount onto the screen, and the second
  // tap, with 1265 in view, pays exactly that.
  expect(sent('/app/order/handle/payCredit')).toEqual([])

  await user.click(screen.getByText('客户预存款'))
  await (await card(order!)).findByText('待发货')
  expect(balanceOf(world, 'member 600')).toBeCloseTo(before - 1265)
})

test('the ways to pay go with an order that was paid elsewhere meanwhile, once the user has read so', async () => {
  const { act, find, card, user } = await openList('member')
  const [order] = find({ status: 'UNPAID' })
  await act(order!, '去支付')
  const row = await screen.findByText('客户预存款')
  // These are the values of an order that has been paid, set while the ways to pay are still open.
  Object.assign(order!, { amountPayable: 0, status: 'PENDING_SHIPMENT' })
  await user.click(row)
  expect(await readAlert()).toBe('订单已支付，请勿重复支付！')
  await vi.waitFor(() => expect(screen.queryByText('应付金额：')).toBeNull())
  await (await card(order!)).findByText('待发货')
})

test('an order with nothing left to pay is settled at once', async () => {
  // Here the list and the fetched order agree on 0, so the ways to pay are skipped. `void` keeps
  // the callback from returning the assigned value.
  const { act, find, card } = await openList('member', order => void (order.amountPayable = 0))
  const [order] = find({ status: 'UNPAID' })
  await act(order!, '去支付')
  expect(await readAlert()).toBe('支付成功')
  await (await card(order!)).findByText('待发货')
})

test('before an order of a contract the later ones must be cancelled; their numbers are copied', async () => {
  const { act, find, confirm } = await openList('seller')
  // The test relies on the order in which the orders come: the later one of the contract is first.
  const [later, earlier] = find({ contractNumber: 'GC2026001' })
  await act(earlier!, '取消订单')
  expect(await readAlert()).toContain(`请您先取消订单：${later!.orderNumber}！`)
  await vi.waitFor(() => expect(toasts[0]?.text).toBe(`订单号：${later!.orderNumber}，已复制成功！`))

  // A finished order no longer stands in the way, so the same tap now leads to the reasons.
  later!.status = 'FINISHED'
  await act(earlier!, '取消订单')
  await confirm()
  await screen.findByText('不想要了')
})

test('a cancellation without an answer may have happened: the user sees what is true', async () => {
  const { act, find, card, confirm, user, world } = await openList('member')
  const [order] = find({ status: 'PENDING_SHIPMENT' })
  await act(order!, '取消订单')
  await confirm()
  await user.click(await screen.findByText('不想要了'))
  // This answer replaces the server's own handling, so the order is in fact not cancelled. The app
  // can't tell that from a 504: it warns that the step may have succeeded, and the renewed card
  // shows that it didn't.
  world.answer('/app/returnOrder/cancel/order', { status: 504 })
  await confirm()
  expect(await readAlert()).toMatch('操作可能已经成功')
  await (await card(order!)).findByText('待发货')
  expect(screen.queryByText('取消原因')).toBeNull()
})

test('an order that was delivered while its cancellation was filled in stands, and the list shows it', async () => {
  const { act, find, card, confirm, user } = await openList('member')
  const [order] = find({ status: 'PENDING_SHIPMENT' })
  await act(order!, '取消订单')
  await confirm()
  await user.click(await screen.findByText('不想要了'))
  // The form is already open, so only the server can notice the new status, when the cancellation
  // arrives.
  order!.status = 'FINISHED'
  await confirm()
  await (await card(order!)).findByText('已完成')
  expect(toasts.at(-1)?.text).toBe('该订单不能取消，请刷新后查看！')
  await vi.waitFor(() => expect(screen.queryByText('取消原因')).toBeNull())
})

test('an order is rated in all three ways, once', async () => {
  const { act, find, card, confirm, user } = await openList(
    'member',
    order => void (order.status = 'FINISHED'),
  )
  // After `prepare` all orders are finished, so the first one without a rating will do.
  const [order] = find({ isEvaluated: undefined })
  await act(order!, '评价')
  // Nothing is chosen yet, so this is refused with a message and the form stays open.
  await confirm()
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('每项请至少选择一个星级！'))
  const rows = screen.getAllByRole('radiogroup')
  // The first row gets the radio at place 2, which is the third star, and the next ones get four
  // and five. Three different values show that each row ends up in its own field.
  for (const [index, row] of rows.entries()) await user.click(within(row).getAllByRole('radio')[index + 2]!)
  await confirm()
  await vi.waitFor(() => expect(order!.stars).toEqual({ productStar: 3, logisticsStar: 4, serviceStars: 5 }))
  await vi.waitFor(async () => expect((await card(order!)).queryByText('评价')).toBeNull())
})

test('what was done with an order is the last word, and stands on its card, also when the list can’t follow', async () => {
  const member = await openList('member')
  const [order] = member.find({ status: 'UNPAID' })
  // The cancellation still gets its answer, but the connection is gone afterwards, so the list
  // fails to load again.
  const reconnect = breakLineAfter('/app/returnOrder/cancel/order')
  await member.act(order!, '取消订单')
  await member.confirm()
  await member.user.click(await screen.findByText('不想要了'))
  await member.confirm()
  await member.list.findByText('加载失败，点击重试')
  const card = await member.card(order!)
  // No new list has come, so the card must take 已取消 from the cancellation itself. With it go the
  // buttons for paying and cancelling.
  card.getByText('已取消')
  expect(card.getAllByRole('button').map(({ textContent }) => textContent)).toEqual(['再来一单'])
  expect(toasts[0]?.text).toBe('取消订单成功')
  // The connection must be back before the second account can sign in and load its list.
  reconnect()

  // Confirming a receipt has no success message of its own, so the app says "操作成功".
  const firm = await openList('foreman', one => {
    if (one.status === 'PENDING_RECEIVE') one.status = 'DELIVERY_FINISHED'
  })
  breakLineAfter('/app/order/company/confirm/receipt')
  const [delivered] = firm.find({ status: 'DELIVERY_FINISHED' })
  await firm.act(delivered!, '确认收货')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('操作成功'))
  // The button is gone although the list couldn't be loaded again after the receipt.
  expect((await firm.card(delivered!)).queryByText('确认收货')).toBeNull()
})

test('a firm confirms a delivery and buys the same again', async () => {
  const { act, find, card, world } = await openList('foreman', order => {
    if (order.status === 'PENDING_RECEIVE') order.status = 'DELIVERY_FINISHED'
  })
  const [order] = find({ status: 'DELIVERY_FINISHED' })
  await act(order!, '确认收货')
  await (await card(order!)).findByText('已完成')
  await act(order!, '再来一单')
  // The app moves on to the material list once the goods are in it, so the list can be read from
  // the server now.
  await vi.waitFor(() => expect(store.get('targetPage')).toBe('下料清单'))
  const { lines } = materialListOf(world, { userId: 102, identityType: 2 })
  // Compares goods and quantities in the sequence of the order's lines, so nothing may be missing,
  // added or rearranged.
  expect(lines.map(({ goodsId, qty }) => [goodsId, qty])).toEqual(
    order!.lines.map(({ id, goodsQty }) => [id, goodsQty]),
  )
})

test('the time of an unpaid order runs on while the list is renewed: that holds up no step with it', async () => {
  const { act, find, card, world, sent } = await openList('member')
  const [order] = find({ status: 'UNPAID' })
  await card(order!)
  // The next loading of the list gets no answer until `answer` is called.
  const answer = world.answer('/app/order/list', { delay: Infinity })
  tellChange('order')
  // The first request opened the list, and the second is the renewal that now hangs. Waiting for
  // it makes sure that the tap below falls into that time.
  await vi.waitFor(() => expect(sent('/app/order/list')).toHaveLength(2))
  await act(order!, '再来一单')
  answer()
  await vi.waitFor(() => expect(sent('/app/materialList/again/add')).toHaveLength(1))
})

test('goods ordered again may be in the list when no answer came: the user is asked before they go in twice', async () => {
  const { act, find, world, sent } = await openList('foreman')
  const [order] = find({ isEvaluated: undefined })
  const path = '/app/materialList/again/add'
  // After a 504 nobody knows whether the goods were added. The app has to remember this for the
  // next tap on the same order.
  world.answer(path, { status: 504 })
  await act(order!, '再来一单')
  expect(await readAlert()).toMatch('操作可能已经成功')
  // The server's own message must reach the user, because it tells that two goods were left out.
  const message = '2件商品已下市，未加入清单'
  world.answer(path, { body: { code: 0, message } })
  await act(order!, '再来一单')
  // This is a question before the goods are sent again, unlike the first alert, which reported the
  // failure.
  expect(await readAlert()).toMatch('可能已经加入下料清单')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe(message))
  // One request for the try that got no answer, and one for the repeat.
  expect(sent(path)).toHaveLength(2)
})
