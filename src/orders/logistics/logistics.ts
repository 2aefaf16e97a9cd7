import { post } from '@/core/server/request'
import { me } from '@/core/user'

// How a shipment comes to the customer, or a return to the warehouse.

export interface Logistics {
  orderNumber?: string
  deliveryName?: string
  deliveryPhone?: string
  /** The delivery man's; any other text than a web address stands for none. */
  pictuerUrl?: string
  warehouseName?: string
  /** The newest first. */
  logisticsDetail?: Step[]
}

export interface Step {
  /** What happened. */
  describe?: string
  createTime?: string
  logisticsType?: string
  pictures?: string[]
}

export interface LogisticsExtras {
  /** The number of an order, a shipment or a return. */
  orderNo: number | string
  /** A return. */
  type?: 'tuihuo'
  /** The customer manager whose order it is. */
  sellerId?: number | string
  /** Where the opener knows the goods to come from. */
  warehouseName?: string
}

export async function findLogistics({ orderNo, type, sellerId, warehouseName }: LogisticsExtras) {
  const asked = { ...me(), orderNumber: orderNo }
  const found = await (type === 'tuihuo'
    ? post<Logistics | undefined>('/app/delivery/return/detail', asked)
    : post<Logistics | undefined>('/app/delivery/detail', { ...asked, userId: sellerId || asked.userId }))
  // What comes from no warehouse has no such field.
  return found && 'warehouseName' in found
    ? { ...found, warehouseName: found.warehouseName || warehouseName }
    : found
}
