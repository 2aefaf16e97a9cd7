/*
 * Drives the product coupon screens in a started test app with a simulated backend, and checks how
 * units move between a coupon, a material list and an order. `start` signs an account in and
 * returns helpers that open a list, tick coupons and read a material list from the backend. The
 * tests then compare up to three views of the same units: the requests in `sent`, the lines held
 * in `world`, and the counts on the screen after `goBack` or a `refresh` event. The member's
 * figures recur in the tests: seven units to pick up, four of them on coupon 71.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { addCartLine, materialListOf } from '../../../backend/cart/material-list'
import {
  productCoupons,
  giveBackCoupons,
  prepareCouponPickUp,
} from '../../../backend/loyalty/product-coupons'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { breakLineAfter } from '../../../test/lost-answer'
import { signInAs } from '../../../test/sign-in'
import { turnBack } from '../../../test/turn-back'
import type { User } from '@/core/user'
import { serveCustomer } from '@/core/user/staff'
import { sendEvent, goBack, type ExtrasOf } from '@/platform/views'

const transfer = '/app/productCoupon/transform/materialList'
/**
 * Must name the same user as the account `member`, because the tests change that user's material
 * list directly in the backend.
 */
const member = { userId: 600, identityType: 6 }
/**
 * Carries two ids that are used for different things: the coupons of the company are matched by
 * `storeId` 30001, while the transfer goes to the material list of user 102, the `cusId`.
 */
const firm = {
  cusId: 102,
  cusName: '周工长',
  cusPhone: '',
  identityType: '2',
  customerType: 'COMPANY',
  storeId: 30001,
  storeName: '晨光装饰',
} as const

type List = Awaited<ReturnType<typeof inView>>

async function start(account: string, fields?: Partial<User>) {
  const app = await startTestApp()
  await signInAs(account, fields)
  // Reduces a material list to pairs of coupon and quantity, so that `toEqual` also fails on a
  // surplus line or another order.
  const held = (userId: number, identityType: number) =>
    materialListOf(app.world, { userId, identityType }).lines.map(({ couponId, qty }) => [couponId, qty])
  return {
    ...app,
    held,
    openCoupons: (extrasobj: ExtrasOf<'page/productCoupon/productCouponGoodsList'> = {}) =>
      app.open({ view: 'page/productCoupon/productCouponGoodsList', extrasobj }),
    /** Ticks coupons by the names of their goods, sets the number of units for each, and uses the coupons. */
    async use(list: List, chosen: Record<string, number>) {
      // A click toggles the checkbox, so a coupon that is ticked already must not be named again.
      // To use what is still ticked, pass an empty record.
      for (const [name, count] of Object.entries(chosen)) {
        const box = await list.findByRole('checkbox', { name: new RegExp(name) })
        await app.user.click(box)
        const row = within(box.closest('article')!)
        // A new choice starts at one unit, so the loop clicks one time less than `count`: two
        // clicks for 3 units.
        for (let more = 1; more < count; more++)
          await app.user.click(
            row.getByRole('spinbutton').parentElement!.querySelector('.van-stepper__plus')!,
          )
      }
      // Doesn't wait for the outcome, since this may be the cart, an alert or a question. The
      // caller waits for the one it expects.
      await app.user.click(list.getByRole('button', { name: '使用' }))
    },
  }
}

