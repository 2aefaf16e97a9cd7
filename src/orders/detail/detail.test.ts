/*
 * Runs the order detail screen in a test app and checks its texts, its buttons and the requests it
 * sends. Tests sign in through `start`, then either pick an order from the test backend with
 * `find` or dictate the whole answer with `openRecord`. Orders from `find` are the backend's own
 * objects, so a test changes them directly and calls `tellChange` to make an open screen catch up.
 * Answers set with `world.answer` have to be in place before the request they are meant for.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { tellChange } from '@/core/server/changes'
import { identityType, userId, type User } from '@/core/user'
import { findView, allOpenViews } from '@/platform/views'
import { orders } from '../../../backend/orders/orders'
import type { Order } from '../../../backend/orders/order'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { registerEmptyScreens } from '../../../test/opener'
import { signInAs } from '../../../test/sign-in'
import type { OrderDetail, OrderDetailExtras } from './order-detail'

/**
 * The `!` in `find` only silences the type checker: if no order matches, the test gets undefined
 * and fails at its first use.
 */
async function start(account: string, user?: Partial<User>) {
  const app = await startTestApp()
  await signInAs(account, user)
  const find = (wanted: (order: Order) => unknown) => orders(app.world).find(wanted)!
  async function openDetail(
    order: Pick<Order, 'orderNumber'>,
    extras: Partial<OrderDetailExtras> = {},
    opener?: string,
  ) {
    const extrasobj = { orderNo: order.orderNumber, ...extras }
    const detail = await app.open({ view: 'page/personal/myOrderDetail', extrasobj }, opener)
    // `orderNumberFacts` includes this label for each order, so waiting for it means that the
    // order has loaded. Callers can then use `getByText` at once.
    await detail.findByText('门店单号')
    return detail
  }
  /** Opens an order with the given content, where the stand-in has no such order. */
  function openRecord(content: Partial<OrderDetail>, extras?: Partial<OrderDetailExtras>, opener?: string) {
    // The answer must be set before the screen opens and asks for it. The order number passed
    // below only fills the request and the `orderNo` of the result.
    app.world.answer('/app/order/detail', { body: { code: 0, content } })
    return openDetail({ orderNumber: 'XS2026000001' }, extras, opener)
  }
  return { ...app, find, openDetail, openRecord }
}

/**
 * The result follows the order of this list, not that of the screen, so expected arrays must be
 * written in the same order. `queryByRole` throws if two buttons share a name, so '评价', which can
 * occur several times, is left out.
 */
const barOf = (detail: Awaited<ReturnType<typeof inView>>) =>
  ['确认收货', '去支付', '取消订单', '退货', '再来一单', '查看物流'].filter(name =>
    detail.queryByRole('button', { name }),
  )

test('an order and the one that adds to it lead to each other, and follow each other', async () => {
  const { find, openDetail, user, sent } = await start('member')
  const addition = find(({ priRepmentOrdNo }) => priRepmentOrdNo)
  const original = find(({ orderNumber }) => orderNumber === addition.priRepmentOrdNo)
  const detail = await openDetail(original)
  // Amounts can occur elsewhere on the screen, so the search is limited to the cell group around
  // this heading.
  const bill = within(detail.getByText('订单详情', { selector: 'h2' }).closest('.van-cell-group')!)
  expect(bill.getByText('940.00元')).toBeTruthy()
  expect(bill.getByText('970.00元')).toBeTruthy()
  expect(detail.getByText(new RegExp(`${original.delivery.detailedAddress}$`))).toBeTruthy()
  await user.click(detail.getByText(addition.orderNumber))
  // `openBeside` builds the id from the kind of link and the last six characters of the number:
  // XS2026000001 would end in 000001. The way back opens a further view with the other prefix, so
  // the first detail stays open beneath.
  const other = await inView(`myOrderDetail-repmentOrd${addition.orderNumber.slice(-6)}`)
  await user.click(await other.findByText(original.orderNumber))
  await inView(`myOrderDetail-priRepmentOr${original.orderNumber.slice(-6)}`)

  // Changing the object alone tells the screen nothing. After `tellChange`, the first detail must
  // show the new status although other views were opened after it.
  addition.status = 'CLOSED'
  tellChange('order', addition.orderNumber)
  expect(await detail.findByText(/已结案/)).toBeTruthy()
  // Without `lookCusid`, `orderOwnerId` falls back to the signed-in user, here 600.
  expect(sent('/app/order/detail')[0]).toEqual({
    userID: '600',
    identityType: '6',
    orderNumber: original.orderNumber,
  })
})

