/*
 * Reduces the orders of one user, fetched once, to four numbers for the app.
 */
import type { OrderCounts } from '../../src/account/figures'
import type { Area } from '../world'
import { isUnrated, ordersOf } from './orders'
import type { Order } from './order'
import { returnsOf } from './returns'

/** Counts the orders of a user in each state. */
export const main: Area = server =>
  server.route(
    '/app/order/AppOrderQuantity',
    { fields: ['userId', 'identityType'] },
    ({ world, fields }): OrderCounts => {
      // All four figures start from this same list, and none removes orders from it, so they
      // needn't add up to its length.
      const own = ordersOf(world, fields)
      // Takes several states, and an order counts if it is in one of them.
      const count = (...states: Order['status'][]) =>
        own.filter(({ status }) => states.includes(status)).length
      return {
        unpaidOrderQuantity: count('UNPAID'),
        pendingReceiveOrderQuantity: count('PENDING_RECEIVE'),
        isEvaluatedOrderQuantity: own.filter(isUnrated).length,
        returningOrderQuantity: returnsOf(world, own).filter(one => one.status === 'PENDING').length,
      }
    },
  )
