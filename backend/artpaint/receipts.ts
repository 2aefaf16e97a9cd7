import type { ListedPayment } from '../../src/artpaint/finance/list'
import type {
  PaidGoods,
  PaidOrder,
  PastPayment,
  PaymentRecord,
  RepairedGoods,
} from '../../src/artpaint/finance/payment'
import type { PaymentKind, Order } from '../orders/order'
import { fundsOf } from '../wallet/balances'
import { sum, yuan } from '../company/catalogue'
import { companyOf, storeOf } from '../company/company'
import { wholeAddress } from '../drawings'
import { addressOf, namedPerson } from '../orders/records'
import { cancelOrder, markPaid } from '../orders/orders'
import { callerOf, personOf, type Person } from '../company/people'
import { momentText, pageOf, refuse, type Area, type Call, type World } from '../world'
import { customerOf, paidWork } from './detail'
import { costOfLines, couponsOn, priceAccount, priceOfOrder, surchargesOf } from './lines'
import { artOrders, isPaid, orderPaidBy } from './orders'
import type { ArtOrder } from './order'
import { findRepair, priceOfRepair, repairs, type Repair } from './repair-records'
import { leftOf, repairRecord } from './repairs'
import { dealerOf, dealerShare } from './settlement'
import { banks, isFinance, payTexts, prepareReceipt, receiptLines, receiptWays } from './vouchers'

// Payments of art paint that customer managers have left to finance, or to the boss of a franchise store.

/** The boss of the franchise store that sells the order. */
const isBoss = ({ user }: Person, { storeId }: ArtOrder) =>
  user.sellerType === 'SUPERVISOR' && user.storeId === storeId && Boolean(dealerOf(storeId))

const mayOpen = (person: Person, order: ArtOrder) =>
  isFinance(person) || isBoss(person, order) || order.creator.userId === person.user.userId

// The list

const stateOf = ({ status }: Order): keyof typeof stateTexts =>
  status === 'CANCELED' ? 'CANCELED' : status === 'UNPAID' ? 'UNPAID' : 'PAID'
const stateTexts = { UNPAID: '待处理', PAID: '已处理', CANCELED: '已取消' }

const stepTexts: Partial<Record<PaymentKind, string>> = {
  DEPOSIT_ORDER: '定金单',
  FIRST_ORDER: '首款单',
  TAIL_ORDER: '尾款单',
  CANCEL_ORDER: '退款单',
}

/** What the list and the detail say of an order beside its payment. */
function factsOf(world: World, order: ArtOrder): Partial<ListedPayment & PaidOrder> {
  const { creator, site } = order
  const { name, mobile } = namedPerson(world, creator)
  return {
    ...customerOf(world, order),
    storeId: order.storeId,
    storeName: storeOf(order.storeId)?.name,
    salesName: name,
    salesPhone: mobile,
    sellerName: name,
    sellerPhone: mobile,
    assistStoreName: order.assistStoreName,
    assistEmpName: order.assistEmpName,
    assistEmpPhone: order.assistEmpPhone,
    ownerName: site.ownerName,
    ownerPhone: site.ownerPhone,
    designerName: order.designerName,
    designerPhone: order.designerPhone,
    structureName: companyOf(storeOf(order.storeId)!.company).name,
    shippingAddress: addressOf(site),
  }
}

interface Left {
  order: ArtOrder
  state: keyof typeof stateTexts
  row: ListedPayment
}

const leftOfOrder = (world: World, order: ArtOrder, payment: Order): Left => ({
  order,
  state: stateOf(payment),
  row: {
    orderNumber: payment.orderNumber,
    orderType: payment.artPayment!.kind,
    orderTypeDesc: stepTexts[payment.artPayment!.kind],
    createTime: payment.placedAt,
    orderPrice: priceOfOrder(world, order),
    amountPayable: payment.total,
    salesNumber: payment.salesNumber,
  },
})

const leftOfRepair = (repair: Repair, { amount, status, createdAt }: Repair['left'][number]): Left => ({
  order: repair.order,
  state: status,
  row: {
    orderNumber: repair.number,
    orderType: 'REPAIR_ORDER',
    orderTypeDesc: '修补单',
    createTime: createdAt,
    orderPrice: priceOfRepair(repair),
    amountPayable: amount,
  },
})

