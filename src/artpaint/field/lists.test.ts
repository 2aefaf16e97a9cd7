/*
 * Runs the app in a test against a backend whose answers can be replaced, and checks the lists of
 * orders, intents, repairs and clock-ins by what the user reads and what is requested. Many tests
 * start with `openList`, which signs the user in before the page opens. `sent(path)` holds the
 * requests to a path in the order they were made, so an index stands for one step of a test, and
 * tests wait for the expected length before they read an entry. The listing functions are also
 * called directly where no page is needed.
 */
import { expect, test, vi } from 'vitest'
import { artOrders } from '../../../backend/artpaint/orders'
import type { SpecialAnswer } from '../../../backend/world'
import type { ArtRights } from '@/core/server/feeds'
import { findView, goBack } from '@/platform/views'
import { artOrderCard, maskListedOrder } from '../order-card'
import { repairListing } from './repairs'
import { clockInStatisticsListing, clockInSteps, listedWorkers } from './statistics'
import { inView, readAlert, screen, scrollToEnd, startTestApp } from '../../../test/app'
import { setNow } from '../../../test/clock'
import { comeBackAt } from '../../../test/phone'
import { signInAs } from '../../../test/sign-in'

const path = '/app/artLacquer/page/condition'
const placeholder = '单号/地址/门店名称/客户经理/会员姓名或电话'

/**
 * The user has to be signed in before the page opens, because the list depends on who is looking.
 * `tabs` reads the titles anew at each call, so it can be polled in `vi.waitFor`.
 */
async function openList(name: string, screen: string, extrasobj: object, user = {}) {
  const app = await startTestApp()
  await signInAs(name, user)
  const list = await app.open({ view: `page/artPaint/${screen}`, extrasobj })
  const tabs = () => list.queryAllByRole('tab').map(tab => tab.textContent)
  // The titles are sought by their beginning, as in /^结案/, because a number can follow the name.
  const openTab = async (title: RegExp) => app.user.click(await list.findByRole('tab', { name: title }))
  return { ...app, list, tabs, openTab }
}

const overview = { showAppData: true, companyFlag: 'MV,SN' }

// The same account can get different kinds of orders: the painter gets 3 under "效果订单" and 1 under
// "我的工单". `overview` raises the operations user to 3.
test.each<[who: string, user: object, rights: ArtRights, parentTitle: string, type: number, tabs: number]>([
  ['seller', {}, {}, '效果订单', 1, 8],
  ['operations', {}, overview, '效果订单', 3, 8],
  ['artcentre', {}, { dispatch_QDR: true }, '效果订单', 2, 8],
  ['artcentre', { positionType: 'XMJL' }, {}, '我的工单', 1, 8],
  ['painter', {}, {}, '效果订单', 3, 3],
  ['painter', {}, {}, '我的工单', 1, 3],
])('%s %o with the rights %o finds in "%s" orders of the kind %i, in %i tabs', async (...all) => {
  const [who, user, configArtInfo, parentTitle, type, count] = all
  const { tabs, sent } = await openList(who, 'artPaintManager', { parentTitle, configArtInfo }, user)
  await vi.waitFor(() => expect(sent(path)).toHaveLength(1))
  // The request carries the kind as text, so the number from the table is converted first.
  expect(sent(path)[0]!.type).toBe(String(type))
  expect(sent('/app/artLacquer/getGroupByStatusQty')[0]!.type).toBe(String(type))
  expect(tabs()).toHaveLength(count)
})

test('when a list is loaded at the second try, its tabs have their numbers, too', async () => {
  const { world, open, user } = await startTestApp()
  await signInAs('seller')
  // Both the orders and the numbers in the tabs fail once. The test relies on each replaced answer
  // serving a single request, so that the retry gets through.
  for (const asked of [path, '/app/artLacquer/getGroupByStatusQty']) world.answer(asked, { status: 500 })
  const list = await open({ view: 'page/artPaint/artPaintManager', extrasobj: {} })
  await user.click(await list.findByText('重试'))
  const tab = await list.findByRole('tab', { name: /^基检中/ })
  // A digit appears only if the retry has asked for the numbers again, not just for the orders.
  await vi.waitFor(() => expect(tab.textContent).toMatch(/\d/))
})

