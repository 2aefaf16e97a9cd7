/*
 * Checks what a franchise store sees of one order, first through the pure helpers for goods,
 * badges and short numbers, then through the whole page against a simulated server. The page tests
 * start an app, sign in, change the server's data or next answer where needed, and then open the
 * view, whose extras name the order. The last two tests share one setup with a list beside the
 * page, because they check what that list hears after a change of a design.
 */
import { expect, test, vi } from 'vitest'
import { requisitionDesigns } from '../../backend/artpaint/designs'
import { requisitions } from '../../backend/franchise/orders'
import { inView, pressBack, readAlert, startTestApp } from '../../test/app'
import { openEmptyScreen } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { allOpenViews } from '@/platform/views'
import { goodsBadges, goodsOfArtLines } from './goods'
import { shortFranchiseOrderNumber } from './order-facts'

const detail = 'page/myJMSOrder/myJMSOrderDetail'

// For "MV,SN", A passes by its goods type, C and D fail by their codes TL and QDR, and E passes
// because it has neither a known type nor a code: every string includes the empty one.
test.each([
  [undefined, 'ABCDE'],
  ['ALL', 'ABCDE'],
  ['MV,SN', 'ABE'],
  ['MV', 'AE'],
  ['QDR', 'DE'],
])('of the goods for %s are shown: %s', (companyFlags, shown) => {
  // B names one line by its type and another by its code. The type wins, so B is shown for "MV,SN"
  // but not for "QDR".
  const goods = [
    { sku: 'A', goodsType: 'Morvane艺术漆' },
    { sku: 'B', goodsType: 'Solenne', companyFlag: 'QDR' },
    { sku: 'C', goodsType: '乳胶漆', companyFlag: 'TL' },
    { sku: 'D', goodsType: '乳胶漆', companyFlag: 'QDR' },
    { sku: 'E', goodsType: '辅料' },
  ]
  expect(goodsOfArtLines(goods, companyFlags).map(({ sku }) => sku)).toEqual([...shown])
})

// The kind of a coupon is put before "产品券", and the joined text is the key for the colour. A grade
// without an entry still gets its badge.
test('coupons are told apart by their kind; what is not known has no colour', () => {
  expect(goodsBadges({ goodsGrade: '旗舰', goodsLineType: '产品券', couponType: '购买' })).toEqual([
    { text: '旗舰', colour: undefined },
    { text: '购买产品券', colour: '#003399' },
  ])
})

// Eight characters stay as they are. From nine on, the first three and last six are kept, so the
// nine-character number even grows to twelve.
test('an order names those that belong to it in short', () => {
  expect(['YHD00022', 'YHD000022', 'YHD20260000000000022'].map(shortFranchiseOrderNumber)).toEqual([
    'YHD00022',
    'YHD***000022',
    'YHD***000022',
  ])
})

test('a requisition leads to its shipment, that back to it, and the user returns step by step', async () => {
  const app = await startTestApp()
  await signInAs('franchise')
  const view = await app.open({ view: detail, extrasobj: { orderNo: 'YHD202600026', titleName: '要货单' } })
  await app.user.click(await view.findByText('CHD***002601'))
  const shipment = await inView('myJMSOrderDetail_sub_CHD20260002601')
  await shipment.findByText('待签收')
  // getByText throws if the text isn't there, so this line is a check without expect.
  shipment.getByText('商品已装车出库')
  await app.user.click(shipment.getByText('YHD***600026'))
  const again = await inView('myJMSOrderDetail_sub_YHD202600026')
  await again.findByText('出货中')

  const opened = () => allOpenViews().map(({ id }) => id)
  const steps = opened()
  expect(steps).toHaveLength(3)
  // The views must leave from the top, one for each press. Comparing with the start of the earlier
  // list also proves that the lower ones stayed open in their order.
  for (const count of [2, 1]) {
    void pressBack()
    await vi.waitFor(() => expect(opened()).toEqual(steps.slice(0, count)))
  }
})

