/*
 * Builds the summary of an order for the lists and the detail page. `orderRecord` first works out
 * who the buyer is, then gathers contacts, address, goods and amounts through the smaller
 * functions here, and adds the payment choices while the order is unpaid. The balances among them
 * belong to the viewer, so two people can get different records of one order. The module keeps no
 * state, and the return pages reuse its contact and address functions.
 */
import type { OrderPlace } from '../../src/address/address'
import type { OrderSummary } from '../../src/orders/order'
import { payerBalances } from '../wallet/balances'
import { artPaymentBill } from '../artpaint/detail'
import { isEarmarked } from '../company/activities'
import { findGoods, goodsFields, sum, yuan } from '../company/catalogue'
import { findDepot } from '../checkout/depots'
import { goodsCount } from '../checkout/entry'
import { companyOfProjectManager } from '../company/decoration-companies'
import { findUser, type Person } from '../company/people'
import { findIndividualCustomer } from '../customers/book'
import { usableReceipts } from '../wallet/receipts'
import type { Session, World } from '../world'
import { paymentTimeLeft } from './orders'
import type { Order } from './order'
import { deliveryTexts, orderStatusTexts } from './texts'

// Describes orders in the form that the app gets for its lists and the detail page.

/** Returns a person's name, phone and store, even if the person has no account. */
export function personContact(world: World, { userId, identityType }: Session) {
  // A missing account is no error: the lookups below can fill the gaps, and what nobody knows
  // stays undefined.
  const known = findUser(world, { userId, identityType })?.user
  // Only identity type 2 is looked up among the companies, by the user's id.
  const company = identityType === 2 ? companyOfProjectManager(world, userId) : undefined
  // An employee of the company comes before an individual customer with the same id.
  const found =
    company?.employeeVOList.find(({ id }) => id === userId) ?? findIndividualCustomer(world, userId)
  // Name and phone come from the account first, but the store comes from the company first. Each
  // field falls back by itself, so an account without a phone can still get one from the other
  // source.
  return {
    name: known?.name ?? found?.name,
    mobile: known?.mobile ?? found?.mobile,
    storeName: company?.storeName ?? known?.storeName,
  }
}

/**
 * Missing parts are skipped. A place with no parts gives an empty text, which lets
 * `handoverAddress` go on to its next choice.
 */
export const addressText = (place: OrderPlace) =>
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

/**
 * Returns where the customer gets the goods: the delivery address, or the store or warehouse where they are collected.
 */
function handoverAddress(delivery: Order['delivery']) {
  const { deliveryType, wareHouseNo, bookingStoreAddress, bookingStoreName } = delivery
  // Goods collected at a warehouse return early, so a delivery address or store in the same order
  // has no effect on the text.
  if (deliveryType === 'STOREHOUSE_SELF') {
    const { wareHouseName, warehouseAddress } = findDepot(wareHouseNo)
    // All hyphens are taken out of the address before the name follows: "A-B-C" and "D" give
    // "ABCD".
    return `${warehouseAddress.replaceAll('-', '')}${wareHouseName}`
  }
  const store = [bookingStoreAddress, bookingStoreName].join('')
  // The order of the choices matters. Goods collected at a store show the store, or the delivery
  // address if no store is known. Other deliveries show the delivery address first and the store
  // only if that is empty.
  return (deliveryType === 'SELF_TAKE' && store) || addressText(delivery) || store
}

/** Returns how much of an order is paid with the money of its contract. */
export const paidByContract = ({ payments }: Order) =>
  sum(payments.map(({ payType, amount }) => (payType === 'CONTRACT' ? amount : 0)))

/**
 * Returns what the customer pays for an order: with the fee for carrying the goods upstairs, without what the contract
 * covers.
 */
export const orderSubtotal = (order: Order) =>
  yuan(order.total + (order.costs.upstairsFee ?? 0) - paidByContract(order))

export function orderRecord(world: World, order: Order, viewer: Person): OrderSummary {
  const { creator, delivery, lines, status } = order
  // An order without a customer belongs to its creator only if the creator has identity type 6.
  // Otherwise there is no buyer, and the customer's id, name and phone stay undefined.
  const buyer = order.customer ?? (creator.identityType === 6 ? creator : undefined)
  const customer = buyer && personContact(world, buyer)
  const isStaffs = creator.identityType === 0
  const isUnpaid = status === 'UNPAID'
  // These are the balances of the viewer, who may pay for somebody else; the buyer is passed only
  // as an id.
  const { payWarrant, ...funds } = payerBalances(world, viewer, { customerId: buyer?.userId })
  // Built for each order, but added to the record only if the order is unpaid.
  const due: Partial<OrderSummary> = {
    amountPayable1: order.amountPayable,
    isCashDelivery: delivery.deliveryType === 'HOUSE_DELIVERY',
    isZKZY: lines.some(({ id }) => isEarmarked(findGoods(world, id))),
    advOrderList: usableReceipts(world, viewer.user.storeId, buyer?.userId),
    payWarrant,
    ...funds,
  }
  // The payment choices come last, and spreading `false` adds nothing for other statuses. A
  // missing delivery type is shown as `SELF_TAKE`. `returnWay` is 2 for orders with groups, whose
  // promotion goods `readQuantities` accepts only in whole groups. The subtotal of an art payment
  // bill, if there is one, replaces `orderSubtotal`: without it, a total of 500 with 30 for
  // carrying upstairs and 200 from the contract gives 330.
  return {
    orderNo: order.orderNumber,
    status,
    statusDesc: orderStatusTexts[status],
    deliveryType: order.buysCoupons ? '购买产品券' : deliveryTexts[delivery.deliveryType || 'SELF_TAKE'],
    isEngineeringOrder: Boolean(order.contractNumber),
    priRepmentOrdNo: order.priRepmentOrdNo,
    fwPayType: order.artPayment?.kind,
    artLacquerNo: order.artPayment?.fwOrderNo,
    endTime: isUnpaid ? paymentTimeLeft(world, order) : undefined,
    isEvaluated: order.isEvaluated ?? false,
    returnWay: order.groups ? 2 : 1,
    customerId: buyer?.userId,
    customerName: customer?.name,
    customerPhone: customer?.mobile,
    storeName: customer?.storeName ?? personContact(world, creator).storeName,
    salesConsultName: '林晓',
    ownerName: delivery.ownerName,
    creatorName: personContact(world, creator).name,
    creatorOrderIdentityType: creator.identityType,
    empId: isStaffs && buyer?.identityType === 2 ? creator.userId : undefined,
    ascriptionSeller: true,
    goodsImgList: lines.map(({ id }) => goodsFields(findGoods(world, id)).coverImageUri),
    count: goodsCount(lines),
    orderAmountSubtotal: artPaymentBill(world, order).orderAmountSubtotal ?? orderSubtotal(order),
    shippingAddress: handoverAddress(delivery),
    estateInfo: delivery.estateInfo,
    contractNo: delivery.contractNo,
    amountPayable: order.amountPayable,
    ...(isUnpaid && due),
  }
}