const isUnpaid = (order: Order) => order.status === 'UNPAID'
const isMembers = ({ creator }: Order) => creator.userId === 600
const isDone = (order: Order) => isMembers(order) && order.status === 'FINISHED'
const isPaidFor = (order: Order) => isUnpaid(order) && order.payer
const isPaidDeposit = ({ artPayment, status }: Order) =>
  artPayment?.kind === 'DEPOSIT_ORDER' && status === 'FINISHED'
const operations = { postType: 'FUNCTIONAL_POSITION', positionType: 'YYZG' } as const

// Columns: title, account, which order to take, extras, expected buttons, and changes to the user.
// The expected buttons are in the order of `barOf`, with '评价' last.
test.each<[string, string, (order: Order) => unknown, Partial<OrderDetailExtras>, string[], Partial<User>?]>([
  ['his finished order', 'member', isDone, {}, ['退货', '再来一单', '查看物流', '评价']],
  ['one that he only reads', 'member', isDone, { isButton: 'no' }, []],
  ["a customer's, which he follows", 'seller', isDone, { noButton: 1, lookCusid: 600 }, ['查看物流']],
  ["a customer's own order", 'seller', isPaidFor, { lookCusid: 600 }, ['再来一单']],
  ['one that he pays', 'seller', isPaidFor, { zhuangshi: 'dai' }, ['去支付', '取消订单', '再来一单']],
  ['building-project goods', 'seller', order => order.contractNumber, {}, ['取消订单', '查看物流']],
  ['a paid deposit for art paint', 'seller', isPaidDeposit, {}, []],
  ['any order, as operations do', 'seller', isDone, {}, [], operations],
])('%s, seen by %s', async (_, account, wanted, extras, expected, user) => {
  const { find, openDetail } = await start(account, user)
  const detail = await openDetail(find(wanted), extras)
  // Only the presence of a review button matters, so several count as one.
  const reviews = detail.queryAllByRole('button', { name: '评价' }).slice(0, 1)
  expect([...barOf(detail), ...reviews.map(({ textContent }) => textContent)]).toEqual(expected)
})

test.each(['seller', 'head'])(
  '%s pays a deposit for art paint that was left for later, not one left to finance',
  async account => {
    const { find, openDetail, user } = await start(account)
    const order = find(isPaidDeposit)
    const creator = { userId: Number(userId()), identityType: Number(identityType()) }
    // Turns a finished deposit into an unpaid one that the signed-in account created. The ids come
    // from the current user, so this has to follow `start`.
    Object.assign(order, {
      creator,
      status: 'UNPAID',
      placedAt: Date.now(),
      amountPayable: 300,
      payments: [],
    })
    // While the payment is left to finance, the order can be cancelled but not paid. Clearing the
    // field below brings the pay button back.
    order.artPayment!.leftTo = 'FINANCE'
    const detail = await openDetail(order)
    expect(barOf(detail)).toEqual(['取消订单'])

    order.artPayment!.leftTo = undefined
    tellChange('order', order.orderNumber)
    await user.click(await detail.findByRole('button', { name: '去支付' }))
    await user.click(await screen.findByText('微信'))
    await user.click(await screen.findByText('支付成功'))
    // Payment changes the same object that `find` returned, so its status can be polled here.
    await vi.waitFor(() => expect(order.status).toBe('FINISHED'))
  },
)

test('what a customer has written about goods stays until it has arrived', async () => {
  const { find, openDetail, user, world, sent } = await start('member')
  const detail = await openDetail(find(isDone))
  await user.click(detail.getAllByRole('button', { name: '评价' })[0]!)
  await user.type(await screen.findByPlaceholderText(/^请您输入评价/), '遮盖力很好')
  const path = '/app/order/evaluation/goods/submit'
  // This failure is meant for the first submission only; the second is expected to succeed without
  // another answer being set.
  world.answer(path, { status: 504 })
  await user.click(screen.getByRole('button', { name: '确定' }))
  expect(await readAlert()).toMatch('操作可能已经成功')
  await user.click(screen.getByRole('button', { name: '确定' }))
  await screen.findByText('评价成功！')
  // Index 1 is the second request. Nothing was typed in between, so the text must have survived
  // the failure.
  expect(sent(path)[1]).toMatchObject({ evaluationContent: '遮盖力很好' })
})

test('the detail that a contract opens names its numbers, tells its prices, and takes no payment', async () => {
  const { find, open, user } = await start('seller')
  const order = find(({ contractNumber }) => contractNumber)
  // An unpaid order could otherwise offer payment, which gives the missing pay button below its
  // meaning.
  order.status = 'UNPAID'
  const extrasobj = { orderNo: order.orderNumber, contractNumber: 'GC7', caseNumber: 'BA7' }
  const detail = await open({ view: 'page/contractmanager/contractOrderDetail', extrasobj })
  await detail.findByText('GC7')
  expect(detail.getByText('BA7')).toBeTruthy()
  expect(detail.getByText('工程合同')).toBeTruthy()
  expect(barOf(detail)).toEqual(['取消订单'])
  await user.click(detail.getAllByRole('button', { name: '明细' }).at(-1)!)
  expect(await screen.findByText('⑦本次提货总金额')).toBeTruthy()
})

