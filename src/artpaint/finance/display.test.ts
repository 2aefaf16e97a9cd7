/*
 * Drives the finance payment list and the payment detail in a test app, and checks some display
 * functions directly on hand-made records. The screen tests go through `openList`, which starts
 * the app, signs in and waits for the first rows; they then tap a row and look inside the detail
 * view that opens. Expected numbers are looked up in the same `world` that answers the app's
 * requests, so they follow the test data instead of being fixed here.
 */
import { expect, test, vi } from 'vitest'
import { findView } from '@/platform/views'
import { artOrders } from '../../../backend/artpaint/orders'
import { repairs } from '../../../backend/artpaint/repair-records'
import { inView, readAlert, startTestApp } from '../../../test/app'
import { registerEmptyScreens } from '../../../test/opener'
import { signInAs } from '../../../test/sign-in'
import { dealerBillRows, dueOrRefundAmount, pastPaymentKind } from './display'
import type { PastPayment, PaymentRecord } from './payment'

// The repair test taps through to this screen but only reads the extras it was opened with, so an
// empty screen is enough.
registerEmptyScreens('page/artPaint/artPaintRepairDetail')

/**
 * With `unpaidinfo` the list asks for type `a` instead of `b`, and `seesDealerPrices` no longer
 * depends on the user being the boss.
 */
const asFinance = { configArtInfo: { unpaidinfo: true } }

/**
 * The user must be signed in before the list opens, because its first request already contains the
 * user's fields. `asked` is a function, so each call reads the latest list request at that moment.
 */
async function openList(account: string, extrasobj: object) {
  const app = await startTestApp()
  await signInAs(account)
  const list = await app.open({ view: 'page/artPaint/artPaintManagerFinance', extrasobj })
  await list.findAllByText('待付款')
  const asked = () => app.sent('/app/artLacquer/unpaid/page/condition').at(-1)
  return { ...app, list, asked }
}

test('finance finds a payment by its number, calls the customer and opens what is to be paid back', async () => {
  const { user, list, asked, world } = await openList('finance', asFinance)
  expect(asked()).toMatchObject({ fwOrderUnpaidStatus: 'UNPAID', type: 'a', keywords: '', size: '6' })
  // The order must contain a refund of the whole order that was left to somebody. The test then
  // takes the order's last payment as that refund.
  const order = artOrders(world).find(({ payments }) =>
    payments.some(({ artPayment }) => artPayment?.leftTo && artPayment.kind === 'CANCEL_ORDER'),
  )!
  const { orderNumber } = order.payments.at(-1)!
  await user.click(list.getByLabelText('搜索'))
  // The number is typed with a space in front and another after its eighth character. The request
  // must contain it without either.
  await user.type(
    list.getByPlaceholderText('输入单号'),
    ` ${orderNumber.slice(0, 8)} ${orderNumber.slice(8)}{Enter}`,
  )
  // A card has this label only if its amount is negative.
  await list.findByText('应退金额')
  expect(asked()).toMatchObject({ keywords: orderNumber })

  await user.click(list.getAllByText('138****4001')[0]!)
  // The app first asks whether it may make calls.
  await readAlert()
  // The card shows the number masked, but the call must go to the full one.
  expect(await readAlert()).toBe('13800004001')
  // A tap on the phone number must not also count as a tap on the card, which would open the
  // detail.
  expect(findView('artPaintDetailFinance')).toBeUndefined()

  await user.click(list.getByText('待退款'))
  const detail = await inView('artPaintDetailFinance')
  expect(await detail.findByText('效果待退款订单详情')).toBeTruthy()
  // The amount appears twice: below the order and beside the button.
  expect(await detail.findAllByText('本次应退款金额')).toHaveLength(2)

  // The search doesn't apply to another tab.
  await user.click(list.getByText('已处理'))
  // Waiting for a paid row makes sure that the new tab has loaded before the latest request is
  // read.
  await list.findByText('已付款')
  expect(asked()).toMatchObject({ fwOrderUnpaidStatus: 'PAID', keywords: '' })
})

test('what a dealer pays is told to finance, and not to the customer manager', async () => {
  const titles = async (account: string, extras: object) => {
    const { user, list } = await openList(account, extras)
    await user.click(list.getAllByText('尾款单')[0]!)
    const detail = await inView('artPaintDetailFinance')
    // `queryAllByText` doesn't wait. Without this line the seller's empty result could merely mean
    // that the detail was still loading.
    await detail.findByText('收款明细')
    return detail.queryAllByText(/【经销】/).map(title => title.textContent)
  }
  // The boss opens the list without `unpaidinfo`, so he can see the dealer's parts only through
  // `isBoss`.
  expect(await titles('boss', {})).toEqual(['【经销】订单详情', '【经销】付款明细'])
  expect(await titles('seller', {})).toEqual([])
})

