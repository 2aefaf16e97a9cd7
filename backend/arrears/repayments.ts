/*
 * Takes repayments of customers' debts and lists those already made. Both ways to pay start with
 * `checkRepayment` and end with `recordRepayment`: a balance payment does so within one request,
 * an online payment in a function that runs after confirmation. The lists flatten the repayments
 * stored on the managed orders and then filter, group or page them. `OrderAmount` is the common
 * form that lets debts and repayments use the same account functions.
 */
import type { MemberRepayment, DebtRepayment, RepaymentDetail } from '../../src/arrears/repayments/repayments'
import { callerOf } from '../company/people'
import { paymentWays } from '../orders/detail'
import type { Order, Repayment as Repaid } from '../orders/order'
import { findOrder, recordRepayment } from '../orders/orders'
import { debtOf, unpaidPrice } from '../orders/owed'
import { addToOutbox } from '../outbox'
import { addPaymentPaths } from '../payment/phone-payments'
import { preparePaymentFromBalance } from '../wallet/balances'
import { dayText, isBetween, momentText, pageOf, refuse, type Area, type Call } from '../world'
import {
  totalsByMember,
  totalsBySeller,
  debtorOf,
  amountsOfMember,
  amountsOfSeller,
  ordersManagedBy,
  sellerOfOrder,
  numberedPage,
  type OrderAmount,
} from './accounts'
import { isRepayable } from './debts'

// Repayments of debts. Only the customer manager in charge can repay a debt, whole or in parts.

/** Checks a repayment, and returns its order and amount. If the request names no amount, the whole debt is repaid. */
function checkRepayment({ world, session, fields }: Call) {
  const order = findOrder(world, fields.orderNumber)
  const debt = debtOf(order)
  // A request can name a part of the debt. A missing `payAmount` stands for all of it.
  const amount = Number(fields.payAmount ?? debt)
  if (sellerOfOrder(world, order)?.empId !== session.userId) refuse('只能偿还自己客户的欠款！')
  // Has to precede the check of the amount. For a settled debt the default amount is 0, which
  // would otherwise be refused as a wrong amount.
  if (!debt) refuse('该订单的欠款已还清，请勿重复还款！')
  if (!isRepayable(order)) refuse('订单未完成，暂不能还款！')
  // Written as a negation so that NaN, from text that isn't a number, is refused too: `amount <=
  // 0` would be false for it. For a debt of 500, 500 passes, while 0 and 501 don't.
  if (!(amount > 0) || amount > debt) refuse('还款金额错误！')
  return { order, amount }
}

function payFromBalance(call: Call) {
  const { world, fields } = call
  const { order, amount } = checkRepayment(call)
  const { payType = 'SELLER_PREPAY', advOrderNo } = fields
  // Both of these types pay with borrowed money, which itself has to be repaid later.
  const isLent = payType === 'EMP_CREDIT' || payType === 'STORE_CREDIT_MONEY'
  // Credit can cover only the part of the price that is still unpaid. Otherwise a debt to one
  // limit could be settled with a new loan.
  if (isLent && amount > unpaidPrice(order)) refuse('该欠款不能使用额度还款！')
  // The payer's receipts belong to the buyer, who is the creator if the order names no customer.
  const customerId = (order.customer ?? order.creator).userId
  const take = preparePaymentFromBalance(
    world,
    callerOf(call),
    { customerId },
    { payType, advOrderNo },
    amount,
  )
  // `take` runs first, as the argument. If the balance can't pay and it throws, no repayment is
  // recorded.
  recordRepayment(world, order, take(order.orderNumber))
}

/** Returns the function that repays the debt after the payment app has confirmed the payment. */
function prepareRepayment(call: Call, { payType }: { payType: string }) {
  const { world } = call
  // Checked before the payment starts, so a refusal comes before the customer pays.
  const { order, amount } = checkRepayment(call)
  return () => {
    // The debt is read again, as it may have shrunk since the check. If two payments of 600 are
    // started for a debt of 1000, the first leaves 400. The second is then too large and is
    // reported as refunded, not recorded in part.
    if (amount > debtOf(order))
      addToOutbox(world, `订单 ${order.orderNumber} 重复还款，¥${amount} 已原路退回`)
    else recordRepayment(world, order, { payType, amount, time: world.now().getTime() })
  }
}

