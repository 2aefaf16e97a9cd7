/*
 * Tests the personal centre the way its users meet it. A test signs somebody in, opens the centre
 * in an app started just for this test, and checks the rows, messages and open screens that
 * follow. To bring about rare cases, tests change the orders, answers, switches or clock behind
 * the app.
 */
import { Capacitor } from '@capacitor/core'
import { beforeEach, expect, test, vi } from 'vitest'
import { tellChange } from '@/core/server/changes'
import { isShown } from '@/core/app/hidden'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import {
  findView,
  sendEvent,
  goBack,
  isViewVisible,
  openView,
  restartView,
  viewStack,
} from '@/platform/views'
import { inView, screen, startTestApp } from '../../test/app'
import { setNow } from '../../test/clock'
import { registerEmptyScreens } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { ordersOf } from '../../backend/orders/orders'
// Imported in advance: the first import takes longer than a test waits.
import './center.vue'

const artOrders = 'page/artPaint/artPaintManager'
// Lets the tests open the art orders without the real screen.
registerEmptyScreens(artOrders)

let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => {
  app = await startTestApp()
})

/**
 * Signs in first, so that the centre opens for this user.
 */
async function openAs(name: string) {
  await signInAs(name)
  return app.open({ view: 'center' })
}

test('a member sees his money, his orders and whom to ask', async () => {
  const centre = await openAs('member')
  await centre.findByText('李业主')
  centre.getByText(/导购：林晓/)
  await centre.findByRole('button', { name: '2,280 我的积分' })
  centre.getByRole('button', { name: '¥1280.5 账户余额' })
  await centre.findByRole('button', { name: /^\d+ 待付款$/ })

  const orders = ordersOf(app.world, { userId: 600, identityType: 6 })
  // Cancels all orders, so that the counts depend only on the two finished ones without a review.
  for (const order of orders) order.status = 'CANCELED'
  for (const order of orders.slice(0, 2)) Object.assign(order, { status: 'FINISHED', isEvaluated: false })
  tellChange('order')
  await centre.findByRole('button', { name: '2 待评价' })
  // The name has to match as a whole, so this also checks that a count of zero isn't shown.
  centre.getByRole('button', { name: '待付款' })

  // An order changes while the user sees another screen, and no event tells the centre.
  openView({ view: artOrders })
  orders[0]!.status = 'UNPAID'
  // Going back tests a return only once the centre has really been hidden.
  await vi.waitFor(() => expect(isViewVisible('center')).toBe(false))
  goBack()
  await centre.findByRole('button', { name: '1 待付款' })
})

test('switched on: a member gets a coin for each day on which he signs in', async () => {
  isShown.coins = true
  const centre = await openAs('member')
  await centre.findByRole('button', { name: '36 我的Quencoin' })
  await app.user.click(await centre.findByRole('button', { name: '签到' }))
  await centre.findByRole('button', { name: '37 我的Quencoin' })
  // The first tap raised 36 coins to 37. The second one, on the same day, has to end in a message.
  await app.user.click(centre.getByRole('button', { name: '已签到' }))
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('您今天已经签到过了！'))
})

test('switched on: the function menu in place of the rows', async () => {
  isShown.functionMenu = true
  const centre = await openAs('seller')
  await app.user.click(await centre.findByRole('button', { name: '浏览记录' }))
  expect(findView('history')).toBeTruthy()
  // This row belongs to the usual list, so its absence shows that the menu replaces the list.
  expect(centre.queryByText('客户拜访记录')).toBeNull()
})

test('a visitor is led to the logins, and can come back', async () => {
  const centre = await openAs('visitor')
  expect(centre.queryByText('所有订单')).toBeNull()
  await app.user.click(await centre.findByRole('button', { name: '登录 / 注册' }))
  expect(toasts[0]?.text).toBe('请登录')
  await app.user.click(await (await inView('identify')).findByRole('button', { name: '关闭' }))
  expect(viewStack.map(({ id }) => id)).toEqual(['center'])
})

test('art-paint screens get the rights; those of the last answer when the next one fails', async () => {
  const path = '/app/artLacquer/getFwPayProportionConfigure'
  const centre = await openAs('seller')
  await centre.findByText('效果意向单')
  app.world.answer(path, { status: 500 })
  sendEvent('center', 'refresh')
  // One request comes from opening the centre, the other from the refresh.
  await vi.waitFor(() => expect(app.sent(path)).toHaveLength(2))
  // A request that was sent may not have failed yet. The short wait lets the centre deal with the
  // failure before the tap.
  await new Promise(resolve => setTimeout(resolve, 20))
  await app.user.click(centre.getByText('效果订单'))
  expect(findView('artPaintManager')?.extras).toMatchObject({
    parentTitle: '效果订单',
    configArtInfo: { MV: 'MV' },
  })
})

test('finance staff lose the entries of others even when their rights are refused', async () => {
  // Holds the answer back until answer() is called. So the row is first seen while the rights are
  // unknown, and its disappearance must come from the refusal.
  const answer = app.world.answer('/app/artLacquer/getFwPayProportionConfigure', {
    delay: Infinity,
    body: { code: -1, message: '', content: null },
  })
  const centre = await openAs('finance')
  await centre.findByText('要货单')
  answer()
  await vi.waitFor(() => expect(centre.queryByText('要货单')).toBeNull())
})

test('a member who has just registered is examined for five minutes', async () => {
  await (await openAs('member')).findByText('李业主')
  // Dates the registration five minutes ago less half a second. The notice is thus still visible
  // after the restart, and goes within the time that waitFor allows.
  store.set('cooperateDelegate', String(Date.now() - 5 * 60 * 1000 + 500))
  restartView('center')
  await screen.findByText('审核中')
  await vi.waitFor(() => expect(screen.queryByText('审核中')).toBeNull())
  expect(store.get('cooperateDelegate')).toBeUndefined()
})

test('an iPhone’s user swipes away the logins that the centre offered him, and stays there', async () => {
  const centre = await openAs('visitor')
  vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('ios')
  await app.user.click(await centre.findByRole('button', { name: '登录 / 注册' }))
  await inView('identify')
  // Removes the messages so far, so that the last check sees only those of going back.
  toasts.splice(0)
  goBack()
  // The second step back meets the centre itself, which on an iPhone must neither close nor ask
  // about leaving.
  goBack()
  expect(viewStack.map(({ id }) => id)).toEqual(['center'])
  expect(toasts).toEqual([])
})

test('the back key asks for a second press within a second, and leaves the centre open', async () => {
  await (await openAs('artcentre')).findByText('孙调度')
  // The second press comes 1.5 seconds after the first, too late, so it asks anew. The third
  // follows it after 0.5 seconds and confirms without a message. The fourth starts over.
  const asks = [10_000, 11_500, 12_000, 13_500].map(time => {
    setNow(time)
    // Emptied before each press, so that the first message can only come from this one.
    toasts.splice(0)
    goBack()
    return toasts[0]?.text
  })
  const question = '再按一次退出应用'
  expect(asks).toEqual([question, question, undefined, question])
  expect(findView('center')).toBeTruthy()
})
