/*
 * Checks the description of a coupon directly, then drives the coupon screen in a test app with a
 * simulated server. The screen tests cover the tabs, an empty and a refused answer, and the
 * customer fields that staff send.
 */
import { expect, test, vi } from 'vitest'
import { startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { cashCouponDescription } from './coupons'

const view = 'page/personal/myCoupon'
const path = '/app/customer/cashCoupon/list'

// The text is built only for `OFFSET_FREIGHT` without a description, and missing amounts count as
// 0.
test.each([
  [{ typeValue: 'OFFSET_FREIGHT', condition: 100, denomination: 10 }, '需要支付100元，可抵扣10元的运费！'],
  [{ typeValue: 'OFFSET_FREIGHT' }, '需要支付0元，可抵扣0元的运费！'],
  [{ typeValue: 'OFFSET_FREIGHT', description: '限成都' }, '限成都'],
  [{ typeValue: 'GRATIS_FREIGHT', condition: 100 }, undefined],
])('under the coupon %j stands "%s"', (coupon, text) => {
  expect(cashCouponDescription({ id: 1, ...coupon })).toBe(text)
})

test('a member sees which coupons he can still use, for which goods, and which he no longer can', async () => {
  const { open, user, world } = await startTestApp()
  await signInAs('member')
  const screen = await open({ view })
  await screen.findByText('活动赠送')
  expect(screen.queryByText(/水性儿童漆/)).toBeNull()
  await user.click(screen.getByText('适用商品'))
  screen.getByText(/水性儿童漆 5L/)

  await user.click(screen.getByText('已失效'))
  await screen.findByText('货返')
  screen.getByText('已过期')
  expect(screen.queryByText('活动赠送')).toBeNull()

  // An empty `message` makes `findCashCoupons` fall back to its own text. The code -1 further down
  // throws a `Refusal` with the server's message instead.
  world.answer(path, { body: { code: 0, message: '', content: [] } })
  await user.click(screen.getByText('未使用'))
  await screen.findByText('没有找到您的优惠券呢！')
  world.answer(path, { body: { code: -1, message: '优惠券维护中', content: null } })
  await user.click(screen.getByText('未使用'))
  await screen.findByText('优惠券维护中')
})

// `loyaltyHolder` turns the kind of customer into an identity type: 'MEMBER' is sent as '6',
// 'COMPANY' as '2'.
test.each([
  [{ cusid: 4003, cusType: 'MEMBER' }, { userId: '4003', identityType: '6' }, '满1000元'],
  [{ cusid: 30001, cusType: 'COMPANY' }, { userId: '30001', identityType: '2' }, '满800元'],
])('staff see the coupons of %j', async (extrasobj, holder, text) => {
  const { open, sent } = await startTestApp()
  await signInAs('seller')
  const screen = await open({ view, extrasobj })
  await screen.findByText(text)
  // Comparing the whole array also fails if the screen asks for the list twice.
  await vi.waitFor(() => expect(sent(path)).toEqual([{ ...holder, type: 'notUsed' }]))
})
