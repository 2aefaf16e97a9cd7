import type { DeliveryInfo } from '../../src/checkout/submission/delivery-info'
import type { BillingInfo } from '../../src/checkout/submission/request'
import type { ArtPayment, PaymentKind, Order } from '../orders/order'
import { preparePaymentFromBalance } from '../wallet/balances'
import { sum, yuan } from '../company/catalogue'
import { buyerOf, setCouponsUsed } from '../loyalty/coupons'
import { intentDeposit } from '../company/effects'
import { newNumber } from '../numbers'
import { cancelOrder, markPaid, placeOrder } from '../orders/orders'
import { callerOf, findUser } from '../company/people'
import { checkFields, refuse, type Area, type Call, type Fields } from '../world'
import { costOfLines, artPaymentLines } from './lines'
import {
  artOrders,
  beginSellerInspection,
  findArtOrder,
  findPaymentLeftToOthers,
  mustBeEditable,
  artOrderOfPayment,
  nextPaymentKind,
} from './orders'
import type { ArtOrder } from './order'
import {
  newOrderPriceAccount,
  dealerPayer,
  depositBounds,
  amountsDue,
  createArtOrderLines,
  type SentWall,
} from './settlement'

// Creates art-paint orders and their payments. The server calculates each amount again, and refuses a different one.

const sharedFields = (
  'userId identityType fwPayType salesNumber billingInfo cashCouponIds remark paymentMethod recommender ' +
  'recommenderPhone transferTime voucherPicture tessaryMoney? rebateType? currentPayMoney currentMinPayMoney'
).split(' ')

export const artOrderRequestFields = [
  ...sharedFields,
  ...(
    'cityId customerId designerId designerName designerPhone assistEmpId assistEmpName assistEmpPhone assistStoreId ' +
    'assistStoreName fwOrderNo goodsInfo productCouponInfo? promotionInfo deliveryInfo auditNo type? empId? decoration? ' +
    'orderType'
  ).split(' '),
]

const wallFields =
  'id qty goodsLineType colorNumber area addProcedure? subtractProcedure? actualPrice? height width styleNumber acreage ' +
  'decimalsQty proofingNo? samplePlate?'

const parseField = <T>(fields: Fields, name: string) => JSON.parse(fields[name]!) as T

/** Returns who pays in place of the user: finance, or the store's boss (`ONLINE`). */
function otherPayer({ paymentMethod }: Fields): ArtPayment['leftTo'] {
  if (!paymentMethod) return undefined
  return paymentMethod === 'FINANCE' || paymentMethod === 'ONLINE' ? paymentMethod : refuse('付款方式错误！')
}

/** Refuses a transfer outside the app that has a date but no pictures, or pictures but no date. */
const checkTransferProof = ({ transferTime, voucherPicture }: Fields) =>
  Boolean(transferTime) === Boolean(voucherPicture) || refuse('到账日期和凭证信息必须同时提交！')

interface NewPayment {
  kind: PaymentKind
  /** The whole amount of the payment. */
  money: number
  /** The part that the user still has to pay. By default, the whole amount. */
  open?: number
  /** The smallest amount that finance or the store's boss may pay. By default, all that is still to pay. */
  least?: number
  leftTo?: ArtPayment['leftTo']
}

/** In the lists of orders, the payment is an order of its own. */
export function addArtPayment(
  { world, session, fields }: Call,
  order: ArtOrder,
  { kind, money, open = money, least = open, leftTo }: NewPayment,
) {
  const { transferTime, voucherPicture } = fields
  const payment = placeOrder(world, {
    status: 'UNPAID',
    creator: session,
    customer: order.customer,
    lines: artPaymentLines(world, order.lines),
    delivery: order.site,
    remark: fields.remark,
    decoration: order.decoration,
    salesNumber: fields.salesNumber,
    costs: { freight: [] },
    total: money,
    amountPayable: open,
    payments: [],
    artPayment: {
      fwOrderNo: order.number,
      kind,
      ...(leftTo && { leftTo, least, transferTime, voucherPicture }),
    },
  })
  order.payments.push(payment)
  return payment
}

// A new order

