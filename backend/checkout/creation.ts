/*
 * Turns the checkout that the user confirmed into a stored order and answers with what is left to
 * pay. The form fields carry JSON, which is parsed first; then the goods are priced, the discounts
 * and coins worked out, and the total split over deposits and balances. Checks come before
 * changes: the prepared payments are functions that wait for the number of the new order, and they
 * run once it exists. Ordinary orders, coupon purchases and orders paid at the store share this
 * path and differ by a few flags. Art paint orders are created elsewhere and share the reply.
 */
import type { StoredCheckout } from '../../src/buying/hand-off'
import type { FreightLine, OrderPromotion } from '../../src/checkout/order-draft'
import type { DeliveryInfo } from '../../src/checkout/submission/delivery-info'
import type { BillingInfo } from '../../src/checkout/submission/request'
import type { CreatedOrder } from '../../src/payment/payable'
import {
  artOrderRequestFields,
  artPaymentRequestFields,
  createArtOrder,
  createLaterArtPayment,
} from '../artpaint/payments'
import { payerBalances, preparePaymentFromBalance, type StoredPayment } from '../wallet/balances'
import { sum, yuan } from '../company/catalogue'
import { changeCoins, coinBalance } from '../loyalty/coins'
import { buyerOf, checkCoupons, setCouponsUsed } from '../loyalty/coupons'
import { removeOrderedGoods } from '../cart/material-list'
import type { PricedOrderLine, Order, Costs } from '../orders/order'
import { freightTotal, markPaid, placeOrder } from '../orders/orders'
import { callerOf } from '../company/people'
import { prepareCouponPickUp } from '../loyalty/product-coupons'
import { promotionsDiscount, prepareDepositPayments } from '../goods/promotions'
import { usableReceipts } from '../wallet/receipts'
import { refuse, type Area, type Call, type Fields, type World } from '../world'
import { warehousePickupDiscount } from './delivery'
import { goodsCost, pricedLines, orderPriceStoreId, coinsWorth, type CheckoutRequest } from './entry'

// Creates an order once the user has confirmed it. The server calculates the sums again, and refuses the order if the
// app's sums are different.

function readOrder({ fields }: Call) {
  // T only names the expected type, as JSON.parse doesn't compare the value with it. A field that
  // is absent or isn't JSON makes the parse throw, before anything has been changed.
  const read = <T>(name: string) => JSON.parse(fields[name]!) as T
  return {
    goodsList: read<NonNullable<CheckoutRequest['goodsList']>>('goodsInfo'),
    productCouponList: read<StoredCheckout['productCouponList']>('productCouponInfo'),
    promotions: read<OrderPromotion[]>('promotionInfo'),
    delivery: read<DeliveryInfo>('deliveryInfo'),
    billing: read<BillingInfo>('billingInfo'),
    freightLines: read<FreightLine[]>('freightChangeList'),
    couponIds: read<number[]>('cashCouponIds'),
  }
}

/**
 * Derived from readOrder, so that a field added there reaches calculateOrder without a second
 * declaration.
 */
type ConfirmedOrder = ReturnType<typeof readOrder>

/** Returns the gifts that the user has chosen, as order lines with the price 0. */
function chosenGifts(world: World, promotions: OrderPromotion[]): PricedOrderLine[] {
  // The gifts go through pricedLines to get the same goods fields as sold lines, at the usual
  // price because no purchasePrice is passed. Afterwards purchasePrice becomes 0, while markPrice
  // and retailPrice keep the real price. A promotion without presentInfo adds no line.
  const chosen = promotions.flatMap(({ presentInfo = [] }) => presentInfo)
  const goodsList = chosen.map(({ id = '', qty = '' }) => ({ id, qty }))
  return pricedLines(world, { goodsList, productCouponList: null }).map(line => ({
    ...line,
    goodsLineType: 'PRESENT',
    purchasePrice: 0,
  }))
}