function list(call: Call) {
  const { world, fields } = call
  const { keywords = '', fwOrderUnpaidStatus, type } = fields
  const person = callerOf(call)
  if (type === 'a' && !isFinance(person)) refuse('您没有财务权限！')
  const left = [
    ...artOrders(world).flatMap(order =>
      order.payments
        .filter(({ artPayment }) => artPayment?.leftTo)
        .map(payment => leftOfOrder(world, order, payment)),
    ),
    ...repairs(world).flatMap(repair => repair.left.map(one => leftOfRepair(repair, one))),
  ]
  const rows = left
    .filter(
      ({ order, state, row }) =>
        state === fwOrderUnpaidStatus &&
        mayOpen(person, order) &&
        `${row.orderNumber} ${row.salesNumber ?? ''}`.includes(keywords),
    )
    .toSorted((one, other) => other.row.createTime! - one.row.createTime!)
    .map(({ order, state, row }): ListedPayment => ({
      ...row,
      fwOrderUnpaidStatus: stateTexts[state],
      ...factsOf(world, order),
    }))
  return pageOf(rows, fields, 'pages')
}

// One payment

function findLeft(world: World, orderNumber?: string) {
  const order = orderPaidBy(world, orderNumber)
  const payment = order.payments.find(one => one.orderNumber === orderNumber)!
  const left = payment.artPayment
  return left?.leftTo ? { order, payment, left } : refuse('该款项没有代付款记录！')
}

/** The same amount as a dealer pays it. */
const atDealer = (amount: number) => yuan(amount * dealerShare)

const leastOf = ({ total, artPayment }: Order) => artPayment?.least ?? total

/** What both kinds of payments are settled with. */
function meansOf(world: World, { creator, customer }: ArtOrder) {
  const seller = personOf(world, creator) ?? refuse('客户经理不存在！')
  const funds = fundsOf(world, seller, { customerId: customer.userId })
  return {
    bankList: banks,
    paymentTypes: receiptWays,
    storePreDeposit: funds.stPreDeposit,
    ST_PREPAY: funds.stPreDeposit,
    CUS_PREPAY: funds.preDeposit,
    CASH_COMPANY_PREPAY: funds.companyStorePreDeposit,
    SELLER_PREPAY: funds.sellerPreDeposit,
  } satisfies PaymentRecord
}

function repairDetail(call: Call): PaymentRecord {
  const { world, fields } = call
  const repair = findRepair(world, fields.orderNumber)
  if (!mayOpen(callerOf(call), repair.order)) refuse('无权查看此款项！')
  const { amount, status } = leftOf(repair) ?? repair.left.at(-1) ?? refuse('该款项没有代付款记录！')
  return {
    fwOrderUnpaidInfo: {
      orderNo: repair.number,
      orderType: 'REPAIR_ORDER',
      fwOrderNo: repair.order.number,
      status,
      paymentMethod: 'FINANCE',
      orderMoney: amount,
      minPayMoney: amount,
    },
    fwRepairInfoDO: repairRecord(world, repair),
    repairConstructInfoDOList: repair.lines.map((line): RepairedGoods => ({
      sku: line.sku,
      skuName: line.skuName,
      companyFlag: line.companyFlag,
      acreage: line.acreage,
      totalPrice: line.totalPrice,
      remarks: line.remarks,
    })),
    repairPaymentDetailsDOList: repair.payments.map(({ payType, amount, time, receipt }): PastPayment => ({
      payTime: momentText(time),
      payTypeDesc: payTexts[payType],
      amount,
      ...receipt,
    })),
    ...meansOf(world, repair.order),
  }
}

// The customer pays his dealer, and the dealer the company: what was left to finance or to him is his money.

const moneyFor = ({ payments, artPayment }: Order) =>
  payments.map(({ time, amount, payType, receipt }) => {
    const about: PastPayment = { fwPayType: artPayment!.kind, payTypeDesc: payTexts[payType], ...receipt }
    return { time, amount, about }
  })

