/*
 * Lists, shows and settles payments that someone other than the ordering user has to make, both
 * for art-paint orders and for their repairs. Order payments are looked up by payment number
 * through the shared order records, while repairs are found by their own number and kept in
 * `left`. Each handler first checks the caller and then the state of the payment; only then does
 * it change anything. Finance settles a payment with a receipt, and the boss settles one at dealer
 * prices. Amounts are stored at customer prices, and `dealerAmount` converts them whenever a
 * dealer's side is shown or checked.
 */
import type { ListedPayment } from '../../src/artpaint/finance/list'
import type {
  PaidGoods,
  PaidOrder,
  PastPayment,
  PaymentRecord,
  RepairedGoods,
} from '../../src/artpaint/finance/payment'
import type { PaymentKind, Order } from '../orders/order'
import { payerBalances } from '../wallet/balances'
import { sum, yuan } from '../company/catalogue'
import { findBranchCompany, findStore } from '../company/company'
import { fullUrl } from '../drawings'
import { addressText, personContact } from '../orders/records'
import { cancelOrder, markPaid } from '../orders/orders'
import { callerOf, findUser, type Person } from '../company/people'
import { momentText, pageOf, refuse, type Area, type Call, type World } from '../world'
import { artCustomerFields, artPaymentGoods } from './detail'
import { costOfLines, couponValues, priceAccount, artOrderPrice, surchargeTotal } from './lines'
import { artOrders, isPaid, artOrderOfPayment } from './orders'
import type { ArtOrder } from './order'
import { findRepair, repairPrice, repairs, type Repair } from './repair-records'
import { findPaymentLeftToFinance, repairRecord } from './repairs'
import { dealerPayer, dealerShare } from './settlement'
import {
  receiptBanks,
  isFinanceManager,
  payTypeNames,
  prepareArtReceipt,
  readReceipt,
  receiptWays,
} from './vouchers'

// Payments of art paint that customer managers have left to finance, or to the boss of a franchise store.

const isBossOfSellingStore = ({ user }: Person, { storeId }: ArtOrder) =>
  user.sellerType === 'SUPERVISOR' && user.storeId === storeId && Boolean(dealerPayer(storeId))

/**
 * Decides who may see a payment in the list, open its detail or cancel it. Settling one is
 * stricter: `receivePayment` demands a finance manager, and `findBossPayment` the boss of the
 * selling store.
 */
const mayOpenPayment = (person: Person, order: ArtOrder) =>
  isFinanceManager(person) ||
  isBossOfSellingStore(person, order) ||
  order.creator.userId === person.user.userId

// List of payments

const paymentState = ({ status }: Order): keyof typeof stateTexts =>
  status === 'CANCELED' ? 'CANCELED' : status === 'UNPAID' ? 'UNPAID' : 'PAID'
/**
 * The keys are what the list request sends in `fwOrderUnpaidStatus`, and the texts are what goes
 * back. `paymentState` maps every status other than `CANCELED` and `UNPAID` to `PAID`.
 */
const stateTexts = { UNPAID: '待处理', PAID: '已处理', CANCELED: '已取消' }

/**
 * Partial, so a kind without an entry here gets no description. Repairs are not looked up here:
 * `leftRepairPayment` sets its own text.
 */
const stepTexts: Partial<Record<PaymentKind, string>> = {
  DEPOSIT_ORDER: '定金单',
  FIRST_ORDER: '首款单',
  TAIL_ORDER: '尾款单',
  CANCEL_ORDER: '退款单',
}

/** Returns the fields of an art-paint order that both the list and the detail of its payments send. */
function paymentOrderFields(world: World, order: ArtOrder): Partial<ListedPayment & PaidOrder> {
  const { creator, site } = order
  // The contact is the order's creator, not the caller. The name and mobile go out twice, under
  // the sales and the seller fields.
  const { name, mobile } = personContact(world, creator)
  return {
    ...artCustomerFields(world, order),
    storeId: order.storeId,
    storeName: findStore(order.storeId)?.name,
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
    structureName: findBranchCompany(findStore(order.storeId)!.company).name,
    shippingAddress: addressText(site),
  }
}

