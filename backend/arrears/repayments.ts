import type { MemberRepayment, Repayment, RepaymentDetail } from '../../src/arrears/repayments/repayments'
import { callerOf } from '../company/people'
import { ways } from '../orders/detail'
import type { Order, Repayment as Repaid } from '../orders/order'
import { findOrder, repay } from '../orders/orders'
import { debtOf, unpaidOf } from '../orders/owed'
import { notify } from '../outbox'
import { takePayments } from '../payment/phone-payments'
import { preparePayment } from '../wallet/balances'
import { dayText, isBetween, momentText, pageOf, refuse, type Area, type Call } from '../world'
import {
  byMember,
  bySeller,
  debtorOf,
  ofMember,
  ofSeller,
  ordersInCare,
  sellerOfOrder,
  unfoldedPage,
  type Entry,
} from './accounts'
import { isRepayable } from './debts'

// Debts are repaid, whole or in part, by the customer manager to whom they belong.

/** The debt that a payment names. Without an amount all of it is paid. */
function owed({ world, session, fields }: Call) {
  const order = findOrder(world, fields.orderNumber)
  const debt = debtOf(order)
  const amount = Number(fields.payAmount ?? debt)
  if (sellerOfOrder(world, order)?.empId !== session.userId) refuse('只能偿还自己客户的欠款！')
  if (!debt) refuse('该订单的欠款已还清，请勿重复还款！')
  if (!isRepayable(order)) refuse('订单未完成，暂不能还款！')
  if (!(amount > 0) || amount > debt) refuse('还款金额错误！')
  return { order, amount }
}

function payFromBalance(call: Call) {
  const { world, fields } = call
  const { order, amount } = owed(call)
  const { payType = 'SELLER_PREPAY', advOrderNo } = fields
  const isLent = payType === 'EMP_CREDIT' || payType === 'STORE_CREDIT_MONEY'
  if (isLent && amount > unpaidOf(order)) refuse('该欠款不能使用额度还款！')
  const customerId = (order.customer ?? order.creator).userId
  const take = preparePayment(world, callerOf(call), { customerId }, { payType, advOrderNo }, amount)
  repay(world, order, take(order.orderNumber))
}

/** The debt is paid once the channel says so. */
function prepareRepayment(call: Call, { payType }: { payType: string }) {
  const { world } = call
  const { order, amount } = owed(call)
  return () => {
    if (amount > debtOf(order)) notify(world, `订单 ${order.orderNumber} 重复还款，¥${amount} 已原路退回`)
    else repay(world, order, { payType, amount, time: world.now().getTime() })
  }
}

type Entered = Entry & { repaid: Repaid }

/** What was repaid, the newest first; in a month, if one is asked for. */
function repayments(call: Call): Entered[] {
  const { startTime, endTime } = call.fields
  return ordersInCare(call)
    .flatMap(order => (order.repayments ?? []).map(repaid => ({ order, amount: repaid.amount, repaid })))
    .filter(({ repaid }) => isBetween(dayText(repaid.time), startTime, endTime))
    .toSorted((one, other) => other.repaid.time - one.repaid.time)
}

const record = (call: Call, order: Order, { amount, time }: Repaid): Repayment => ({
  orderNumber: order.orderNumber,
  repaymentTime: momentText(time),
  customerName: debtorOf(call.world, order).customerName,
  repaymentMoney: amount,
})

export const main: Area = server => {
  const document = ['userId', 'identityType', 'orderNumber']

  const balance = [...document, 'payType?', 'payAmount?', 'advOrderNo?']
  server.route('/app/seller/arrearsAudit/repayment/pay', { fields: balance }, payFromBalance)
  const direct = [...document, 'payAmount?']
  const allinpay = [...direct, 'payMethod', 'amountPayable?']
  takePayments(server, 'repayment', { direct, allinpay }, prepareRepayment)

  const month = ['startTime', 'endTime']
  const paged = ['page', 'size']
  const asked = ['userID', 'identityType', ...paged, 'startTime?', 'endTime?']
  server.route('/app/seller/arrearsAudit/repayment/list', { fields: asked }, call => {
    const found = repayments(call).map(({ order, repaid }) => record(call, order, repaid))
    return pageOf(found, call.fields, 'pages')
  })

  const person = ['userId', 'identityType', ...paged, ...month]
  server.route('/app/seller/arrearsAudit/seller/repayment/list', { fields: person }, call => {
    const found = ofSeller(call.world, repayments(call), call.fields.userId)
    return unfoldedPage(byMember(call.world, found, 'repaymentMoney'), call.fields)
  })
  server.route('/app/seller/arrearsAudit/supervisor/repayment/list', { fields: person }, call =>
    unfoldedPage(bySeller(call.world, repayments(call), 'repaymentMoney'), call.fields),
  )

  const member = ['customerId', 'customerType', ...paged, ...month]
  server.route('/app/seller/arrearsAudit/seller/repaymentOrder/list', { fields: member }, call => {
    const found = ofMember(call.world, repayments(call), call.fields).map(
      ({ order, repaid }): MemberRepayment => {
        const { customerName: _, ...repayment } = record(call, order, repaid)
        return { id: repaid.id, ...repayment }
      },
    )
    return unfoldedPage(found, call.fields)
  })

  const one = ['userID', 'identityType', 'orderNumber']
  server.route('/app/seller/arrearsAudit/repayment/detail', { fields: one }, (call): RepaymentDetail => {
    const found = repayments(call).find(({ order }) => order.orderNumber === call.fields.orderNumber)
    const { order, repaid } = found ?? refuse('')
    return {
      ...record(call, order, repaid),
      repaymentType: ways[repaid.payType]?.text,
      repaymentNumber: repaid.number,
      customerPhone: debtorOf(call.world, order).phone,
    }
  })
}
