/*
 * Assembles the detail page of an order for its buyer, for staff, for the art-paint centre and for
 * someone who pays on the buyer's behalf. Two routes check who is asking and then share
 * `orderDetail`, which joins the order's record with its bill, payments, goods and contract
 * prices. The bill is computed from the same payment lines that the page lists, so a change to
 * `paymentLines` also changes the totals. Nothing here changes the order.
 */
import type {
  OrderBill,
  BillField,
  FreightChange,
  OrderDetail,
  PaymentLine,
  Replenishment,
  OrderDetailAnswer,
} from '../../src/orders/detail/order-detail'
import type { OrderedLine } from '../../src/orders/goods-lines'
import type { ContractGoodsPrice } from '../../src/orders/order'
import { artPaymentGoods, artPaymentBill } from '../artpaint/detail'
import { payTypeNames } from '../artpaint/vouchers'
import { findGoods, goodsFields, sum } from '../company/catalogue'
import { cities, findBranchCompany, findStore } from '../company/company'
import { contractGoodsPrice, findContract } from '../contracts/contracts'
import { isStoreStaff, storeIdOf } from '../cart/material-list'
import { goodsCost } from '../checkout/entry'
import { freightNames } from '../checkout/freight'
import { callerOf } from '../company/people'
import { refuse, type Area, type Call, type World } from '../world'
import { personContact, orderRecord, orderSubtotal } from './records'
import { findOrder, freightTotal, orders, paymentDeadline, pickUpCodeOf } from './orders'
import type { Order } from './order'

// The detail page of an order.

/** The names of the ways to pay, and the field that each has on the bill of an older order. */
export const paymentWays: Record<string, { text: string; field?: BillField }> = {
  // Ways to pay that only finance records, such as 转账, have the same names as on the bills for art paint.
  ...Object.fromEntries(Object.entries(payTypeNames).map(([payType, text]) => [payType, { text }])),
  WECHAT: { text: '微信', field: 'wechatpayMoney' },
  ALIPAY: { text: '支付宝', field: 'alipayMoney' },
  UNIONPAY: { text: '银联', field: 'unionpayMoney' },
  DELIVERY_CASH: { text: '配送现金', field: 'deliveryCash' },
  DELIVERY_POS: { text: '配送POS', field: 'deliveryPos' },
  DELIVERY_WECHAT: { text: '配送微信', field: 'deliveryWechat' },
  DELIVERY_ALIPAY: { text: '配送支付宝', field: 'deliveryAlipay' },
  CUS_PREPAY: { text: '会员预存款', field: 'preDeposit' },
  CUS_UN_CASH_PREPAY: { text: '' },
  CUS_DONATION_PREPAY: { text: '' },
  CONTRACT: { text: '工程款', field: 'contractPrice' },
  EMP_CREDIT: { text: payTypeNames.EMP_CREDIT!, field: 'empCreditMoney' },
  STORE_CREDIT_MONEY: { text: '门店信用金', field: 'storeCreditMoney' },
  STCREDITLIMIT: { text: '加盟下单额度' },
}

/**
 * Computes the bill from the order's costs and payments. Money that was paid back leaves no
 * amounts per way to pay, and the payments and refunds cancel out in `settled`.
 */
function orderBill(order: Order): OrderBill {
  const { lines, costs, payments, paidBackAt, amountPayable } = order
  const orderAmountSubtotal = orderSubtotal(order)
  // This includes the upstairs fee but no `CONTRACT` payments, as `paymentLines` does. Payments of
  // 300 and a fee of 20 settle 320; once paid back, 300 - 300 leaves 0.
  const settled = sum(paymentLines(order).map(({ amount }) => amount))
  const paid: Partial<Record<BillField, number>> = {}
  for (const { payType, amount } of paidBackAt ? [] : payments) {
    const field = paymentWays[payType]?.field
    // Several payments of the same kind add up: 100 and then 50 by `WECHAT` give 150. The field is
    // still undefined at the first payment, so `sum` has to accept that. Ways to pay without a
    // field count in `settled` but get no amount of their own.
    if (field) paid[field] = sum([paid[field], amount])
  }
  // Credit settles the order but isn't money received. With 500 settled, 200 of it from
  // `EMP_CREDIT`, `totalPay` is 300, while `isPayUp` still compares the full 500 with the
  // subtotal.
  const totalCreditMoney = sum([paid.empCreditMoney, paid.storeCreditMoney])
  return {
    totalPrice: goodsCost(lines),
    freight: freightTotal(costs),
    promotionDiscount: costs.promotionDiscount,
    productCouponDiscount: goodsCost(lines.filter(({ goodsLineType }) => goodsLineType === 'PRODUCT_COUPON')),
    couponDiscount: costs.couponDiscount,
    upstairsFee: costs.upstairsFee,
    orderAmountSubtotal,
    collectionAmount: costs.collectionAmount,
    amountPayable,
    totalPay: sum([settled, -totalCreditMoney]),
    isPayUp: settled >= orderAmountSubtotal,
    ...paid,
    // Staff get the field `empCreditMoney` as `creditMoney`.
    creditMoney: paid.empCreditMoney,
    totalCreditMoney,
  }
}

