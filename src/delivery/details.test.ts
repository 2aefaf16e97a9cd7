/*
 * Drives the screens of a single job as a driver would use them: its details, refusal, pickup,
 * logistics and reported arrears. A hook starts the app and signs the driver in before each test,
 * and the shared `app` gives access to the simulated server. Small helpers pick a fitting record
 * from `app.world` and open its screen. The tests script failures with `world.answer`, and then
 * check the requests in `app.sent`, the open views and the alerts.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { canHandOver, isAwaitingPickup } from '../../backend/delivery/jobs'
import { markDelivered, orders, ordersOf } from '../../backend/orders/orders'
import { returns } from '../../backend/orders/returns'
import { inView, pressBack, readAlert, screen, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { turnBack } from '../../test/turn-back'
import { findView } from '@/platform/views'

const partner = { userId: 7180, identityType: 2 }
const refusal = '/app/returnOrder/refused/order'
const pickup = '/app/dispatching/pickUp/enter'
const news = '/app/delivery/update/status'

let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => {
  app = await startTestApp()
  await signInAs('driver')
})

/**
 * `orderType` is the tab from which the job comes. With 3 the same screen shows the shipment as
 * finished.
 */
const openShipment = (orderNumber: string, orderType = 0) =>
  app.open({ view: 'page/dispatching/deliveryInfo', extrasobj: { orderNumber, orderType } })

const openReturn = (orderNumber: string, orderType = 1) =>
  app.open({ view: 'page/dispatching/returnInfo', extrasobj: { orderNumber, orderType } })

/**
 * Throws at once if the world has no such order, so a test can't go on with a missing number.
 */
const shipped = () => orders(app.world).find(canHandOver)!.orderNumber
const waiting = () => {
  const isWaiting = ({ status, delivery }: ReturnType<typeof orders>[number]) =>
    status === 'PENDING_SHIPMENT' && delivery.deliveryType === 'HOUSE_DELIVERY'
  return orders(app.world).find(isWaiting)!.orderNumber
}
/**
 * A return is known by its `returnNumber`, yet the screen takes it as `orderNumber`, just as
 * `jobScreen` passes it.
 */
const returned = () => returns(app.world).find(isAwaitingPickup)!.returnNumber

// The columns after the name are how to open the screen, a text to wait for, the expected buttons,
// and whether news can be added. The finished rows open records that are still open with type 3,
// so the passed type alone must remove the buttons.
test.each([
  ['a shipment at the warehouse', () => openShipment(waiting()), '待取货', [], true],
  ['a shipment on its way', () => openShipment(shipped()), '商品列表', ['拒收', '确认收货'], true],
  ['a finished shipment', () => openShipment(shipped(), 3), /^订单编号/, [], false],
  ['a return', () => openReturn(returned()), '退货商品', ['确认取货'], false],
  ['a finished return', () => openReturn(returned(), 3), '退货商品', [], false],
])('what can be done with %s', async (_, open, text, buttons, takesNews) => {
  const detail = await open()
  await detail.findByText(text)
  // The result keeps the order of this array, so the rows above must name their buttons in the
  // same order.
  const offered = ['拒收', '确认收货', '确认取货'].filter(name => detail.queryByRole('button', { name }))
  expect(offered).toEqual(buttons)
  await app.user.click(detail.getByText('物流状态'))
  const trail = await inView('dispatchingWl')
  // Without this wait, the button could be absent merely because the trail hasn't loaded.
  await trail.findByText('订单编号')
  expect(Boolean(trail.queryByText('新增物流'))).toBe(takesNews)
})

test('the receipt knows what is to be collected, and from whom', async () => {
  // The order belongs to this partner because a `storeId` comes only with some customers'
  // shipments, and the receipt must receive it.
  const order = ordersOf(app.world, partner).find(canHandOver)!
  // The server may leave out the number of the shipment.
  app.world.rough = [{ path: '/app/dispatching/shipper/detail', field: 'content.orderNumber', as: 'missing' }]
  const detail = await openShipment(order.orderNumber)
  await app.user.click(await detail.findByText('确认收货'))
  const { orderNumber } = order
  expect(findView('receipt')?.extras).toEqual({ orderNumber, money: '0', storeId: '718' })
})

