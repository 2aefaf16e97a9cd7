import { amountIn, numberIn } from '@/core/server/answers'
import { areReceiptsPersonal } from '@/core/rules'
import { identities, isStoreStaff } from '@/core/user'
import type { Payable } from '@/payment/payable'
import { isCouponOrder, type ForAnother, type Order } from '../order'

/** An order as the pay sheet takes it; `forAnother` when it comes from the lists that staff pay for their customers. */
export function payableOf(order: Order, isDetail: boolean, forAnother?: ForAnother): Payable {
  const { orderNo, amountPayable, amountPayable1, empId, advOrderList, customerPhone } = order
  const isOfFirm = isDetail
    ? Boolean(order.storeName)
    : Number(order.creatorOrderIdentityType) === identities.projectManager
  // Whoever has paid in money uses it himself.
  const isOwnOnly = areReceiptsPersonal && isStoreStaff() && isOfFirm
  return {
    ...order,
    orderNumber: orderNo,
    // An amount that isn't known is not 0: that would settle the order.
    amountPayable: amountIn(amountPayable),
    amountPayable1: numberIn(amountPayable1),
    customerType: Number(empId) && (!isDetail || forAnother) ? 'COMPANY' : undefined,
    coupons: isCouponOrder(order) ? 'whole' : undefined,
    isForAnother: Boolean(forAnother),
    advOrderList: isOwnOnly
      ? advOrderList?.filter(receipt => receipt.customerPhone === customerPhone)
      : advOrderList,
  }
}
