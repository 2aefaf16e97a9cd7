import type { OrderPlace } from '../../src/address/address'
import type { ListedOrder } from '../../src/orders/order'
import { fundsOf } from '../wallet/balances'
import { workBill } from '../artpaint/detail'
import { isEarmarked } from '../company/activities'
import { findGoods, goodsFields, sum, yuan } from '../company/catalogue'
import { depotOf } from '../checkout/depots'
import { countOf } from '../checkout/entry'
import { companyOfManager } from '../company/decoration-companies'
import { personOf, type Person } from '../company/people'
import { findPerson } from '../customers/book'
import { receiptsOf } from '../wallet/receipts'
import type { Session, World } from '../world'
import { payTimeLeft } from './orders'
import type { Order } from './order'
import { deliveryTexts, orderStatusTexts } from './texts'

// An order as the lists and the detail send it.

/** Who stands behind an order, also when he has no account. */
export function namedPerson(world: World, { userId, identityType }: Session) {
  const known = personOf(world, { userId, identityType })?.user
  const company = identityType === 2 ? companyOfManager(world, userId) : undefined
  const found = company?.employeeVOList.find(({ id }) => id === userId) ?? findPerson(world, userId)
  return {
    name: known?.name ?? found?.name,
    mobile: known?.mobile ?? found?.mobile,
    storeName: company?.storeName ?? known?.storeName,
  }
}

export const addressOf = (place: OrderPlace) =>
  [
    place.deliveryProvince,
    place.deliveryCity,
    place.deliveryCounty,
    place.deliveryStreet,
    place.residenceName,
    place.detailedAddress,
  ]
    .filter(Boolean)
    .join('')

/** Where the goods come to, or where the customer collects them himself. */
function handoverAddress(delivery: Order['delivery']) {
  const { deliveryType, wareHouseNo, bookingStoreAddress, bookingStoreName } = delivery
  if (deliveryType === 'STOREHOUSE_SELF') {
    const { wareHouseName, warehouseAddress } = depotOf(wareHouseNo)
    return `${warehouseAddress.replaceAll('-', '')}${wareHouseName}`
  }
  const store = [bookingStoreAddress, bookingStoreName].join('')
  return (deliveryType === 'SELF_TAKE' && store) || addressOf(delivery) || store
}

/** What the money paid into its contract takes off an order. */
export const fromContract = ({ payments }: Order) =>
  sum(payments.map(({ payType, amount }) => (payType === 'CONTRACT' ? amount : 0)))

/** What the goods and their way cost, and what was paid for carrying them up. */
export const subtotalOf = (order: Order) =>
  yuan(order.total + (order.costs.upstairsFee ?? 0) - fromContract(order))

export function orderRecord(world: World, order: Order, viewer: Person): ListedOrder {
  const { creator, delivery, lines, status } = order
  const buyer = order.customer ?? (creator.identityType === 6 ? creator : undefined)
  const customer = buyer && namedPerson(world, buyer)
  const isStaffs = creator.identityType === 0
  const isUnpaid = status === 'UNPAID'
  const { payWarrant, ...funds } = fundsOf(world, viewer, { customerId: buyer?.userId })
  const due: Partial<ListedOrder> = {
    amountPayable1: order.amountPayable,
    isCashDelivery: delivery.deliveryType === 'HOUSE_DELIVERY',
    isZKZY: lines.some(({ id }) => isEarmarked(findGoods(world, id))),
    advOrderList: receiptsOf(world, viewer.user.storeId, buyer?.userId),
    payWarrant,
    ...funds,
  }
  return {
    orderNo: order.orderNumber,
    status,
    statusDesc: orderStatusTexts[status],
    deliveryType: order.buysCoupons ? '购买产品券' : deliveryTexts[delivery.deliveryType || 'SELF_TAKE'],
    isEngineeringOrder: Boolean(order.contractNumber),
    priRepmentOrdNo: order.priRepmentOrdNo,
    fwPayType: order.artPayment?.kind,
    artLacquerNo: order.artPayment?.fwOrderNo,
    endTime: isUnpaid ? payTimeLeft(world, order) : undefined,
    isEvaluated: order.isEvaluated ?? false,
    returnWay: order.groups ? 2 : 1,
    customerId: buyer?.userId,
    customerName: customer?.name,
    customerPhone: customer?.mobile,
    storeName: customer?.storeName ?? namedPerson(world, creator).storeName,
    salesConsultName: '林晓',
    ownerName: delivery.ownerName,
    creatorName: namedPerson(world, creator).name,
    creatorOrderIdentityType: creator.identityType,
    empId: isStaffs && buyer?.identityType === 2 ? creator.userId : undefined,
    ascriptionSeller: true,
    goodsImgList: lines.map(({ id }) => goodsFields(findGoods(world, id)).coverImageUri),
    count: countOf(lines),
    orderAmountSubtotal: workBill(world, order).orderAmountSubtotal ?? subtotalOf(order),
    shippingAddress: handoverAddress(delivery),
    estateInfo: delivery.estateInfo,
    contractNo: delivery.contractNo,
    amountPayable: order.amountPayable,
    ...(isUnpaid && due),
  }
}
