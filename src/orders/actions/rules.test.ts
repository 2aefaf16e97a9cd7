/*
 * Runs `orderActions` over a table of orders and compares the labels of the buttons that the
 * viewer gets. A row names the viewer's role, the order's fields, the expected labels and, where
 * they matter, fields of the signed-in user. The shared fragments supply the delivery and creator
 * fields on which the rules branch. The user goes into the store first, because the rules ask for
 * posts and permissions without getting them as arguments.
 */
import { expect, test } from 'vitest'
import type { User } from '@/core/user'
import { store } from '@/platform/store'
import type { CustomerOrder } from '../order'
import { orderActions } from './rules'

/**
 * Identity types, as the rules compare them with the viewer's role and the order's creator.
 */
const [seller, manager, member] = [0, 2, 6]
/**
 * Without an `endTime`, an unpaid order gets no pay button here, since the viewer isn't on the
 * order's own screen.
 */
const delivered = { deliveryType: '送货上门', endTime: 60_000 } as const
const collected = { deliveryType: '门店自提' } as const
const coupons = { deliveryType: '购买产品券', endTime: 60_000 } as const
/**
 * For a seller such an order isn't his own unless it has an `empId` above 0, so paying and
 * cancelling drop out.
 */
const byMember = { creatorOrderIdentityType: 6 } as const

// The labels must stand in the order of `allActions`, because `toEqual` compares arrays by
// position.
test.each<[string, number, Partial<CustomerOrder>, string[], Partial<User>?]>([
  ['an unpaid order', member, { status: 'UNPAID', ...delivered }, ['去支付', '取消订单', '再来一单']],
  [
    'one whose time is over',
    member,
    { status: 'UNPAID', ...delivered, endTime: undefined },
    ['取消订单', '再来一单'],
  ],
  [
    'an unpaid art-paint order',
    member,
    { status: 'UNPAID', ...delivered, fwPayType: 'DEPOSIT_ORDER' },
    ['取消订单'],
  ],
  [
    'an unpaid one with a new way of delivery',
    member,
    { status: 'UNPAID', endTime: 60_000, deliveryType: '无人机配送' },
    ['去支付', '取消订单'],
  ],
  [
    'an unpaid art-paint order with it',
    member,
    { status: 'UNPAID', deliveryType: '无人机配送', fwPayType: 'DEPOSIT_ORDER' },
    ['取消订单'],
  ],
  ['one with it on its way', member, { status: 'PENDING_SHIPMENT', deliveryType: '无人机配送' }, []],
  ['goods on their way', member, { status: 'PENDING_RECEIVE', ...delivered }, ['再来一单', '查看物流']],
  ['goods ready at the store', member, { status: 'PENDING_RECEIVE', ...collected }, ['取消订单', '再来一单']],
  [
    'a finished order',
    member,
    { status: 'FINISHED', ...delivered, isEvaluated: false },
    ['退货', '评价', '再来一单', '查看物流'],
  ],
  [
    'one that is rated',
    member,
    { status: 'CLOSED', ...delivered, isEvaluated: true },
    ['再来一单', '查看物流'],
  ],
  [
    'building-project goods',
    member,
    { status: 'FINISHED', ...collected, isEngineeringOrder: true },
    ['退货'],
  ],
  ['bought coupons', member, { status: 'PENDING_SHIPMENT', ...coupons }, ['再来一单']],
  [
    "a member's own order, for his seller",
    seller,
    { status: 'UNPAID', ...delivered, ...byMember },
    ['再来一单'],
  ],
  [
    'one of which nobody knows who has placed it',
    seller,
    { status: 'UNPAID', ...delivered, creatorOrderIdentityType: '' },
    ['再来一单'],
  ],
  [
    "a member's own coupons, for his seller",
    seller,
    { status: 'FINISHED', ...coupons, ...byMember },
    ['退货', '再来一单'],
  ],
  [
    'an order that a seller has placed for a firm',
    seller,
    { status: 'PENDING_SHIPMENT', ...delivered, creatorOrderIdentityType: 2, empId: 100 },
    ['取消订单', '再来一单', '查看物流'],
  ],
  [
    'goods that have come to a firm',
    manager,
    { status: 'DELIVERY_FINISHED', ...delivered },
    ['确认收货', '再来一单', '查看物流'],
  ],
  [
    'an unpaid order, for a manager who may not pay',
    manager,
    { status: 'UNPAID', ...delivered },
    ['取消订单', '再来一单'],
    { isPermitManagePay: false },
  ],
  [
    'any order, for operations',
    seller,
    { status: 'FINISHED', ...delivered, creatorOrderIdentityType: 0 },
    [],
    { postType: 'FUNCTIONAL_POSITION', positionType: 'YYJL' },
  ],
])('what can be done with %s', (_, role, order, expected, user = {}) => {
  store.set('userInfo', { userId: 1, ...user })
  // Only the role is given, so the cases cover neither the order's own screen nor staff who pay or
  // merely follow.
  const allowed = orderActions({ orderNo: 'XS1', ...order } as CustomerOrder, { role })
  expect(allowed.map(({ text }) => text)).toEqual(expected)
})
