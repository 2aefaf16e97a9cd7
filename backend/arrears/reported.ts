import type { ReportedArrears } from '../../src/arrears/repayments/reported'
import { personOf } from '../company/people'
import type { Order } from '../orders/order'
import { endRefused } from '../orders/orders'
import { notify } from '../outbox'
import { momentText, pageOf, refuse, type Area, type Call } from '../world'
import { debtorOf, isOwnCustomer, ordersInCare } from './accounts'

// What drivers report: a customer has paid less than was due. The store makes a debt of it, or the goods come back.

export const arrearsStates = { PENDING: '待审核', PASSED: '审核通过', REJECTED: '审核不通过' }

export type Reported = Order & Required<Pick<Order, 'handover' | 'shortfall'>>

/** The newest first. */
const reported = (call: Call) =>
  ordersInCare(call)
    .filter((order): order is Reported => Boolean(order.shortfall))
    .toSorted((one, other) => other.handover.time - one.handover.time)

function record(call: Call, order: Reported): ReportedArrears {
  const { orderNumber, total, handover, shortfall } = order
  const { customerName, phone } = debtorOf(call.world, order)
  const driver = personOf(call.world, handover.driver)?.user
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

function decide({ world }: Call, order: Reported, isPassed: boolean) {
  const { shortfall, orderNumber } = order
  if (shortfall.state !== 'PENDING') refuse('该欠款已审核，请勿重复操作！')
  shortfall.state = isPassed ? 'PASSED' : 'REJECTED'
  if (isPassed) order.status = 'FINISHED'
  else endRefused(world, order)
  notify(world, `订单 ${orderNumber} 的欠款${arrearsStates[shortfall.state]}`)
}

export const main: Area = server => {
  const person = ['userId', 'identityType']
  const list = (isWanted: (state: Reported['shortfall']['state']) => boolean) => (call: Call) => {
    const found = reported(call).filter(({ shortfall }) => isWanted(shortfall.state))
    return pageOf(
      found.map(order => record(call, order)),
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
      const order = reported(call).find(({ shortfall }) => shortfall.id === Number(arrearsAuditId))
      decide(call, order ?? refuse('欠款申请不存在！'), result === 'true')
    },
  )
}
