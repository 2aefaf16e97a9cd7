/*
 * Checks cash coupons in two ways: the rules for freight coupons are called directly with plain
 * numbers, and the rest runs through the order screen against a test server. In the screen a tap
 * on a coupon asks the server for the discount, and the total changes only when the answer fits
 * the present delivery. Many tests hold an answer back and change the order meanwhile, to show
 * that an outdated count neither stays nor chooses a coupon. The goods cost 536 for a member, and
 * delivery to the first address adds 30, so 566 is the total without coupons.
 */
import { expect, test, vi } from 'vitest'
import { unusedCoupons, setCouponsUsed } from '../../backend/loyalty/coupons'
import { cancelOrder, orders } from '../../backend/orders/orders'
import { inView, readAlert, screen } from '../../test/app'
import { openOrder } from '../../test/order'
import { findInOutbox } from '../../test/sign-in'
import { questions } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { findView } from '@/platform/views'
import { actualCouponDiscount, freightCouponProblem, stillUsableCoupons } from './coupons'
import type { CashCoupon } from './order-draft'

/**
 * Uses the value as the id too, so a failed comparison shows at once which coupon is meant.
 */
const freight = (denomination: number) => ({ id: denomination, type: 'FREIGHT', denomination })
/**
 * Has no type, so it does not count as a freight coupon, and its 100 must not enter their sum.
 */
const cash: CashCoupon = { id: 1, denomination: 100 }

test.each<[number, CashCoupon[], CashCoupon, string]>([
  [0, [], freight(5), '运费为0时'],
  [0, [], cash, ''],
  [10, [freight(5)], freight(3), ''],
  [10, [freight(5)], freight(10), '直接选择10元运费券吧！'],
  [10, [freight(5), cash], freight(9), ''],
  [10, [freight(5), freight(6)], freight(3), '运费已抵扣完了'],
  [10, [cash], freight(30), ''],
])('freight of %d yuan, %j chosen, and now %j: "%s"', (yuan, others, coupon, problem) => {
  const text = freightCouponProblem(coupon, others, yuan)
  expect(text).toContain(problem)
  // Every text contains the empty one, so the line above proves nothing for the rows without a
  // problem. This line does.
  expect(text === '').toBe(problem === '')
})

test('freight coupons that another freight leaves without use are given up', () => {
  // The order of choice matters. With a freight of 15 the first coupon covers everything, so the
  // one of 20 goes. With 30 the 15 leave a rest, and 20 alone would not cover the freight, so both
  // stay.
  const chosen = [freight(15), cash, freight(20)]
  expect(stillUsableCoupons(30, chosen)).toEqual(chosen)
  expect(stillUsableCoupons(15, chosen)).toEqual([freight(15), cash])
  expect(stillUsableCoupons(0, chosen)).toEqual([cash])
})

test.each([
  [10, 8, 8],
  [40, 12, 40],
  ['0', 8, 0],
])(
  'counted as %s yuan with freight coupons for 10: a freight of %d makes it %d',
  (counted, yuan, discount) => {
    // The freight coupons are worth 4 + 6 = 10. With a freight of 8, 2 of them are unused, and 10
    // - 2 = 8 remain. With a freight of 12 nothing is unused, so 40 stays 40. The result never
    // falls below 0.
    expect(actualCouponDiscount(counted, [freight(4), freight(6), cash], yuan)).toBe(discount)
  },
)

const path = '/app/order/reEnter/ccp'

async function openCoupons(how?: Parameters<typeof openOrder>[0]) {
  const app = await openOrder(how)
  const { order, user } = app
  const tap = async (text: string | RegExp) => user.click(await order.findByText(text))
  await tap('优惠券')
  // Cuts off the conditions of use, so that a test compares titles alone.
  const chosen = () =>
    order
      .queryAllByRole('checkbox', { checked: true })
      .map(coupon => coupon.textContent!.replace(/使用条件.*/, '').trim())
  // Taps the address shown now, or the prompt for one, and then picks the next address in the view
  // that opens.
  const deliverTo = async (now: string | RegExp, next: RegExp) => {
    await tap(now)
    await user.click(await (await inView('address')).findByText(next))
  }
  return { ...app, tap, chosen, deliverTo }
}

