/*
 * Runs the order list inside the whole app against a simulated server, and checks both what the
 * user sees and which requests were sent. Each test signs in with an account, opens the list with
 * certain extras, and then taps, searches or changes orders directly in the server's data. Such a
 * direct change reaches the screen only when something makes it load again: an event,
 * `tellChange`, or the return from the details. The last cases check the text of the remaining
 * time without the app.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { tellChange } from '@/core/server/changes'
import { findView, sendEvent, goBack, openView } from '@/platform/views'
import { canHandOver } from '../../../backend/delivery/jobs'
import { markDelivered, orders, ordersOf } from '../../../backend/orders/orders'
import { inView, screen, scrollToEnd, waitUntilSettled, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { timeLeftText } from './card'
import type { OrderListExtras } from './modes'

/**
 * Signs in before the list is opened, because its requests carry the user's id and role. `cards`
 * and `buttonsOf` are functions so that each call reads the page anew; a stored result would go
 * stale after a reload.
 */
async function openList(account: string, extrasobj: OrderListExtras = {}) {
  const app = await startTestApp()
  await signInAs(account)
  const list = await app.open({ view: 'page/personal/myOrderList', extrasobj })
  const cards = () => list.queryAllByRole('article')
  const buttonsOf = (card: HTMLElement) =>
    within(card)
      .queryAllByRole('button')
      .map(button => button.textContent)
  return { ...app, list, cards, buttonsOf }
}

/**
 * The dates depend on the day of the run, so just the times are compared: the period covers whole
 * days, from midnight to the last second.
 */
const lastYear = {
  startTime: expect.stringMatching(/ 00:00:00$/),
  endTime: expect.stringMatching(/ 23:59:59$/),
}
const foreman = { userId: '102', identityType: '2' }
const seller = { userId: '100', identityType: '0' }
/**
 * The plain order list sends the user as `userID`, whereas the lists with paths of their own send
 * `userId`. All values are texts here, since they are compared as they were sent.
 */
const own = { userID: '600', identityType: '6', showStatus: '', ...lastYear }

// `type` 2 alone keeps the usual list and asks for status 2, but together with `fromPage: 'index'`
// it leads to the deliveries. A seller who looks up member 600 sends the same fields as that
// member does himself, hence `own` in the last case.
test.each<[string, string, OrderListExtras, string, object]>([
  ['我的订单', 'member', {}, '/app/order/list', own],
  ['待付款', 'member', { type: '1' }, '/app/order/list', { ...own, showStatus: '1' }],
  ['我的订单', 'member', { type: 2 }, '/app/order/list', { ...own, showStatus: '2' }],
  ['待收货', 'foreman', { type: 2, fromPage: 'index' }, '/app/delivery/logistics/list', foreman],
  ['专供客户代付款清单', 'seller', { type: 'dai' }, '/app/order/payForAnother/list', seller],
  ['专供客户已付款清单', 'seller', { type: 'yi' }, '/app/order/list/sellerManager/payFor', seller],
  [
    '【晨光装饰】的订单',
    'seller',
    { type: 'cuspg', storeid: 30001, cusName: '晨光装饰' },
    '/app/order/fitCompany/list',
    { storeId: '30001', identityType: '2', showStatus: '', ...lastYear },
  ],
  ['【李业主】的订单', 'seller', { lookCusid: 600, cusName: '李业主' }, '/app/order/list', own],
])('the list "%s" for %s %o', async (title, account, extras, path, fields) => {
  const { list, cards, sent } = await openList(account, extras)
  expect(await list.findByText(title, { selector: '.van-nav-bar__title' })).toBeTruthy()
  await vi.waitFor(() => expect(cards().length).toBeGreaterThan(0))
  // `toEqual` compares the whole first request, so a field too many fails the test as well as a
  // missing one.
  expect(sent(path)[0]).toEqual({ ...fields, deliveryType: '', page: '1', size: '6' })
})