/**
 * Makes the amount certain, so that it can be summed and negated without a check.
 */
type PaidLine = PaymentLine & { amount: number }

/**
 * Returns the payments of an order, with the fee for carrying the goods upstairs. If the money was paid back, the
 * refunds take the place of the fee.
 */
function paymentLines({ payments, paidBackAt, costs, handover, placedAt }: Order) {
  // An unknown way to pay keeps its line, only without a description.
  const lines = payments
    .filter(({ payType }) => payType !== 'CONTRACT')
    .map(({ payType, amount, time }): PaidLine => ({
      payType,
      payTypeDesc: paymentWays[payType]?.text,
      amount,
      payTime: time,
    }))
  // Each payment gets a counterpart with the negative amount, dated when the money was paid back,
  // so the list adds up to 0.
  if (paidBackAt)
    return [
      ...lines,
      ...lines.map((line): PaidLine => ({ ...line, amount: -line.amount, payTime: paidBackAt })),
    ]
  const { upstairsFee: amount } = costs
  // The fee is dated at the handover or, as long as there is none, at the time of the order. A fee
  // of 0 adds no line.
  const payTime = handover?.time ?? placedAt
  return amount ? [...lines, { payType: 'UPSTAIRS', payTypeDesc: '上楼费', amount, payTime }] : lines
}

/**
 * Joins a stored line with the current catalogue entry of its goods. `retailPrice` comes after the
 * spread, so the price stored with the order wins over one from the catalogue.
 */
export const orderedLine = (
  world: World,
  { id, goodsQty, goodsLineType, ...line }: Order['lines'][number],
): OrderedLine => ({
  goodsId: id,
  ...goodsFields(findGoods(world, id)),
  retailPrice: line.purchasePrice,
  goodsLevelType: findGoods(world, id).level,
  goodsType: goodsLineType,
  qty: goodsQty,
  isEvaluation: line.isEvaluation ?? false,
})

/**
 * Prices the agreed goods of a contract order, taking into account what earlier orders of the
 * contract already took. Orders placed at the same moment or later don't count, nor do cancelled
 * ones.
 */
function contractLines(world: World, { contractNumber, placedAt, lines }: Order): ContractGoodsPrice[] {
  const contract = findContract(world, contractNumber)
  const before = orders(world).filter(
    order =>
      order.contractNumber === contractNumber && order.placedAt < placedAt && order.status !== 'CANCELED',
  )
  const shipped = before.flatMap(order => order.lines)
  return lines
    .filter(({ isAgreed }) => isAgreed)
    .map(({ id, goodsQty }) => {
      // If earlier orders took 30 and 20 of these goods and this one takes 10,
      // `contractGoodsPrice` gets 50 as the quantity before and 10 as the quantity now. Lines that
      // aren't agreed are left out on both sides.
      const same = shipped.filter(line => line.isAgreed && line.id === id)
      return contractGoodsPrice(world, contract, id, sum(same.map(line => line.goodsQty)), goodsQty)
    })
}

/**
 * In milliseconds, 2,592,000,000 in all, because it is compared with a difference of timestamps.
 */
const month = 30 * 24 * 3600_000