test('a search stays in its tab; only ended and all orders are sought by date', async () => {
  const { list, tabs, openTab, user, sent } = await openList('seller', 'artPaintManager', {})
  // Titles contain "-" until their numbers are loaded. Copied earlier, `before` would hold
  // unfinished titles and the comparison at the end would fail.
  await vi.waitFor(() => expect(tabs().join()).not.toContain('-'))
  const before = tabs()
  const field = list.getByPlaceholderText(placeholder)
  // The blanks before and within the words are typed on purpose: the request must contain "东湖花园"
  // without them.
  await user.type(field, ' 东湖 花园')
  await user.click(list.getByText('搜索'))
  await vi.waitFor(() => expect(sent(path)).toHaveLength(2))
  expect(sent(path)[1]).toMatchObject({ keywords: '东湖花园', orderStatus: 'DISTRIBUTION' })
  expect(sent(path)[1]).not.toHaveProperty('startTime')

  await openTab(/^结案/)
  await vi.waitFor(() => expect(sent(path)).toHaveLength(3))
  const { startTime, endTime, keywords } = sent(path)[2]!
  // The words belonged to the tab that was left, so the new tab asks without them.
  expect(keywords).toBeUndefined()
  // Dates without a time are parsed as UTC, so no change to summer time can alter the difference:
  // 2026-03-12 to 2027-03-12 gives exactly 365 days.
  expect(Date.parse(endTime!) - Date.parse(startTime!)).toBe(365 * 24 * 60 * 60 * 1000)
  await vi.waitFor(() => expect(list.getAllByText('评价记录').length).toBeGreaterThan(0))
  // The numbers in the tabs count whole tabs. Neither the search nor the change of tab may alter
  // them.
  expect(tabs()).toEqual(before)
})

test('a list that stays open reaches up to today, until the user chooses its days himself', async () => {
  setNow('2027-03-10 10:00')
  const { list, openTab, user, sent } = await openList('seller', 'artPaintManager', {})
  await openTab(/^全部/)
  await vi.waitFor(() => expect(sent(path)).toHaveLength(2))
  // Coming back on the same day must not load the list again. If it did, the third request would
  // end on 2027-03-10 and the check below would fail.
  comeBackAt('2027-03-10 18:00')
  comeBackAt('2027-03-12 08:00')
  await vi.waitFor(() => expect(sent(path)).toHaveLength(3))
  expect(sent(path)[2]).toMatchObject({ startTime: '2026-03-12', endTime: '2027-03-12' })

  const choose = async (day: string) => {
    await user.click(list.getByLabelText('结束日期'))
    await user.click(await screen.findByText(day))
    await user.click(screen.getByText('确认'))
  }
  await choose('11')
  comeBackAt('2027-03-13 08:00')
  await vi.waitFor(() => expect(sent(path)).toHaveLength(4))
  // The end stays at the chosen 11th although it is now the 13th, and the start keeps its last
  // value.
  expect(sent(path)[3]).toMatchObject({ startTime: '2026-03-12', endTime: '2027-03-11' })
  // Succeeds only if the picker offers the 13th, so the days to choose from still grow with the
  // calendar after the user has chosen one.
  await choose('13')
})

test('an order that was dispatched meanwhile leaves its tab once its details tell so', async () => {
  const { list, user, world } = await openList('seller', 'artPaintManager', {})
  // Takes the order from the backend's own data. Changing its status there changes what the
  // details will answer, while the open list still shows the old state.
  const order = artOrders(world).find(
    ({ status, creator }) => status === 'DISTRIBUTION' && creator.userId === 100,
  )!
  // The card must be on the screen before the status changes; otherwise the list could already
  // have been loaded without it.
  const paidBy = await list.findByText(order.payments[0]!.orderNumber)
  order.status = 'PENDING_INSPECTION'
  await user.click(paidBy)
  // Waits for the new status in the details, because the list can learn of it only once they are
  // loaded.
  await (await inView('artPaintDetail')).findByText('基检中')
  goBack()
  await vi.waitFor(() => expect(list.queryByText(order.payments[0]!.orderNumber)).toBeNull())
})

test('dates that are chosen count from the next search on', async () => {
  const { list, openTab, user, sent } = await openList('seller', 'artPaintManager', {})
  await openTab(/^全部/)
  // A page holds six orders, so twelve cards below mean that the second page has been added.
  await vi.waitFor(() => expect(list.getAllByRole('article')).toHaveLength(6))
  await user.click(list.getByLabelText('开始日期'))
  await user.click(await screen.findByText('2019'))
  await user.click(screen.getByText('确认'))
  scrollToEnd()
  await vi.waitFor(() => expect(list.getAllByRole('article')).toHaveLength(12))
  await user.click(list.getByText('搜索'))
  await vi.waitFor(() => expect(sent(path)).toHaveLength(4))
  const [, first, second, found] = sent(path)
  // The second page must be asked for with the dates of the first. With the new start date, pages
  // of two different results would be mixed.
  expect(second).toEqual({ ...first, page: '2' })
  expect(found!.startTime).toMatch(/^2019/)
})

