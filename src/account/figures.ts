import { shareAnswer } from '@/core/server/feeds'
import { numberWithCommas } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { currentUser, me } from '@/core/user'
import { spendablePoints, ownPointsAccounts } from '@/loyalty/points/accounts'

// Numbers for the personal centre.

/** The number of orders that wait for payment, for receipt or for a review, and of those that are being returned. */
export interface OrderCounts {
  unpaidOrderQuantity?: number
  pendingReceiveOrderQuantity?: number
  isEvaluatedOrderQuantity?: number
  returningOrderQuantity?: number
}

export const findOrderCounts = (who: { userId: number | string; identityType: number | string }) =>
  post<OrderCounts | undefined>('/app/order/AppOrderQuantity', who)

export const orderCounts = shareAnswer(() => findOrderCounts(me()))

export const orderCountEntries = (counts?: OrderCounts) =>
  [
    { title: '待付款', icon: 'pending-payment', count: counts?.unpaidOrderQuantity },
    { title: '待收货', icon: 'logistics', count: counts?.pendingReceiveOrderQuantity },
    { title: '待评价', icon: 'comment-o', count: counts?.isEvaluatedOrderQuantity },
    { title: '退货', icon: 'after-sale', count: counts?.returningOrderQuantity },
  ] as const

/** Returns the points that a member can spend at the member's own store, or "-" if they aren't known. */
export function ownPointsText() {
  const own = ownPointsAccounts.data.value?.find(
    ({ storeId }) => String(storeId) === String(currentUser()?.storeId),
  )
  return own ? numberWithCommas(spendablePoints(own)) : '-'
}