/**
 * Keeps the order and the untranslated state beside the row, because the list needs both for
 * filtering and for the permission check before it builds the final row.
 */
interface LeftPayment {
  order: ArtOrder
  state: keyof typeof stateTexts
  row: ListedPayment
}

/**
 * `orderPrice` is the price of the whole art-paint order, while `amountPayable` is the total of
 * this one payment. The payment needs an `artPayment`, which the filter in `listLeftPayments`
 * ensures.
 */
const leftOrderPayment = (world: World, order: ArtOrder, payment: Order): LeftPayment => ({
  order,
  state: paymentState(payment),
  row: {
    orderNumber: payment.orderNumber,
    orderType: payment.artPayment!.kind,
    orderTypeDesc: stepTexts[payment.artPayment!.kind],
    createTime: payment.placedAt,
    orderPrice: artOrderPrice(world, order),
    amountPayable: payment.total,
    salesNumber: payment.salesNumber,
  },
})

/**
 * Gives a repair's payment the same shape as an order's, so that both can be filtered and sorted
 * together. The number is that of the repair, so several payments left for one repair share it.
 */
const leftRepairPayment = (
  repair: Repair,
  { amount, status, createdAt }: Repair['left'][number],
): LeftPayment => ({
  order: repair.order,
  state: status,
  row: {
    orderNumber: repair.number,
    orderType: 'REPAIR_ORDER',
    orderTypeDesc: '修补单',
    createTime: createdAt,
    orderPrice: repairPrice(repair),
    amountPayable: amount,
  },
})

function listLeftPayments(call: Call) {
  const { world, fields } = call
  const { keywords = '', fwOrderUnpaidStatus, type } = fields
  const person = callerOf(call)
  // Type `a` is refused outright without finance rights. With other types nobody is refused here,
  // but the filter below leaves out the payments that the caller may not open.
  if (type === 'a' && !isFinanceManager(person)) refuse('您没有财务权限！')
  const left = [
    ...artOrders(world).flatMap(order =>
      order.payments
        .filter(({ artPayment }) => artPayment?.leftTo)
        .map(payment => leftOrderPayment(world, order, payment)),
    ),
    ...repairs(world).flatMap(repair => repair.left.map(one => leftRepairPayment(repair, one))),
  ]
  // The state must equal the requested one, so a request without a status gets no rows. Keywords
  // match any part of the payment number or sales number, and empty keywords match everything. The
  // newest come first. The fields of the order are added after filtering, so they are looked up
  // just for the rows that remain.
  const rows = left
    .filter(
      ({ order, state, row }) =>
        state === fwOrderUnpaidStatus &&
        mayOpenPayment(person, order) &&
        `${row.orderNumber} ${row.salesNumber ?? ''}`.includes(keywords),
    )
    .toSorted((one, other) => other.row.createTime! - one.row.createTime!)
    .map(({ order, state, row }): ListedPayment => ({
      ...row,
      fwOrderUnpaidStatus: stateTexts[state],
      ...paymentOrderFields(world, order),
    }))
  return pageOf(rows, fields, 'pages')
}

// Detail of a payment

function findLeftPayment(world: World, orderNumber?: string) {
  const order = artOrderOfPayment(world, orderNumber)
  // `artOrderOfPayment` has found the order by this very number, so the payment exists.
  const payment = order.payments.find(one => one.orderNumber === orderNumber)!
  const left = payment.artPayment
  // A payment that the ordering user makes directly has no `leftTo`, and is refused here even
  // though it belongs to an art-paint order.
  return left?.leftTo ? { order, payment, left } : refuse('该款项没有代付款记录！')
}

/** Returns the part of a customer's amount that the dealer pays to the company. */
const dealerAmount = (amount: number) => yuan(amount * dealerShare)

