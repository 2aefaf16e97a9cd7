/*
 * Runs the launch view with its tab bar against the test backend, and checks which tab is shown,
 * which views stay open and when data is loaded again. Most tests begin with `launchAs`, then tap
 * tabs or send events. They read the result from the view stack, the permanent views and the
 * marked button. Tabs are permanent views with ids such as `cart.html`, while pages above them are
 * on the stack.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fillMaterialList } from '../../backend/cart/material-list'
import { screen, waitUntilSettled, startTestApp } from '../../test/app'
import { openViewIds } from '../../test/launched'
import { openEmptyScreen } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { goToTab } from '@/core/app/navigation'
import { me } from '@/core/user'
import { questions } from '@/platform/dialogs'
import { store } from '@/platform/store'
import {
  permanentViews,
  findView,
  sendEvent,
  addPermanentView,
  restartView,
  showPermanentView,
  viewStack,
  topView,
} from '@/platform/views'
// Load this screen in advance: the first load takes longer than a test waits.
import './LaunchView.vue'

let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => {
  app = await startTestApp()
  store.set('lauchFlag', 'true')
})

/**
 * Returns only when the view of 我的, the last of the tab titles, exists. Tests that call
 * `countRefreshes` right afterwards rely on the tab views being there.
 */
async function launchAs(name: string) {
  await signInAs(name)
  addPermanentView('index', 'index')
  showPermanentView('index')
  await vi.waitFor(() => expect(findView('center.html')).toBeTruthy())
}

/**
 * The pattern allows a badge before the title, as in "999+ 下料清单". Its anchors keep 我的 from also
 * matching 我的订单, which would make `getByRole` throw.
 */
const tab = (title: string) => screen.getByRole('button', { name: new RegExp(`^[\\d+]*\\s*${title}$`) })
const tap = (title: string) => app.user.click(tab(title))
const selected = () => document.querySelector('[aria-current=page]')?.textContent?.trim()
const waitForLateAnswers = () => new Promise(resolve => setTimeout(resolve, 20))

/**
 * Counts from this call on. The view must already exist, because the listener is attached to the
 * view itself.
 */
function countRefreshes(id: string) {
  const count = vi.fn()
  findView(id)!.on('refresh', count)
  return count
}

test('a tap shows the tab, and loads it again when it was open', async () => {
  await launchAs('seller')
  for (const [title, id] of [
    ['商品', 'qdrGoodsList.html'],
    ['我的订单', 'qdrCenter.html'],
    ['下料清单', 'cart.html'],
    ['我的', 'center.html'],
  ] as const) {
    await tap(title)
    expect([topView.value?.id, selected()]).toEqual([id, title])
    await vi.waitFor(() => expect(document.querySelector(`[data-view="${id}"] *`)).toBeTruthy())
    await waitForLateAnswers()
    // Listening starts after the first tap, which sends `refresh` as well, so exactly one call is
    // expected from the second.
    const refreshes = countRefreshes(id)
    await tap(title)
    await vi.waitFor(() => expect(refreshes).toHaveBeenCalledOnce(), 5000)
  }
  await tap('首页')
  expect([topView.value?.id, selected()]).toEqual(['index', '首页'])
})

test.each([
  ['商品', '/app/goods/filter'],
  ['我的订单', '/app/order/list'],
  ['下料清单', '/app/materialList/list'],
])(
  'who taps "%s" again and again sees the first answer until the newest comes, and no older one after it',
  async (title, path) => {
    await launchAs('seller')
    fillMaterialList(app.world, me(), { customer: '李业主', mobile: '13800000006', cusId: 600 })
    await tap(title)
    await waitUntilSettled()
    const lines = () => document.querySelectorAll(`[data-view="${topView.value!.id}"] article`).length
    // Only `setTimeout` is faked, and it keeps running with real time, so waiting still works
    // while a test can also jump ahead.
    vi.useFakeTimers({ toFake: ['setTimeout'], shouldAdvanceTime: true })
    /** Taps the tab, and returns a function that sends the delayed answer: `body`, or the usual list. */
    const tapUnanswered = async (body?: object) => {
      vi.advanceTimersByTime(3000)
      const come = app.world.answer(path, { delay: Infinity, body })
      const { length } = app.sent(path)
      await tap(title)
      // Waits until the request has really been sent. Each tap then has its own unanswered request
      // before the next tap follows.
      await vi.waitFor(() => expect(app.sent(path)).toHaveLength(length + 1))
      return come
    }
    const none = { code: 0, content: {} }
    const first = await tapUnanswered(none)
    const second = await tapUnanswered(none)
    const newest = await tapUnanswered()
    expect(lines()).toBeGreaterThan(0)
    // All three requests are open and the old lines are still shown. The first answer is empty and
    // takes the lines to 0, then the newest brings them back.
    first()
    await vi.waitFor(() => expect(lines()).toBe(0))
    newest()
    await vi.waitFor(() => expect(lines()).toBeGreaterThan(0))
    // This empty answer is older than the one on screen. If it were accepted, the lines would drop
    // to 0 again.
    second()
    await waitForLateAnswers()
    expect(lines()).toBeGreaterThan(0)
  },
)

