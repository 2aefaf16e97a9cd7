import type { OrderDetail } from '@/orders/detail/order-detail'
import { askBackEnd } from '../back-end'

/** The data in the link: the order, and the user of the app who has sent the link. */
export interface PayLink {
  userId?: number | string
  userType?: number | string
  orderNo?: string
  /** Set if staff pay the order for their customer. */
  orderType?: string
}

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

/**
 * Tells whether the order is paid. It has only one of the three bills: the one of the buyer, who is a customer, a
 * project manager or a seller.
 */
export const isPaid = (order: PayableOrder) =>
  order.status === 'FINISHED' ||
  [
    order.customerBillingDetailResponse,
    order.managerBillingDetailResponse,
    order.sellerBillingDetailResponse,
  ].some(bill => String(bill?.isPayUp) === 'true')

/**
 * Returns the fields that name the order in every request. For the server, the request comes from the user whom the
 * link names.
 */
export const payLinkFields = ({ orderNo = '', userId = '', userType }: PayLink) => ({
  userId,
  identityType: userType || '0',
  orderNumber: orderNo,
})

export function loadPayableOrder(link: PayLink) {
  const { orderNumber, userId, identityType } = payLinkFields(link)
  const fields = { orderNumber, userID: userId, identityType }
  return link.orderType
    ? askBackEnd<PayableOrder>('/app/order/payForAnother/detail', { ...fields, userId }, 'test')
    : askBackEnd<PayableOrder>('/app/order/detail', fields, 'test')
}