/**
 * With `??`, a stored minimum of 0 stays 0. Only a missing one falls back to the total.
 */
const leastPayment = ({ total, artPayment }: Order) => artPayment?.least ?? total

/** Returns the ways to pay, and the balances from which finance or the boss can take the money. */
function waysToPay(world: World, { creator, customer }: ArtOrder) {
  // The balances are those of the order's creator and customer, whoever opens the payment.
  const seller = findUser(world, creator) ?? refuse('客户经理不存在！')
  const funds = payerBalances(world, seller, { customerId: customer.userId })
  return {
    bankList: receiptBanks,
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
  if (!mayOpenPayment(callerOf(call), repair.order)) refuse('无权查看此款项！')
  // Prefers the payment that `findPaymentLeftToFinance` returns and otherwise shows the latest
  // one, so a repair can still be opened after its payment is settled or cancelled.
  const { amount, status } =
    findPaymentLeftToFinance(repair) ?? repair.left.at(-1) ?? refuse('该款项没有代付款记录！')
  // The minimum equals the amount, so the detail offers no partial payment for a repair.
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
      payTypeDesc: payTypeNames[payType],
      amount,
      ...receipt,
    })),
    ...waysToPay(world, repair.order),
  }
}

// At stores with dealer prices, the customer pays the dealer, and the dealer pays the company. The app lists both
// payments. Payments that were left to finance or the boss come from the dealer, all others from the customer.

const receivedAmounts = ({ payments, artPayment }: Order) =>
  payments.map(({ time, amount, payType, receipt }) => {
    // The receipt is spread last, so its fields win over those set before it.
    const about: PastPayment = { fwPayType: artPayment!.kind, payTypeDesc: payTypeNames[payType], ...receipt }
    return { time, amount, about }
  })

/**
 * Returns only the amount of a payment. At stores with dealer prices, the server knows how the customer paid the
 * dealer, or how the dealer paid the company, but not both.
 */
const amountWithoutDetails = (
  { placedAt, artPayment }: Order,
  amount: number,
): ReturnType<typeof receivedAmounts> => [{ time: placedAt, amount, about: { fwPayType: artPayment!.kind } }]