export function createArtOrder(call: Call): Order {
  const { world, session, fields } = call
  if (fields.fwPayType !== 'DEPOSIT_ORDER') refuse('付款类型错误！')
  if (session.identityType === 0 && !fields.type) refuse('请选择客户类型！')
  const delivery = parseField<DeliveryInfo>(fields, 'deliveryInfo')
  if (!delivery.receiver || !delivery.receiverPhone || !delivery.deliveryCity) refuse('请选择施工地址！')
  checkTransferProof(fields)
  const walls = parseField<SentWall[]>(fields, 'goodsInfo')
  for (const wall of walls) checkFields('goodsInfo', wall, wallFields.split(' '))
  const own = { type: session.identityType === 2 ? 'COMPANY' : fields.type, customerId: fields.customerId }
  const account = newOrderPriceAccount(session, own)
  const lines = createArtOrderLines(world, account, walls)
  if (!lines.length) refuse('请选择效果商品！')
  const { least, most } = depositBounds(costOfLines(world, account, lines), lines)
  const money = Number(fields.currentPayMoney)
  if (!(money >= least) || (most && money > most)) refuse('定金金额有变化，请重新确认订单！')

  const order: ArtOrder = {
    number: newNumber(world, 'FW'),
    status: lines.some(({ sku }) => sku === intentDeposit.sku) ? 'TO_BE_CONFIRMED' : 'DISTRIBUTION',
    sellerDispatch: false,
    placedAt: world.now().getTime(),
    creator: session,
    customer: buyerOf(world, session, fields.customerId),
    storeId: findUser(world, session)?.user.storeId ?? 0,
    site: delivery,
    lines,
    surcharges: [],
    records: [],
    clockIns: [],
    payments: [],
    couponIds: [],
    decoration: fields.decoration,
    remark: fields.remark,
    ...wishedDates(delivery.deliveryTime),
    ...designerAndAssistants(fields),
    recommender: fields.recommender,
    recommenderPhone: fields.recommenderPhone,
  }
  artOrders(world).unshift(order)
  return addArtPayment(call, order, { kind: 'DEPOSIT_ORDER', money, least, leftTo: otherPayer(fields) })
}

/** Reads the customer's preferred dates from a text such as "期望基检日期2026-01-05,期望施工日期". */
const wishedDates = (text = '') => {
  const [baseInspectTime, constructTime] = ['基检', '施工'].map(
    kind => new RegExp(`期望${kind}日期([\\d-]{10})`).exec(text)?.[1],
  )
  return { baseInspectTime, constructTime }
}

/** Returns the designer's share of the price. Refuses more than 20 %. */
const designerRebate = ({ tessaryMoney, rebateType }: Fields) => {
  if (!tessaryMoney) return {}
  const part = Number(tessaryMoney)
  return part >= 0 && part <= 0.2 ? { tessaryMoney, rebateType } : refuse('返佣比例错误！')
}

/**
 * Returns the designer who brought the customer, and the sellers who assist. Several sellers are separated by commas.
 */
const designerAndAssistants = (fields: Fields) => ({
  designerName: fields.designerName,
  designerPhone: fields.designerPhone,
  assistEmpId: fields.assistEmpId,
  assistEmpName: fields.assistEmpName,
  assistEmpPhone: fields.assistEmpPhone,
  assistStoreId: fields.assistStoreId,
  assistStoreName: fields.assistStoreName,
  ...designerRebate(fields),
})

// Later payments

/** Returns the order and the amounts due. Refuses the request if this payment can't be made now. */
function findDuePayment(call: Call) {
  const { world, session, fields } = call
  const order = mustBeEditable(artOrderOfPayment(world, fields.orderNumber), session)
  const kind = nextPaymentKind(order)
  if (kind !== fields.fwPayType || kind === 'DEPOSIT_ORDER') refuse('该款项已支付或暂不能支付，请刷新重试！')
  if (findPaymentLeftToOthers(order)) refuse('您已生成代付款效果单，请联系财务或老板确认收款情况！')
  const due = amountsDue(call, order, parseField<number[]>(fields, 'cashCouponIds'))
  const dealerLeast = fields.jxMinPayMoney ? Number(fields.jxMinPayMoney) : undefined
  if (dealerPayer(order.storeId) && dealerLeast !== due.dealerLeast)
    refuse('经销金额有变化，请重新确认订单！')
  return { order, kind: kind!, due }
}

/**
 * Cancels the order's unpaid payments except `kept`. Stores the coupons and the designer's share that the user has
 * chosen.
 */
function replaceUnpaidPayment({ world, fields }: Call, order: ArtOrder, kept?: Order) {
  for (const payment of order.payments)
    if (payment.status === 'UNPAID' && payment !== kept) cancelOrder(world, payment)
  setCouponsUsed(world, order.couponIds, false)
  order.couponIds = parseField<number[]>(fields, 'cashCouponIds')
  setCouponsUsed(world, order.couponIds)
  Object.assign(order, designerRebate(fields))
}

