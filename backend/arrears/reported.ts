/*
 * Lists the shortfalls that drivers reported on delivery and lets the store decide on them. The
 * report is kept on the order itself, so deciding changes the order: a pass finishes it, a
 * rejection ends it as refused. `ordersWithShortfall` is the common source of both lists and of
 * the decision, which limits all three to orders that the caller manages. A report starts in the
 * pending list and moves to the audited one after a single decision.
 */
import type { ReportedArrears } from '../../src/arrears/repayments/reported'
import { findUser } from '../company/people'
import type { Order } from '../orders/order'
import { endRefusedOrder } from '../orders/orders'
import { addToOutbox } from '../outbox'
import { momentText, pageOf, refuse, type Area, type Call } from '../world'
import { debtorOf, isOwnCustomer, ordersManagedBy } from './accounts'

// Drivers report customers who paid too little on delivery. The store accepts the rest as a debt, or the goods come
// back.

export const arrearsStates = { PENDING: '待审核', PASSED: '审核通过', REJECTED: '审核不通过' }

/**
 * The filter below tests `shortfall` alone but promises both fields. An order that gets a
 * shortfall must therefore have its handover as well, since the sort reads `handover.time`.
 */
export type OrderWithShortfall = Order & Required<Pick<Order, 'handover' | 'shortfall'>>

/** Returns the orders for which a driver got too little money, the newest first. */
const ordersWithShortfall = (call: Call) =>
  ordersManagedBy(call)
    .filter((order): order is OrderWithShortfall => Boolean(order.shortfall))
    .toSorted((one, other) => other.handover.time - one.handover.time)

function reportedArrears(call: Call, order: OrderWithShortfall): ReportedArrears {
  const { orderNumber, total, handover, shortfall } = order
  const { customerName, phone } = debtorOf(call.world, order)
  // If no user matches the driver, the report is still listed, without a name and phone.
  const driver = findUser(call.world, handover.driver)?.user
  return {
    id: shortfall.id,
    orderNumber,
    status: arrearsStates[shortfall.state],
    customerName,
    customerPhone: phone,
    ascriptionSeller: isOwnCustomer(call, order),
    deliveryName: driver?.name,
    deliveryPhone: driver?.mobile,
    orderMoney: total,
    arrearsMoney: shortfall.missing,
    agencyMoney: handover.due,
    realMoney: handover.received,
    paymentMethod: handover.paymentMethod,
    createTime: momentText(handover.time),
  }
}

function decideOnShortfall({ world }: Call, order: OrderWithShortfall, isPassed: boolean) {
  const { shortfall, orderNumber } = order
  // Checked before anything is changed, so a repeated decision can't end or finish the order a
  // second time.
  if (shortfall.state !== 'PENDING') refuse('该欠款已审核，请勿重复操作！')
  shortfall.state = isPassed ? 'PASSED' : 'REJECTED'
  // `FINISHED` is one of the states in which a debt can be repaid, so an accepted shortfall can be
  // repaid at once.
  if (isPassed) order.status = 'FINISHED'
  else endRefusedOrder(world, order)
  // Comes last because the text is chosen by the state that was just set.
  addToOutbox(world, `订单 ${orderNumber} 的欠款${arrearsStates[shortfall.state]}`)
}

export const main: Area = server => {
  const person = ['userId', 'identityType']
  // Builds a route handler from a test of the state. The filter runs before the paging, so the
  // totals count only the wanted reports.
  const list = (isWanted: (state: OrderWithShortfall['shortfall']['state']) => boolean) => (call: Call) => {
    const found = ordersWithShortfall(call).filter(({ shortfall }) => isWanted(shortfall.state))
    return pageOf(
      found.map(order => reportedArrears(call, order)),
      call.fields,
      'pages',
    )
  }
  const paged = { fields: [...person, 'page', 'size'] }
  server.route(
    '/app/seller/arrearsAudit/auditing/list',
    paged,
    list(state => state === 'PENDING'),
  )
  server.route(
    '/app/seller/arrearsAudit/audited/list',
    paged,
    list(state => state !== 'PENDING'),
  )

  server.route(
    '/app/seller/arrearsAudit/audit',
    { fields: [...person, 'arrearsAuditId', 'result'] },
    call => {
      const { arrearsAuditId, result } = call.fields
      // Fields are compared as numbers and text. An id that isn't a number becomes NaN, equals no
      // id and is refused as unknown.
      const order = ordersWithShortfall(call).find(({ shortfall }) => shortfall.id === Number(arrearsAuditId))
      // Anything other than the text `true` counts as a rejection.
      decideOnShortfall(call, order ?? refuse('欠款申请不存在！'), result === 'true')
    },
  )
}
