/*
 * Runs the order screen against a simulated server, from the first request for prices to leaving
 * the screen. `openOrder` opens the screen and returns its queries, the user and the requests sent
 * so far, and `world.answer` changes how the server replies. Tests of new prices go through the
 * price sheet, which makes the screen send its request again. Tests of leaving use `turnBack`,
 * whose result says whether the user was asked before his entries were lost.
 */
import { expect, test, vi } from 'vitest'
import { inView, readAlert, screen } from '../../test/app'
import { openOrder } from '../../test/order'
import { openEmptyScreen } from '../../test/opener'
import { turnBack } from '../../test/turn-back'
import { checkOut } from '@/buying/hand-off'
import { isShown } from '@/core/app/hidden'
import { goToTab } from '@/core/app/navigation'
import { Refusal } from '@/core/server/request'
import { isAppCovered, questions } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { findView } from '@/platform/views'
import { parseCheckoutOrder } from './entered-order'
import type { CheckoutOrder, OrderExtras } from './order-draft'

const entry = '/app/order/enter'
const paint = { id: 1001, qty: 2 }
const forMember = { customerId: 4001, customerType: 'MEMBER' } as const

test('coins and a balance pay a part, and an amount that the order has no room for is taken back', async () => {
  const { order, user } = await openOrder({ goods: [paint] })
  await order.findByText('共2件')
  // A function, because the text has to be read again after the coins have lowered the total.
  const total = () => order.getByText('订单金额小计').closest('.van-cell')!.textContent
  expect(total()).toContain('¥536.00')
  await user.click(order.getByRole('switch', { name: '使用Quencoin' }))
  expect(total()).toContain('¥532.40')

  const balance = order.getByPlaceholderText('请输入使用金额')
  await user.type(balance, '600')
  // The amount is checked when the user leaves the field. The coins have already taken 3.60 off
  // 536.00, so 600 is more than the 532.40 that are due.
  await user.tab()
  expect(await readAlert()).toBe('您输入的金额大于应付金额532.4元哦！')
  // The field is emptied some time after the alert, so the test has to wait for it.
  await vi.waitFor(() => expect(balance).toHaveProperty('value', ''))

  // The screen shows what the balance pays, and not only that nothing is due.
  await user.type(balance, '532.4')
  const due = order.getByText('应付').parentElement!
  await vi.waitFor(() => expect(due.textContent).toMatch(/预存款 -¥532.40.*应付 ¥0.00/))
})

// A missing total is a failure only if goods that are sold have a price. The price counts even if
// it comes as text, like "268".
test.each([
  ['sold goods', { goodsLineType: 'GOODS', retailPrice: '268' }, true],
  ['goods without a price', { goodsLineType: 'GOODS' }, false],
  ['goods that a coupon pays for', { goodsLineType: 'PRODUCT_COUPON', retailPrice: 268 }, false],
])('an order of %s can come without a total: it is a failure: %s %s', (_, line, isFailure) => {
  const content = { totalGoodsInfo: [{ id: 1, goodsQty: 1, ...line }] } as CheckoutOrder
  // Wrapped in a function, so that `expect` can catch what the parser throws.
  const read = () => parseCheckoutOrder({ code: 0, content })
  if (isFailure) expect(read).toThrow(Refusal)
  else expect(read().content).toMatchObject({ totalGoodsInfo: [{ id: 1 }] })
})

test.each([
  ['member', {}, { type: 'MEMBER' }],
  ['seller', forMember, { type: 'MEMBER' }],
  ['seller', { customerId: 102, customerType: 'COMPANY' }, { type: 'COMPANY', empId: 102 }],
  ['seller', { orderType: 'COUPON' }, { type: '', productCouponSubjectType: 'CUSTOMER_PRODUCT_COUPON' }],
  ['head', { ...forMember, orderType: 'COUPON' }, {}],
  ['seller', { isUseProMoney: '1' }, { type: '', useUnCashBalance: true, promotionId: 12 }],
] as const)('what the server prices for a %s with %o', async (as, extras, fields) => {
  const { sent } = await openOrder({
    as,
    extras,
    // Every row has this promotion in the store, but its id may only be sent when `isUseProMoney`
    // is "1".
    prepare: () => store.set('cusPreDepositPromotionList', [{ promotionId: 12 }]),
  })
  await vi.waitFor(() => expect(sent(entry)).toHaveLength(1))
  const { userId, identityType, ...others } = sent(entry)[0]!
  // `expect.anything()` refuses null and undefined, so both fields must be there, whatever their
  // values are.
  expect([userId, identityType]).toEqual([expect.anything(), expect.anything()])
  const { customerId = '', orderType = '' } = extras as OrderExtras
  const always = { goodsList: [paint], giftList: [], productCouponList: [], isGuobu: false }
  // `toEqual` also fails on additional fields that have a value. A member's order that sent a
  // `promotionId`, for example, would not pass.
  expect(others).toEqual({ ...always, customerId, orderType, ...fields })
})

