import { requiredAmount, parseNumber } from '@/core/server/answers'
import { areAdvanceReceiptsForOwnOrders } from '@/core/rules'
import { identities, isStoreStaff } from '@/core/user'
import type { Payable } from '@/payment/payable'
import { isCouponOrder, type CustomerPaymentList, type CustomerOrder } from '../order'

/** `forAnother` is set if staff pay the order for a customer. */
export function payableOrder(
  order: CustomerOrder,
  isDetail: boolean,
  forAnother?: CustomerPaymentList,
): Payable {
  const { orderNo, amountPayable, amountPayable1, empId, advOrderList, customerPhone } = order
  const isOfFirm = isDetail
    ? Boolean(order.storeName)
    : Number(order.creatorOrderIdentityType) === identities.projectManager
  // For an order of a decoration company, only use the advance receipts of the order's customer.
  const isOwnOnly = areAdvanceReceiptsForOwnOrders && isStoreStaff() && isOfFirm
  return {
    ...order,
    orderNumber: orderNo,
    // `requiredAmount` throws if the amount is missing. With 0 instead, the order would count as paid.
    amountPayable: requiredAmount(amountPayable),
    amountPayable1: parseNumber(amountPayable1),
    customerType: Number(empId) && (!isDetail || forAnother) ? 'COMPANY' : undefined,
    coupons: isCouponOrder(order) ? 'whole' : undefined,
    isForAnother: Boolean(forAnother),
    advOrderList: isOwnOnly
      ? advOrderList?.filter(receipt => receipt.customerPhone === customerPhone)
      : advOrderList,
  }
}