function orderDetail(call: Call): PaymentRecord {
  const { world, fields } = call
  const { order, payment, left } = findLeftPayment(world, fields.orderNumber)
  if (!mayOpenPayment(callerOf(call), order)) refuse('无权查看此款项！')
  // The pictures are one text separated by commas. The check for an empty text matters, since
  // splitting one would give a list with one empty entry.
  const proofs = left.voucherPicture ? left.voucherPicture.split(',').map(fullUrl) : []
  const cost = costOfLines(world, priceAccount(order), order.lines)
  const isDealers = Boolean(dealerPayer(order.storeId))
  // Just finished payments count as history, so the open payment being shown does not appear among
  // them.
  const paid = order.payments.filter(isPaid)
  const { goodsList = [] } = artPaymentGoods(world, payment)
  return {
    fwOrderUnpaidInfo: {
      orderNo: payment.orderNumber,
      orderType: left.kind,
      fwOrderNo: order.number,
      status: paymentState(payment),
      paymentMethod: left.leftTo,
      orderMoney: payment.total,
      minPayMoney: leastPayment(payment),
      jxOrderMoney: dealerAmount(payment.total),
      jxMinPayMoney: dealerAmount(leastPayment(payment)),
      voucherPicture: proofs.join(),
      transferTime: left.transferTime,
    },
    maOrderDetail: {
      ...paymentOrderFields(world, order),
      recommender: order.recommender,
      recommenderPhone: order.recommenderPhone,
      contactPeople: order.site.receiver,
      contactPhone: order.site.receiverPhone,
      orderStatus: order.status === 'CANCELED' ? 'CANCELED' : paymentState(payment),
      fwOrderNumber: order.number,
      orderNumber: payment.orderNumber,
      salesNumber: payment.salesNumber,
      createTime: payment.placedAt,
      orderRemarks: order.remark,
      isJxSettlement: isDealers,
      maOrderGoodsDetailResponseList: goodsList.map((line): PaidGoods => {
        const { retailPrice: unitPrice, actualPrice, decimalsQty } = line
        // An actual price that is missing or 0 falls back to the retail price. For example, a
        // retail price of 100 and an actual price of 80 give 200 for a quantity of 2.5, but an
        // actual price of 0 gives 250.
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
      cashCouponDiscount: couponValues(world, order).goods,
      promotionDiscount: 0,
      surcharge: surchargeTotal(order),
      amountPayable: artOrderPrice(world, order),
      jxTotalGoodsPrice: dealerAmount(cost.total),
      jxPromotionDiscount: 0,
    },
    payInfoList: paid
      .flatMap(one =>
        isDealers && one.artPayment!.leftTo ? amountWithoutDetails(one, one.total) : receivedAmounts(one),
      )
      .map(({ time, amount, about }): PastPayment => ({ orderTime: time, orderMoney: amount, ...about })),
    paymentDetailList: paid
      .filter(() => isDealers)
      .flatMap(one =>
        one.artPayment!.leftTo ? receivedAmounts(one) : amountWithoutDetails(one, dealerAmount(one.total)),
      )
      .map(({ time, amount, about }): PastPayment => ({ payTime: time, amount, ...about })),
    surchargeInfoList: order.surcharges,
    ...waysToPay(world, order),
  }
}

// Completing a payment

function receivePayment(call: Call) {
  const { world, fields } = call
  if (!isFinanceManager(callerOf(call))) refuse('您没有财务权限！')
  const { order, payment, left } = findLeftPayment(world, fields.orderNumber)
  // Keeps a payment from being received twice, and from being received after it was cancelled.
  if (payment.status !== 'UNPAID') refuse('该款项已处理，请刷新查看！')
  if (left.kind !== fields.orderType) refuse('付款类型错误！')
  const { lines, total } = readReceipt(call, 'orderNumber')
  // From a dealer, finance receives the dealer's amount, not the customer's.
  const isDealers = Boolean(dealerPayer(order.storeId)) && left.leftTo === 'FINANCE'
  const least = isDealers ? dealerAmount(leastPayment(payment)) : leastPayment(payment)
  // A last payment and a refund must match exactly, while a deposit or first payment may be more
  // than the minimum. With a minimum of 500, a deposit of 600 passes and 499 is refused. A last
  // payment must be 500, and a refund of -200 must be -200.
  const isExact = left.kind === 'TAIL_ORDER' || least < 0
  if (isExact ? total !== least : total < least) refuse('收款金额有误，请核对！')
  const seller = findUser(world, order.creator) ?? refuse('客户经理不存在！')
  // Preparing comes before taking, so a refusal at this step leaves the payment without new
  // entries.
  const take = prepareArtReceipt(world, lines, seller, order.customer.userId)
  payment.payments.push(...take(payment.orderNumber))
  // `amountPaidFor` adds up the totals of paid payments, so the total must become what was really
  // received. A dealer's receipt is at dealer prices, so there the total stays at the customer's
  // price.
  if (!isDealers) payment.total = total
  markPaid(world, payment)
}

/** Returns the open payment that was left to this boss, or refuses the request. */
function findBossPayment(call: Call) {
  // Checks the right to pay before the status, so that others don't learn whether the payment is
  // still open.
  const found = findLeftPayment(call.world, call.fields.orderNumber)
  if (found.left.leftTo !== 'ONLINE' || !isBossOfSellingStore(callerOf(call), found.order))
    refuse('您没有付款权限！')
  return found.payment.status === 'UNPAID' ? found : refuse('该款项已处理，请刷新查看！')
}

/**
 * Returns the amount that the boss wants to pay. Refuses less than the minimum and more than the whole, both at dealer
 * prices.
 */
export function checkBossAmount(call: Call, asked: number) {
  const { payment } = findBossPayment(call)
  // With a dealer share of 0.5, a total of 1000 and a minimum of 400 would allow 200 to 500. An
  // amount that is not a number fails these comparisons and is refused.
  const isRight =
    asked >= dealerAmount(leastPayment(payment)) &&
    asked <= Math.max(dealerAmount(payment.total), dealerAmount(leastPayment(payment)))
  // Zero is refused here even if the minimum allows it. `completeWithoutPayment` handles payments
  // of which nothing is due.
  return isRight && asked > 0 ? asked : refuse('付款金额错误！')
}

/**
 * Records the payment's whole total at the dealer's price, which is negative for a refund.
 */
const markPaidByBoss = ({ world }: Call, payment: Order) =>
  markPaid(world, payment, {
    payType: 'ONLINE',
    amount: dealerAmount(payment.total),
    time: world.now().getTime(),
  })

function completeWithoutPayment(call: Call) {
  const { order, payment, left } = findBossPayment(call)
  const { fwOrderNo, fwPayType } = call.fields
  if (fwOrderNo !== order.number || fwPayType !== left.kind) refuse('订单编号错误！')
  // A minimum of 0 or less means that nothing has to be paid.
  if (leastPayment(payment) > 0) refuse('该订单还有未付金额！')
  markPaidByBoss(call, payment)
}

/** Refunds the order's payments to the accounts from which they were made. */
function refundByBoss(call: Call) {
  const { order, payment } = findBossPayment(call)
  if (payment.total >= 0) refuse('该款项不能退款！')
  // The open refund is still unpaid, so the filter leaves it out and only earlier payments are
  // given back. Entries without `giveBack` are passed over. This must run before the refund itself
  // is marked as paid.
  for (const { amount, giveBack } of order.payments.filter(isPaid).flatMap(({ payments }) => payments))
    giveBack?.(amount, { type: '取消订单返还' })
  markPaidByBoss(call, payment)
}

/** The customer manager can then create the payment again. */
function cancelLeftPayment(call: Call) {
  const { world, fields } = call
  const { order, payment, left } = findLeftPayment(world, fields.orderNumber)
  if (!mayOpenPayment(callerOf(call), order)) refuse('无权操作此效果订单！')
  if (payment.status !== 'UNPAID') refuse('该款项已支付或已取消，请刷新重试！')
  if (left.kind !== fields.orderType) refuse('付款类型错误！')
  // Once it is no longer unpaid, `findPaymentLeftToOthers` doesn't return it, and `findDuePayment`
  // stops refusing a new payment on its account.
  cancelOrder(world, payment)
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const one = [...who, 'orderNumber', 'orderType']
  server.route(
    '/app/artLacquer/unpaid/page/condition',
    { takes: 'query', fields: [...who, 'page', 'size', 'fwOrderUnpaidStatus', 'keywords', 'type'] },
    listLeftPayments,
  )
  // A repair's number is not the number of a payment, so the order type has to choose where to
  // look.
  server.route('/app/artLacquer/getUnpaidInfoDetail', { fields: one }, call =>
    call.fields.orderType === 'REPAIR_ORDER' ? repairDetail(call) : orderDetail(call),
  )
  server.route('/app/artLacquer/cancelOrderUnpaid', { fields: one }, cancelLeftPayment)
  // Both paths complete a payment with a receipt. A refund goes the same way, with a negative
  // total.
  for (const path of ['/app/artLacquer/repaymentNew', '/app/artLacquer/cancelUnpaidInfo'])
    server.route(path, { fields: [...one, 'receiptDetails'] }, receivePayment)

  const boss = [...who, 'orderNumber']
  const settled = [...boss, 'fwPayType', 'fwOrderNo']
  server.route('/app/artLacquer/tailOrderReturnMoney', { fields: settled }, completeWithoutPayment)
  server.route('/app/artLacquer/cancelUnpaidInfoOfOnline', { fields: boss }, refundByBoss)
}