const noReason = { code: -1, message: '' }
// Equal answers can lead to different texts: after `noReason` the seller reads that nothing was
// found, but the art centre reads about a missing right. A message from the server, such as
// "账号已停用", is shown as it is.
test.each<[who: string, how: SpecialAnswer, text: string]>([
  ['seller', { status: 502 }, '没有获取到艺术漆订单哦!'],
  ['seller', { status: 503 }, '网络链接异常：503，请联系开发人员！'],
  ['seller', { body: noReason }, '用尽洪荒之力，没有找到相关效果订单哦！'],
  ['artcentre', { body: noReason }, '未开通调度权限，如需开通请联系信息部值班人员！'],
  ['artcentre', { body: { code: -1, message: '账号已停用' } }, '账号已停用'],
])('%s reads why there are no orders after %o: %s', async (who, how, text) => {
  const { world, open } = await startTestApp()
  await signInAs(who)
  // Must come before the page opens, since opening it already asks for the orders.
  world.answer(path, how)
  const extrasobj = { configArtInfo: who === 'artcentre' ? { dispatch_MV: true } : {} }
  const list = await open({ view: 'page/artPaint/artPaintManager', extrasobj })
  await list.findByText(text)
})

test('a late answer brings no orders of another tab', async () => {
  const { list, openTab, world } = await openList('seller', 'artPaintManager', {})
  await list.findAllByText('待派基检')
  // Holds the next answer back until `release` is called. The first list has to be complete by
  // now, or its own request would be the one that waits.
  const release = world.answer(path, { delay: Infinity })
  await openTab(/^收尾款/)
  await openTab(/^施工中/)
  await list.findByText('没有更多了')
  release()
  // Gives the released answer time to be processed. Without this pause the cards would be read too
  // early, and the test would pass even if the late orders replaced the list.
  await new Promise(resolve => setTimeout(resolve))
  const states = list.getAllByRole('article').map(card => card.querySelector('strong')!.textContent)
  expect(new Set(states)).toEqual(new Set(['施工中']))
})

test('a finished order leads to its repair and its ratings, and opens by itself', async () => {
  const rights = { dispatch_MV: true }
  const { list, openTab, user } = await openList('artcentre', 'artPaintManager', {
    parentTitle: '效果订单',
    configArtInfo: rights,
  })
  await openTab(/^收尾款/)
  await user.click((await list.findAllByText('新增修补'))[0]!)
  const { fwOrderNo } = findView('artPaintRepairDetail')!.extras.orderInfo as { fwOrderNo: string }
  await inView('artPaintRepairDetail')
  // The button lies on a card that opens the details itself. A click on the button must not count
  // as a click on the card, too.
  expect(findView('artPaintDetail')).toBeUndefined()

  await user.click(list.getAllByText('Morvane艺术漆')[0]!)
  expect(findView('artPaintDetail')?.extras).toMatchObject({
    artLacquerNo: fwOrderNo,
    configArtInfo: rights,
  })
})

test('an intent shows whole phones, but no other manager’s customer', async () => {
  await startTestApp()
  await signInAs('seller')
  // The customer belongs to another manager, as `ascriptionSeller` is false, so 13800004005
  // becomes 138****4005. The owner's phone stays whole because the order is an intent.
  const order = maskListedOrder({
    fwOrderNo: 'FW1',
    status: 'TO_BE_CONFIRMED',
    structureCode: 'ZZC001',
    cusType: 'LS',
    ownerName: '王女士',
    ownerPhone: '13800004001',
    customerName: '赵敏',
    customerPhone: '13800004005',
    ascriptionSeller: false,
    gstoreName: '高新旗舰店',
  })
  // `join` turns a missing phone into nothing but keeps the blank before it, which is why the
  // shop's text below ends with a blank.
  const told = artOrderCard(order, { isIntent: true }).facts.map(({ label, value, phone }) =>
    [label, value, phone].join(' '),
  )
  expect(told).toContain('业主姓名 王女士 13800004001')
  expect(told).toContain('会员姓名 赵敏 138****4005')
  expect(told).toContain('归属门店 高新旗舰店 ')
})

