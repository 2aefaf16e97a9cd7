/*
 * Counts and sums what the firms of the requested sellers did up to a chosen day. Customers of
 * type `XZ` are narrowed to those sellers, and each firm left gets one list of its deals, sorted
 * by time. The figures about first deals and about the month are read from these lists, so the
 * sorting and the grouping by firm must stay intact until then.
 */
import type { SystemFigures } from '../../src/meeting/requests'
import { sum } from '../company/catalogue'
import { trialApplications } from '../company/application'
import { allCustomers, type BookedCustomer } from '../customers/book'
import { paidOrdersOf } from '../customers/purchases'
import { balanceChanges } from '../wallet/balances'
import { dayText, isBetween, type Area, type Call, type World } from '../world'
import { figureRequestFields, requestedSellers } from './scope'

// Figures about small decoration companies: how many were won and what they bought. They come from accounts and orders,
// not from the sheets.

interface Deal {
  time: number
  amount: number
  isOrder: boolean
}

/** Returns all orders and deposits of a company, the oldest first. */
const dealsOf = (world: World, firm: BookedCustomer) =>
  [
    ...paidOrdersOf(world, firm).map(({ placedAt, total }): Deal => ({
      time: placedAt,
      amount: total,
      isOrder: true,
    })),
    ...balanceChanges(world, `firm ${firm.cusId}`, 'recharge')
      .filter(({ type }) => type === '充值')
      .map(({ time, money }): Deal => ({ time, amount: money, isOrder: false })),
  ].toSorted((one, other) => one.time - other.time)

function systemFigures(call: Call): SystemFigures {
  const { world, fields } = call
  const { selectTime: day = '' } = fields
  const meant = requestedSellers(call).map(({ empId }) => empId)
  // The month is cut off at the chosen day: if that is the 17th, the range runs from the 1st to
  // the 17th.
  const isOfMonth = ({ time }: { time: number }) => isBetween(dayText(time), `${day.slice(0, 7)}-01`, day)
  const firms = allCustomers(world).filter(
    ({ customerType, empId, createTime = '' }) =>
      customerType === 'XZ' &&
      meant.includes(empId!) &&
      isBetween(createTime.slice(0, 10), '2020-01-01', day),
  )
  const deals = firms.map(firm => dealsOf(world, firm))
  // A firm counts here only if its oldest deal of all falls in the month, so a deposit last month
  // rules out an order this month. A firm without deals has no `first` and is dropped by the `[]`.
  const firstDeals = deals.flatMap(([first]) => (first && isOfMonth(first) ? first : []))
  // There is still one list per firm, possibly empty, so that firms can be counted as well as
  // orders: two orders of one firm are 1 customer and 2 orders.
  const ofMonth = deals.map(all => all.filter(isOfMonth))
  const orders = ofMonth.flat().filter(({ isOrder }) => isOrder)
  return {
    monthRegisterNumber: trialApplications(world).filter(one => meant.includes(one.empId) && isOfMonth(one))
      .length,
    firstSmallPackNumber: firstDeals.length,
    firstBargainPackAmount: sum(firstDeals.map(({ amount }) => amount)),
    yearsRegisterNumber: firms.length,
    monthOrderCustomerNumber: ofMonth.filter(all => all.some(({ isOrder }) => isOrder)).length,
    monthOrderNumber: orders.length,
    monthBargainCollectionAmount: sum(ofMonth.flat().map(({ amount }) => amount)),
  }
}

export const main: Area = server =>
  server.route(
    '/app/employee/rest/findEmpTodaySchedule',
    { fields: figureRequestFields, takes: 'query' },
    systemFigures,
  )