function calculateOrder(
  call: Call,
  { billing, delivery, freightLines, couponIds, promotions, ...goods }: ConfirmedOrder,
) {
  const { world, session, fields } = call
  const storeId = orderPriceStoreId(world, session, fields.customerId)
  const lines = pricedLines(world, goods, storeId)
  if (!lines.length) refuse('请选择要购买的商品！')
  // Discounts, coupons and cost are based on the GOODS lines alone. Lines from product coupons
  // stay in the order but add nothing to its total.
  const sold = lines.filter(({ goodsLineType }) => goodsLineType === 'GOODS')
  const discount = promotionsDiscount(world, sold, storeId)
  const freight = freightTotal({ freight: freightLines })
  // A missing figure becomes NaN, which equals no number, so the order is refused then too. The
  // pickup discount is not part of this comparison; it is added to the costs below.
  if (Number(billing.orderDiscount) !== discount || Number(billing.freight) !== freight)
    refuse('订单金额有变化，请重新确认订单！')
  const cost = goodsCost(sold)
  // The order of the reductions matters: promotions first, then coupons, then coins on what
  // remains of the goods. With goods for 200, a promotion of 20 and goods coupons of 30, coins can
  // pay at most 150. An offer of 2000 coins is worth 200, so the discount stops at 150 and the
  // order uses 1500 coins.
  const coupons = checkCoupons(world, buyerOf(world, session, fields.customerId), couponIds, cost - discount)
  const coinDiscount = coinsWorth(Number(billing.quenCoinQuantity), yuan(cost - discount - coupons.goods))
  // A freight coupon takes off no more than the freight: a coupon of 50 on a freight of 30 counts
  // as 30. Otherwise the surplus would lower the price of the goods.
  const costs: Costs = {
    freight: freightLines,
    promotionDiscount: sum([
      discount,
      warehousePickupDiscount(world, delivery.deliveryType || undefined, sold),
      coinDiscount,
    ]),
    couponDiscount: sum([coupons.goods, Math.min(coupons.freight, freight), coupons.deposit]),
    extraCharge: Number(billing.extraCharge) || 0,
    taxRate: Number(fields.taxRate) || 0,
    taxAmount: Number(fields.taxAmount) || 0,
    collectionAmount: Number(billing.collectionAmount) || 0,
  }
  // For example, goods for 1000 with a promotion of 100, coins worth 50, a goods coupon of 200,
  // freight of 30 and a freight coupon of 50 give 1000 + 30 - 150 - 230 = 650. The
  // collectionAmount is kept in the costs but doesn't change the total.
  const { promotionDiscount = 0, couponDiscount = 0, extraCharge, taxAmount } = costs
  return {
    lines: [...lines, ...chosenGifts(world, promotions)],
    costs,
    // The order takes only as many coins as it can use.
    coins: Math.ceil(yuan(coinDiscount * 10)),
    total: Math.max(0, sum([cost, freight, extraCharge, taxAmount, -promotionDiscount, -couponDiscount])),
  }
}

/**
 * Checks that the coins, deposits, balances and the advance receipt are large enough for their parts of the price.
 * Returns the function that takes this money for the order (`take`), and the amount that the user still has to pay
 * (`left`).
 */
export function prepareBalancePayments(call: Call, billing: BillingInfo, total: number) {
  // Nothing is taken here. The caller must run the returned function once the order has its
  // number.
  const payer = callerOf(call)
  const { advOrderNo } = billing
  const { customerId, promotionId, cusUnCashPreDeposit, cusDonationPreDeposit } = call.fields
  const receipt = usableReceipts(call.world, payer.user.storeId, customerId).find(
    one => one.advOrderNo === advOrderNo,
  )
  if (advOrderNo && !receipt) refuse('预收款不存在！')
  const coins = Number(billing.quenCoinQuantity)
  if (coins > coinBalance(call.world, call.session)) refuse('Quencoin不足！')
  // The order of these keys is the order in which the balances are used up. The receipt comes last
  // and offers its own payAmount, not a sum from the request.
  const payments = {
    EMP_CREDIT: billing.empCreditMoney,
    STORE_CREDIT_MONEY: billing.storeCreditMoney,
    ST_PREPAY: billing.stPreDeposit,
    CUS_PREPAY: billing.cusPreDeposit,
    REBATE: billing.storeSubvention,
    ADVORDER: receipt?.payAmount,
  }
  const deposited = sum([cusUnCashPreDeposit, cusDonationPreDeposit])
  if (deposited > total) refuse('付款金额有错，请检查后重新输入！')
  let left = yuan(total - deposited)
  // Each entry takes one part of the money when it gets the order number. Preparing them all first
  // means that a refusal during preparation comes before any of these functions has run.
  const prepared: ((orderNumber: string) => StoredPayment | StoredPayment[])[] = [
    prepareDepositPayments(call.world, deposited, customerId || payer.user.userId, promotionId),
  ]
  for (const [payType, offered] of Object.entries(payments)) {
    // Each source pays at most what is still open. With 400 left, 300 offered from EMP_CREDIT and
    // 200 from STORE_CREDIT_MONEY, the first pays 300 and the second 100; the sources after them
    // get an amount of 0 and add no payment.
    const amount = Math.min(left, Number(offered) || 0)
    if (amount)
      prepared.push(
        preparePaymentFromBalance(call.world, payer, call.fields, { payType, advOrderNo }, amount),
      )
    left = yuan(left - amount)
  }
  const take = (orderNumber: string) => {
    if (coins) changeCoins(call.world, call.session, -coins, '订单抵扣')
    return prepared.flatMap(takePart => takePart(orderNumber))
  }
  return { left, take }
}

/**
 * Keep the order of the steps: calculation and balance checks can refuse the order, so they run
 * before the cart is emptied and the coupons are marked as used.
 */