test('a member uses his coupons, those for the freight once there is any', async () => {
  const { order, tap, sent, chosen } = await openCoupons()
  await tap('满500元减50元')
  await screen.findByText('该优惠券还没到使用时间，暂不可用哦！')
  await tap('运费抵扣券')
  expect(await readAlert()).toMatch('运费为0时')

  await tap('物流发货')
  await order.findByText('¥566.00')
  // Taps the second coupon before the server has answered.
  await Promise.all([tap('运费抵扣券'), tap('满200元减20元')])
  await order.findByText('¥531.00')
  // The last request has to name both coupons, although the second was tapped while the first was
  // still being counted. The total of 536 leaves out the freight, which has its own field. The
  // coupons take off 15 and 20, so 566 becomes 531.
  expect(sent(path).at(-1)).toMatchObject({
    totalOrderAmount: 536,
    quenCoin: { id: '600', quantity: 36, rebate: 3.6 },
    freight: 30,
    couponsList: [
      { id: 7002, qty: 1 },
      { id: 7001, qty: 1 },
    ],
    goodsList: [{ id: 1001, qty: 2 }],
    countyName: '武侯区',
  })

  await tap('运费抵扣券')
  await order.findByText('¥546.00')
  expect(chosen()).toEqual([expect.stringContaining('满200元减20元')])
})

test('what the server refuses or leaves unanswered is not chosen; what it accepts makes amounts be typed anew', async () => {
  const { order, user, tap, world, chosen } = await openCoupons()
  const balance = await order.findByPlaceholderText('请输入使用金额')
  await user.type(balance, '100')
  const refusal = { body: { code: -1, message: '优惠券不能同时使用！', content: null } }
  // The three answers are a refusal, a failed request and an answer that names no discount. The
  // last one must not pass as a discount of 0. The typed amount stays, because the total has not
  // changed.
  for (const [answer, text] of [
    [refusal, '优惠券不能同时使用！'],
    [{ status: 500 }, /网络链接异常/],
    [{ body: { code: 0, content: { quencoin: { rebate: 3.6 } } } }, '操作失败，请重试！'],
  ] as const) {
    world.answer(path, answer)
    await tap('满200元减20元')
    await screen.findByText(text)
    await vi.waitFor(() => expect(chosen()).toEqual([]))
  }
  expect(balance).toHaveProperty('value', '100')

  // Now the total does change, so the amount that was typed for the old total is cleared, and the
  // user is told.
  await tap('满200元减20元')
  expect(await readAlert()).toBe('请重新填写：预存款 金额吧！')
  expect(balance).toHaveProperty('value', '')
  await order.findByText('已选1张，抵扣¥20.00')
})

test('another way of delivery tells what has to be entered anew, if anything', async () => {
  const { order, user, tap } = await openCoupons()
  await tap('满200元减20元')
  await order.findByText('已选1张，抵扣¥20.00')
  await user.type(await order.findByPlaceholderText('请输入使用金额'), '100')
  await tap('物流发货')
  expect(await readAlert()).toBe('请重新选择优惠券！\n请重新填写：预存款 金额吧！')
  // Coupons and amounts were given up by the change before, so this change has nothing to report.
  await tap('送货上门')
  await order.findAllByText('¥536.00')
  expect(questions).toEqual([])
})

test('a discount counted for another way of delivery comes too late', async () => {
  const { order, tap, world, sent, chosen } = await openCoupons()
  // Holds the answer back until the returned function is called.
  const answer = world.answer(path, { delay: Infinity })
  await tap('满200元减20元')
  await vi.waitFor(() => expect(sent(path)).toHaveLength(1))
  await tap('物流发货')
  await order.findByText('¥566.00')
  answer()
  // Gives the late answer time to do harm. With the discount the total would be 546.
  await new Promise(resolve => setTimeout(resolve, 50))
  order.getByText('¥566.00')
  expect(chosen()).toEqual([])
})

test('a discount that comes while the goods get another address is counted anew', async () => {
  const { order, tap, deliverTo, world, sent, chosen } = await openCoupons()
  await deliverTo('请选择收货地址', /天府花园/)
  await order.findByText('¥566.00')
  const answerCount = world.answer(path, { delay: Infinity })
  await tap('满200元减20元')
  const answerFreight = world.answer('/app/order/deliveryFee', { delay: Infinity })
  await deliverTo(/天府花园/, /东大街/)
  await vi.waitFor(() => expect(sent('/app/order/deliveryFee')).toHaveLength(2))
  // The count arrives while the new freight is still unknown. It was made for the old address, so
  // it can't be used, and a new one has to wait for the freight: the number of requests stays 1
  // until then.
  answerCount()
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(sent(path)).toHaveLength(1)
  answerFreight()
  await order.findByText('¥546.00')
  expect(sent(path).map(({ countyName }) => countyName)).toEqual(['武侯区', '锦江区'])
  expect(chosen()).toHaveLength(1)
})