test('what is charged beside the paint is read line by line, each under its own name', async () => {
  const { user, list, world } = await openList('boss', {})
  // One order must have both a payment left to somebody and surcharges, or the detail would have
  // no surcharges to open.
  const { payments } = artOrders(world).find(order =>
    order.payments.some(({ artPayment }) => artPayment?.leftTo && order.surcharges.length),
  )!
  await user.click(list.getByText(payments.at(-1)!.orderNumber))
  const detail = await inView('artPaintDetailFinance')
  expect(await detail.findByText('(Morvane艺术漆)远程费')).toBeTruthy()
  await user.click(detail.getByText('附加费详情'))
  const surcharges = await inView('artPaintPolicy')
  expect(await surcharges.findByText(/远程费/)).toBeTruthy()
  expect(surcharges.getByText(/遮蔽费/)).toBeTruthy()
})

// The last column names the least amount that the server leaves empty: the dealer's for the boss,
// the customer's for finance.
test.each([
  ['boss', {}, 'jxMinPayMoney'],
  ['finance', asFinance, 'minPayMoney'],
])(
  '%s can read a payment without a least amount, and its day though the time came as text',
  async (name, extras, least) => {
    const { user, list, world } = await openList(name, extras)
    const path = '/app/artLacquer/getUnpaidInfoDetail'
    // This must be set before the tap, which loads the detail. A `createTime` that isn't a number
    // takes the other branch of `timeText`.
    world.rough = [
      { path, field: `content.fwOrderUnpaidInfo.${least}`, as: 'empty' },
      { path, field: 'content.maOrderDetail.createTime', as: 'other type' },
    ]
    await user.click(list.getAllByText('首款单')[0]!)
    const detail = await inView('artPaintDetailFinance')
    const day = (await detail.findByText('下单日期')).nextElementSibling
    // The "-" that stands for an unreadable time would not match.
    expect(day?.textContent).toMatch(/^\d{4}-\d\d-\d\d \d\d:/)
  },
)

test('a repair can be read and opened though its order cannot be loaded', async () => {
  const { user, list, world } = await openList('finance', asFinance)
  // Only the order fails to load. The repair's own lines come with the payment record, and a
  // missing picture leaves just `coverImageUri` undefined.
  world.answer('/app/artLacquer/getAppArtLacquerOrderDetailInfo', {
    body: { code: -1, message: '订单不存在' },
  })
  await user.click(list.getAllByText('修补单')[0]!)
  const detail = await inView('artPaintDetailFinance')
  // This has to be the repair of the first row tapped above; otherwise its number isn't found in
  // the detail.
  const repair = repairs(world).find(({ left }) => left.some(({ status }) => status === 'UNPAID'))!
  expect(await detail.findByText(/修补面积/)).toBeTruthy()
  await user.click(detail.getByText(repair.number))
  await vi.waitFor(() =>
    expect(findView('artPaintRepairDetail')?.extras).toMatchObject({
      status: 'detail',
      orderInfo: { repairOrderNo: repair.number },
    }),
  )
})

// A negative amount adds "-退款" only if there is a single name and it isn't "退款" already. So "-5"
// with "转账" gives "转账-退款", while -5 without any name stays "无".
test.each<[string, PastPayment]>([
  ['首款-微信', { fwPayType: 'FIRST_ORDER', payTypeDesc: '微信', orderMoney: 500 }],
  ['尾款-退款', { fwPayType: 'TAIL_ORDER', orderMoney: -1200 }],
  ['退款', { fwPayType: 'CANCEL_ORDER', orderMoney: -1200 }],
  ['转账-退款', { payTypeDesc: '转账', orderMoney: '-5' }],
  ['无', { orderMoney: -5 }],
])('a past payment is called %s', (text, payment) => expect(pastPaymentKind(payment)).toBe(text))

// The same payment is a receipt of 500 from the customer and a refund of 200 to the dealer, so the
// label depends on whose price is asked for.
test('a dealer pays his own price, and may get money back where his customer pays', () => {
  const record: PaymentRecord = {
    fwOrderUnpaidInfo: {
      orderNo: 'XS1',
      orderType: 'TAIL_ORDER',
      status: 'UNPAID',
      orderMoney: 500,
      jxMinPayMoney: -200,
    },
    orderBillingDetail: { jxTotalGoodsPrice: 10000, surcharge: 1200, jxPromotionDiscount: 500 },
  }
  const row = { orderNumber: 'XS1', orderType: 'TAIL_ORDER' } as const
  // The total is added up from the rows: 10000 + 1200 - 500 = 10700. `buchaMoney` is missing, so
  // it adds no row.
  expect(dealerBillRows(record).at(-1)).toMatchObject({ label: '订单应付金额', amount: 10700 })
  expect(dueOrRefundAmount(record, row, 'customer')).toMatchObject({ label: '本次应付款金额', amount: 500 })
  expect(dueOrRefundAmount(record, row, 'dealer')).toMatchObject({ label: '本次应退款金额', amount: -200 })
  // The status in the list row decides here, although the record itself still says `UNPAID`.
  expect(dueOrRefundAmount(record, { ...row, fwOrderUnpaidStatus: '已取消' }, 'customer')).toBeUndefined()
})
