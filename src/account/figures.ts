import { feed } from '@/core/feeds'
import { customerNumberString, minus } from '@/core/format'
import { post } from '@/core/request'
import { currentUser, me, userId } from '@/core/user'

// The numbers in the personal centre that no other screen shows.

/** How many orders wait for the user in each state. */
interface OrderCounts {
  unpaidOrderQuantity?: number
  pendingReceiveOrderQuantity?: number
  isEvaluatedOrderQuantity?: number
  returningOrderQuantity?: number
}

export const orderCounts = feed(() => post<OrderCounts | undefined>('/app/order/AppOrderQuantity', me()))

/** The points that a member has at a store. */
interface PointsAccount {
  storeId: number | string
  /** With the frozen ones. */
  balance?: number
  freezeBalance?: number
}

export const pointsAccounts = feed(() => {
  const fields = { ...me(), cusId: userId(), type: 'HY' }
  return post<PointsAccount[] | undefined>('/app/integral/exchange/integral/store', fields)
})

/** What a member can spend at his own store. */
export function ownPoints() {
  const own = pointsAccounts.data.value?.find(
    ({ storeId }) => String(storeId) === String(currentUser()?.storeId),
  )
  return own ? customerNumberString(minus(own.balance, own.freezeBalance)) : '-'
}
