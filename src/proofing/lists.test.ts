/*
 * Checks the lists in which users find orders, requests and sample boards. Each test signs in
 * through `startAs` and opens a list, either as a page or as a popup that answers with the user's
 * choice. The expectations then look at what is on the screen, at the last question sent to the
 * server, or at that answer. Many of them are retried with `vi.waitFor`, since the lists load
 * after they open.
 */
import { expect, test, vi } from 'vitest'
import { artOrders } from '../../backend/artpaint/orders'
import { proofings } from '../../backend/proofing/records'
import type { Proofing } from '../../backend/proofing/request'
import { readAlert, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import type { ArtOrderStatus } from '@/artpaint/order'
import { artRights, knownArtRights } from '@/core/server/feeds'
import { tellChange } from '@/core/server/changes'
import { findView } from '@/platform/views'

/**
 * The rights are loaded before the app is returned, because `askForOrder` passes on whatever
 * `knownArtRights` knows at that moment.
 */
async function startAs(account: string) {
  const app = await startTestApp()
  await signInAs(account)
  await artRights.load()
  return app
}

const askForOrder = (purpose: 'proofing' | 'repair') => ({
  view: 'page/proofing/proofingArtPaintOrderList',
  extrasobj: { parentTitle: '选择效果订单', configArtInfo: knownArtRights(), purpose },
})

test.each<[account: string, purpose: 'proofing' | 'repair', tabs: string]>([
  ['seller', 'proofing', '意向单 待派基检 基检中 收首款'],
  ['seller', 'repair', '意向单 收尾款 结案'],
  // The art centre doesn't handle intent orders.
  ['artcentre', 'repair', '收尾款 结案'],
  ['painter', 'repair', '基检中 施工中 全部'],
])('%s chooses an order for %s among %s', async (account, purpose, tabs) => {
  const app = await startAs(account)
  const { popup } = await app.ask(askForOrder(purpose))
  await vi.waitFor(() => {
    const titles = popup.getAllByRole('tab').map(tab => tab.textContent.trim())
    // Tabs can show a count in brackets, which is cut off: '结案(3)' is compared as '结案'.
    expect(titles.join(' ').replace(/\(\d+\)/g, '')).toBe(tabs)
  })
})

test.each<[purpose: 'proofing' | 'repair', status: ArtOrderStatus, tab: RegExp]>([
  ['proofing', 'DISTRIBUTION', /^待派基检/],
  ['repair', 'COMPLETED', /^收尾款/],
])('an order that has sample boards, chosen for %s', async (purpose, status, tab) => {
  const app = await startAs('seller')
  const order = artOrders(app.world).find(one => one.status === status && one.creator.userId === 100)!
  // A plate number on a single line is enough for the order to count as proofed.
  order.lines[0]!.samplePlate = 'YB1'
  const { popup, answer } = await app.ask(askForOrder(purpose))
  await app.user.click(await popup.findByText(tab))
  await app.user.click(await popup.findByText(order.payments[0]!.orderNumber))
  // For a repair, the choice is answered at once. For new sample boards the same choice is refused
  // with an alert and the popup stays open, so waiting for an answer there would be wrong.
  if (purpose === 'repair') return expect(await answer).toMatchObject({ fwOrderNo: order.number })
  expect(await readAlert()).toMatch('此效果单已打样')
  return expect(findView('proofingArtPaintOrderList')).toBeDefined()
})

/**
 * Returns the latest question, or undefined before the first one. The match then fails and
 * `vi.waitFor` tries again.
 */
const asked = (app: Awaited<ReturnType<typeof startAs>>) => app.sent('/app/fwProofing/page/condition').at(-1)

test.each([
  ['seller', { status: 'AUDIT_WAIT', type: '1' }],
  ['artcentre', { status: 'TO_BE_CONFIRMED', type: '2' }],
  ['painter', { status: 'AUDIT_WAIT', type: '3' }],
])('%s begins with the requests that wait for him: %o', async (account, question) => {
  const app = await startAs(account)
  await app.open({ view: 'page/proofing/proofing' })
  await vi.waitFor(() => expect(asked(app)).toMatchObject(question))
})

test('a search finds requests in every state, also after one has changed', async () => {
  const app = await startAs('seller')
  const view = await app.open({ view: 'page/proofing/proofing' })
  const isFound = (times: number) =>
    vi.waitFor(() => expect(view.queryAllByText('晨光装饰')).toHaveLength(times))
  // The backend has two requests of this shop. The first must be the unfinished one, or closing it
  // below wouldn't raise the count.
  const [waiting] = proofings(app.world).filter(({ base }) => base.customerStoreName === '晨光装饰')

  await app.user.click(view.getByRole('button', { name: '搜索' }))
  // The name is typed with a space that the shop's name doesn't have, and must be found
  // nevertheless.
  await app.user.type(view.getByRole('searchbox'), '晨光 装饰{Enter}')
  await vi.waitFor(() => expect(view.queryByText('王女士')).toBeNull())
  await isFound(1)
  await app.user.click(view.getByRole('tab', { name: '全部' }))
  await isFound(2)
  await app.user.click(view.getByRole('tab', { name: '已完成' }))
  await isFound(1)
  // The record changes behind the back of the open list. After `tellChange`, the list must load
  // again with the same search and tab, so the finished requests go from one to two.
  waiting!.base.status = 'CLOSED'
  tellChange('board')
  await isFound(2)
})

test('an effect takes one of the boards that were made of it, or any other', async () => {
  const app = await startAs('seller')
  const isMade = ({ base }: Proofing) => base.status === 'CLOSED' && base.salesConsultId === 100
  const made = proofings(app.world)
    .filter(isMade)
    .flatMap(({ boards }) => boards)
  // With `goodsInfo`, the popup begins with the boards of that effect only. The button '取消' lifts
  // this limit without closing the popup, so the count rises to that of `made`.
  const { popup, answer } = await app.ask({
    view: 'page/proofing/proofingList',
    extrasobj: { goodsInfo: { id: '1', companyFlag: 'SN', sku: 'SN1001' } },
  })
  const mural = made.find(({ sku }) => sku === 'SN1001')!
  await popup.findByText(`样板编号 ${mural.samplePlate}`)
  const shown = () => popup.getAllByText(/^样板编号 /).length
  expect(shown()).toBeLessThan(made.length)
  await app.user.click(popup.getByText('取消'))
  await vi.waitFor(() => expect(shown()).toBe(made.length))

  // The last board is picked from the full list, and the answer must carry its plate, request
  // number and colour.
  const { samplePlate, proofingNo, colorNumber } = made.at(-1)!
  await app.user.click(popup.getByText(`样板编号 ${samplePlate}`))
  expect(await answer).toMatchObject({ samplePlate, proofingNo, colorNumber })
})
