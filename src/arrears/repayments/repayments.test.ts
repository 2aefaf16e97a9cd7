/*
 * Checks the screens that list repayments, and the detail of an order that is owed for. `start`
 * puts a fresh repayment of 12.50 on the server before a screen is opened, so each test knows an
 * order to look for. The tests then follow it through the tabs, another month, the older screens
 * and the order's detail.
 */
import { within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { formatMoment } from '@/core/texts/dates'
import { isShown } from '@/core/app/hidden'
import { findView } from '@/platform/views'
import { sellerOfOrder } from '../../../backend/arrears/accounts'
import type { Order } from '../../../backend/orders/order'
import { orders, recordRepayment } from '../../../backend/orders/orders'
import { debtOf } from '../../../backend/orders/owed'
import { inView, screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'

const path = '/app/seller/arrearsAudit'

/** Signs in, and repays a part of an order of a customer of `seller`. */
async function start(who: string) {
  const app = await startTestApp()
  await signInAs(who)
  const isHis = (one: Order) => sellerOfOrder(app.world, one)?.empId === 100
  // With more than 100 owed, the order can take the repayments of 12.50 and 33 and still be a
  // debt.
  const isOwed = (one: Order) => debtOf(one) > 100 && one.status === 'FINISHED' && !one.buysCoupons
  const order = orders(app.world).find(one => isHis(one) && isOwed(one))!
  recordRepayment(app.world, order, { payType: 'WECHAT', amount: 12.5, time: app.world.now().getTime() })
  return { ...app, order }
}

test('the head finds a repayment by its order, and under its customer manager; another month begins anew', async () => {
  const { open, user, order, sent } = await start('head')
  const view = await open({ view: 'page/guide/debtsRepaymentRecord', id: 'repayment' })
  const number = await view.findByText(order.orderNumber)
  expect(within(number.closest('article')!).getByText('¥12.50')).toBeTruthy()

  await user.click(view.getByText('导购明细'))
  await user.click(await view.findByText('林晓'))
  await user.click((await view.findAllByText('会员名称'))[0]!)
  await user.click(await view.findByText(order.orderNumber))
  await inView('myOrderDetail')
  // `isButton: 'no'` goes along when the order is opened from a repayment.
  expect(findView('myOrderDetail')!.extras).toEqual({ orderNo: order.orderNumber, isButton: 'no' })

  const month = formatMoment().slice(0, 7)
  // Only the year is replaced: 2024-03 would become 2019-03. In the picker it is therefore enough
  // to tap the year.
  const other = month.replace(/^\d+/, '2019')
  await user.click(view.getByText(month))
  await user.click(await screen.findByText('2019'))
  await user.click(screen.getByText('确认'))
  await view.findByText(`没有找到${other}还款记录！`)
  // The month is sent as a range of days that ends with 31, whichever month it is.
  expect(sent(`${path}/supervisor/repayment/list`).at(-1)).toMatchObject({
    startTime: `${other}-01`,
    endTime: `${other}-31`,
  })
})

test('a customer manager has nobody under him; the older screens show all that was ever repaid', async () => {
  const { open, order, world } = await start('seller')
  const view = await open({ view: 'page/guide/debtsRepaymentRecord', id: 'repayment' })
  // The tab 导购明细 is missing, because `memberAndSellerTabs` leaves it out for users who only sell.
  expect(view.getAllByRole('tab').map(({ textContent }) => textContent)).toEqual(['订单明细', '会员明细'])
  // Months count from 0 here, so this is 5 May 2019, outside the month that the newer screen
  // shows.
  recordRepayment(world, order, { payType: 'WECHAT', amount: 33, time: Date.UTC(2019, 4, 5) })
  const older = await open({ view: 'page/guide/repayment', id: 'older' })
  // The older screens write amounts without trailing zeros: ¥12.5, where the newer one has ¥12.50.
  await older.findByText('¥12.5')
  await older.findByText('¥33')
  expect(view.queryByText('¥33.00')).toBeNull()

  const info = (orderNo: string) =>
    open({ view: 'page/guide/repaymentInfo', id: orderNo, extrasobj: { orderNo } })
  expect(await (await info(order.orderNumber)).findByText(/^HK/)).toBeTruthy()
  // An order number without repayments leads to a text, not to an empty screen.
  expect(await (await info('XS0')).findByText('没有数据')).toBeTruthy()
})

test('what an order is owed for leads to its delivery and changes nothing, unless that is switched on', async () => {
  const { open, user, order } = await start('head')
  const extrasobj = { orderNo: order.orderNumber, sellerId: 100 }
  const openDetail = async (id?: string) => {
    const view = await open({ view: 'page/guide/debateOrderDetail', id, extrasobj })
    await view.findByText('商品信息')
    return view
  }
  const view = await openDetail()
  view.getByText('欠款订单详情')
  expect(view.queryByText('评价')).toBeNull()
  await user.click(view.getByText('查看物流'))
  // The delivery screen receives the same fields with which the detail was opened.
  expect(findView('myOrderWL')!.extras).toEqual(extrasobj)

  // The switch is set after the first detail was checked without it. The second detail gets an id
  // of its own, so it is opened as another view.
  isShown.debtOrderActions = true
  expect((await openDetail('other')).getAllByText('评价')).toBeTruthy()
})
