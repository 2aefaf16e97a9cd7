import type { DeliveryInfo } from '../../src/checkout/submission/delivery-info'
import type { BillingInfo } from '../../src/checkout/submission/request'
import type { ArtPayment, PaymentKind, Order } from '../orders/order'
import { preparePayment } from '../wallet/balances'
import { sum, yuan } from '../company/catalogue'
import { buyerOf, markUsed } from '../loyalty/coupons'
import { intentDeposit } from '../company/effects'
import { newNumber } from '../numbers'
import { cancelOrder, markPaid, placeOrder } from '../orders/orders'
import { callerOf, personOf } from '../company/people'
import { checkFields, refuse, type Area, type Call, type Fields } from '../world'
import { costOfLines, paidLines } from './lines'
import {
  artOrders,
  beginInspection,
  findArtOrder,
  leftPayment,
  mayChange,
  orderPaidBy,
  stepOf,
} from './orders'
import type { ArtOrder } from './order'
import { accountFor, dealerOf, depositBounds, dueOf, linesOf, type SentWall } from './settlement'

// The steps in which an art-paint order is paid. The server counts anew, and refuses other sums.

const submission = (
  'userId identityType fwPayType salesNumber billingInfo cashCouponIds remark paymentMethod recommender ' +
  'recommenderPhone transferTime voucherPicture tessaryMoney? rebateType? currentPayMoney currentMinPayMoney'
).split(' ')

export const artOrderFields = [
  ...submission,
  ...(
    'cityId customerId designerId designerName designerPhone assistEmpId assistEmpName assistEmpPhone assistStoreId ' +
    'assistStoreName fwOrderNo goodsInfo productCouponInfo? promotionInfo deliveryInfo auditNo type? empId? decoration? ' +
    'orderType'
  ).split(' '),
]

const wallFields =
  'id qty goodsLineType colorNumber area addProcedure? subtractProcedure? actualPrice? height width styleNumber acreage ' +
  'decimalsQty proofingNo? samplePlate?'

const read = <T>(fields: Fields, name: string) => JSON.parse(fields[name]!) as T

/** Who pays, when it is not the user himself. */
function leftTo({ paymentMethod }: Fields): ArtPayment['leftTo'] {
  if (!paymentMethod) return undefined
  return paymentMethod === 'FINANCE' || paymentMethod === 'ONLINE' ? paymentMethod : refuse('付款方式错误！')
}

/** Money that arrived outside the app has a date and pictures. */
const checkProof = ({ transferTime, voucherPicture }: Fields) =>
  Boolean(transferTime) === Boolean(voucherPicture) || refuse('到账日期和凭证信息必须同时提交！')

interface Step {
  kind: PaymentKind
  /** What is due, what of it the user still has to pay, and what has to be paid at least. */
  money: number
  open?: number
  least?: number
  leftTo?: ArtPayment['leftTo']
}

