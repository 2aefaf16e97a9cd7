/*
 * Checks the screen of one return as different accounts see it, against a simulated server whose
 * answers a test can replace. The screen tests sign in first, then prepare any special answer, and
 * open the screen last, as the account and the answer decide what it loads. The rows on how goods
 * come back are checked without a screen, by calling their function directly.
 */
import { expect, test, vi } from 'vitest'
import type { User } from '@/core/user'
import { findView } from '@/platform/views'
import { returnsOf } from '../../../backend/orders/returns'
import { ordersOf } from '../../../backend/orders/orders'
import { screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import type { OrderOrReturnExtras } from '../facts'
import { returnHandOverFacts, type ReturnDetail } from './return-detail'

const view = 'page/personal/myOrderRTdetail'

test('a customer follows his return, also when it is cancelled in the list', async () => {
  const { open, user, world, sent } = await startTestApp()
  await signInAs('member')
  const [waiting] = returnsOf(world, ordersOf(world, { userId: 600, identityType: 6 }))
  const { returnNumber } = waiting!
  const detail = await open({ view, extrasobj: { orderNo: returnNumber } })
  await detail.findByText('待取货')
  expect(sent('/app/returnOrder/detail')).toEqual([{ userId: '600', identityType: '6', returnNumber }])
  await user.click(detail.getByText('查看物流'))
  expect(findView('myOrderWL')?.extras).toEqual({ orderNo: returnNumber, type: 'tuihuo' })

  const list = await open({ view: 'page/personal/myOrderRTList' })
  // `findByRole` fails on several matches, so just one return in the list may be pending. The
  // detail screen stays open meanwhile and must show the new state without being opened again.
  await user.click(await list.findByRole('button', { name: '取消退货' }))
  await user.click(await screen.findByRole('button', { name: '确定' }))
  await detail.findByText('已取消')
})

/**
 * The values tell rules apart: 1234.567 must show as 1,234.56, where rounding would give 1,234.57.
 * As `retailPrice` and `vipPrice` differ, the screen reveals which one was taken.
 */
const record: ReturnDetail = {
  returnNumber: 'TH1',
  orderNo: 'XS1',
  receiver: '欧阳娜',
  receiverPhone: '13812345678',
  totalReturnPrice: 1234.567,
  retrunBillingList: [{ returnPayTypeDesc: '微信', returnMoney: '1234.567' }],
  goodsList: [{ goodsId: 1, retailPrice: 80, vipPrice: 100, qty: 2 }],
}
const home = { number: 'ZOD001' } as const

// `ascriptionSeller: false` hides only part of the phone number, another `manageId` also part of
// the name. The worker gets `vipPrice` in place of `retailPrice`: 2 × 100 = 200, against 2 × 80 =
// 160 for the foreman.
test.each<[string, string, Partial<ReturnDetail>, Partial<OrderOrReturnExtras>, string[], Partial<User>?]>([
  [
    'his own',
    'seller',
    {},
    { manageId: 100 },
    ['欧阳娜', '13812345678', '退款总额：', '¥1,234.56', '1,234.56元'],
  ],
  ["another seller's", 'seller', { ascriptionSeller: false }, {}, ['欧阳娜', '电话 138****5678']],
  ["another manager's", 'head', {}, { manageId: 9 }, ['**娜', '电话 138****5678']],
  ['one that costs him more', 'member', { totalReturnPrice: -12.5 }, {}, ['加收总额：', '¥12.50']],
  ['one that he pays for', 'foreman', {}, {}, ['¥80.00', '小计：¥160.00'], home],
  ['one of his firm', 'worker', {}, {}, ['¥100.00', '小计：¥200.00'], home],
])('a return that is %s tells %s', async (_, account, fields, extras, texts, user) => {
  const { open, world } = await startTestApp()
  await signInAs(account, user)
  world.answer('/app/returnOrder/detail', { body: { code: 0, content: { ...record, ...fields } } })
  const detail = await open({ view, extrasobj: { orderNo: 'TH1', ...extras } })
  await detail.findByText('退货单号')
  for (const text of texts) expect(detail.getByText(text)).toBeTruthy()
})

test.each<[string, object | undefined, string[]]>([
  ['for which a driver comes', { deliveryType: 'HOUSE_PICK' }, ['上门取货', '无']],
  ['to a store', { deliveryType: 'DELIVERY_STORE', returnStoreName: '高新店' }, ['送货至门店', '高新店']],
  [
    'to a store in another way',
    { deliveryType: 'LOCKER', returnStoreName: '高新店' },
    ['送货至门店', '高新店'],
  ],
  ['in a way that the app doesn’t know', { deliveryType: 'LOCKER' }, []],
])('a return %s', (_, returnDeliveryInfo, way) => {
  const shown = returnHandOverFacts({ ...record, returnDeliveryInfo } as ReturnDetail, { orderNo: 'TH1' })
  // Drops the person at the start and the description of the problem at the end. Without an
  // address the store's text ends in a space, hence `trim`.
  expect(shown.slice(1, -1).map(({ value }) => value.trim())).toEqual(way)
})

test('whoever only reads finds how an amount came about, and the rules for returns', async () => {
  const { open, user, world } = await startTestApp()
  await signInAs('member')
  const contractOrderDetailList = [{ totalTransactionPrice: -1200.5 }]
  const content = { ...record, contractOrderDetailList, sellerBillingDetailResponse: { totalPrice: 3600 } }
  world.answer('/app/returnOrder/detail', { body: { code: 0, content } })
  const detail = await open({ view, extrasobj: { orderNo: 'TH1', noButton: 1 } })
  await user.click(await detail.findByText('明细'))
  await screen.findByText('订单金额小计：3600')
  // The amount comes from the contract line, -1200.5 without its sign, not from
  // `totalReturnPrice`.
  expect(screen.getByText('⑦本次应退总金额').nextSibling?.textContent).toBe('1,200.50元')
  await user.click(screen.getByRole('button', { name: '确定' }))
  expect(detail.queryByText('查看物流')).toBeNull()
  await user.click(detail.getByText('退换货政策'))
  await vi.waitFor(() => expect(screen.getByText('退款注意事项：')).toBeTruthy())
})