// Moving the newest order three days ahead has the same effect as a phone whose clock is behind. A
// period that ended today by the phone's clock would leave this order out.
test('the order placed just now is listed on a phone whose date is some days behind', async () => {
  const { list, world } = await openList('member')
  const [newest] = ordersOf(world, { userId: 600, identityType: 6 })
  newest!.placedAt += 3 * 24 * 3_600_000
  // The list was already loaded before the date was moved, so it has to ask again.
  sendEvent('myOrderList', 'refresh')
  await list.findByText(newest!.orderNumber)
})

test('a list follows when the details of an order tell that it was delivered meanwhile', async () => {
  const { list, user, world } = await openList('member', { type: 2 })
  const order = ordersOf(world, { userId: 600, identityType: 6 }).find(canHandOver)!
  const card = await list.findByText(order.orderNumber)
  // This changes just the server's data and tells the app nothing. The details find out when they
  // load, and the list behind them must then drop the order, which no longer belongs among those
  // to be received.
  markDelivered(order)
  await user.click(card)
  await (await inView('myOrderDetail')).findByText('已完成')
  goBack()
  await vi.waitFor(() => expect(list.queryByText(order.orderNumber)).toBeNull())
})

test('a list that its details cover asks once for what was changed there, when it is seen again', async () => {
  const { list, user, world, sent } = await openList('member')
  const order = ordersOf(world, { userId: 600, identityType: 6 }).find(({ status }) => status === 'UNPAID')!
  await user.click(await list.findByText(order.orderNumber))
  const details = await inView('myOrderDetail')
  await user.click(await details.findByRole('button', { name: '取消订单' }))
  await user.click(await screen.findByRole('button', { name: '确定' }))
  await user.click(await screen.findByText('不想要了'))
  const path = '/app/order/list'
  // Counted right before the final confirmation, so that requests sent while the list was opening
  // don't matter.
  const before = sent(path).length
  await user.click(screen.getByRole('button', { name: '确定' }))
  await details.findByText('已取消')
  // While the details cover it, the list must not have asked yet, although the order is already
  // shown as cancelled.
  expect(sent(path)).toHaveLength(before)
  goBack()
  await vi.waitFor(() => expect(sent(path)).toHaveLength(before + 1))
  // `waitFor` stops at the first match and would miss a second request that comes late. The count
  // is therefore checked again once everything has settled.
  await waitUntilSettled()
  within(list.getByText(order.orderNumber).closest('article')!).getByText('已取消')
  expect(sent(path)).toHaveLength(before + 1)
})

test('a tap on the tab begins anew, and takes no orders away while the line is gone', async () => {
  const { list, cards, user, world } = await openList('member')
  await vi.waitFor(() => expect(cards().length).toBeGreaterThan(0))
  const orderNos = cards().map(({ textContent }) => /XS\d+/.exec(textContent)![0])
  world.answer('/app/order/list', { status: 502 })
  sendEvent('myOrderList', 'refresh')
  await list.findByText('加载失败，点击重试')
  // A failed refresh shows the error text but keeps the cards that were there.
  expect(cards()).toHaveLength(orderNos.length)

  await user.click(list.getByRole('tab', { name: '已取消' }))
  await vi.waitFor(() => expect(list.queryByText(orderNos[0]!)).toBeNull())
  // The refresh also leaves the chosen tab: the first order is back, and '全部' is selected again.
  sendEvent('myOrderList', 'refresh')
  await list.findByText(orderNos[0]!)
  expect(list.getByRole('tab', { selected: true }).textContent).toBe('全部')
})

test('staff who look at a member can only follow deliveries, and pay for nobody from a list', async () => {
  const looked = await openList('seller', { lookCusid: 600, isNoButton: 1 })
  await vi.waitFor(() => expect(looked.cards().length).toBeGreaterThan(0))
  // The buttons of all cards are put into one set, so this fails if a single card offers anything
  // but '查看物流'.
  expect(new Set(looked.cards().flatMap(looked.buttonsOf))).toEqual(new Set(['查看物流']))
  const paying = await openList('seller', { type: 'dai' })
  await vi.waitFor(() => expect(paying.cards()).toHaveLength(2))
  expect(paying.cards().flatMap(paying.buttonsOf)).toEqual([])
})