test('coupons that were taken into the material list can’t be taken again, and return with their line', async () => {
  const { openCoupons, use, sent, world } = await start('member')
  const list = await openCoupons()
  await list.findByText('未提货(7)')
  await use(list, { 五合一: 3, 腻子: 1 })
  await inView('cart')
  // Quantities travel as text, and `totalQty` is what was left before the transfer: 3 of 4 units
  // and 1 of 2.
  expect(sent(transfer)).toEqual([
    {
      userId: '600',
      identityType: 6,
      cusId: '',
      cusType: '',
      productCouponSubjectType: 'CUSTOMER_PRODUCT_COUPON',
      productCouponList: [
        { gid: 1001, qty: '3', totalQty: '4', couponId: 71 },
        { gid: 2008, qty: '1', totalQty: '2', couponId: 72 },
      ],
      designerId: 4003,
    },
  ])
  goBack()
  await list.findByText('未提货(3)')
  // The transfer resets each chosen coupon to no tick and one unit. With nothing ticked, the
  // button must be disabled although three units are left (7 - 3 - 1).
  const button = list.getByRole<HTMLButtonElement>('button', { name: '使用' })
  expect(button.disabled).toBe(true)

  await use(list, { 五合一: 1 })
  await inView('cart')
  // Drops the lines of both transfers, five units in all, so the count has to return from 2 to 7.
  // Coming back to the screen is what loads it again.
  materialListOf(world, member).lines = []
  goBack()
  await list.findByText('未提货(7)')
})

test('coupons keep their own dates when one before them is gone', async () => {
  const { openCoupons, world } = await start('member')
  const [first, second] = productCoupons(world).filter(({ holder }) => holder.id === member.userId)
  // The date goes on the second coupon, which moves up a place when the first one has no units
  // left. A row that was reused by its place would show the wrong date.
  second!.about.effectiveEndTime = '2031-05-06'
  const list = await openCoupons()
  // Looks the row up anew at each call, because the list may be drawn again in between.
  const row = async () => (await list.findByText(/2031-05-06/)).closest('article')!.textContent
  expect(await row()).toContain('腻子')
  first!.units = 0
  sendEvent('productCouponGoodsList', 'refresh')
  await vi.waitFor(() => expect(list.queryByText(/五合一/)).toBeNull())
  expect(await row()).toContain('腻子')
})

test('a coupon that was bought and one that was given are chosen each by itself', async () => {
  const { openCoupons, user, world } = await start('member')
  // Listed twice with equal fields, so the text built for the row key is the same both times. The
  // keys must still differ, or one click would tick both rows.
  const coupon = { couponId: 7, goodsId: 1001, goodsName: '五合一', isDelist: true, leftNumber: 1 }
  world.answer('/app/customer/productCoupon/list', { body: { code: 0, content: [coupon, coupon] } })
  const list = await openCoupons()
  const boxes = await list.findAllByRole<HTMLInputElement>('checkbox', { name: /五合一/ })
  await user.click(boxes[0]!)
  await vi.waitFor(() => expect(list.getAllByRole('checkbox', { checked: true })).toHaveLength(1))
})

test('a coupon can’t be chosen while the server doesn’t say how much is left of it', async () => {
  const { openCoupons, world } = await start('member')
  const field = 'content.0.leftNumber'
  // A missing `leftNumber` counts as 0 when the checkbox is decided, but the row shows a dash and
  // not a zero.
  world.rough = [{ path: '/app/customer/productCoupon/list', field, as: 'missing' }]
  const list = await openCoupons()
  // Waits for another coupon first. Otherwise the missing checkbox below could just mean that the
  // list hasn't loaded.
  await list.findByRole('checkbox', { name: /腻子/ })
  await list.findByText('数量:-张')
  expect(list.queryByRole('checkbox', { name: /五合一/ })).toBeNull()
})

test('chosen coupons stay chosen while the user looks at others, and are not lost from there', async () => {
  const { openCoupons, user } = await start('member')
  const list = await openCoupons()
  await user.click(await list.findByRole('checkbox', { name: /五合一/ }))
  const lookAt = (state: RegExp) => user.click(list.getByRole('tab', { name: state }))
  await lookAt(/已提货/)
  await vi.waitFor(() => expect(list.queryByRole('checkbox')).toBeNull())
  // The open tab has no checkboxes, yet the choice made in the other tab must still raise the
  // question. Cancelling it keeps the user on the screen.
  goBack()
  await user.click(await screen.findByRole('button', { name: '取消' }))
  await lookAt(/未提货/)
  // Finds the coupon still ticked and unticks it, which puts the choice back to its starting
  // values before the user leaves.
  await user.click(await list.findByRole('checkbox', { name: /五合一/, checked: true }))
  expect(await turnBack()).toBe(false)
})