test.each([
  ['要货单', '要货单详情', ['门店预存款支付', '付款凭证', '提交凭证']],
  ['货返单', '要货单详情', ['门店预存款支付']],
  ['赠品单', '要货单详情', []],
  ['要货单', '主材订单详情', []],
] as const)('of a %s the page "%s" shows payments: %o', async (orderType, title, shown) => {
  const app = await startTestApp()
  const orderNo = 'YHD202600022'
  // The type is changed on the server before the page opens, so the first answer already carries
  // it.
  requisitions(app.world).find(({ number }) => number === orderNo)!.orderType = orderType
  await signInAs('franchise')
  const companyFlags = title === '主材订单详情' ? 'MV' : ''
  const view = await app.open({ view: detail, extrasobj: { orderNo, titleName: '要货单', companyFlags } })
  await view.findByText(title)
  // The amounts must be there before the payments are looked up, as queryByText doesn't wait and
  // would find nothing on a page that is still loading.
  await view.findByText('商品金额')
  const payments = ['门店预存款支付', '付款凭证', '提交凭证']
  expect(payments.filter(text => view.queryByText(text))).toEqual(shown)
})

// Code 0 without content counts as a refusal just like -1. Neither answer has a message, so the
// text with the order number is made by the app.
test.each([0, -1])('an order that is not there (%i) can be asked for again', async code => {
  const app = await startTestApp()
  await signInAs('franchise')
  app.world.answer('/app/jms/order/get/sub/order/detail', { body: { code } })
  const orderNo = 'CHD20260002601'
  const view = await app.open({ view: detail, extrasobj: { orderNo, titleName: '出货单' } })
  await view.findByText(`没有找到订单【${orderNo}】相关的详情信息！`)
  await app.user.click(view.getByText('重试'))
  await view.findByText('待签收')
})

async function openDesign() {
  const app = await startTestApp()
  await signInAs('manager')
  const design = requisitionDesigns(app.world)[0]!
  const infoDic = { handleStatus: 'NOT_HANDLE', companyFlag: design.line }
  // The list opens before the page, so that it can hear of changes. What it heard adds up over a
  // test.
  const list = openEmptyScreen('artPaintOrderList', 'changed')
  const extrasobj = { orderNo: design.number, titleName: '要货单', companyFlags: design.line, infoDic }
  const view = await app.open({ view: detail, extrasobj })
  const tap = async (text: string) => app.user.click(await view.findByText(text))
  return { ...app, design, list, tap }
}

const path = '/app/effectDesignOrder/change/handleStatus'

test('a design that was refused stays open; one that is cancelled leaves, and its list follows', async () => {
  const { world, design, list, tap, sent } = await openDesign()
  // The empty message makes the app fall back to its own text, which is expected below.
  world.answer(path, { body: { code: -1, message: '' } })
  await tap('取消设计')
  expect(await readAlert()).toBe('您确定要取消此单的效果设计吗？')
  await vi.waitFor(() => expect(document.body.textContent).toContain('订单操作失败,请重试!'))
  // Another person may have cancelled the design, so the list is loaded again.
  expect(list.heard).toHaveLength(1)

  await tap('取消设计')
  await readAlert()
  await list.answered('myJMSOrderDetail')
  expect(design.designStatus).toBe('CANCEL')
  // The refused attempt was sent as well, so the last request is the one to look at.
  expect(sent(path).at(-1)).toMatchObject({ orderNo: design.number, companyFlag: design.line })
  expect(list.heard).toHaveLength(2)
})

// The first alert is the question before sending, the second tells that the outcome is unknown.
// The list has to load again, as only the server knows the state.
test('whether a design was sent, when no answer came, is told by the list', async () => {
  const { world, list, tap } = await openDesign()
  world.answer(path, { status: 504 })
  await tap('已寄送')
  await readAlert()
  expect(await readAlert()).toContain('操作可能已经成功')
  await list.answered('myJMSOrderDetail')
  expect(list.heard).toHaveLength(1)
})
