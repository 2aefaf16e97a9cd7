/*
 * Drives the customer lists, the search and the choice of a waiting customer through the rendered
 * app, against a simulated server whose data each test can change. Every test starts an app and
 * signs in before it opens a view, then acts by visible names. Results are checked in three
 * places: the page, the fields of the requests sent, and the extras passed to the next view. Since
 * replies arrive later, a test first waits for a text or request that proves the new state, and
 * only then checks that something is absent.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { addCustomer, findCustomer } from '../../../backend/customers/book'
import { paidOrdersOf } from '../../../backend/customers/purchases'
import { serverTimeText } from '../../../backend/world'
import { inView, pressBack, screen, scrollUntil, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { tellChange } from '@/core/server/changes'
import { store } from '@/platform/store'
import { findView } from '@/platform/views'

const listPath = '/app/user/customer/list'
const salesPath = '/app/user/customer/sales'
const historyKey = '$searchCustomerStorage'

/**
 * Signing in comes before opening the view, because the list request carries the fields of the
 * signed-in user. `last` reads the newest list request at the moment of the call, so call it after
 * the page has reacted.
 */
async function start(account: string, view: string, extrasobj = {}) {
  const app = await startTestApp()
  await signInAs(account)
  const page = await app.open({ view: `page/guide/${view}`, extrasobj })
  /** Taps the last control with this name. Several filters have the same name. */
  const tap = async (name: string | RegExp, role = 'button') =>
    app.user.click((await page.findAllByRole(role, { name })).at(-1)!)
  return { ...app, page, tap, last: () => app.sent(listPath).at(-1) }
}

/**
 * A list page holds five customers, so the wanted card may appear only after scrolling. The lookup
 * is limited to `b` elements and climbs to the article, which keeps later queries inside this one
 * card.
 */
const cardOf = async (page: Awaited<ReturnType<typeof inView>>, name: string) =>
  within(await scrollUntil(() => page.getByText(name, { selector: 'b' }).closest('article')!))

test('the book counts its tabs and is narrowed down until another tab takes the filters back', async () => {
  const { page, tap, last, sent, world } = await start('seller', 'myCustomerNew')
  const counts = () => page.getAllByRole('tab').map(tab => tab.textContent)
  await page.findByText('苏婉')
  // The other five figures add up to 16, not 13: 未下单 and 新注册 go by orders and registration date,
  // so one customer can count in several tabs.
  const all = ['全部(13)', 'VIP(7)', '零售(2)', '小装公司(2)', '未下单(4)', '新注册(1)']
  expect(counts()).toEqual(all)

  // This filter already applies, so tapping it must not send a second request.
  await tap('全部')
  expect(sent(listPath)).toHaveLength(1)
  await tap('中端')
  await tap('高端')
  await tap('15次以上')
  await tap('休眠')
  // More than 15 purchases becomes a range that starts at 16 and has no upper end. Dormant
  // customers are limited only by an end date.
  expect(last()).toMatchObject({
    goodsGrade: '2,1',
    startBuyNumber: '16',
    endBuyNumber: '',
    startTime: '',
    endTime: expect.stringMatching(/^\d{4}-\d\d-\d\d$/),
  })
  // A second tap takes back this filter alone; the chosen grades stay.
  await tap('休眠')
  expect(last()).toMatchObject({ goodsGrade: '2,1', endTime: '' })

  await tap(/全部/, 'tab')
  await page.findByText('苏婉')
  const register = (name: string, daysAgo: number) =>
    addCustomer(world, {
      name,
      mobile: '13700000000',
      customerType: 'RETAIL',
      empId: 100,
      createTime: serverTimeText(world, daysAgo * 24),
    })
  // The two dates lie on either side of the 90-day limit: 89.9 days are 2157.6 hours and 90.1 days
  // are 2162.4, while the limit is 2160.
  register('九十天', 89.9)
  register('更久', 90.1)
  await tap(/新注册/, 'tab')
  await page.findByText('九十天')
  expect(page.queryByText('更久')).toBeNull()
  // The tab's code isn't sent, because the app picks out new customers itself. The empty grade and
  // number show that changing tabs has reset the filters.
  expect(last()).toMatchObject({ memberType: '', goodsGrade: '', startBuyNumber: '' })
  expect(counts()).toEqual([...all.slice(0, 5), '新注册(2)'])
})