// The painter shows how the rights work together: `showJmsData` alone leaves him two tabs and the
// kind 1, but with `companyFlag` he sees everything, gets six tabs and the kind 3, and may ask for
// a repair.
test.each<[who: string, rights: ArtRights | undefined, type: number, tabs: number, canAdd: boolean]>([
  ['seller', {}, 1, 6, true],
  ['seller', { dispatch_MV: true }, 2, 6, false],
  ['operations', { dispatch_MV: true, ...overview }, 3, 6, false],
  ['foreman', undefined, 1, 6, false],
  ['painter', { showJmsData: true }, 1, 2, false],
  ['painter', { showJmsData: true, companyFlag: 'MV' }, 3, 6, true],
  ['artcentre', { dispatch_MV: true }, 2, 2, false],
])('%s with the rights %o finds repairs of the kind %i in %i tabs; may ask for one: %s', async (...all) => {
  const [who, rights, type, count, canAdd] = all
  await startTestApp()
  // `repairListing` reads the signed-in user at once, so signing in has to come first.
  await signInAs(who)
  const { listing, canAdd: can } = repairListing(rights)
  const { fields } = await listing.request({ tab: '-1', keywords: '' })
  expect([fields, Object.keys(listing.tabs!).length, can]).toMatchObject([{ type }, count, canAdd])
})

test('a search says what it finds before it opens; given up, it leaves the whole list', async () => {
  const { list, user, sent } = await openList('seller', 'artPaintManagerIntent', {})
  await user.click(await list.findByRole('button', { name: '搜索' }))
  // At the first click no field is open yet, so the hint is told in an alert.
  expect(await readAlert()).toBe(placeholder)
  await user.type(await list.findByPlaceholderText(placeholder), '没有{Enter}')
  await list.findByText('用尽洪荒之力，没有找到相关效果意向单哦！')
  await user.click(list.getByText('取消'))
  await list.findAllByText('意向单')
  // Giving up sends a third request without words but with the same status, so the tab is kept.
  expect(sent(path).map(({ keywords, orderStatus }) => [keywords, orderStatus])).toEqual([
    [undefined, 'TO_BE_CONFIRMED'],
    ['没有', 'TO_BE_CONFIRMED'],
    [undefined, 'TO_BE_CONFIRMED'],
  ])
})

// The position "XMJL" matters only for the art centre, where it raises the kind from 2 to 3; the
// seller stays at 1. A right to dispatch gives the seller 2.
test.each<[who: string, user: object, rights: ArtRights | undefined, type: number]>([
  ['seller', {}, undefined, 1],
  ['seller', { positionType: 'XMJL' }, undefined, 1],
  ['painter', {}, {}, 1],
  ['artcentre', {}, {}, 2],
  ['artcentre', { positionType: 'XMJL' }, {}, 3],
  ['seller', {}, { dispatch_MV: true }, 2],
  ['artcentre', {}, { dispatch_MV: true, ...overview }, 3],
])('%s %o with the rights %o finds clock-ins at orders of the kind %i', async (who, user, rights, type) => {
  await startTestApp()
  await signInAs(who, user)
  const { request } = clockInStatisticsListing({ configArtInfo: rights })
  expect(await request({ tab: '-1', keywords: '' })).toMatchObject({ fields: { type } })
})

test('an order tells who works there and what they have clocked in for, and opens their records', async () => {
  // Commas separate the workers, and a slash separates name and phone. "B" has no phone and
  // "C/2/3" has too many parts, so both are left out; "/4" has no name and is listed as "匿名".
  expect(listedWorkers({ constructors: 'A/1,B,C/2/3,/4' })).toEqual([
    { name: 'A', phone: '1' },
    { name: '匿名', phone: '4' },
  ])
  // Daily clock-ins are not a step that can be done, so only "完工" remains.
  const done = clockInSteps({ workStatusAll: '每日打卡,完工' }).filter(({ isDone }) => isDone)
  expect(done.map(({ title }) => title)).toEqual(['完工'])

  const { list, tabs, openTab, user } = await openList('seller', 'artPaintSigninList', {})
  await openTab(/^已完工/)
  // The titles are joined by commas, which `\D+` takes in with the next name. The pattern fits
  // only if all four tabs have a number.
  await vi.waitFor(() => expect(tabs().join()).toMatch(/^(\D+\(\d+\)){4}$/))
  await user.click((await list.findAllByText('打卡节点'))[0]!)
  const { type, artLacquerNo, orderInfo } = findView('artPaintWorkerSignin')!.extras
  expect(type).toBe('signInRecord')
  // The order is handed to the next page as JSON text, so it is parsed before it is compared.
  expect(JSON.parse(orderInfo as string)).toMatchObject({ fwOrderNo: artLacquerNo, status: 'COMPLETED' })
})
