import type { OrderDetail } from '@/orders/detail/order-detail'
import { askFor } from '../back-end'

/** What the link says of the order, and of the app's user who has sent it. */
export interface OrderLink {
  userId?: number | string
  userType?: number | string
  orderNo?: string
  /** Of an order that staff pay for their customer. */
  orderType?: string
}

/** What the page shows of it. */
export type PayableOrder = Pick<
  OrderDetail,
  | 'status'
  | 'receiver'
  | 'amountPayable'
  | 'effectiveEndTime'
  | 'goodsList'
  | 'customerBillingDetailResponse'
  | 'managerBillingDetailResponse'
  | 'sellerBillingDetailResponse'
>

/** Whether nothing is left to pay. An order has one bill, that of whoever bought. */
export const isPaid = (order: PayableOrder) =>
  order.status === 'FINISHED' ||
  [
    order.customerBillingDetailResponse,
    order.managerBillingDetailResponse,
    order.sellerBillingDetailResponse,
  ].some(bill => String(bill?.isPayUp) === 'true')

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