test('another freight has its coupons counted anew, and an unanswered count gives them up', async () => {
  const { order, tap, deliverTo, world, sent, chosen } = await openCoupons()
  await deliverTo('请选择收货地址', /天府花园/)
  await order.findByText('¥566.00')
  await tap('运费抵扣券')
  await order.findByText('¥551.00')

  // The coupon of 15 is worth more than the new freight of 10. It is kept, but takes off only 10.
  world.answer('/app/order/deliveryFee', {
    body: { code: 0, content: [{ changeType: 'BASIC_FREIGHT', changeAmount: 10 }] },
  })
  await deliverTo(/天府花园/, /东大街/)
  await order.findByText('已选1张，抵扣¥10.00')
  expect(sent(path).at(-1)).toMatchObject({ freight: 10, countyName: '锦江区' })

  // Without a count nobody knows what the coupon takes off, so it is given up, and the full 566 is
  // shown.
  world.answer(path, { status: 500 })
  await deliverTo(/东大街/, /天府花园/)
  await order.findByText('¥566.00')
  await vi.waitFor(() => expect(chosen()).toEqual([]))
})

test('an order costs what was shown, and uses its coupons up unless it is cancelled', async () => {
  const { order, tap, deliverTo, world } = await openCoupons()
  await deliverTo('请选择收货地址', /天府花园/)
  await order.findByText('¥566.00')
  await Promise.all([tap('运费抵扣券'), tap('满200元减20元')])
  await order.findByText('¥531.00')
  await tap('提交订单')
  // The server arrives at the same 566 - 15 - 20 = 531 as the screen. Only the two unused coupons
  // are left, and cancelling the order gives the other two back.
  await vi.waitFor(() => expect(orders(world)[0]).toMatchObject({ amountPayable: 531 }))
  const left = () => unusedCoupons(world, { userId: 600, identityType: 6 }).map(({ title }) => title)
  expect(left()).toEqual(['满500元减50元', '儿童漆满300元减30元'])
  cancelOrder(world, orders(world)[0]!)
  expect(left()).toEqual(expect.arrayContaining(['满200元减20元', '运费抵扣券']))
})

test('a coupon that was used elsewhere meanwhile is offered no longer, and takes nothing off', async () => {
  const { order, tap, deliverTo, world } = await openCoupons()
  await deliverTo('请选择收货地址', /天府花园/)
  await order.findByText('¥566.00')
  await tap('满200元减20元')
  await order.findByText('¥546.00')
  // Uses the coupon up on the server alone, so the screen learns of it only when the order is
  // refused. It then has to drop the coupon and show the total without it.
  setCouponsUsed(world, [7001])
  await tap('提交订单')
  expect(await readAlert()).toBe('优惠券不存在或已使用！')
  await order.findByText('¥566.00')
  expect(order.queryByText('满200元减20元')).toBeNull()
})

test('a seller needs the customer’s code for some coupons: it is sent, and holds until an order is placed', async () => {
  const customer = { cusId: 600, cusName: '李业主', identityType: '6', customerType: 'MEMBER' } as const
  const extras = { customerId: 600, customerType: 'MEMBER' } as const
  const { order, user, tap, sent, open } = await openCoupons({
    as: 'seller',
    extras,
    prepare: () => store.set('customerInfo', customer),
  })
  await tap('发送核销码')
  expect(await readAlert()).toMatch('客户优惠券核销码短信已发送')
  // The code is made for the customer, so the request has his id and not that of the seller.
  expect(sent('/app/cusWarrantRecord/generate')).toEqual([
    {
      userId: '600',
      identityType: '6',
      type: 'CASH_COUPONS_CODE',
      source: 'App',
      cusIdentityType: 'CUSTOMER',
    },
  ])
  const [, code = ''] = await findInOutbox(/核销码：(\d{8})/)

  await tap('满200元减20元')
  const dialog = await inView('qdrWarrantCodeView')
  await user.type(await dialog.findByPlaceholderText('请输入核销码'), code)
  await user.click(dialog.getByRole('button', { name: '确认' }))
  await order.findByText('¥516.00')

  // The dialog gets the code that was entered before, so it can be confirmed without typing. This
  // leaves the discount as it was.
  await tap('重新核销')
  await user.click(await (await inView('qdrWarrantCodeView')).findByRole('button', { name: '确认' }))
  await vi.waitFor(() => expect(findView('qdrWarrantCodeView')).toBeUndefined())
  order.getByText('¥516.00')

  // No order was placed, so a second checkout for the same customer finds the code in the store
  // and shows it. The single request for a discount is still the one from the first coupon.
  const next = await open({ view: 'page/order/order', id: 'next', extrasobj: extras })
  await user.click(await next.findByText('优惠券'))
  await next.findByText(`(核销码：${code})`)
  expect(sent(path)).toHaveLength(1)
})