test('purchases count with those of whom a customer brought, and what failed can be asked again', async () => {
  const { page, user, world, sent } = await start('seller', 'myCustomerNew')
  const friend = findCustomer(world, 4005)
  friend.broughtBy = 4007
  const card = await cardOf(page, '苏婉')
  // Must be set before the panel opens, since opening it asks for the sales.
  world.answer(salesPath, { status: 502 })
  await user.click(card.getByRole('button', { name: /查看【苏婉】/ }))
  await user.click(await card.findByRole('button', { name: '重试' }))
  await vi.waitFor(() => expect(card.getAllByRole('button', { name: '更多' })).toHaveLength(2))
  // This customer has bought nothing herself.
  const figures = within(card.getByRole('heading', { name: /全部信息/ }).closest('section')!)
  // With no purchases of her own, the figure can come only from the friend's paid orders.
  expect(figures.getByText('购买次数').nextSibling?.textContent).toBe(
    String(paidOrdersOf(world, friend).length),
  )
  expect(card.getByText('上次购买时间 -')).toBeTruthy()

  await user.click(card.getByRole('button', { name: '去年信息' }))
  await vi.waitFor(() => expect(sent(salesPath).at(-1)!.endTime).toMatch(/-12-31$/))
  await user.click(card.getByText('苏婉'))
  await inView('customerHomeInfo')
  expect(findView('customerHomeInfo')!.extras).toMatchObject({ cusid: 4007, cusType: '6', dateType: '去年' })
  pressBack()

  // Only one panel is open at a time. The next one begins with the period of the list.
  const other = await cardOf(page, '李业主')
  await user.click(other.getByRole('button', { name: /查看/ }))
  expect(card.queryByText('今年信息')).toBeNull()
  expect(other.getByRole('button', { name: '全部信息', pressed: true })).toBeTruthy()
})

test('the head of a store looks at the customers of one colleague, and edits only his own', async () => {
  const { page, tap, last, user } = await start('norwell', 'myCustomerNew')
  await page.findByText('程朗')
  expect(page.getAllByRole('button', { name: '编辑会员' })).toHaveLength(2)
  await tap('导购顾客', 'tab')
  await page.findByText('季然')
  expect(page.queryByRole('button', { name: '编辑会员' })).toBeNull()

  await user.click(page.getByPlaceholderText('请选择客户经理'))
  await user.click(await (await inView('chooseDesigner')).findByText(/贺小满/))
  // The choice reaches the request as text, but the customer's page below receives the number
  // 1501.
  await vi.waitFor(() => expect(last()).toMatchObject({ type: 'A', sellerId: '1501' }))
  await user.click((await cardOf(page, '季然')).getByText('季然'))
  await inView('customerHomeInfo')
  expect(findView('customerHomeInfo')!.extras).toMatchObject({ sellerInfo: { empId: 1501 } })
  pressBack()

  await tap('我的顾客', 'tab')
  await page.findByText('程朗')
  expect(last()).not.toHaveProperty('type')
})

test('the search needs a text, keeps each word once and shows what has changed', async () => {
  const { page, tap, last, sent, user, world } = await start('seller', 'searchCustomer', {
    cusid: 600,
    cusType: '6',
  })
  await tap('高端')
  await screen.findByText('请输入搜索内容！')
  expect(sent(listPath)).toEqual([])
  // Releases the filter again; otherwise the search below would not send an empty `goodsGrade`.
  await tap('高端')

  const field = page.getByPlaceholderText('请输入顾客姓名、电话、标签')
  await user.type(field, '1 38{Enter}')
  await page.findByText('赵敏')
  // The space typed inside the number is dropped before the search.
  expect(last()).toMatchObject({ keywords: '138', page: '1', size: '5', memberType: '', goodsGrade: '' })
  await scrollUntil(() => page.getByText('没有更多了'))
  await tap('爱环保')
  await page.findByText('王女士')
  await user.click(field)
  await tap('138')
  await page.findByText('赵敏')
  // Searching for 138 again moves it to the front instead of adding a second entry.
  expect(store.list(historyKey)).toEqual(['138', '爱环保'])

  // The phone number contains 138, so the newcomer matches the search still open and appears
  // without another tap.
  addCustomer(world, { name: '新来的', mobile: '13800001111', customerType: 'RETAIL', empId: 100 })
  tellChange('customer')
  await page.findByText('新来的')
})

test('who waits for a seller is found by a part of his hidden phone number, and is the answer', async () => {
  const { ask, user, sent } = await startTestApp()
  await signInAs('seller')
  const { popup, answer } = await ask({ view: 'page/guide/myCustomerClaim' })
  await popup.findByText('陶然')
  await user.type(popup.getByPlaceholderText('请输入会员姓名、电话'), '00040 52{Enter}')
  expect(popup.queryByText('陶然')).toBeNull()
  await user.click(popup.getByText('华笙'))
  expect(await answer).toMatchObject({ cusId: 4052, name: '华笙' })
  // The search sent no request of its own: it narrowed down the list already loaded.
  expect(sent('/app/user/getCustomersListByKeywords')).toHaveLength(1)
})

test('the plain list leads to a small company’s orders, and to anybody else’s page', async () => {
  const { page, user } = await start('seller', 'myCustomer')
  await user.click((await cardOf(page, '晨光装饰')).getByText('晨光装饰'))
  await inView('myOrderList')
  expect(findView('myOrderList')!.extras).toMatchObject({ type: 'cuspg', storeid: 30001, isNoButton: 1 })
  pressBack()
  await user.click((await cardOf(page, 'Corvale装饰')).getByText('Corvale装饰'))
  await inView('customerPage')
  expect(findView('customerPage')!.extras).toMatchObject({ cusType: '21' })
})