test('what waits for the boss to pay it is not called overdue', async () => {
  const { list, cards } = await openList('boss', { type: '1' })
  // Without this wait, the check below would also pass on a list that is still empty.
  await vi.waitFor(() => expect(cards().length).toBeGreaterThan(0))
  expect(list.queryByText('订单已超时，请重新下单！')).toBeNull()
})

test('a search finds orders of all times and states; its hits stay when it is closed, until a tab is chosen', async () => {
  const { list, cards, user, sent } = await openList('member', { type: 2 })
  await vi.waitFor(() => expect(cards().length).toBe(1))
  await user.click(list.getByRole('button', { name: '搜索' }))
  await user.type(list.getByRole('searchbox'), '天府 花园{Enter}')
  // More than 6 cards without scrolling: hits come all at once, while the normal list has pages of
  // 6.
  await vi.waitFor(() => expect(cards().length).toBeGreaterThan(6))
  // The space typed within the text is removed before it is sent. The empty `showStatus` lifts the
  // limit to orders to be received, with which the list was opened.
  expect(sent('/app/order/search')).toMatchObject([{ condition: '天府花园', showStatus: '' }])
  expect(list.getByRole('tab', { selected: true }).textContent).toBe('全部')
  const found = cards().length
  await user.click(list.getByText('取消'))
  expect(cards()).toHaveLength(found)
  await user.click(list.getByRole('tab', { name: '已取消' }))
  await vi.waitFor(() => expect(sent('/app/order/list').at(-1)).toMatchObject({ showStatus: '4' }))
  await vi.waitFor(() => expect(cards().length).toBeLessThan(6))

  await user.click(list.getByRole('button', { name: '搜索' }))
  await user.type(list.getByRole('searchbox'), '没有这样的{Enter}')
  await list.findByText('暂无相关订单')
  // Closing a search without hits brings back the first page of the chosen tab, whereas the hits
  // above stayed when their search was closed.
  await user.click(list.getByText('取消'))
  await vi.waitFor(() => expect(cards()).toHaveLength(6))
})

test('after a change elsewhere the list shows it, and the user keeps his place', async () => {
  const { list, cards, world } = await openList('member')
  await vi.waitFor(() => expect(cards()).toHaveLength(6))
  // Loads a second page, so that a reload of just the first one would show up as a smaller number
  // of cards.
  scrollToEnd()
  await vi.waitFor(() => expect(cards().length).toBeGreaterThan(6))
  const shown = cards().length
  const [order] = orders(world)
  order!.status = 'CANCELED'
  tellChange('order', order!.orderNumber)
  await vi.waitFor(() => expect(within(cards()[0]!).getByText('已取消')).toBeTruthy())
  expect(cards()).toHaveLength(shown)
  // The reload stays silent: no loading text may replace or follow the cards that the user is
  // reading.
  expect(list.queryByText('加载中...')).toBeNull()
})

test('after an order the list closes the checkout beneath it', async () => {
  const app = await startTestApp()
  await signInAs('member')
  openView({ view: 'cart' })
  openView({ view: 'page/personal/address' })
  await app.open({ view: 'page/personal/myOrderList', extrasobj: { fromView: 'order' } })
  expect([findView('cart'), findView('address')]).toEqual([undefined, undefined])
})

// Days are split off only above 24 hours: 25 hours give '1天1小时0分', but exactly 24 stay '24小时0分'.
// Seconds are cut off, so 59 minutes and 59 seconds give 59 minutes.
test.each([
  [25 * 3600_000, '1天1小时0分'],
  [24 * 3600_000, '24小时0分'],
  [59 * 60_000 + 59_000, '0小时59分'],
])('%i milliseconds are %s', (time, text) => expect(timeLeftText(time)).toBe(text))
