import { toAddress, type SavedAddress } from '@/address/address'
import { failureText, post } from '@/core/server/request'
import { currentUser, me } from '@/core/user'
import type { PricedOrder } from './priced-order'

/** An earlier order, with the address it went to. */
export interface ShippedOrder extends Omit<SavedAddress, 'id'> {
  ordNo: string
}

export const shippedTo = (order: ShippedOrder) => toAddress({ id: '', ...order })

export interface ReplenishmentExtras {
  orderInfo: PricedOrder
  /** The customer served; without one the order is the user's own. */
  customerId?: number | string
  selectInfo?: ShippedOrder
}

/** Earlier orders of the same goods: for the customer served, or the user's own. */
export async function findShippedOrders({ totalGoodsInfo }: PricedOrder, cusId: number | string = '') {
  const fields = {
    ...me(),
    structureCode: currentUser()?.number ?? '',
    gids: (totalGoodsInfo ?? []).flatMap(({ id }) => id ?? []).join(),
    cusId,
  }
  try {
    return await post<ShippedOrder[] | undefined>('/app/settlement/findReplenishmentAddress', fields)
  } catch (failure) {
    // The server's words for it when there is none.
    if (failureText(failure) === 'No message available') return []
    throw failure
  }
}
