import type { Amount } from '@/core/amounts'
import { askFor } from '../back-end'

/** What the link says of the order, and of the app's user who has sent it. */
export interface OrderLink {
  userId?: number | string
  userType?: number | string
  orderNo?: string
  /** Of an order that staff pay for their customer. */
  orderType?: string
}

export interface PayableOrder {
  status?: string
  receiver?: string
  amountPayable?: number
  /** Until when it can be paid, in milliseconds. */
  effectiveEndTime?: number
  goodsList?: OrderedGoods[]
}

export interface OrderedGoods {
  coverImageUri?: string
  skuName?: string
  sku?: string
  goodsSpecification?: string
  goodsUnit?: string
  retailPrice?: Amount
  decimalsQty?: Amount
}

/** What every request says of the order. The server takes it from the user whom the link names. */
export const orderFields = ({ orderNo = '', userId = '', userType }: OrderLink) => ({
  userId,
  identityType: userType || '0',
  orderNumber: orderNo,
})

export function findOrder(link: OrderLink) {
  const { orderNumber, userId, identityType } = orderFields(link)
  const fields = { orderNumber, userID: userId, identityType }
  return link.orderType
    ? askFor<PayableOrder>('/app/order/payForAnother/detail', { ...fields, userId }, 'test')
    : askFor<PayableOrder>('/app/order/detail', fields, 'test')
}