/**
 * `deliveryFacts` names the store to a seller only if a project manager created the order. The
 * identity type 2 is there for that, and the masked store name below depends on it.
 */
const people: Partial<OrderDetail> = {
  customer: { customerId: 7, customerName: '欧阳娜', customerPhone: '13812345678' },
  receiver: '王五',
  receiverPhone: '13912345678',
  storeName: '晨光装饰',
  creatorOrderIdentityType: 2,
}

// A foreign `manageId` hides names and phones, while `ascriptionSeller: false` hides phones only.
// Names of more than two characters become two asterisks and the last character, so 欧阳娜 gives **娜;
// 王五 has two and gives *五. The store keeps its last two characters.
test.each<[string, Partial<OrderDetail>, Partial<OrderDetailExtras>, string[]]>([
  [
    'his own',
    { ascriptionSeller: true },
    { manageId: 100 },
    ['欧阳娜', '13812345678', '王五', '13912345678'],
  ],
  ["another seller's", { ascriptionSeller: false }, {}, ['欧阳娜', '电话 138****5678', '电话 139****5678']],
  [
    "another manager's",
    {},
    { manageId: 9 },
    ['**娜', '*五', '**装饰', '电话 138****5678', '电话 139****5678'],
  ],
])('a seller sees of the people of an order that is %s', async (_, fields, extras, texts) => {
  const { openRecord } = await start('seller')
  const detail = await openRecord({ ...people, ...fields }, extras)
  for (const text of texts) expect(detail.getByText(text)).toBeTruthy()
})

test('the goods of an art-paint order add up with the designs that were made for the customer', async () => {
  const { openRecord, user } = await start('seller')
  // The design line costs 2 × 150 = 300. `explainArtPaint` adds it to the order's 4000, which
  // gives the 4300 expected in the popup, and passes its quantity on as 2.00.
  const detail = await openRecord({
    artLacquerNo: 'FW1',
    goodsList: [
      { goodsId: 1, sku: 'SN1001', retailPrice: 200, decimalsQty: 20 },
      { goodsId: 2, sku: 'SNXG-DZF', retailPrice: 150, qty: 2 },
    ],
    totalPrice: 4000,
    trialTotalInfoMap: { SN: { materialQty: 20, totalMoney: 4000 } },
    sellerBillingDetailResponse: { totalPrice: 4300 },
  })
  await user.click(await detail.findByText('明细'))
  const sums = await inView('artPaintOrderTrialInfo')
  for (const text of [/商品总额：4,300.00/, /定制数量：2.00/, /合计金额：4,300.00/])
    expect(await sums.findByText(text)).toBeTruthy()
})

test('an art-paint order without a bill shows what is known, and leads to its work', async () => {
  // Tapping the service number opens this view, so it has to be registered before the test gets
  // there.
  registerEmptyScreens('page/artPaint/artPaintDetail')
  const { openRecord, user, world } = await start('seller')
  // Both keys end in the company flag of the goods line below, one after an underscore and one
  // after a hyphen.
  const rights = { dispatch_MV: true, 'isChangePrice-MV': 1 }
  world.answer('/app/artLacquer/getFwPayProportionConfigure', { body: { code: 0, content: rights } })
  const detail = await openRecord(
    {
      artLacquerNo: 'FW1',
      fwPayType: 'DEPOSIT_ORDER',
      decoration: '批刮,国补',
      deliveryTime: '期望基检日期2026-03-01,期望施工日期2026-04-01',
      goodsList: [{ goodsId: 1, companyFlag: 'MV', retailPrice: 38, decimalsQty: 12.5, addProcedure: 5 }],
    },
    { cusName: '李业主' },
    'debateQuery',
  )
  // `fwPayType` turns the delivery method into 现场施工. The decoration is split, so 批刮 stands without
  // 国补, and each date is cut from `deliveryTime` without its label.
  for (const text of ['欠款订单详情', '现场施工', '批刮', '国补', '2026-03-01', '2026-04-01', '×12.5'])
    expect(detail.getByText(text)).toBeTruthy()
  expect(await detail.findByText('加工序 5元/平米')).toBeTruthy()
  await user.click(detail.getByText('FW1'))
  await vi.waitFor(() => expect(allOpenViews().at(-1)!.id).toBe('artPaintDetail'))
  expect(findView('artPaintDetail')!.extras).toMatchObject({ artLacquerNo: 'FW1' })
})
