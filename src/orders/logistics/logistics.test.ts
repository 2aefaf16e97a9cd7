/*
 * Opens the logistics screen in the whole app and checks its steps and photos, the warehouse
 * shown, and the user in whose name the server is asked.
 */
import { expect, test, vi } from 'vitest'
import { tellChange } from '@/core/server/changes'
import { ordersOf } from '../../../backend/orders/orders'
import { returnsOf } from '../../../backend/orders/returns'
import { startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import type { LogisticsExtras } from './logistics'

const view = 'page/personal/myOrderWL'
const path = '/app/delivery/detail'

/**
 * Without `content`, the simulated server answers from its own data for an order on its way. With
 * it, the answer for deliveries is replaced by exactly these fields.
 */
async function openLogistics(extras: Partial<LogisticsExtras> = {}, content?: object) {
  const app = await startTestApp()
  await signInAs('member')
  const order = ordersOf(app.world, { userId: 600, identityType: 6 }).find(
    ({ status }) => status === 'PENDING_RECEIVE',
  )!
  if (content) app.world.answer(path, { body: { code: 0, message: '', content } })
  const extrasobj = { orderNo: order.orderNumber, ...extras }
  return { ...app, order, screen: await app.open({ view, extrasobj }) }
}

test('a customer follows his order until it has come, and looks at the photos', async () => {
  const { screen, order, user } = await openLogistics()
  await screen.findByText('配送员已取货，正在配送途中')
  screen.getByText('赵师傅')
  expect(screen.getAllByAltText('照片')).toHaveLength(1)

  // The status changes on the server first; `tellChange` then makes the open screen load the new
  // step with its photo.
  order.status = 'FINISHED'
  tellChange('order', order.orderNumber)
  await screen.findByText('商品已送达')
  await user.click(screen.getAllByAltText('照片')[1]!)
  await vi.waitFor(() =>
    expect(document.querySelector('.van-image-preview__index')?.textContent).toBe('2 / 2'),
  )
})

// What counts is whether the field is there at all. An empty or null name gives way to the
// opener's '东区仓', but without the field the screen shows '暂无', even though the opener named a
// warehouse.
test.each([
  [{ warehouseName: '' }, '仓库：东区仓'],
  [{ warehouseName: null }, '仓库：东区仓'],
  [{ warehouseName: '武侯中心仓' }, '仓库：武侯中心仓'],
  [{}, '仓库：暂无'],
])('of %j and the warehouse that the opener knows, "%s" is shown', async (content, text) => {
  const { screen } = await openLogistics({ warehouseName: '东区仓' }, { deliveryName: '赵师傅', ...content })
  await screen.findByText(text)
})

test('a shipment is asked for in the name of the seller whose it is, a return in the user’s own', async () => {
  const { open, sent, order, world } = await openLogistics({ sellerId: 100 })
  const orderNo = returnsOf(world, ordersOf(world, { userId: 600, identityType: 6 }))[0]!.returnNumber
  // The `id` opens this screen beside that of the shipment.
  const screen = await open({ view, id: 'return', extrasobj: { orderNo, type: 'tuihuo', sellerId: 100 } })
  await screen.findByText('物流详情')
  await screen.findByText('退货申请已提交')
  // `sellerId` replaces just `userId`; the role stays that of the member. For a return it is
  // ignored, so 600 is sent.
  expect(sent(path)).toEqual([{ userId: '100', identityType: '6', orderNumber: order.orderNumber }])
  expect(sent('/app/delivery/return/detail')).toEqual([
    { userId: '600', identityType: '6', orderNumber: orderNo },
  ])
})
