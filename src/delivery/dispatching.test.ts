/*
 * Drives the driver's home with its four tabs of jobs, and the screens that open from it, such as
 * the search, the collected money and the map. `start` signs the driver in, opens the home and
 * waits for the first card, so tests begin with a loaded list. They then change the simulated
 * server's records, script single answers or send change events, and check what the lists show and
 * which requests went out. Several tests go into a job and back again, because the home must catch
 * up with what happened meanwhile.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { tellChange } from '@/core/server/changes'
import * as features from '@/core/app/features'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { sendEvent, viewStack } from '@/platform/views'
import { canHandOver } from '../../backend/delivery/jobs'
import { orders } from '../../backend/orders/orders'
import { inView, pressBack, screen, scrollUntil, startTestApp } from '../../test/app'
import { loseAnswersOf } from '../../test/lost-answer'
import { signInAs } from '../../test/sign-in'
import { turnBack } from '../../test/turn-back'

const finished = '/app/dispatching/finish/list'
const refusal = '/app/returnOrder/refused/order'

async function start() {
  const app = await startTestApp()
  await signInAs('driver')
  const home = await app.open({ view: 'page/dispatching/dispatching' })
  const [first] = await home.findAllByRole('article')
  // Taps a tab and returns its first card. A tap on the tab that is already open counts too: it
  // ends a search.
  const openTab = async (name: string) => {
    await app.user.click(await home.findByRole('tab', { name }))
    return (await home.findAllByRole('article'))[0]!
  }
  return { ...app, home, first: first!, openTab }
}

test('a driver sees who he is, and opens a job of each tab by its full number', async () => {
  const { user, home, openTab } = await start()
  await home.findByText('赵师傅')
  home.getByText(/^配送数量：[1-9]/)
  // Each row holds a tab, the view that its job opens, and the extras passed on. Patterns stand
  // for generated numbers and demand all digits, whereas the card shows a masked one such as
  // XS202****004799. Other values must match exactly, including their type.
  const screens = [
    ['待配送', 'deliveryInfo', { orderNumber: /^XS\d{20}/, orderType: 0 }],
    ['待取货', 'returnInfo', { orderNumber: /^TH\d{10}/, orderType: 1 }],
    ['欠款审核', 'dispatchingAudit', { orderNumber: /^XS\d{20}/, orderNumberid: /^\d+$/, orderType: 2 }],
    ['已完成', 'deliveryInfo', { orderNumber: /^XS\d{20}/, orderType: 3 }],
  ] as const
  for (const [tab, id, extras] of screens) {
    const job = await openTab(tab)
    // A tap on "复制" must not open the job.
    await user.click(within(job).getByText('复制'))
    expect(viewStack.at(-1)?.id).toBe('dispatching')
    await user.click(within(job).getByText(/单号：/))
    expect(viewStack.at(-1)?.id).toBe(id)
    for (const [name, value] of Object.entries(extras))
      if (value instanceof RegExp) expect(String(viewStack.at(-1)?.extras[name])).toMatch(value)
      else expect(viewStack.at(-1)?.extras[name]).toBe(value)
    // Returns to the home, so that the next round finds it on top of the stack again.
    pressBack()
  }
})

test('who begins without a connection has all of his home with one tap', async () => {
  const { open, user, world } = await startTestApp()
  await signInAs('driver')
  // The driver's data and the list both fail once. `findByRole` below rejects if several buttons
  // match, so a single retry button must bring back both.
  for (const path of ['/app/user/homepage', '/app/dispatching/list']) world.answer(path, { status: 504 })
  const home = await open({ view: 'page/dispatching/dispatching' })
  await user.click(await home.findByRole('button', { name: '重试' }))
  await home.findAllByRole('article')
  await home.findByText('赵师傅')
})

test('a driver who has moved to another city collects money by its rules', async () => {
  const { home, world } = await start()
  // The first load must be over; otherwise it could use up the answer that is scripted next for
  // the refresh.
  await home.findByText('赵师傅')
  world.answer('/app/user/homepage', { body: { code: 0, content: { name: '赵师傅', cityId: 2 } } })
  sendEvent('dispatching', 'refresh')
  // The city arrives as the number 2, but the store holds it as a string.
  await vi.waitFor(() => expect(store.get('userCity')).toBe('2'))
})

test('a search of finished jobs holds for all its pages and after a failure, until the tab is tapped', async () => {
  const { user, home, openTab, world, sent } = await start()
  expect(home.queryByRole('button', { name: '搜索' })).toBeNull()
  await openTab('已完成')
  await user.click(home.getByRole('button', { name: '搜索' }))
  const number = await home.findByPlaceholderText<HTMLInputElement>('请输入要搜索的订单号')
  // Scripted only after the tab has loaded its jobs, so that the failure hits the search and not
  // the first list.
  world.answer(finished, { status: 504 })
  // The input has a space and a full-width digit. The request must carry "XS2", while the field
  // ends up as "XS 2": the digit is converted in both, the space is removed only for the server.
  await user.type(number, 'XS ２{Enter}')
  await user.click(await home.findByRole('button', { name: '重试' }))
  await home.findAllByRole('article')
  await scrollUntil(() => expect(sent(finished).at(-1)?.page).toBe('2'))
  const wanted = { orderNumber: 'XS2', startTime: '', endTime: '' }
  // The first request, from opening the tab, is skipped. The others are the failed search, its
  // retry and the second page, all with the same search.
  expect(sent(finished).slice(1)).toMatchObject([
    { ...wanted, page: '1' },
    { ...wanted, page: '1' },
    { ...wanted, page: '2' },
  ])

  await openTab('已完成')
  // Without a search, `findJobs` spreads nothing into the request, so the field is missing
  // altogether and not just empty.
  expect(sent(finished).at(-1)).not.toHaveProperty('orderNumber')
  expect(number.value).toBe('XS 2')
})

test('a job that is done leaves the list in which the driver is', async () => {
  const { home, openTab, world } = await start()
  const job = await openTab('待取货')
  const title = within(job).getByText(/单号：/).textContent!
  // Only the next request for the list gets this empty answer. The refresh at the end reads the
  // world's own records again, where the return is still waiting, so its card comes back.
  world.answer('/app/dispatching/pickUp/list', { body: { code: 0, content: [] } })
  tellChange('return')
  await vi.waitFor(() => expect(home.queryByText(title)).toBeNull())
  home.getByText('暂无数据')

  sendEvent('dispatching', 'refresh')
  await home.findByText(title)
})

test('a refused job leaves the list, though nobody knew of the refusal when the driver turned back', async () => {
  const { user, home, world, sent } = await start()
  const { orderNumber } = orders(world).find(canHandOver)!
  // The card hides the middle of the number, so the job is recognised by its last four digits.
  const end = RegExp(`单号：.*${orderNumber.slice(-4)}`)
  await user.click(home.getByText(end))
  await user.click(await (await inView('deliveryInfo')).findByText('拒收'))
  const form = await inView('refuse')
  await user.click(await form.findByText('商品破损'))
  loseAnswersOf(refusal)
  // After the lost answer the app looks for the job in this list first. As that fails too, its
  // state stays unknown, and the driver reads only that the refusal may have succeeded.
  world.answer('/app/dispatching/list', { status: 504 })
  await user.click(form.getByText('提交'))
  await screen.findByText(/操作可能已经成功/)
  expect(await turnBack()).toBe(true)
  pressBack()
  await vi.waitFor(() => expect(home.queryByText(end)).toBeNull())
  // Going back and renewing the list must not send the refusal a second time.
  expect(sent(refusal)).toHaveLength(1)
})

test('goods that have left the warehouse meanwhile no longer wait there in the list, once the driver has looked', async () => {
  const { user, home, first, world } = await start()
  // Changes the record behind the app's back, so the home still shows the old state until the
  // driver returns from the job.
  orders(world).find(({ status }) => status === 'PENDING_SHIPMENT')!.status = 'PENDING_RECEIVE'
  // The tab has the same label as the state on the cards, so the test compares counts before and
  // after instead of expecting none.
  const waiting = home.getAllByText('待取货').length
  await user.click(within(first).getByText(/单号：/))
  await (await inView('deliveryInfo')).findByText('确认收货')
  pressBack()
  await vi.waitFor(() => expect(home.getAllByText('待取货')).toHaveLength(waiting - 1))
})

test('the back key closes the search, and then warns before it ends the app', async () => {
  const { user, home, openTab } = await start()
  await openTab('已完成')
  await user.click(home.getByRole('button', { name: '搜索' }))
  const heading = { name: '搜索已完成订单' }
  await home.findByRole('heading', heading)
  pressBack()
  await vi.waitFor(() => expect(home.queryByRole('heading', heading)).toBeNull())
  // The first press was spent on closing the search, so it must not bring up the warning as well.
  expect(toasts).toEqual([])
  pressBack()
  expect(toasts.at(-1)?.text).toBe('再按一次退出应用')
  expect(viewStack.at(-1)?.id).toBe('dispatching')
})

test('collected money is listed between two days; without an answer the former list stays', async () => {
  const { user, home, world, sent } = await start()
  const path = '/app/delivery/agencyFund/list'
  await user.click(home.getByRole('button', { name: '代收款' }))
  const list = await inView('agencyFund')
  const [amount] = await list.findAllByText('实收金额')
  // The card opens nothing, so it must not react to a tap.
  expect(amount?.closest('.tappable')).toBeNull()
  // Picks only a year and confirms, which is why the check of the request below looks at no more
  // than the year.
  const choose = async (label: string, year: string) => {
    await user.click(list.getByLabelText(label))
    await user.click(await screen.findByText(year))
    await user.click(screen.getByText('确认'))
  }
  await choose('开始日期', '2025')
  // The first picker has to be gone before the second opens, or two "确认" buttons could match and
  // the query would throw.
  await vi.waitFor(() => expect(screen.queryByText('确认')).toBeNull())
  await choose('结束日期', '2024')
  expect(toasts.at(-1)?.text).toBe('结束日期不能小于开始日期')
  // The refused date leaves the picker open, so it is cancelled. The end date therefore stays
  // empty in the request below.
  await user.click(screen.getByText('取消'))

  world.answer(path, { status: 504 })
  await user.click(list.getByRole('button', { name: '搜索' }))
  await list.findByText('加载失败，点击重试')
  expect(sent(path).at(-1)).toMatchObject({ startDate: expect.stringMatching(/^2025-/), endDate: '' })
  // Throws if the failed search has removed the earlier payments.
  list.getAllByText('实收金额')
})

test('in a build whose addresses lead to the map, it shows every place that one can mean', async () => {
  // Must come before `start`, because the cards read this value when they are built: only without
  // the national map does an address become a link.
  vi.spyOn(features, 'usesNationalMap', 'get').mockReturnValue(false)
  const { user, first, world } = await start()
  const places = ['锦江区东大街12号', '武侯区东大街12号']
  // One address yields two places with distinct positions, "104.00,30.6" and "104.01,30.6".
  const geocodes = places.map((name, at) => ({ formatted_address: name, location: `104.0${at},30.6` }))
  world.answer('/amap/v3/geocode/geo', { body: { status: '1', geocodes } })
  await user.click(within(first).getByRole('button', { name: /省/ }))
  const map = await inView('addressMap')
  for (const name of places) {
    await map.findByText(`地址：${name}`)
    // Text queries match the whole text, so the name must also appear on its own, apart from the
    // line with "地址：".
    map.getByText(name)
  }
})