test('in trouble a tap on 商品 asks for everything once, also where it could not be loaded before', async () => {
  await launchAs('seller')
  await tap('商品')
  await waitUntilSettled()
  const asked: string[] = []
  vi.stubGlobal('fetch', async (address: string) => {
    // Keeps the part after `/app/goods/`, for example `category/list`. Requests to other addresses
    // become an empty text, which `filter(Boolean)` removes below.
    asked.push(address.split('/app/goods/')[1] ?? '')
    throw new TypeError('Connection lost')
  })
  for (const title of ['商品', '首页', '商品']) {
    // Forgets the earlier taps, so that the comparison covers just the last tap on 商品, after a
    // return from the home.
    asked.length = 0
    await tap(title)
    await waitUntilSettled()
  }
  const lists = ['filter', 'category/list', 'brand/list', 'specification/list', 'type/list']
  expect(asked.filter(Boolean)).toEqual(lists)
})

test('a tab stays as it is for a user who opened it while he was still being signed in', async () => {
  await signInAs('seller')
  // Set after `signInAs`, so it is the login sent by the launch that takes 200 ms. The tap on 下料清单
  // falls into that time.
  app.world.answer('/app/employee/login', { delay: 200 })
  addPermanentView('index', 'index')
  showPermanentView('index')
  await screen.findByRole('navigation')
  await tap('下料清单')
  const cart = findView('cart.html')
  await vi.waitFor(() => expect(findView('center.html')).toBeTruthy())
  // Compares the view object itself: a tab that was closed and opened again under the same id
  // would fail.
  expect(findView('cart.html')).toBe(cart)
})

test('visitors sign in before they see orders or the material list', async () => {
  await launchAs('visitor')
  const refreshes = countRefreshes('cart.html')
  for (const title of ['我的订单', '下料清单']) {
    await tap(title)
    await vi.waitFor(() => expect(openViewIds()).toEqual(['identify']))
    expect(selected()).toBe('首页')
    viewStack.splice(0)
  }
  // `handleTabTap` sends `refresh` before it asks the visitor to sign in. The tap on 下料清单
  // therefore reaches the hidden tab once, although the tab isn't shown.
  expect(refreshes).toHaveBeenCalledOnce()
})

test('workers have a material list but no orders', async () => {
  await launchAs('worker')
  await tap('我的订单')
  expect(questions[0]?.text).toBe('暂未开通此功能,敬请期待')
  expect(selected()).toBe('首页')
  questions[0]!.answer('yes')
  await tap('下料清单')
  expect(selected()).toBe('下料清单')
})

test('another screen returns to a tab: the pages above the tabs close, where some staff begin stays', async () => {
  await launchAs('seller')
  const refreshes = countRefreshes('cart.html')
  // The page `cart` and the tab `cart.html` are the same screen under two ids. The page has to
  // close while the tab is shown.
  for (const id of ['center', 'dispatching', 'goodsDetails', 'cart']) openEmptyScreen(id)
  goToTab('下料清单')
  await vi.waitFor(() => expect(openViewIds()).toEqual(['center', 'dispatching']))
  expect(selected()).toBe('下料清单')
  // `handleTabTap` is what sends `refresh` for a tap on the bar. Coming back from another screen
  // must not load the list again.
  expect(refreshes).not.toHaveBeenCalled()
})

test('the goods tab takes the other layout as soon as the user chooses it', async () => {
  await launchAs('seller')
  await tap('商品')
  await app.user.click(await screen.findByRole('button', { name: /新版/ }))
  await vi.waitFor(() => expect(topView.value?.id).toBe('qdrGoodsListV2.html'))
  // The new layout has to be a tab, not a page above the tabs, so the stack stays empty.
  expect([selected(), openViewIds()]).toEqual(['商品', []])
  expect(findView('qdrGoodsList.html')).toBeUndefined()
})

test.each([
  ['the launch view starts anew', () => restartView('index')],
  ['an order was placed', () => sendEvent('index', 'pagerefresh')],
  [
    'both',
    () => {
      restartView('index')
      sendEvent('index', 'pagerefresh')
    },
  ],
  ['the user changed', () => sendEvent('index', 'refreshpage')],
])('home is shown, and the tabs stay open, after: %s', async (_, happen) => {
  await launchAs('member')
  await tap('我的订单')
  const orders = findView('qdrCenter.html')
  happen()
  await vi.waitFor(() => expect(selected()).toBe('首页'))
  await waitForLateAnswers()
  expect(topView.value?.id).toBe('index')
  expect(findView('qdrCenter.html')).toBe(orders)
  // Ids must be unique: a restart together with an event must not add a tab a second time.
  expect(new Set(permanentViews.map(({ id }) => id)).size).toBe(permanentViews.length)
  expect(screen.getAllByRole('navigation')).toHaveLength(1)
})

test('the badge counts the lines of the material list, and goods lists hear of a change', async () => {
  await launchAs('seller')
  // Waits for the count from the launch, which could otherwise arrive later and replace the first
  // value below.
  await vi.waitFor(() => expect(store.get('cartNums')).toBeDefined())
  const { heard } = openEmptyScreen('goodsOilList', 'refreshct')
  for (const [stored, shown] of [
    ['999', '999'],
    ['1000', '999+'],
    ['0', ''],
  ] as const) {
    store.set('cartNums', stored)
    sendEvent('index', 'cart_refresh')
    await vi.waitFor(() => expect(tab('下料清单').textContent?.replace('下料清单', '').trim()).toBe(shown))
  }
  // One `refreshct` for each of the three `cart_refresh` events.
  await vi.waitFor(() => expect(heard).toHaveLength(3))
})
