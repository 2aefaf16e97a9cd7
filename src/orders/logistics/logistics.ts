import { post } from '@/core/server/request'
import { me } from '@/core/user'

/** The delivery of an order, or the transport of a return to the warehouse. */
export interface Logistics {
  orderNumber?: string
  deliveryName?: string
  deliveryPhone?: string
  /** The photo of the delivery man. A text that is no web address means that there is no photo. */
  pictuerUrl?: string
  warehouseName?: string
  /** Newest first. */
  logisticsDetail?: LogisticsStep[]
}

export interface LogisticsStep {
  describe?: string
  createTime?: string
  logisticsType?: string
  pictures?: string[]
}

export interface LogisticsExtras {
  /** The number of an order, a shipment or a return. */
  orderNo: number | string
  /** "tuihuo": the number is that of a return. */
  type?: 'tuihuo'
  sellerId?: number | string
  /** The warehouse that the opener knows. It is shown if the server sends an empty `warehouseName`. */
  warehouseName?: string
}

export async function findLogistics({ orderNo, type, sellerId, warehouseName }: LogisticsExtras) {
  const asked = { ...me(), orderNumber: orderNo }
  const found = await (type === 'tuihuo'
    ? post<Logistics | undefined>('/app/delivery/return/detail', asked)
    : post<Logistics | undefined>('/app/delivery/detail', { ...asked, userId: sellerId || asked.userId }))
  // If the server sends no field `warehouseName`, the goods come from no warehouse. The opener's warehouse would then
  // be wrong.
  return found && 'warehouseName' in found
    ? { ...found, warehouseName: found.warehouseName || warehouseName }
    : found
}