test('a seller changes a price: the order is priced anew, and the new price comes back to the list', async () => {
  const { order, user, sent } = await openOrder({ as: 'subsidy', goods: [paint], extras: forMember })
  const changePrice = async () => {
    await user.click(await order.findByRole('button', { name: '修改单价' }))
    return inView('changePriceList')
  }
  const list = await changePrice()
  await user.type(await list.findByPlaceholderText('新单价'), '260')
  await user.click(list.getByRole('button', { name: '确定' }))
  await vi.waitFor(() => expect(sent(entry)).toHaveLength(2))
  // The first request went out when the screen opened, so the new price is in the second. Two
  // pieces at 260 make the 520.00 below.
  expect(sent(entry)[1]).toMatchObject({ goodsList: [{ ...paint, purchasePrice: '260' }] })
  await order.findByText('¥520.00')
  await (await changePrice()).findByDisplayValue('260')
})

test('staff say who brought a retail customer, unless the server knows', async () => {
  const { order, user } = await openOrder({
    as: 'seller',
    extras: { customerId: 4002, customerType: 'MEMBER' },
  })
  await user.click(await order.findByText('请选择带客会员'))
  const list = await inView('chooseDesigner')
  await user.type(await list.findByPlaceholderText('请输入姓名或电话'), '王女士{Enter}')
  await user.click(await list.findByText(/王女士/))
  await order.findByText('王女士 13800004001')
  await user.click(order.getByRole('button', { name: '清除带客会员' }))
  await order.findByText('请选择带客会员')

  // For this customer the server knows the member, so a tap on the name opens no list, and the
  // name can't be cleared.
  const known = await openOrder({ as: 'seller', extras: { customerId: 4005, customerType: 'MEMBER' } })
  await known.user.click(await known.order.findByText('王女士 13800004001'))
  expect(findView('chooseDesigner')).toBeUndefined()
  expect(known.order.queryByRole('button', { name: '清除带客会员' })).toBeNull()
})

/** Changes a price, so that the order is loaded again. `how` says how the server answers. */
async function reprice(how: Parameters<Awaited<ReturnType<typeof openOrder>>['world']['answer']>[1]) {
  // Lies beneath the order, so that a test can see whether a refusal closes the earlier screens
  // too.
  openEmptyScreen('chooseGift')
  const app = await openOrder({ as: 'subsidy', extras: forMember })
  const { order, user, world } = app
  await user.click(await order.findByRole('button', { name: '修改单价' }))
  const list = await inView('changePriceList')
  await user.type(await list.findByPlaceholderText('新单价'), '260')
  // Set after the first prices have arrived and before the user confirms, so that it meets the
  // request with the new price. Set earlier, it would spoil the opening of the order.
  const release = world.answer(entry, how)
  await user.click(list.getByRole('button', { name: '确定' }))
  return { ...app, release }
}

test('without an answer to new prices there is nothing to order until the user asks again', async () => {
  const { order, user } = await reprice({ status: 500 })
  const retry = await order.findByRole('button', { name: '重试' })
  expect(order.queryByText('订单金额小计')).toBeNull()
  // The retry succeeds although the test changes nothing at the server: the prepared failure was
  // used up by one request.
  await user.click(retry)
  await order.findByText('¥520.00')
})

test('a late answer covers the old prices', async () => {
  // The answer never comes by itself. It is held back until `release` is called, which gives the
  // test time to see the cover over the old prices.
  const { order, release } = await reprice({ delay: Infinity })
  await vi.waitFor(() => expect(isAppCovered.value).toBe(true))
  release()
  await order.findByText('¥520.00')
  expect(isAppCovered.value).toBe(false)
})

