/*
 * Opens the lists of returns and orders as several roles and checks their cards, their buttons and
 * the requests behind them. openAs starts a new app, signs in and waits for the first cards, so it
 * suits only lists that have some. Several tests read or change the backend's records directly, to
 * know what a list should show or to let something happen behind its back.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { chosenPriceList } from '@/core/user/staff'
import { questions } from '@/platform/dialogs'
import { goBack } from '@/platform/views'
import { orders, ordersOf } from '../../../backend/orders/orders'
import { finishReturn, returnsOf } from '../../../backend/orders/returns'
import { inView, screen, startTestApp } from '../../../test/app'
import { breakLineAfter } from '../../../test/lost-answer'
import { signInAs } from '../../../test/sign-in'
import { isReturnPending } from './return-order'

async function openAs(account: string, view: string, extrasobj: object = {}) {
  const app = await startTestApp()
  await signInAs(account)
  const list = await app.open({ view, extrasobj })
  // Looks the cards up again on each call, because a list that changes may replace its elements.
  const cards = () => list.queryAllByRole('article')
  await list.findAllByRole('article')
  return { ...app, list, cards }
}

test('a return is cancelled, and can then be applied for again, also when the line breaks then', async () => {
  const { cards, user, world, sent } = await openAs('member', 'page/personal/myOrderRTList')
  const [waiting] = returnsOf(world, ordersOf(world, { userId: 600, identityType: 6 }))
  const row = () => within(cards()[0]!)
  // A double click must not open two dialogs or send two requests.
  const cancel = () => user.dblClick(row().getByRole('button', { name: '取消退货' }))
  await cancel()
  // Declines the first time, so the single request expected below also proves that declining sends
  // nothing.
  await user.click(await screen.findByRole('button', { name: '取消' }))
  await cancel()
  // The answer to the cancellation is lost. The card must show the new status all the same,
  // without asking the user anything.
  breakLineAfter('/app/returnOrder/cancel')
  await user.click(await screen.findByRole('button', { name: '确定' }))
  await row().findByText('已取消')
  expect(questions).toEqual([])
  expect(sent('/app/returnOrder/cancel')).toEqual([
    { userId: '600', identityType: '6', returnNumber: waiting!.returnNumber },
  ])
  expect(row().getByRole('button', { name: '再次退货' })).toBeTruthy()
})

test('a list follows when the details of a return tell that it was fetched meanwhile', async () => {
  const { cards, user, world } = await openAs('member', 'page/personal/myOrderRTList')
  // Changes the return behind the open list, whose card keeps the old status until the details
  // have been fetched.
  finishReturn(world, returnsOf(world, ordersOf(world, { userId: 600, identityType: 6 }))[0]!)
  await user.click(within(cards()[0]!).getByText('待取货'))
  await (await inView('myOrderRTdetail')).findByText('已完成')
  goBack()
  // getByText throws while the text is missing, which makes waitFor try again.
  await vi.waitFor(() => within(cards()[0]!).getByText('已完成'))
})

test('returns that were found stay when the search is closed, also after one is cancelled', async () => {
  const { list, cards, user, world } = await openAs('seller', 'page/personal/myOrderRTList')
  const waiting = returnsOf(world, ordersOf(world, { userId: 100, identityType: 0 })).find(isReturnPending)!
  // With only one card from the start, the single card after the search would prove nothing.
  expect(cards().length).toBeGreaterThan(1)
  await user.click(list.getByRole('button', { name: '搜索' }))
  await user.type(list.getByRole('searchbox'), `${waiting.returnNumber}{Enter}`)
  await vi.waitFor(() => expect(cards()).toHaveLength(1))
  // The text has to match as a whole, so this is the button that closes the search and not the one
  // that cancels a return.
  await user.click(list.getByText('取消'))
  await user.click(within(cards()[0]!).getByRole('button', { name: '取消退货' }))
  await user.click(await screen.findByRole('button', { name: '确定' }))
  await within(cards()[0]!).findByText('已取消')
  // Neither closing the search nor reloading after the cancellation may bring the other returns
  // back.
  expect(cards()).toHaveLength(1)
})

test("a firm's returns name no member", async () => {
  const { list } = await openAs('foreman', 'page/personal/myOrderRTList')
  expect(list.queryByText('会员名称')).toBeNull()
})

test('staff only look at the returns of a member, and at what he has not rated', async () => {
  const extras = { lookCusid: 600, cusName: '李业主', isNoButton: 1 }
  const returned = await openAs('seller', 'page/personal/myOrderRTList', extras)
  expect(returned.list.getByText('【李业主】的退货订单')).toBeTruthy()
  // The list is asked for in the member's name, though a seller is signed in.
  expect(returned.sent('/app/returnOrder/list')[0]).toMatchObject({ userId: '600', identityType: '6' })
  const pending = await openAs('seller', 'page/personal/myOrderRTList', { ...extras, type: 'pingjia' })
  expect(pending.list.getByText('【李业主】的待评价订单')).toBeTruthy()
  for (const card of [...returned.cards(), ...pending.cards()])
    expect(within(card).queryAllByRole('button')).toEqual([])
})

test('goods wait for a rating, the paid steps of an art-paint order do not', async () => {
  const { list } = await openAs('seller', 'page/personal/myOrderRTList', { type: 'pingjia' })
  // The type pingjia turns the list into the one of orders waiting for a rating, where art-paint
  // orders must not appear.
  expect(list.queryByText('效果单')).toBeNull()
})

test('operations find the books of a franchise store, orders and returns, without buttons', async () => {
  const { list, cards, user, sent, world } = await openAs('operations', 'page/personal/myOrderList', {
    type: 'jmsKeepAccounts',
  })
  // Looks at the latest request, as the list may have been asked for with other fields before.
  await vi.waitFor(() => expect(sent('/app/order/list').at(-1)).toMatchObject({ deliveryType: 'SELF_TAKE' }))
  const { storeId } = sent('/app/order/list').at(-1)!
  expect(storeId).not.toBe('')
  // Without cards the next check would pass for an empty list, so it has to wait for some.
  await vi.waitFor(() => expect(cards().length).toBeGreaterThan(0))
  expect(cards().flatMap(card => within(card).queryAllByRole('button'))).toEqual([])
  await user.click(list.getByRole('tab', { name: '门店退货' }))
  // The tab with returns must keep to the store that was chosen for the orders.
  await vi.waitFor(() => expect(sent('/app/returnOrder/list').at(-1)).toMatchObject({ storeId }))
  expect(orders(world).length).toBeGreaterThan(0)
})

test('a token that had expired costs operations none of the stores that keep books', async () => {
  const app = await startTestApp()
  await signInAs('operations')
  // The app still holds its token, but the server no longer knows it. The requests made while the
  // view opens meet an expired session, and a store that keeps books must be chosen even so.
  app.world.sessions.clear()
  await app.open({ view: 'page/personal/myOrderList', extrasobj: { type: 'jmsKeepAccounts' } })
  await vi.waitFor(() => expect(chosenPriceList()?.store?.openKeepAccounts).toBe(true))
})