function createConfirmedOrder(
  call: Call,
  kind: Pick<Order, 'buysCoupons'> & { isPaidAtStore?: boolean } = {},
) {
  const { world, session, fields } = call
  const confirmed = readOrder(call)
  const { total, coins, ...counted } = calculateOrder(call, confirmed)
  // Replaces the number of coins that the app offered by the number the order can use, so that the
  // balance check and the deduction both work with the smaller number.
  const billing = { ...confirmed.billing, quenCoinQuantity: coins }
  const { left, take } = prepareBalancePayments(call, billing, total)
  const pickUp = prepareCouponPickUp(world, confirmed.productCouponList)
  removeOrderedGoods(world, session, [...confirmed.goodsList, ...confirmed.productCouponList])
  setCouponsUsed(world, confirmed.couponIds)
  // An order paid at the store waits for receipt whatever is left to pay. Others are UNPAID while
  // something is left, and an order that buys coupons begins as UNPAID even if nothing is.
  const order = placeOrder(world, {
    ...counted,
    status: kind.isPaidAtStore ? 'PENDING_RECEIVE' : left || kind.buysCoupons ? 'UNPAID' : 'PENDING_SHIPMENT',
    creator: session,
    customer: fields.customerId ? buyerOf(world, session, fields.customerId) : undefined,
    delivery: confirmed.delivery,
    buysCoupons: kind.buysCoupons,
    remark: fields.remark,
    decoration: fields.decoration,
    salesNumber: fields.salesNumber,
    total,
    amountPayable: fields.currentPayMoney ? Number(fields.currentPayMoney) : left,
    payments: [],
    couponIds: confirmed.couponIds,
    coins,
    priRepmentOrdNo: fields.priRepmentOrdNo || undefined,
  })
  // The payments are added after placeOrder because the prepared functions need the order number.
  order.payments.push(...take(order.orderNumber))
  pickUp(order.orderNumber)
  // A coupon order that the balances cover fully still has the status UNPAID at this point, and no
  // payment follows that could complete it, so it is marked as paid here.
  if (kind.buysCoupons && !left) markPaid(world, order)
  return order
}

/** If something is left to pay, the app opens the payment. */
export const createdOrderReply = (
  call: Call,
  { orderNumber, amountPayable, status, delivery, customer }: Order,
): CreatedOrder => ({
  orderNumber,
  amountPayable,
  amountPayable1: amountPayable,
  isPayUp: status !== 'UNPAID',
  isCashDelivery: delivery.deliveryType === 'HOUSE_DELIVERY',
  ...payerBalances(call.world, callerOf(call), { customerId: customer?.userId }),
})

export const main: Area = server => {
  const order = (
    'userId identityType cityId customerId type? empId? remark auditNo salesNumber goodsInfo productCouponInfo ' +
    'promotionInfo deliveryInfo billingInfo freightChangeList cashCouponIds warrantCodes? decoration? priRepmentOrdNo?'
  ).split(' ')
  const sellers = ['assistEmpId', 'assistEmpName', 'assistEmpPhone', 'assistStoreId', 'assistStoreName']
  const designer = ['designerId?', 'designerName?', 'designerPhone?', 'designerStoreId?']
  const deposits = ['cusUnCashPreDeposit?', 'cusDonationPreDeposit?', 'promotionId?']
  const whole = [...order, ...designer, ...deposits, 'voucherPicture', 'taxRate?', 'taxAmount?']

  const isArtPaint = ({ orderType }: Fields) => orderType === 'ART_LACQUER'
  // The list of fields depends on the orderType in the request, by the same test that picks the
  // function below. Both must stay in step, or a function would run on the fields of the other
  // kind.
  const either = (fields: Fields) => (isArtPaint(fields) ? artOrderRequestFields : [...whole, ...sellers])
  server.route('/app/order/create', { fields: either }, call =>
    createdOrderReply(call, isArtPaint(call.fields) ? createArtOrder(call) : createConfirmedOrder(call)),
  )
  server.route('/app/order/go/currentPay', { fields: artPaymentRequestFields }, call =>
    createdOrderReply(call, createLaterArtPayment(call)),
  )

  const coupons = ['productCouponSubjectType', 'currentPayMoney?']
  server.route('/app/order/create/BuyCouponOrder', { fields: [...whole, ...coupons] }, call =>
    createdOrderReply(call, createConfirmedOrder(call, { buysCoupons: true })),
  )

  // This route lists no tax or deposit fields. Where taxRate and taxAmount are absent,
  // calculateOrder counts them as 0.
  server.route(
    '/app/order/create/JMSelfTake',
    { fields: [...order, ...sellers, 'voucherPicture?'] },
    (call): CreatedOrder => {
      // The status is PENDING_RECEIVE even when money is owed, so createdOrderReply would report
      // the order as paid. Here isPayUp comes from the amount instead.
      const { orderNumber, amountPayable } = createConfirmedOrder(call, { isPaidAtStore: true })
      return { orderNumber, isPayUp: !amountPayable }
    },
  )
}
