/*
 * Checks the views that show a whole list of goods at once: search, visited goods, favourites and
 * the packages of a city. Each test starts the app, signs in and puts data into the backend or the
 * store before the view opens. It then compares the rows on the screen with the requests sent.
 * Several tests change the user or the customer served midway, to show whose data a list takes.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { inView, screen, startTestApp } from '../../test/app'
import { setNow } from '../../test/clock'
import { signInAs } from '../../test/sign-in'
import { endSession } from '@/core/user/sign-in'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { closeView, sendEvent } from '@/platform/views'
import { addCartLine, materialListOf } from '../../backend/cart/material-list'
import { addFavourite, recordGoodsVisit } from './detail'

const firm = { cusId: 102, identityType: '2', storeId: 30001, storeName: '晨光装饰' } as const

const textsOf = (list: HTMLElement[]) => list.map(element => element.textContent)

test('searched words are kept once, also for the next user of the phone', async () => {
  const { open, user, sent } = await startTestApp()
  await signInAs('member')
  // Closes the view first and lets Vue apply that, so that each call starts with a new view which
  // has to read the stored words again. The first call has nothing to close.
  const openSearch = async () => {
    closeView('searchGoods')
    await nextTick()
    const view = await open({ view: 'page/searchGoods' })
    const field = await view.findByPlaceholderText('请输入商品关键字')
    const search = async (text: string) => {
      // `type` adds to the text in the field, so the words of the last search must be cleared
      // first.
      await user.clear(field)
      await user.type(field, `${text}{Enter}`)
    }
    return { ...view, search }
  }
  const asked = () => sent('/app/goods/search').map(({ keywords }) => keywords)

  const first = await openSearch()
  expect(first.getByText('暂无搜索记录')).toBeTruthy()
  // Blank text gives a message and no request. As `asked()` is still empty afterwards, opening the
  // view doesn't search either.
  await first.search('  ')
  expect(toasts[0]?.text).toBe('请输入搜索内容！')
  expect(asked()).toEqual([])
  await first.search('内墙 腻子')
  await first.findByText('暂无商品')
  await first.search('腻子')
  await first.findAllByRole('article')
  await first.search('内墙 腻子')
  // The request has the words without the space, while the history keeps them as they were typed.
  expect(asked()).toEqual(['内墙腻子', '腻子', '内墙腻子'])

  // The history belongs to the phone and not to the user, so it must outlast the end of the
  // session.
  endSession()
  await signInAs('seller')
  const second = await openSearch()
  await user.click(second.getByRole('button', { name: '内墙 腻子' }))
  // The words were searched in the order A, B, A and then A again from the history. Each is kept
  // once, with the latest first, which gives A, B.
  expect(store.list('$searchCircleStorage')).toEqual(['内墙 腻子', '腻子'])
  // The event repeats the current search: three requests from the first user and one from the
  // tapped words make four, and this is the fifth.
  sendEvent('searchGoods', 'refreshscgd')
  await vi.waitFor(() => expect(asked()).toHaveLength(5))

  const third = await openSearch()
  await user.click(third.getByRole('button', { name: '清空搜索历史' }))
  expect(third.getByText('暂无搜索记录')).toBeTruthy()
  expect(store.list('$searchCircleStorage')).toEqual([])
  // Nothing has been searched in this third view, so the repeated request has empty words and not
  // those of the view before.
  sendEvent('searchGoods', 'refreshscgd')
  await vi.waitFor(() => expect(asked().at(-1)).toBe(''))
})

test('visited goods stand under their days, the latest first', async () => {
  // The clock is set before each group of visits, because the day of a visit decides the heading
  // it stands under.
  setNow('2026-03-04 09:00')
  const { open, sent } = await startTestApp()
  await signInAs('member')
  await recordGoodsVisit(1001)
  setNow('2026-03-05 09:00')
  for (const id of [1003, 2014, 1042]) await recordGoodsVisit(id)
  const own = await open({ view: 'page/history' })
  await own.findByText('2026-03-05')
  const headings = () => textsOf(own.getAllByRole('heading'))
  // The whole array is compared, so the order of days and goods counts and an additional heading
  // would fail. Three goods were visited on the later day, but only two are expected under it.
  expect(headings().map(text => text?.trim())).toEqual([
    '2026-03-05',
    expect.stringContaining('滚筒刷'),
    expect.stringContaining('竹炭'),
    '2026-03-04',
    expect.stringContaining('五合一'),
  ])

  await signInAs('seller')
  const customer = { cusId: 600, cusType: 6, cusName: '李业主' }
  // The view gets an id of its own, as the member's history was opened from the same page. The
  // customer comes from `extrasobj`: `cusId` 600 and `cusType` 6 become `userId` and
  // `identityType` in the request.
  const theirs = await open({ view: 'page/history', id: 'theirs', extrasobj: customer })
  await theirs.findByText('【李业主】的浏览记录')
  await theirs.findByText('已下架')
  expect(sent('/app/user/browseHistory/show').at(-1)).toEqual({ userId: '600', identityType: '6' })
})

test('staff who serve a firm see their own favourites with the quantities of the firm', async () => {
  const { open, sent, world } = await startTestApp()
  await signInAs('seller')
  // Added before a customer is stored, so the favourite is the seller's own.
  await addFavourite(1001)
  addCartLine(world, { userId: 100, identityType: 0 }, { goodsId: 1001, qty: 2 })
  // Two lines of the firm hold the same goods, with the ids 0 and 1. The field must show their
  // sum, 4 + 3 = 7, and not the 2 from the seller's own list.
  const savedLines = [4, 3].map((qty, id) => ({ id, goodsId: 1001, qty, section: 'goods' as const }))
  materialListOf(world, { userId: 102, identityType: 2 }).lines.push(...savedLines)
  store.set('customerInfo', firm)
  const list = await open({ view: 'page/personal/collect' })
  expect((await list.findByRole<HTMLInputElement>('spinbutton')).value).toBe('7')
  expect(sent('/app/user/collect/list')).toEqual([{ userId: '100', identityType: '0' }])
})

test('favourites are removed together; one that the server keeps stays in the list', async () => {
  const { open, user, world, sent } = await startTestApp()
  await signInAs('member')
  for (const id of [1001, 1003, 2014]) await addFavourite(id)
  const list = await open({ view: 'page/personal/collect' })
  const rows = () => list.queryAllByRole('article')
  await vi.waitFor(() => expect(rows()).toHaveLength(3))
  const remove = async () => {
    await user.click(list.getByRole('button', { name: '移除收藏' }))
    await user.click(await screen.findByRole('button', { name: '确认' }))
  }
  await user.click(list.getByText('编辑'))
  // `rows()` is read once, before the first tick, so the loop goes over the three rows that were
  // there at the start.
  for (const row of rows()) await user.click(within(row).getByRole('checkbox'))
  // This failing answer serves one request. The other two removals succeed, so one row of three is
  // left.
  world.answer('/app/user/collect/remove', { body: { code: -1, message: '稍后再试' } })
  await remove()
  await vi.waitFor(() => expect(rows()).toHaveLength(1))
  // Each favourite is removed with a request of its own, which is why one can fail without
  // stopping the others.
  expect(sent('/app/user/collect/remove')).toHaveLength(3)
  // The remaining row isn't ticked again: it must still be selected after the failure for this
  // second attempt to work.
  await remove()
  await list.findByText('暂无收藏商品')
  expect(list.queryByText('取消')).toBeNull()
})

test('the packages of the city lead to their goods, whose quantities are typed', async () => {
  const { open, user, sent } = await startTestApp()
  await signInAs('worker')
  const packages = await open({ view: 'page/gxb' })
  await user.click(await packages.findByText('瓷砖铺贴'))
  const goods = await inView('gxbList')
  const row = within((await goods.findAllByRole('article'))[0]!)
  expect(goods.getByText('瓷砖铺贴')).toBeTruthy()
  await user.click(row.getByRole('button', { name: '加入下料清单' }))
  const field = await row.findByRole('spinbutton')
  // The selection covers the first character, so the typed text replaces the quantity 1. Without
  // it, the digits would be added to the 1.
  await user.type(field, '12', { initialSelectionStart: 0, initialSelectionEnd: 1 })
  // Leaving the field is what sends the typed quantity.
  await user.tab()
  // `goodsList` is sent as JSON text, so the check looks for a piece of that text, in which the
  // quantity is a string.
  await vi.waitFor(() =>
    expect(sent('/app/materialList/edit/batch').at(-1)?.goodsList).toContain('"qty":"12"'),
  )

  const reports = await open({ view: 'page/workReport' })
  await user.click(await reports.findByText('签到'))
  await vi.waitFor(() => expect(sent('/app/process/processGoods/list').at(-1)?.processId).toBe('3'))
})