/**
 * `amount` repeats `repaid.amount`, so these entries can go through the functions for
 * `OrderAmount` and still keep the full repayment.
 */
type ListedRepayment = OrderAmount & { repaid: Repaid }

/** Returns the repayments, the newest first. `startTime` and `endTime` can limit them to a month. */
function repayments(call: Call): ListedRepayment[] {
  const { startTime, endTime } = call.fields
  // An order repaid in three parts gives three entries, and one never repaid gives none. The sort
  // runs over the flattened list, so parts of different orders mix by time.
  return ordersManagedBy(call)
    .flatMap(order => (order.repayments ?? []).map(repaid => ({ order, amount: repaid.amount, repaid })))
    .filter(({ repaid }) => isBetween(dayText(repaid.time), startTime, endTime))
    .toSorted((one, other) => other.repaid.time - one.repaid.time)
}

const repaymentRecord = (call: Call, order: Order, { amount, time }: Repaid): DebtRepayment => ({
  orderNumber: order.orderNumber,
  repaymentTime: momentText(time),
  customerName: debtorOf(call.world, order).customerName,
  repaymentMoney: amount,
})

export const main: Area = server => {
  const document = ['userId', 'identityType', 'orderNumber']

  const balance = [...document, 'payType?', 'payAmount?', 'advOrderNo?']
  // The fields marked `?` have fallbacks: the seller's deposit for `payType` and the whole debt
  // for `payAmount`.
  server.route('/app/seller/arrearsAudit/repayment/pay', { fields: balance }, payFromBalance)
  const direct = [...document, 'payAmount?']
  const allinpay = [...direct, 'payMethod', 'amountPayable?']
  addPaymentPaths(server, 'repayment', { direct, allinpay }, prepareRepayment)

  const month = ['startTime', 'endTime']
  const paged = ['page', 'size']
  const asked = ['userID', 'identityType', ...paged, 'startTime?', 'endTime?']
  server.route('/app/seller/arrearsAudit/repayment/list', { fields: asked }, call => {
    // The month is optional on this route, but the total lists below require both of its ends.
    const found = repayments(call).map(({ order, repaid }) => repaymentRecord(call, order, repaid))
    return pageOf(found, call.fields, 'pages')
  })

  const person = ['userId', 'identityType', ...paged, ...month]
  server.route('/app/seller/arrearsAudit/seller/repayment/list', { fields: person }, call => {
    // Narrowed to one seller first, then summed per customer. The next route skips the narrowing
    // and gives one row per seller.
    const found = amountsOfSeller(call.world, repayments(call), call.fields.userId)
    return numberedPage(totalsByMember(call.world, found, 'repaymentMoney'), call.fields)
  })
  server.route('/app/seller/arrearsAudit/supervisor/repayment/list', { fields: person }, call =>
    numberedPage(totalsBySeller(call.world, repayments(call), 'repaymentMoney'), call.fields),
  )

  const member = ['customerId', 'customerType', ...paged, ...month]
  server.route('/app/seller/arrearsAudit/seller/repaymentOrder/list', { fields: member }, call => {
    const found = amountsOfMember(call.world, repayments(call), call.fields).map(
      ({ order, repaid }): MemberRepayment => {
        // Leaves out the customer's name, as the list is about one customer, and adds the id of
        // the repayment instead.
        const { customerName: _, ...repayment } = repaymentRecord(call, order, repaid)
        return { id: repaid.id, ...repayment }
      },
    )
    return numberedPage(found, call.fields)
  })

  const one = ['userID', 'identityType', 'orderNumber']
  server.route('/app/seller/arrearsAudit/repayment/detail', { fields: one }, (call): RepaymentDetail => {
    // Finds by order, not by repayment. If an order was repaid in parts, this is the newest part,
    // because the list is sorted that way. No month is requested, so older ones are found too.
    const found = repayments(call).find(({ order }) => order.orderNumber === call.fields.orderNumber)
    const { order, repaid } = found ?? refuse('')
    // A payment type without an entry in `paymentWays` leaves `repaymentType` undefined.
    return {
      ...repaymentRecord(call, order, repaid),
      repaymentType: paymentWays[repaid.payType]?.text,
      repaymentNumber: repaid.number,
      customerPhone: debtorOf(call.world, order).phone,
    }
  })
}