test('a refusal needs a reason, and is not said to have happened when the customer took the goods', async () => {
  const orderNumber = shipped()
  const detail = await openShipment(orderNumber)
  // Fails one request for the reasons. It is scripted before the tap because the form loads them
  // on opening; the retry then succeeds.
  app.world.answer('/app/denyOrder/denyReasons', { status: 504 })
  await app.user.click(await detail.findByText('拒收'))
  const form = await inView('refuse')
  await app.user.click(await form.findByText('重试'))
  await form.findByText('商品破损')
  await app.user.click(form.getByText('提交'))
  await screen.findByText('还未选择退货原因！！！')
  expect(app.sent(refusal)).toEqual([])

  await app.user.click(form.getByText('商品破损'))
  // The server clearly says no here, so the form must show its message and stay open for another
  // try.
  app.world.answer(refusal, { body: { code: -1, message: '系统繁忙' } })
  await app.user.click(form.getByText('提交'))
  await screen.findByText('系统繁忙')

  // The customer has paid by a code in the meantime, which confirms the receipt. The driver's request to refuse the
  // goods never reaches the server.
  markDelivered(orders(app.world).find(order => order.orderNumber === orderNumber)!)
  // Now the outcome is unknown, so the app looks the job up. It finds it among the finished ones
  // and joins the tab's name and the state: "已完成" and "已签收" give "已完成（已签收）".
  app.world.answer(refusal, { status: 504 })
  await app.user.click(form.getByText('提交'))
  expect(await readAlert()).toContain('已完成（已签收）')
  expect(screen.queryByText('拒收成功')).toBeNull()
  expect([findView('refuse'), findView('deliveryInfo')]).toEqual([undefined, undefined])
  const sent = { userId: '101', identityType: '1', orderNumber, reasonInfo: '商品破损', remarksInfo: '' }
  // Two requests: the one answered with code -1 and the one without an answer. The attempt without
  // a reason sent nothing.
  expect(app.sent(refusal)).toEqual([sent, sent])
})

test('a return is fetched by its own number, whatever number is shown, and only once it is known', async () => {
  const returnNumber = returned()
  // The server may leave out the number of the return.
  app.world.rough = [{ path: '/app/dispatching/pickUp/detail', field: 'content.returnNumber', as: 'missing' }]
  app.world.answer('/app/dispatching/pickUp/detail', { status: 504 })
  const detail = await openReturn(returnNumber)
  // Waiting for the retry button first shows that loading has failed, which gives the missing
  // pickup button in the next check its meaning.
  const retry = await detail.findByText('重试')
  expect(detail.queryByText('确认取货')).toBeNull()
  await app.user.click(retry)
  // The title shows the shipper's number, which starts with CK, while the request below must carry
  // the number with which the screen was opened.
  await detail.findByText(/^退货单号：CK/)
  await app.user.click(detail.getByText('确认取货'))
  await vi.waitFor(() => expect(findView('returnInfo')).toBeUndefined())
  expect(app.sent(pickup)).toEqual([{ userID: '101', identityType: '1', returnNumber }])
  expect(returns(app.world).some(one => one.returnNumber === returnNumber && isAwaitingPickup(one))).toBe(
    false,
  )
})

test('the driver adds to the logistics; without an answer he sees first what has become of it', async () => {
  const extrasobj = { orderNo: shipped(), isOver: 0 }
  const trail = await app.open({ view: 'page/dispatching/dispatchingWl', extrasobj })
  await app.user.click(await trail.findByText('新增物流'))
  await app.user.click(await trail.findByText('提交'))
  await screen.findByText('请输入物流信息')
  await app.user.type(trail.getByPlaceholderText(/^输入状态备注/), '明天再送(上午)')
  // Going back closes the form without sending, but the typed text must survive: it is submitted
  // below without being typed again.
  pressBack()
  expect(app.sent(news)).toEqual([])

  await app.user.click(trail.getByRole('button', { name: '新增物流' }))
  app.world.answer(news, { status: 504 })
  await app.user.click(await trail.findByText('提交'))
  expect(await readAlert()).toContain('可能已经成功')
  await vi.waitFor(() => expect(trail.queryByText('提交')).toBeNull())

  await app.user.click(trail.getByRole('button', { name: '新增物流' }))
  await app.user.click(await trail.findByText('提交'))
  await trail.findByText('明天再送上午', { selector: 'p' })
  // Both submissions carry the same text, so the draft also outlived the missing answer. The
  // parentheses are dropped: "明天再送(上午)" becomes "明天再送上午".
  expect(app.sent(news).map(({ description }) => description)).toEqual(['明天再送上午', '明天再送上午'])
  expect(await turnBack()).toBe(false)
})

test('of reported arrears the state dials the seller', async () => {
  const order = orders(app.world).find(({ shortfall }) => shortfall?.state === 'PENDING')!
  const { orderNumber, shortfall } = order
  // The arrears have an id of their own, passed as `orderNumberid`. The order number appears in
  // the title.
  const extrasobj = { orderNumber, orderNumberid: shortfall!.id, orderType: 2 }
  const detail = await app.open({ view: 'page/dispatching/dispatchingAudit', extrasobj })
  await detail.findByText(`出货单号：${orderNumber}`)
  // The state is a button only because the arrears name a seller's phone; otherwise
  // `reportedArrearsCard` shows plain text.
  await app.user.click(detail.getByRole('button', { name: '待审核' }))
  expect(await readAlert()).toContain('是否允许拨打电话')
  expect(await readAlert()).toBe('13900000100')
})