test('the order that has taken a part of a coupon is told with that part alone', async () => {
  const { openCoupons, user, world } = await start('member')
  // Has both a unit left and an order number, so it can be listed in both tabs. The number may
  // show only in the tab for used units.
  const coupon = { couponId: 7, goodsId: 1001, goodsName: '五合一', leftNumber: 1, useOrderNumber: 'XS1' }
  const answer = { body: { code: 0, content: [coupon] } }
  world.answer('/app/customer/productCoupon/list', answer)
  const list = await openCoupons()
  await list.findByText('五合一')
  expect(list.queryByText('提货单号：XS1')).toBeNull()
  // Changing the tab sends a new request for the list, so the answer is set again for it.
  world.answer('/app/customer/productCoupon/list', answer)
  await user.click(list.getByText(/^已提货/))
  await list.findByText('提货单号：XS1')
})

test('a transfer without an answer may have happened: the user goes on from what is left', async () => {
  const { openCoupons, use, world, user } = await start('member')
  const list = await openCoupons()
  // The answer is held back until `answer()` is called. Meanwhile the line is added in the
  // backend, as if the server had done its work before the 504.
  const answer = world.answer(transfer, { status: 504, delay: Infinity })
  await use(list, { 五合一: 4 })
  addCartLine(world, member, { section: 'coupon', goodsId: 1001, couponId: 71, qty: 4 })
  answer()
  await user.click(await screen.findByText('知道了'))
  await inView('cart')
  goBack()
  await list.findByText('未提货(3)')
  // All four units of coupon 71 are taken, so its row can't be chosen any more and its earlier
  // tick must be gone too.
  expect(list.queryByRole('checkbox', { name: /五合一/ })).toBeNull()
  expect(list.queryByRole('checkbox', { checked: true })).toBeNull()
})

test('who can’t see the material list reads that his coupons are in it', async () => {
  const { openCoupons, use } = await start('member')
  const list = await openCoupons()
  breakLineAfter(transfer)
  await use(list, { 五合一: 4 })
  // The transfer succeeds, but the cart can't load its list after it. The user can't see the new
  // lines there, so the success has to be told in a message.
  await (await inView('cart')).findByText('网络连接中断，请重试！')
  await screen.findByText('操作成功')
})

test('coupons can be used though nobody can say how many there are', async () => {
  const { openCoupons, use, sent, world } = await start('member')
  const list = await openCoupons()
  await list.findByText('未提货(7)')
  const counting = '/app/customer/productCoupon/bycount'
  // Set before the event, because `refresh` asks for the count as well as the list. A failed count
  // must leave the list usable.
  for (const _ of ['renewed', 'asked again']) world.answer(counting, { status: 500 })
  sendEvent('productCouponGoodsList', 'refresh')
  await vi.waitFor(() => expect(sent(counting)).toHaveLength(2))
  await use(list, { 五合一: 1 })
  await inView('cart')
})

test('coupons in the material list no longer count in the centre', async () => {
  const { open, openCoupons, use } = await start('member')
  const centre = await open({ view: 'center' })
  await centre.findByRole('button', { name: '7 产品券' })
  await use(await openCoupons(), { 五合一: 2 })
  await inView('cart')
  goBack()
  // Lets Vue handle the return from the cart to the coupons before the next step back to the
  // centre.
  await nextTick()
  goBack()
  await centre.findByRole('button', { name: '5 产品券' })
})

test('a name is searched for with its blanks', async () => {
  const { open, user, sent } = await start('seller')
  const search = await open({ view: 'page/productCoupon/productCouponInfoSearch' })
  await user.type(await search.findByRole('searchbox'), 'Li Ming{Enter}')
  await search.findByText(/没有搜索到【Li Ming】/)
  // `toMatchObject` also compares the length of the array, so exactly one search may have been
  // sent.
  expect(sent('/app/user/get/productCoupon/customer')).toMatchObject([{ keywords: 'Li Ming' }])
})