/** `party` is the identity type of the person who gets the bill: a customer, a decoration company or staff. */
function orderDetail({ world, ...call }: Call, order: Order, party: number): OrderDetail {
  const { creator, delivery, costs, status } = order
  // `endTime` is taken out so that the spread below doesn't pass it on. `world` was split off from
  // the call in the parameters and has to be put back for `callerOf`.
  const { endTime: _, ...record } = orderRecord(world, order, callerOf({ world, ...call }))
  // If someone ordered on behalf of a customer, that customer is the buyer; otherwise it is the
  // creator.
  const buyer = order.customer ?? creator
  const customer = buyer.identityType === 6 ? personContact(world, buyer) : undefined
  // The branch company follows from the creator's store, not the buyer's. Without a store or a
  // company, `ASC001` is used.
  const company = findBranchCompany(findStore(storeIdOf(world, creator) ?? 0)?.company ?? 'ASC001')
  const isBrought = delivery.deliveryType === 'HOUSE_DELIVERY' && buyer.userId === call.session.userId
  // For a home delivery only the buyer gets the pick-up code, but for `SELF_TAKE` it goes to
  // whoever may see the page. It disappears after the handover, and below it also needs the status
  // `PENDING_RECEIVE`.
  const hasCode = (isBrought || delivery.deliveryType === 'SELF_TAKE') && !order.handover
  // Fields from `artPaymentBill` come last and replace those of the same name in the ordinary
  // bill.
  const bill = { ...orderBill(order), ...artPaymentBill(world, order) }
  // The bill fills exactly one of three fields: the customer's for party 6, the manager's for 2
  // and 3, the seller's for the rest. The last spread, `artPaymentGoods`, can replace anything set
  // before it, so it has to stay at the end.
  return {
    ...record,
    // `...record` already contains these fields. They are named again so that the type check notices if one is renamed.
    shippingAddress: record.shippingAddress,
    estateInfo: record.estateInfo,
    contractNo: record.contractNo,
    artLacquerNo: record.artLacquerNo,
    createTime: order.placedAt,
    effectiveEndTime: paymentDeadline(order),
    pickUpCode: hasCode && status === 'PENDING_RECEIVE' ? pickUpCodeOf(order) : undefined,
    salesNumber: order.salesNumber,
    remark: order.remark,
    decoration: order.decoration,
    deliveryTime: delivery.deliveryTime,
    customer: customer && {
      customerId: buyer.userId,
      customerName: customer.name,
      customerPhone: customer.mobile,
    },
    receiver: delivery.receiver,
    receiverPhone: delivery.receiverPhone,
    ownerPhone: delivery.ownerPhone,
    number: company.number,
    cityName: cities.find(({ id }) => id === company.cityId)?.name,
    customerBillingDetailResponse: party === 6 ? bill : undefined,
    managerBillingDetailResponse: party === 2 || party === 3 ? bill : undefined,
    sellerBillingDetailResponse: [2, 3, 6].includes(party) ? undefined : bill,
    // For orders older than 30 days, the server only has the sum for each way to pay.
    billingPaymentDetails: world.now().getTime() - order.placedAt > month ? undefined : paymentLines(order),
    taxAmount: costs.taxAmount,
    taxRate: costs.taxRate,
    extraCharge: costs.extraCharge,
    freightChanges: costs.freight.map((line): FreightChange => ({
      changeType: freightNames[line.changeType],
      changeAmount: line.changeAmount,
    })),
    goodsList: order.lines.map(line => ({ ...orderedLine(world, line), decimalsQty: line.goodsQty })),
    ...order.stars,
    repmentOrderList: orders(world)
      .filter(({ priRepmentOrdNo }) => priRepmentOrdNo === order.orderNumber)
      .map((addition): Replenishment => ({
        repmentOrdNo: addition.orderNumber,
        createTime: addition.placedAt,
        status: addition.status,
        deliveryType: addition.delivery.deliveryType || undefined,
      })),
    contractNumber: order.contractNumber,
    contractType: order.contractNumber && '工程合同',
    contractOrderDetailList: order.contractNumber ? contractLines(world, order) : undefined,
    ...artPaymentGoods(world, order),
  }
}

export const main: Area = server => {
  // Both routes send the number as `orderNumber`, while `orderDetail` calls it `orderNo`.
  const renamed = ({ orderNo: orderNumber, ...order }: OrderDetail) => ({ orderNumber, ...order })

  const fields = ['userID', 'identityType', 'orderNumber']
  server.route('/app/order/detail', { fields, forPages: true }, call => {
    const { world, session } = call
    const order = findOrder(world, call.fields.orderNumber)
    // The payer isn't included, because the route below serves that person.
    const isOwn = [order.creator, order.customer].some(one => one?.userId === session.userId)
    // The art-paint centre may read the orders that pay for its work.
    const isForCentre = session.identityType === 8 && order.artPayment
    if (!isOwn && !isForCentre && !isStoreStaff(session)) refuse('无权查看他人的订单！')
    return renamed(orderDetail(call, order, session.identityType))
  })

  server.route(
    '/app/order/payForAnother/detail',
    { fields: ['userId', 'userID?', 'identityType', 'orderNumber'], forPages: true },
    (call): OrderDetailAnswer => {
      const { world, session, fields } = call
      const order = findOrder(world, fields.orderNumber)
      // An order without a payer is refused here as well, since undefined doesn't equal the
      // caller's id.
      if (order.payer?.userId !== session.userId) refuse('无权查看他人的订单！')
      // The bill is laid out for the customer, not for the payer who asks: if the customer has
      // identity type 6, it is in `customerBillingDetailResponse`. The code for a home delivery
      // still depends on the session, so a payer who isn't the buyer doesn't get it.
      const customer = order.customer ?? order.creator
      return {
        ...renamed(orderDetail(call, order, customer.identityType)),
        isUseStorePre: true,
        isUseEmpCredit: true,
      }
    },
  )
}
