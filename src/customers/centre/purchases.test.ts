/*
 * Checks which purchases a customer's page asks for, and when: the figures of its periods, and the
 * goods of the period whose card was tapped last. Figures and goods come from the same path, so
 * `goodsAsked` picks out the requests for goods by their `queryType`. On the centre page, each
 * load of goods makes two requests, first for the customer's own and then for those of people he
 * referred. The numbers of requests in the tests therefore grow in pairs.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { paidOrdersOf } from '../../../backend/customers/purchases'
import { momentText } from '../../../backend/world'
import { startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { tellChange } from '@/core/server/changes'
import { formatMoment } from '@/core/texts/dates'
import { toasts } from '@/platform/dialogs'

const path = '/app/user/customer/sales'
const today = formatMoment()
/**
 * The current year ends today, not on its last day.
 */
const thisYear = { startTime: `${today.slice(0, 4)}-01-01`, endTime: today }
const allTime = { startTime: '', endTime: '' }

async function open(extrasobj: object, { account = 'seller', screen = 'customerHomeInfo' } = {}) {
  const app = await startTestApp()
  await signInAs(account)
  const page = await app.open({ view: `page/guide/${screen}`, extrasobj })
  // A function, so that each call also sees the requests sent since the last one.
  const goodsAsked = () => app.sent(path).filter(({ queryType }) => queryType)
  const tap = async (text: string | RegExp) => app.user.click(await page.findByText(text))
  return { ...app, page, goodsAsked, tap }
}

/** A customer who has referred another one to the store. */
const referrer = { cusid: 4001, cusType: '6' }

test('the goods are those of the card tapped last; what others bought comes behind, once', async () => {
  const { page, goodsAsked, tap, sent } = await open({ ...referrer, registerDate: '2019-05-06 10:20:30.0' })
  await page.findByText('2019-05-06 10:20:30')
  const [first] = await page.findAllByText('带客下单')
  // Climbs from one article to the list around it, to get the articles in their order on the page.
  const rows = [...first!.closest('article')!.parentElement!.parentElement!.querySelectorAll('article')]
  const isReferred = rows.map(row => within(row).queryByText('带客下单') !== null)
  // Sorting puts false before true. The list is unchanged only if all goods of others come behind
  // the customer's own.
  expect(isReferred).toEqual([...isReferred].sort())
  // Without this, a list with nothing but goods of others would pass.
  expect(isReferred[0]).toBe(false)
  const asked = { ...allTime, cusId: '4001', cusType: 'HY', queryType: 'home', pageType: 'GQ' }
  expect(goodsAsked()).toMatchObject([
    { ...asked, designerId: '' },
    { ...asked, designerId: '4001' },
  ])
  expect(goodsAsked()[0]).not.toHaveProperty('page')

  await tap('今年信息')
  await vi.waitFor(() => expect(goodsAsked()).toHaveLength(4))
  expect(goodsAsked()[3]).toMatchObject(thisYear)

  // Choosing another period loads its figures. Its goods are only loaded after a tap on its card.
  const before = sent(path).length
  await tap('全部')
  await tap('去年')
  await page.findByText('去年信息')
  expect(sent(path).slice(before)).toHaveLength(2)
  await tap('去年信息')
  // Two requests at the start, two for this year and two for last year.
  await vi.waitFor(() => expect(goodsAsked()).toHaveLength(6))
  expect(goodsAsked()[5]!.endTime).toMatch(/-12-31$/)

  // Another class of goods loads a fourth pair, whose last request has index 7.
  await tap('其他')
  await vi.waitFor(() => expect(goodsAsked()[7]).toMatchObject({ pageType: 'QT' }))
})