/** The same step on the other side, of which only the price is known. */
const stepPaid = ({ placedAt, artPayment }: Order, amount: number): ReturnType<typeof moneyFor> => [
  { time: placedAt, amount, about: { fwPayType: artPayment!.kind } },
]

function orderDetail(call: Call): PaymentRecord {
  const { world, fields } = call
  const { order, payment, left } = findLeft(world, fields.orderNumber)
  if (!mayOpen(callerOf(call), order)) refuse('无权查看此款项！')
  const proofs = left.voucherPicture ? left.voucherPicture.split(',').map(wholeAddress) : []
  const cost = costOfLines(world, priceAccount(order), order.lines)
  const isDealers = Boolean(dealerOf(order.storeId))
  const paid = order.payments.filter(isPaid)
  const { goodsList = [] } = paidWork(world, payment)
  return {
    fwOrderUnpaidInfo: {
      orderNo: payment.orderNumber,
      orderType: left.kind,
      fwOrderNo: order.number,
      status: stateOf(payment),
      paymentMethod: left.leftTo,
      orderMoney: payment.total,
      minPayMoney: leastOf(payment),
      jxOrderMoney: atDealer(payment.total),
      jxMinPayMoney: atDealer(leastOf(payment)),
      voucherPicture: proofs.join(),
      transferTime: left.transferTime,
    },
    maOrderDetail: {
      ...factsOf(world, order),
      recommender: order.recommender,
      recommenderPhone: order.recommenderPhone,
      contactPeople: order.site.receiver,
      contactPhone: order.site.receiverPhone,
      orderStatus: order.status === 'CANCELED' ? 'CANCELED' : stateOf(payment),
      fwOrderNumber: order.number,
      orderNumber: payment.orderNumber,
      salesNumber: payment.salesNumber,
      createTime: payment.placedAt,
      orderRemarks: order.remark,
      isJxSettlement: isDealers,
      maOrderGoodsDetailResponseList: goodsList.map((line): PaidGoods => {
        const { retailPrice: unitPrice, actualPrice, decimalsQty } = line
        const price = yuan((sum([actualPrice]) || sum([unitPrice])) * sum([decimalsQty]))
        return {
          sku: line.sku,
          goodsName: line.skuName,
          coverImageUri: line.coverImageUri,
          companyFlag: line.companyFlag as PaidGoods['companyFlag'],
          goodsLevelType: line.goodsLevelType,
          unitPrice,
          decimalsQty,
          addProcedure: line.addProcedure,
          subtractProcedure: line.subtractProcedure,
          subTotalPrice: price,
          realPayment: price,
        }
      }),
    },
    orderBillingDetail: {
      totalGoodsPrice: cost.goods,
      totalActualPriceDiscount: cost.discount,
      addProcedure: cost.added,
      subtractProcedure: cost.leftOut,
      memberDiscount: 0,
      cashCouponDiscount: couponsOn(world, order).goods,
      promotionDiscount: 0,
      surcharge: surchargesOf(order),
      amountPayable: priceOfOrder(world, order),
      jxTotalGoodsPrice: atDealer(cost.total),
      jxPromotionDiscount: 0,
    },
    payInfoList: paid
      .flatMap(one => (isDealers && one.artPayment!.leftTo ? stepPaid(one, one.total) : moneyFor(one)))
      .map(({ time, amount, about }): PastPayment => ({ orderTime: time, orderMoney: amount, ...about })),
    paymentDetailList: paid
      .filter(() => isDealers)
      .flatMap(one => (one.artPayment!.leftTo ? moneyFor(one) : stepPaid(one, atDealer(one.total))))
      .map(({ time, amount, about }): PastPayment => ({ payTime: time, amount, ...about })),
    surchargeInfoList: order.surcharges,
    ...meansOf(world, order),
  }
}

// Settling it

