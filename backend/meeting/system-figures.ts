import type { SystemFigures } from '../../src/meeting/requests'
import { sum } from '../company/catalogue'
import { trialAccounts } from '../company/application'
import { book, type BookedCustomer } from '../customers/book'
import { purchasesOf } from '../customers/purchases'
import { changesOf } from '../wallet/balances'
import { dayText, isBetween, type Area, type Call, type World } from '../world'
import { questionFields, sellersMeant } from './scope'

// How small decoration companies were won and what they have bought, as orders and accounts tell it.

interface Deal {
  time: number
  amount: number
  isOrder: boolean
}

/** All that a company has ordered and paid in, the oldest first. */
const dealsOf = (world: World, firm: BookedCustomer) =>
  [
    ...purchasesOf(world, firm).map(({ placedAt, total }): Deal => ({
      time: placedAt,
      amount: total,
      isOrder: true,
    })),
    ...changesOf(world, `firm ${firm.cusId}`, 'recharge')
      .filter(({ type }) => type === '充值')
      .map(({ time, money }): Deal => ({ time, amount: money, isOrder: false })),
  ].toSorted((one, other) => one.time - other.time)

function figures(call: Call): SystemFigures {
  const { world, fields } = call
  const { selectTime: day = '' } = fields
  const meant = sellersMeant(call).map(({ empId }) => empId)
  const isOfMonth = ({ time }: { time: number }) => isBetween(dayText(time), `${day.slice(0, 7)}-01`, day)
  const firms = book(world).filter(
    ({ customerType, empId, createTime = '' }) =>
      customerType === 'XZ' &&
      meant.includes(empId!) &&
      isBetween(createTime.slice(0, 10), '2020-01-01', day),
  )
  const deals = firms.map(firm => dealsOf(world, firm))
  const firstDeals = deals.flatMap(([first]) => (first && isOfMonth(first) ? first : []))
  const ofMonth = deals.map(all => all.filter(isOfMonth))
  const orders = ofMonth.flat().filter(({ isOrder }) => isOrder)
  return {
    monthRegisterNumber: trialAccounts(world).filter(one => meant.includes(one.empId) && isOfMonth(one))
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
  server.route('/app/employee/rest/findEmpTodaySchedule', { fields: questionFields, takes: 'query' }, figures)
