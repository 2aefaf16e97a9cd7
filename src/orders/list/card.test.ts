/*
 * Checks two things that an order card derives from an order and the user's role: whether the
 * order waits for this user, and which facts it lists. The progress is tested with the actions
 * that `orderActions` really allows, so a change to those rules can fail these cases too.
 */
import { expect, test } from 'vitest'
import { identities } from '@/core/user'
import { orderActions } from '../actions/rules'
import type { OrderSummary, CustomerOrder } from '../order'
import { orderCardFacts, orderProgress } from './card'

const { member, projectManager, seller } = identities

// An unpaid order without `endTime` is "busy" even for the member who would pay it. Being open to
// a rating doesn't keep a finished order from being "over".
test.each<[string, number, Partial<CustomerOrder>, ReturnType<typeof orderProgress>]>([
  ['one that he has to pay', member, { status: 'UNPAID', endTime: 60_000 }, 'act'],
  ['one whose time is over', member, { status: 'UNPAID' }, 'busy'],
  ['one that his customer pays', seller, { status: 'UNPAID', endTime: 60_000 }, 'busy'],
  ['goods that his firm has to confirm', projectManager, { status: 'DELIVERY_FINISHED' }, 'act'],
  ['goods on their way', member, { status: 'PENDING_RECEIVE' }, 'busy'],
  ['a finished order, though it can be rated', member, { status: 'FINISHED', isEvaluated: false }, 'over'],
  ['a cancelled order', member, { status: 'CANCELED' }, 'over'],
])('an order waits only for whoever has to act: %s', (_, role, fields, state) => {
  const order = {
    orderNo: 'XS1',
    deliveryType: '送货上门',
    creatorOrderIdentityType: 6,
    ...fields,
  } as CustomerOrder
  expect(orderProgress(order, orderActions(order, { role }))).toBe(state)
})

// Both a missing and an empty `customerId` must drop the member's name and phone. The address
// stays, as it falls back to '无'.
test.each([[undefined], ['']])('what a firm orders for itself names no member: %j', customerId => {
  const facts = orderCardFacts({ orderNo: 'XS1', customerId } as OrderSummary, projectManager)
  expect(facts.map(({ label }) => label)).toEqual(['门店单号', '地址'])
})