test('a seller bounds a period himself: it begins before it ends, and counts once he says so', async () => {
  const { page, goodsAsked, tap, user } = await open(referrer)
  const last = (await page.findByText(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/)).textContent
  await tap('全部')
  async function choose(label: string) {
    await user.click(await page.findByLabelText(label))
    await tap('确认')
  }
  await choose('结束日期')
  // The refused day leaves the picker open, so the test has to cancel it.
  expect(toasts.at(-1)?.text).toBe('结束日期不能小于开始日期哦，请重选！')
  await tap('取消')
  // The picker has to be gone before the next one opens, or 确认 could be found in the wrong one.
  await vi.waitFor(() => expect(page.queryByText('取消')).toBeNull())
  await choose('开始日期')
  await vi.waitFor(() => expect(page.queryByText('确认')).toBeNull())
  // Choosing a day loads nothing yet. The period takes effect with 确定.
  expect(goodsAsked()).toHaveLength(2)
  await tap('确定')
  await page.findByText('自定义信息')
  await vi.waitFor(() => expect(goodsAsked()[2]).toMatchObject({ startTime: today, endTime: today }))
  await vi.waitFor(() => expect(page.getAllByRole('button', { name: '更多' })).toHaveLength(2))
  // The time of the last purchase stays, although another period is shown.
  page.getByText(last)
})

test('goods of others that could not be loaded are missed, not the customer’s own', async () => {
  const { page, world, tap, goodsAsked } = await open(referrer)
  await page.findAllByText('带客下单')
  // The empty answer lets the request for the customer's own goods through; the 502 meets the
  // second one. This relies on the order of the pair.
  world.answer(path, {})
  world.answer(path, { status: 502 })
  await tap('全部信息')
  const retry = /带客下单的商品加载失败/
  await page.findByText(retry)
  expect(page.getAllByText(/合计数量/).length).toBeGreaterThan(0)
  expect(page.queryByText('带客下单')).toBeNull()
  await tap(retry)
  await page.findAllByText('带客下单')
  expect(page.queryByText(retry)).toBeNull()
  // The retry asks for both halves again: two at the start, two after the tap and two now.
  expect(goodsAsked()).toHaveLength(6)
})

test('an order renews the figures of both periods and the goods, each once', async () => {
  const { page, sent } = await open(referrer)
  await page.findAllByText('带客下单')
  // Both cards must have their figures, or `first` would miss requests that are still to come.
  await vi.waitFor(() => expect(page.getAllByRole('button', { name: '更多' })).toHaveLength(2))
  const first = sent(path)
  tellChange('order')
  await vi.waitFor(() => expect(sent(path)).toHaveLength(2 * first.length))
  const texts = (asked: object[]) => asked.map(fields => JSON.stringify(fields)).sort()
  // Requests of one load may go out in another order, so both lists are sorted before they are
  // compared.
  expect(texts(sent(path).slice(first.length))).toEqual(texts(first))
})

test('once the last order is cancelled, the one before is the last purchase', async () => {
  const { page, world } = await open(referrer)
  const last = () => page.getByText(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/).textContent
  const bought = paidOrdersOf(world, { cusId: 4001, type: '6' })
  // Newest first, so the second order is the one that must take over.
  const [newest, second] = bought.sort((one, other) => other.placedAt - one.placedAt)
  await vi.waitFor(() => expect(last()).toBe(momentText(newest!.placedAt)))
  // Changes the order in the backend itself. The page asks again after `tellChange`.
  newest!.status = 'CANCELED'
  tellChange('order')
  await vi.waitFor(() => expect(last()).toBe(momentText(second!.placedAt)))
})

test('the purchases of a colleague’s customer are asked for in his name', async () => {
  const cusInfo = { cusId: 4033, empId: 1501 }
  const { sent, page } = await open({ cusid: 4033, cusType: '6', cusInfo }, { account: 'norwell' })
  await page.findByText('没有更多了')
  // The set holds one number if figures and goods are all asked for in the same name.
  expect(new Set(sent(path).map(({ userId }) => userId))).toEqual(new Set(['1501']))
})

test('the goods of one period are his own; without any the days are named', async () => {
  const days = { dateType: '去年', startDate: '2019-01-01', endDate: '2019-12-31' }
  const { page, goodsAsked, tap } = await open({ ...referrer, ...days }, { screen: 'customerBuyInfo' })
  await page.findByText('没有找到2019-01-01 ~ 2019-12-31日期内，【Harlund漆、Harlund找平】商品购买信息！')
  expect(goodsAsked()).toHaveLength(1)
  // This page shows the customer's own goods alone: one request, and the field is left out, not
  // sent empty as on the centre page.
  expect(goodsAsked()[0]).not.toHaveProperty('designerId')
  await tap('其他')
  await page.findByText(/日期内，【其他】/)
})
