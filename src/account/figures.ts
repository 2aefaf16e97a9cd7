import { feed } from '@/core/server/feeds'
import { numberText } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { currentUser, me } from '@/core/user'
import { freePoints, ownAccounts } from '@/loyalty/points/accounts'

// The numbers in the personal centre that no other screen shows.

/** How many orders wait for the user in each state. */
export interface OrderCounts {
  unpaidOrderQuantity?: number
  pendingReceiveOrderQuantity?: number
  isEvaluatedOrderQuantity?: number
  returningOrderQuantity?: number
}

export const findOrderCounts = (who: { userId: number | string; identityType: number | string }) =>
  post<OrderCounts | undefined>('/app/order/AppOrderQuantity', who)

export const orderCounts = feed(() => findOrderCounts(me()))

/** Orders by what they wait for. */
export const waitingOrders = (counts?: OrderCounts) =>
  [
    { title: '待付款', icon: 'pending-payment', count: counts?.unpaidOrderQuantity },
    { title: '待收货', icon: 'logistics', count: counts?.pendingReceiveOrderQuantity },
    { title: '待评价', icon: 'comment-o', count: counts?.isEvaluatedOrderQuantity },
    { title: '退货', icon: 'after-sale', count: counts?.returningOrderQuantity },
  ] as const

/** What a member can spend at his own store. */
export function ownPoints() {
  const own = ownAccounts.data.value?.find(
    ({ storeId }) => String(storeId) === String(currentUser()?.storeId),
  )
  return own ? numberText(freePoints(own)) : '-'
}
