import { feed } from '@/core/feeds'
import { customerNumberString, minus } from '@/core/format'
import { post } from '@/core/request'
import { currentUser, me } from '@/core/user'
import { holderOf } from '@/loyalty/holder'
import { pointsAccountsOf } from '@/loyalty/points/accounts'

// The numbers in the personal centre that no other screen shows.

/** How many orders wait for the user in each state. */
interface OrderCounts {
  unpaidOrderQuantity?: number
  pendingReceiveOrderQuantity?: number
  isEvaluatedOrderQuantity?: number
  returningOrderQuantity?: number
}

export const orderCounts = feed(() => post<OrderCounts | undefined>('/app/order/AppOrderQuantity', me()))

export const pointsAccounts = feed(() => pointsAccountsOf(holderOf()))

/** What a member can spend at his own store. */
export function ownPoints() {
  const own = pointsAccounts.data.value?.find(
    ({ storeId }) => String(storeId) === String(currentUser()?.storeId),
  )
  return own ? customerNumberString(minus(own.balance, own.freezeBalance)) : '-'
}