export const artPaymentRequestFields = [...sharedFields, 'orderNumber', 'jxMinPayMoney']

export function createLaterArtPayment(call: Call): Order {
  const { world, fields } = call
  checkTransferProof(fields)
  const { order, kind, due } = findDuePayment(call)
  const fromRebate = Number(parseField<BillingInfo>(fields, 'billingInfo').storeSubvention) || 0
  const asked = Number(fields.currentPayMoney)
  // A decoration company can pay a part from its rebate. The app includes this part in the amount of the last payment,
  // but not of the first.
  const money = kind === 'TAIL_ORDER' ? asked : sum([asked, fromRebate])
  if (money < due.least || money > due.most || fromRebate > Math.max(0, money))
    refuse('付款金额有变化，请重新确认订单！')
  const takeRebate =
    fromRebate &&
    preparePaymentFromBalance(
      world,
      callerOf(call),
      { customerId: order.customer.userId },
      { payType: 'REBATE' },
      fromRebate,
    )
  const open = yuan(money - fromRebate)
  // Reuses an unpaid payment of the same amount: the user may already be paying it.
  const known = order.payments.find(
    ({ status, total, amountPayable }) => status === 'UNPAID' && total === money && amountPayable === open,
  )
  const isSame = known && !fromRebate && !otherPayer(fields)
  replaceUnpaidPayment(call, order, isSame ? known : undefined)
  if (isSame) return known
  const least = Math.min(open, due.least)
  const payment = addArtPayment(call, order, { kind, money, open, least, leftTo: otherPayer(fields) })
  if (takeRebate) payment.payments.push(takeRebate(payment.orderNumber))
  if (payment.amountPayable <= 0) markPaid(world, payment)
  return payment
}

/**
 * Completes a payment of which nothing is due, or refunds what the customer has paid too much. For franchise stores, it
 * is enough that the dealer owes nothing.
 */
function completeOrRefund(call: Call) {
  const { world, fields } = call
  if (fields.transferTime || fields.voucherPicture) refuse('退款不能提交到账日期和凭证信息！')
  const { order, kind, due } = findDuePayment(call)
  if (fields.fwOrderNo !== order.number) refuse('订单编号错误！')
  const amount = due.least
  const isDealers = due.dealerLeast !== undefined && due.dealerLeast <= 0
  if (amount > 0 && !isDealers) refuse('该订单还有未付金额，不能退款！')
  const sent = [Number(fields.payMoney), Number(fields.currentMinPayMoney)]
  if (!isDealers && (sent[0] !== Math.abs(amount) || sent[1] !== amount))
    refuse('退款金额有变化，请重新确认订单！')
  replaceUnpaidPayment(call, order)
  const isLeft = amount < 0 ? otherPayer(fields) : undefined
  const payment = addArtPayment(call, order, { kind, money: Math.min(0, amount), leftTo: isLeft })
  const paidBack = { payType: fields.payType!, amount: payment.total, time: world.now().getTime() }
  if (!isLeft) markPaid(world, payment, paidBack)
}

// Intent orders

function updateIntentOrder({ world, session, fields }: Call) {
  const order = mustBeEditable(findArtOrder(world, fields.fwOrderNo), session)
  if (order !== artOrderOfPayment(world, fields.orderNo)) refuse('订单编号错误！')
  if (order.lines.some(({ sku }) => sku === intentDeposit.sku)) refuse('请先添加效果商品信息！')
  Object.assign(order, designerAndAssistants(fields), { remark: fields.remark })
  if (order.status === 'TO_BE_CONFIRMED') order.status = 'DISTRIBUTION'
  beginSellerInspection(order)
}

export const main: Area = server => {
  const refund = (
    'userId identityType fwOrderNo orderNumber fwPayType cashCouponIds remark payType payMoney currentMinPayMoney ' +
    'tessaryMoney? rebateType? transferTime voucherPicture paymentMethod jxMinPayMoney'
  ).split(' ')
  server.route('/app/order/payTailOrder/returnMoney', { fields: refund }, completeOrRefund)

  const intent = (
    'userId identityType fwOrderNo orderNo designerId designerName designerPhone assistEmpId assistEmpName ' +
    'assistEmpPhone assistStoreId assistStoreName tessaryMoney rebateType remark recommender recommenderPhone'
  ).split(' ')
  server.route('/app/artLacquer/submitArtOrderInfo', { fields: intent }, updateIntentOrder)
}
