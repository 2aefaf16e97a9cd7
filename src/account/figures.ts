import { feed } from '@/core/feeds'
import { numberText } from '@/core/format'
import { post } from '@/core/request'
import { currentUser, me } from '@/core/user'
import { freePoints, ownAccounts } from '@/loyalty/points/accounts'

// The numbers in the personal centre that no other screen shows.

/** How many orders wait for the user in each state. */
interface OrderCounts {
  unpaidOrderQuantity?: number
  pendingReceiveOrderQuantity?: number
  isEvaluatedOrderQuantity?: number
  returningOrderQuantity?: number
}

export const orderCounts = feed(() => post<OrderCounts | undefined>('/app/order/AppOrderQuantity', me()))

/** What a member can spend at his own store. */
export function ownPoints() {
  const own = ownAccounts.data.value?.find(
    ({ storeId }) => String(storeId) === String(currentUser()?.storeId),
  )
  return own ? numberText(freePoints(own)) : '-'
}
