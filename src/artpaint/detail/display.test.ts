/*
 * Opens the detail view of an art paint order in a test app with a simulated backend, and checks
 * what different accounts see there and where its links lead. openAs starts the app, signs in and
 * opens the order. It returns the backend's own order object, which a test can alter and then
 * announce with tellChange, so that the view loads it again. Several checks look only at the
 * extras with which the next view was opened.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { isShown } from '@/core/app/hidden'
import { tellChange } from '@/core/server/changes'
import { findView, allOpenViews } from '@/platform/views'
import { artOrders } from '../../../backend/artpaint/orders'
import type { ArtOrder } from '../../../backend/artpaint/order'
import { inView, startTestApp } from '../../../test/app'
import { registerEmptyScreens } from '../../../test/opener'
import { signInAs } from '../../../test/sign-in'
import { loadArtOrder, orderRequestFields } from '../order'
import type { ArtOrderExtras } from './draft'

registerEmptyScreens('page/artPaint/artPaintDoRecord', 'page/artPaint/artPaintRepairDetail')

async function openAs(
  account: string,
  wanted: (order: ArtOrder) => unknown,
  { extras, opener }: { extras?: ArtOrderExtras; opener?: string } = {},
) {
  const app = await startTestApp()
  await signInAs(account)
  // Takes the first order that fits. If none does, reading its number on the next line throws, so
  // a test can't go on without its order.
  const order = artOrders(app.world).find(wanted)!
  const extrasobj = { artLacquerNo: order.number, ...extras }
  const detail = await app.open({ view: 'page/artPaint/artPaintDetail', extrasobj }, opener)
  // The tests depend on this wait for the loaded order, because many of them go on with getBy
  // queries, which don't wait.
  await detail.findByText(order.number)
  const section = (title: string) =>
    within(detail.getByText(title, { selector: 'h2' }).closest<HTMLElement>('.van-cell-group')!)
  return { ...app, order, detail, section }
}

test('the seller reads how an order was paid, and goes on to its payments, its repairs and the survey', async () => {
  const { user, order, detail, section } = await openAs('seller', ({ status }) => status === 'FINISHED')
  expect(detail.getByText('全屋')).toBeTruthy()
  expect(section('订单信息').getByText('结案')).toBeTruthy()
  const [deposit] = order.payments
  await user.click(section('付款明细').getByText('定金 微信'))
  expect(findView('myOrderDetail')?.extras).toEqual({ orderNo: deposit!.orderNumber, isButton: 'no' })

  await user.click(section('修补记录').getByText('新增修补'))
  expect(findView('artPaintRepairDetail')?.extras).toMatchObject({ status: 'add' })

  await user.click(detail.getByLabelText('菜单'))
  await user.click(await vi.waitFor(() => within(document.body).getByText('用户评价')))
  await inView('qdrShareView')
  expect(findView('qdrShareView')?.extras).toMatchObject({
    offer: 'deliveryRecord',
    shareUrl: `pages/satisfactionSurvey/satisfactionSurvey?number=${deposit!.orderNumber}`,
  })
})

test('a link to the records names the order, and who shares it with which sight of it', async () => {
  const { user, order, detail } = await openAs('seller', ({ status }) => status === 'NOT_CONSTRUCTION', {
    extras: { identityType: 6 },
  })
  await user.click(detail.getByRole('button', { name: '分享记录', expanded: false }))
  await user.click(detail.getByText(/分享/))
  // The first payment's number serves as orderNo, and identityType is the 6 that was handed in
  // above. The address is compared as a whole string, so the order of its parameters matters too.
  expect(findView('qdrShareView')?.extras).toMatchObject({
    offer: 'deliveryRecord',
    shareUrl:
      'pages/deliveryCenter/myEffectOrderShareDetail/myEffectOrderShareDetail' +
      `?artLacquerNo=${order.number}&orderNo=${order.payments[0]!.orderNumber}` +
      '&identityType=6&userId=100&userType=0&getOrderDetailParamDicType=1',
  })
})

test('a worker sees no money, and moves the days of his own line until it is finished', async () => {
  const isAtWork = ({ status, lines }: ArtOrder) => status === 'UNDER_CONSTRUCTION' && lines.length > 1
  const { user, order, detail, section } = await openAs('painter', isAtWork, {
    extras: { parentTitle: '我的工单' },
    opener: 'artPaintWorkSchedule',
  })
  expect(detail.queryByText('付款明细')).toBeNull()
  expect(detail.queryByText(/订单总价/)).toBeNull()
  // getByText throws if several elements match. The order has at least two lines, so this click
  // also shows that just one of them offers to move its days.
  await user.click(section('派工明细').getByText('变更施工日期'))
  expect(findView('artPaintDoRecord')?.extras).toMatchObject({
    dic: { companyFlag: 'MV', fwDispatchType: 'DISPATCHED_WORKER' },
    isEditType: 'isEditTime',
  })

  const dispatch = order.records.find(one => one.companyFlag === 'MV')!
  order.records.unshift({ ...dispatch, id: 1, fwDispatchType: 'CONSTRUCTION', deliveryResult: 'QUALIFIED' })
  tellChange('artOrder', order.number)
  await section('派工明细').findByText('Morvane艺术漆已完工')
  // Absence proves something only after the wait above, because the link was still there before
  // the finished report arrived.
  expect(section('派工明细').queryByText('变更施工日期')).toBeNull()

  await user.click(detail.getByText('查看班表'))
  expect(allOpenViews().map(({ id }) => id)).not.toContain('artPaintDetail')
})

test('an answer that comes late brings back nothing that has changed since', async () => {
  const { world, order, detail, sent } = await openAs('seller', ({ status }) => status === 'NOT_CONSTRUCTION')
  const path = '/app/artLacquer/getAppArtLacquerOrderDetailInfo'
  const load = () => loadArtOrder(orderRequestFields(order.number, {}))
  // load() runs before answer() is called, so the held body shows the order while it still awaits
  // its workers. With this extra request the path is asked three times: at opening, here, and
  // after tellChange. The third request is the one that hangs.
  const release = world.answer(path, { delay: Infinity, body: { code: 0, content: await load() } })
  tellChange('artOrder', order.number)
  await vi.waitFor(() => expect(sent(path)).toHaveLength(3))
  Object.assign(order, { status: 'CANCELED', canceledAt: order.placedAt })
  tellChange('artOrder', order.number)
  await detail.findByText('取消日期')
  release()
  // Another full request gives the released answer time to arrive. Without it, the check for
  // absence could pass before a wrong redraw.
  await load()
  expect(detail.queryByText('待派施工')).toBeNull()
})

test('materials from a warehouse are followed until they have come, those from a store are only listed', async () => {
  const { user, order, section, sent } = await openAs('seller', ({ requisitions }) => requisitions)
  const [awaited, stores] = order.requisitions!
  const materials = section('主材领用')
  expect(materials.getAllByText('物流详情')).toHaveLength(2)
  await user.click(materials.getByText(stores!.transNumber!))
  const ofStore = await inView('artPaintMainMaterialUserDetail')
  expect(await ofStore.findByText('出货门店')).toBeTruthy()
  expect(ofStore.queryByText('物流详情')).toBeNull()

  await user.click(materials.getByText(awaited!.transNumber!))
  const detail = await inView('artPaintMainMaterialUserDetail')
  expect(await detail.findByText('(商品3种，数量7.5)')).toBeTruthy()
  await user.click(detail.getByText('物流详情'))
  expect(await detail.findByText(/已接单/)).toBeTruthy()
  // The list must have exactly one entry, so opening the store's requisition before has asked for
  // no delivery.
  expect(sent('/app/delivery/detail')).toMatchObject([{ orderNumber: awaited!.transNumber }])
})

test.each<[string, ArtOrder['status'], boolean]>([
  ['painter', 'UNDER_CONSTRUCTION', true],
  ['painter', 'CANCELED', false],
  ['artcentre', 'UNDER_CONSTRUCTION', false],
  ['seller', 'UNDER_CONSTRUCTION', false],
])('once it is shown there, %s can clock in from an order that is %s: %s', async (account, status, may) => {
  isShown.siteClockIn = true
  const { detail, user } = await openAs(account, order => order.status === status)
  await user.click(await detail.findByLabelText('菜单'))
  // The menu has this entry in all four cases. Waiting for it ensures that the menu is open before
  // the entry that may be absent is counted.
  await within(document.body).findByText('打卡记录')
  expect(within(document.body).queryAllByText('拍照打卡')).toHaveLength(may ? 1 : 0)
})

test("a worker's way home leaves nothing of the order open, however he came to it", async () => {
  const { open, order, user } = await openAs('painter', ({ status }) => status === 'FINISHED')
  const extrasobj = { artLacquerNo: order.number }
  const view = 'page/artPaint/artPaintDetail'
  // The same order is opened a second time, under an id of its own and from another opener. The
  // way home must close both views, hence the empty list at the end.
  const detail = await open({ view, id: 'artPaintDetail-Work', extrasobj }, 'artPaintWorkSchedule')
  await user.click(await detail.findByLabelText('菜单'))
  await user.click(await within(document.body).findByText('回到首页'))
  await vi.waitFor(() => expect(allOpenViews().map(({ id }) => id)).toEqual([]))
})