test('a refusal leads back to where the checkout began', async () => {
  await reprice({ body: { code: -1, message: '商品已下市', content: null } })
  expect(await readAlert()).toBe('商品已下市')
  // Both screens close only after the alert has been read, so the test waits for this.
  await vi.waitFor(() => expect([findView('order'), findView('chooseGift')]).toEqual([undefined, undefined]))
})

test('what is hidden at present works when it is shown', async () => {
  // Set before the order opens, so that the screen is built with both parts showing.
  isShown.paintProcess = isShown.coinQuery = true
  const { order, user } = await openOrder({
    prepare: world =>
      world.answer('/app/paymentMethods/rebate/quencoin', {
        body: { code: 0, content: { quantity: 20, rebate: 2 } },
      }),
  })
  await order.findByText('共20个，可抵¥2.00')
  await user.click(order.getByRole('button', { name: '原浆' }))
  // Serves as the check: `getByRole` throws if the button is not pressed.
  order.getByRole('button', { name: '原浆', pressed: true })
})

test('whoever leaves the order finds his remark again, and is asked before he loses anything else', async () => {
  const { order, user, open } = await openOrder()
  const openAgain = () => open({ view: 'page/order/order', extrasobj: {} })
  await user.type(await order.findByPlaceholderText(/如果您需要调色/), '5L "A-12"')
  // A remark alone raises no question, because it is kept for the next order. It comes back
  // without its quotation marks.
  expect(await turnBack(goToTab)).toBe(false)

  const second = await openAgain()
  await user.type(await second.findByDisplayValue('5L A-12'), ' B-7')
  await user.click(second.getByRole('switch', { name: '使用Quencoin' }))
  // The question is about the coins. The remark survives even though the user gives up the rest.
  expect(await turnBack()).toBe(true)
  await (await openAgain()).findByDisplayValue('5L A-12 B-7')
})

test('a delivery is an entry while it is another one than was proposed', async () => {
  const { order, user, open } = await openOrder()
  const setTime = async (time: string) => {
    // The picker is looked up in the whole `screen`, not in `order`.
    await user.click(order.getByText('配送日期'))
    await user.click(await screen.findByText(time))
    await user.click(screen.getByText('确认'))
  }
  await order.findByText('运费')
  await setTime('13:00-18:00')
  // The last tap chooses the way that is already chosen, which must not count as an entry either.
  for (const way of ['仓库自提', '送货上门', '送货上门'])
    await user.click(order.getByRole('button', { name: way }))
  // Way and time are now the proposed ones again, so nothing would be lost and no question comes.
  await setTime('08:00-13:00')
  expect(await turnBack()).toBe(false)

  const second = await open({ view: 'page/order/order', extrasobj: {} })
  await second.findByText('运费')
  await user.click(second.getByRole('button', { name: '仓库自提' }))
  // Collecting at a warehouse differs from the proposed delivery, so leaving now raises the
  // question.
  await user.click(await screen.findByText('武侯中心仓'))
  expect(await turnBack()).toBe(true)
})

test('another order begins once the user gives up what he has entered for the one beneath', async () => {
  const { order, user } = await openOrder()
  await user.click(await order.findByRole('switch', { name: '使用Quencoin' }))
  // `open` is a mock that shows nothing, so `isOpen` tells about the old order alone.
  const begin = () =>
    checkOut({ open: vi.fn(), ended: false }, { lines: [{ id: 2001, qty: 1, goodsLineType: 'GOODS' }] })
  const isOpen = () => findView('order') !== undefined

  // Not awaited yet, because `checkOut` waits for the answer to its question. After a "no", the
  // old screen and its goods must be untouched.
  const refused = begin()
  questions[0]!.answer('no')
  await refused
  expect([isOpen(), store.list('goodlists')]).toEqual([true, [{ id: 1001, qty: 2 }]])
  expect(await turnBack(begin)).toBe(true)
  // The new goods replace the old ones in the store, without their `goodsLineType`.
  expect([isOpen(), store.list('goodlists')]).toEqual([false, [{ id: 2001, qty: 1 }]])
})