/** The payment's own order, in the lists of orders. */
export function addPayment(
  { world, session, fields }: Call,
  order: ArtOrder,
  { kind, money, open = money, least = open, leftTo }: Step,
) {
  const { transferTime, voucherPicture } = fields
  const payment = placeOrder(world, {
    status: 'UNPAID',
    creator: session,
    customer: order.customer,
    lines: paidLines(world, order.lines),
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
  const delivery = read<DeliveryInfo>(fields, 'deliveryInfo')
  if (!delivery.receiver || !delivery.receiverPhone || !delivery.deliveryCity) refuse('请选择施工地址！')
  checkProof(fields)
  const walls = read<SentWall[]>(fields, 'goodsInfo')
  for (const wall of walls) checkFields('goodsInfo', wall, wallFields.split(' '))
  const own = { type: session.identityType === 2 ? 'COMPANY' : fields.type, customerId: fields.customerId }
  const account = accountFor(session, own)
  const lines = linesOf(world, account, walls)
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
    storeId: personOf(world, session)?.user.storeId ?? 0,
    site: delivery,
    lines,
    surcharges: [],
    records: [],
    clockIns: [],
    payments: [],
    couponIds: [],
    decoration: fields.decoration,
    remark: fields.remark,
    ...expectedDates(delivery.deliveryTime),
    ...people(fields),
    recommender: fields.recommender,
    recommenderPhone: fields.recommenderPhone,
  }
  artOrders(world).unshift(order)
  return addPayment(call, order, { kind: 'DEPOSIT_ORDER', money, least, leftTo: leftTo(fields) })
}

/** When the customer hopes to see somebody, out of "期望基检日期2026-01-05,期望施工日期". */
const expectedDates = (text = '') => {
  const [baseInspectTime, constructTime] = ['基检', '施工'].map(
    kind => new RegExp(`期望${kind}日期([\\d-]{10})`).exec(text)?.[1],
  )
  return { baseInspectTime, constructTime }
}

/** What the designer gets back of the price, a fifth at most. */
const rebate = ({ tessaryMoney, rebateType }: Fields) => {
  if (!tessaryMoney) return {}
  const part = Number(tessaryMoney)
  return part >= 0 && part <= 0.2 ? { tessaryMoney, rebateType } : refuse('返佣比例错误！')
}

/** Who has brought the customer and who serves him. Several sellers are one, with commas. */
const people = (fields: Fields) => ({
  designerName: fields.designerName,
  designerPhone: fields.designerPhone,
  assistEmpId: fields.assistEmpId,
  assistEmpName: fields.assistEmpName,
  assistEmpPhone: fields.assistEmpPhone,
  assistStoreId: fields.assistStoreId,
  assistStoreName: fields.assistStoreName,
  ...rebate(fields),
})

// Later payments

/** The order, if this step of it is open. */
function openStep(call: Call) {
  const { world, session, fields } = call
  const order = mayChange(orderPaidBy(world, fields.orderNumber), session)
  const kind = stepOf(order)
  if (kind !== fields.fwPayType || kind === 'DEPOSIT_ORDER') refuse('该款项已支付或暂不能支付，请刷新重试！')
  if (leftPayment(order)) refuse('您已生成代付款效果单，请联系财务或老板确认收款情况！')
  const due = dueOf(call, order, read<number[]>(fields, 'cashCouponIds'))
  const dealerLeast = fields.jxMinPayMoney ? Number(fields.jxMinPayMoney) : undefined
  if (dealerOf(order.storeId) && dealerLeast !== due.dealerLeast) refuse('经销金额有变化，请重新确认订单！')
  return { order, kind: kind!, due }
}

/** From here on the order uses these coupons and this rebate. The user's last attempt to pay counts no more. */
function beginPayment({ world, fields }: Call, order: ArtOrder, same?: Order) {
  for (const payment of order.payments)
    if (payment.status === 'UNPAID' && payment !== same) cancelOrder(world, payment)
  markUsed(world, order.couponIds, false)
  order.couponIds = read<number[]>(fields, 'cashCouponIds')
  markUsed(world, order.couponIds)
  Object.assign(order, rebate(fields))
}

export const artPaymentFields = [...submission, 'orderNumber', 'jxMinPayMoney']

export function payArtStep(call: Call): Order {
  const { world, fields } = call
  checkProof(fields)
  const { order, kind, due } = openStep(call)
  const ofFirm = Number(read<BillingInfo>(fields, 'billingInfo').storeSubvention) || 0
  const asked = Number(fields.currentPayMoney)
  // The tail is named whole, whatever the firm's rebate pays of it.
  const money = kind === 'TAIL_ORDER' ? asked : sum([asked, ofFirm])
  if (money < due.least || money > due.most || ofFirm > Math.max(0, money))
    refuse('付款金额有变化，请重新确认订单！')
  const takeRebate =
    ofFirm &&
    preparePayment(
      world,
      callerOf(call),
      { customerId: order.customer.userId },
      { payType: 'REBATE' },
      ofFirm,
    )
  const open = yuan(money - ofFirm)
  // Asked for again, it is the same payment: the user may be paying it.
  const known = order.payments.find(
    ({ status, total, amountPayable }) => status === 'UNPAID' && total === money && amountPayable === open,
  )
  const isSame = known && !ofFirm && !leftTo(fields)
  beginPayment(call, order, isSame ? known : undefined)
  if (isSame) return known
  const least = Math.min(open, due.least)
  const payment = addPayment(call, order, { kind, money, open, least, leftTo: leftTo(fields) })
  if (takeRebate) payment.payments.push(takeRebate(payment.orderNumber))
  if (payment.amountPayable <= 0) markPaid(world, payment)
  return payment
}

/** Nothing is due, or the customer has paid too much. Franchise stores settle it once the dealer owes nothing. */
function settleStep(call: Call) {
  const { world, fields } = call
  if (fields.transferTime || fields.voucherPicture) refuse('退款不能提交到账日期和凭证信息！')
  const { order, kind, due } = openStep(call)
  if (fields.fwOrderNo !== order.number) refuse('订单编号错误！')
  const amount = due.least
  const isDealers = due.dealerLeast !== undefined && due.dealerLeast <= 0
  if (amount > 0 && !isDealers) refuse('该订单还有未付金额，不能退款！')
  const sent = [Number(fields.payMoney), Number(fields.currentMinPayMoney)]
  if (!isDealers && (sent[0] !== Math.abs(amount) || sent[1] !== amount))
    refuse('退款金额有变化，请重新确认订单！')
  beginPayment(call, order)
  const isLeft = amount < 0 ? leftTo(fields) : undefined
  const payment = addPayment(call, order, { kind, money: Math.min(0, amount), leftTo: isLeft })
  const paidBack = { payType: fields.payType!, amount: payment.total, time: world.now().getTime() }
  if (!isLeft) markPaid(world, payment, paidBack)
}

// An intent order gets its effects, and with them the people behind it

function updateIntent({ world, session, fields }: Call) {
  const order = mayChange(findArtOrder(world, fields.fwOrderNo), session)
  if (order !== orderPaidBy(world, fields.orderNo)) refuse('订单编号错误！')
  if (order.lines.some(({ sku }) => sku === intentDeposit.sku)) refuse('请先添加效果商品信息！')
  Object.assign(order, people(fields), { remark: fields.remark })
  if (order.status === 'TO_BE_CONFIRMED') order.status = 'DISTRIBUTION'
  beginInspection(order)
}

export const main: Area = server => {
  const refund = (
    'userId identityType fwOrderNo orderNumber fwPayType cashCouponIds remark payType payMoney currentMinPayMoney ' +
    'tessaryMoney? rebateType? transferTime voucherPicture paymentMethod jxMinPayMoney'
  ).split(' ')
  server.route('/app/order/payTailOrder/returnMoney', { fields: refund }, settleStep)

  const intent = (
    'userId identityType fwOrderNo orderNo designerId designerName designerPhone assistEmpId assistEmpName ' +
    'assistEmpPhone assistStoreId assistStoreName tessaryMoney rebateType remark recommender recommenderPhone'
  ).split(' ')
  server.route('/app/artLacquer/submitArtOrderInfo', { fields: intent }, updateIntent)
}