function receive(call: Call) {
  const { world, fields } = call
  if (!isFinance(callerOf(call))) refuse('您没有财务权限！')
  const { order, payment, left } = findLeft(world, fields.orderNumber)
  if (payment.status !== 'UNPAID') refuse('该款项已处理，请刷新查看！')
  if (left.kind !== fields.orderType) refuse('付款类型错误！')
  const { lines, total } = receiptLines(call, 'orderNumber')
  // Finance receives from a dealer what he pays for the step, not what his customer does.
  const isDealers = Boolean(dealerOf(order.storeId)) && left.leftTo === 'FINANCE'
  const least = isDealers ? atDealer(leastOf(payment)) : leastOf(payment)
  const isExact = left.kind === 'TAIL_ORDER' || least < 0
  if (isExact ? total !== least : total < least) refuse('收款金额有误，请核对！')
  const seller = personOf(world, order.creator) ?? refuse('客户经理不存在！')
  const take = prepareReceipt(world, lines, seller, order.customer.userId)
  payment.payments.push(...take(payment.orderNumber))
  if (!isDealers) payment.total = total
  markPaid(world, payment)
}

/** A payment that was left to the boss who asks. */
function bossPayment(call: Call) {
  const found = findLeft(call.world, call.fields.orderNumber)
  if (found.left.leftTo !== 'ONLINE' || !isBoss(callerOf(call), found.order)) refuse('您没有付款权限！')
  return found.payment.status === 'UNPAID' ? found : refuse('该款项已处理，请刷新查看！')
}

/** What the boss pays for a step: any amount from the least to the whole, at dealer prices. */
export function bossAmount(call: Call, asked: number) {
  const { payment } = bossPayment(call)
  const isRight =
    asked >= atDealer(leastOf(payment)) &&
    asked <= Math.max(atDealer(payment.total), atDealer(leastOf(payment)))
  return isRight && asked > 0 ? asked : refuse('付款金额错误！')
}

const settleOnline = ({ world }: Call, payment: Order) =>
  markPaid(world, payment, {
    payType: 'ONLINE',
    amount: atDealer(payment.total),
    time: world.now().getTime(),
  })

function settleWithoutMoney(call: Call) {
  const { order, payment, left } = bossPayment(call)
  const { fwOrderNo, fwPayType } = call.fields
  if (fwOrderNo !== order.number || fwPayType !== left.kind) refuse('订单编号错误！')
  if (leastOf(payment) > 0) refuse('该订单还有未付金额！')
  settleOnline(call, payment)
}

/** What was paid goes back to where it came from. */
function payBack(call: Call) {
  const { order, payment } = bossPayment(call)
  if (payment.total >= 0) refuse('该款项不能退款！')
  for (const { amount, giveBack } of order.payments.filter(isPaid).flatMap(({ payments }) => payments))
    giveBack?.(amount, { type: '取消订单返还' })
  settleOnline(call, payment)
}

/** The customer manager then submits it again. */
function takeBack(call: Call) {
  const { world, fields } = call
  const { order, payment, left } = findLeft(world, fields.orderNumber)
  if (!mayOpen(callerOf(call), order)) refuse('无权操作此效果订单！')
  if (payment.status !== 'UNPAID') refuse('该款项已支付或已取消，请刷新重试！')
  if (left.kind !== fields.orderType) refuse('付款类型错误！')
  cancelOrder(world, payment)
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const one = [...who, 'orderNumber', 'orderType']
  server.route(
    '/app/artLacquer/unpaid/page/condition',
    { takes: 'query', fields: [...who, 'page', 'size', 'fwOrderUnpaidStatus', 'keywords', 'type'] },
    list,
  )
  server.route('/app/artLacquer/getUnpaidInfoDetail', { fields: one }, call =>
    call.fields.orderType === 'REPAIR_ORDER' ? repairDetail(call) : orderDetail(call),
  )
  server.route('/app/artLacquer/cancelOrderUnpaid', { fields: one }, takeBack)
  for (const path of ['/app/artLacquer/repaymentNew', '/app/artLacquer/cancelUnpaidInfo'])
    server.route(path, { fields: [...one, 'receiptDetails'] }, receive)

  const boss = [...who, 'orderNumber']
  const settled = [...boss, 'fwPayType', 'fwOrderNo']
  server.route('/app/artLacquer/tailOrderReturnMoney', { fields: settled }, settleWithoutMoney)
  server.route('/app/artLacquer/cancelUnpaidInfoOfOnline', { fields: boss }, payBack)
}
