import { toAddress, type SavedAddress } from '@/address/address'
import { failureText, post } from '@/core/server/request'
import { currentUser, me } from '@/core/user'
import type { PricedGoods } from './priced-order'

/** An earlier order, with its delivery address. */
export interface ShippedOrder extends Omit<SavedAddress, 'id'> {
  ordNo: string
}

export const shippedOrderAddress = (order: ShippedOrder) => toAddress({ id: '', ...order })

export interface ReplenishmentExtras {
  orderInfo: PricedGoods
  /** The customer whom staff serve. Missing if the user orders for no customer. */
  customerId?: number | string
  selectInfo?: ShippedOrder
}

/**
 * Returns the earlier orders to which this order can add goods. They contain the same goods, and belong to the customer
 * or, if no customer is given, to the user.
 */
export async function findOrdersToReplenish({ totalGoodsInfo }: PricedGoods, cusId: number | string = '') {
  const fields = {
    ...me(),
    structureCode: currentUser()?.number ?? '',
    gids: (totalGoodsInfo ?? []).flatMap(({ id }) => id ?? []).join(),
    cusId,
  }
  try {
    return await post<ShippedOrder[] | undefined>('/app/settlement/findReplenishmentAddress', fields)
  } catch (failure) {
    // The server sends this text if there is no earlier order.
    if (failureText(failure) === 'No message available') return []
    throw failure
  }
}