test('staff find a customer by phone and pick up for him, but not while they order for somebody else', async () => {
  const { open, use, user, world, held } = await start('seller')
  serveCustomer(firm)
  const customers = await open({ view: 'page/productCoupon/productCouponInfoList' })
  await customers.findByText('王女士')
  await user.click(customers.getByPlaceholderText('请输入未提货姓名、手机号'))
  const search = await inView('productCouponInfoSearch')
  await user.type(await search.findByRole('searchbox'), '13800000006{Enter}')
  await user.click(await search.findByText('李业主'))
  const list = await inView('productCouponGoodsList')
  await list.findByText('【李业主】的产品券')
  await use(list, { 五合一: 2 })
  expect(await readAlert()).toMatch('您已选择为【晨光装饰-周工长】下单，不能使用【李业主】的产品券哦！')
  // The chosen coupons stay chosen when the prices of another customer apply.
  serveCustomer()
  // Names no coupon, so it only presses the button for the two units ticked before the alert.
  await use(list, {})
  await (await inView('cart')).findByText(/李业主/)
  expect(held(100, 0)).toEqual([[71, 2]])
  goBack()

  // An order with the coupons is placed.
  prepareCouponPickUp(world, materialListOf(world, { userId: 100, identityType: 0 }).lines)('XS1')
  // Emptied only after the order has been prepared from these lines. The two units now count as
  // picked up, where in the first test emptying the list gave them back.
  materialListOf(world, { userId: 100, identityType: 0 }).lines = []
  sendEvent('productCouponGoodsList', 'refresh')
  await user.click(await list.findByText('已提货(2)'))
  await list.findByText('提货单号：XS1')
  // The order is cancelled.
  giveBackCoupons(world, { orderNumber: 'XS1' })
  sendEvent('productCouponGoodsList', 'refresh')
  await user.click(await list.findByText('未提货(7)'))
  await list.findByText('取消订单退回')
})

// `named` holds the further fields expected in the request: for `head` it must name company 30001
// itself.
test.each([
  ['seller', {}],
  ['head', { cusId: 30001, cusType: 'COMPANY' }],
])('coupons of the company that a %s serves go into its list', async (account, named) => {
  const { openCoupons, use, user, held, sent } = await start(account)
  serveCustomer(firm)
  const list = await openCoupons({ cusid: 30001, cusName: '晨光装饰', cusType: 'COMPANY' })
  await use(list, { 工程专供: 1 })
  expect(await readAlert()).toBe('专供产品券仅顾客可提货哦')
  // Must be unticked first, since a single special supply coupon among the chosen ones stops the
  // whole transfer for staff.
  await user.click(list.getByRole('checkbox', { name: /工程专供/ }))
  await use(list, { 五合一: 1 })
  await inView('cart')
  expect(sent(transfer)).toMatchObject([{ userId: 102, identityType: '2', ...named }])
  expect(held(102, 2)).toEqual([[81, 1]])
})

// The last column is the text that the tab for the store shows. An empty text means that there is
// no such tab, and only '使用' goes with checkboxes.
test.each<[string, Partial<User>, string]>([
  ['seller', {}, ''],
  ['seller', { storeId: 71 }, '使用'],
  ['seller', { storeId: 71, storeType: 'JM' }, '老板才能使用门店产品券哦！'],
  ['head', { storeId: 71, storeType: 'JM', sellerType: 'SUPERVISOR' }, '使用'],
])('the coupons of the store are open to a %s with %o: %s', async (account, fields, shown) => {
  const { open, user } = await start(account, fields)
  const list = await open({ view: 'page/productCoupon/productCouponInfoList' })
  const tab = list.queryByRole('tab', { name: '门店' })
  if (!shown) return expect(tab).toBeNull()
  await user.click(tab!)
  await screen.findByText(shown)
  // The count shows even to a seller who may not use these coupons.
  await list.findByText('未提货(8)')
  expect(Boolean(list.queryByRole('checkbox'))).toBe(shown === '使用')
})
