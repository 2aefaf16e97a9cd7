import { expect, test, vi } from 'vitest'
import { artOrders } from '../../backend/art-orders'
import { readAlert, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import type { ArtOrderStatus } from '@/artpaint/order'
import { artRights, knownArtRights } from '@/core/feeds'
import { findView } from '@/platform/views'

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
  // Takes no intent orders.
  ['artcentre', 'repair', '收尾款 结案'],
  ['painter', 'repair', '基检中 施工中 全部'],
])('%s chooses an order for %s among %s', async (account, purpose, tabs) => {
  const app = await startAs(account)
  const { popup } = await app.ask(askForOrder(purpose))
  await vi.waitFor(() => {
    const titles = popup.getAllByRole('tab').map(tab => tab.textContent.trim())
    expect(titles.join(' ').replace(/\(\d+\)/g, '')).toBe(tabs)
  })
})

test.each<[purpose: 'proofing' | 'repair', status: ArtOrderStatus, tab: RegExp]>([
  ['proofing', 'DISTRIBUTION', /^待派基检/],
  ['repair', 'COMPLETED', /^收尾款/],
])('an order that has sample boards, chosen for %s', async (purpose, status, tab) => {
  const app = await startAs('seller')
  const order = artOrders(app.world).find(one => one.status === status && one.creator.userId === 100)!
  order.lines[0]!.samplePlate = 'YB1'
  const { popup, answer } = await app.ask(askForOrder(purpose))
  await app.user.click(await popup.findByText(tab))
  await app.user.click(await popup.findByText(order.payments[0]!.orderNumber))
  if (purpose === 'repair') return expect(await answer).toMatchObject({ fwOrderNo: order.number })
  expect(await readAlert()).toMatch('此效果单已打样')
  return expect(findView('proofingArtPaintOrderList')).toBeDefined()
})
