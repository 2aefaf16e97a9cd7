/*
 * Checks the decisions made before coupons go to the material list: which referrer they share,
 * whether staff order for the customer whose coupons are shown, and whether this user may pick
 * them up. The last two read the user and the served customer from `store`, so their tests fill it
 * before the call.
 */
import { expect, test } from 'vitest'
import { store } from '@/platform/store'
import {
  couponReferrerId,
  couponPickupProblem,
  servingOtherCustomerProblem,
  type CouponListExtras,
} from './transfer'

// Coupons without a referrer may only come before the first one that names it: nothing, 7, 7 gives
// 7, but 7, nothing gives `undefined`.
test.each<[(number | undefined)[], number | '' | undefined]>([
  [[undefined, undefined], ''],
  [[undefined, 7, 7], 7],
  [[7, undefined], undefined],
  [[7, 8], undefined],
])('coupons of customers brought by %o go together: %s', (designers, designer) => {
  expect(couponReferrerId(designers.map(designerId => ({ designerId, leftNumber: 1 })))).toBe(designer)
})

const member = { customerType: 'MEMBER', cusId: 600, cusName: '李业主' }
const firm = { customerType: 'COMPANY', cusId: 102, cusName: '周工长', storeId: 30001, storeName: '晨光装饰' }

// A company is matched by `storeId`, others by `cusId`, and text equals number. In the last row
// the id fits but the type doesn't.
test.each<[object | undefined, CouponListExtras, string?]>([
  [undefined, { cusid: 600, cusType: 'MEMBER' }],
  [member, { cusid: '600', cusType: 'MEMBER' }],
  [member, { cusid: 4001, cusType: 'MEMBER' }, '李业主'],
  [member, { cusid: 600, cusType: 'COMPANY' }, '李业主'],
  [firm, { cusid: '30001', cusType: 'COMPANY' }],
  [firm, { cusid: 30002, cusType: 'COMPANY' }, '晨光装饰-周工长'],
  [firm, { cusid: 30001, cusType: 'MEMBER' }, '晨光装饰-周工长'],
])('staff who serve %o use the coupons of %o unless the order is for %s', (served, shown, name) => {
  store.set('$identityType', { identityType: 0 })
  if (served) store.set('customerInfo', served)
  expect(servingOtherCustomerProblem({ ...shown, cusName: '王女士' })).toBe(
    name ? `您已选择为【${name}】下单，不能使用【王女士】的产品券哦！（您可以删除已选择的代下单人）` : '',
  )
})

test.each([
  [{ type: 2, fitCompayType: 'MONTHLY' }, '暂未开通此功能,敬请期待'],
  [{ type: 2, fitCompayType: 'CASH' }, ''],
  [{ type: 6 }, ''],
  [{ type: 4 }, '专供产品券仅顾客可提货哦'],
] as const)('special supply is picked up by %o: %s', (user, problem) => {
  store.set('userInfo', user)
  store.set('$identityType', { identityType: user.type })
  expect(couponPickupProblem([{ leftNumber: 1, isZG: true }])).toBe(problem)
})
