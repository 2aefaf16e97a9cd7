import { isStoreStaff } from '../cart/material-list'
import { balanceOf, changesOf, type Account, type Change } from '../wallet/balances'
import { momentText, pageOf, type Area, type Call } from '../world'
import { callerOf } from './people'

// What decoration companies may buy on credit, and what they get back of the prices.

/** Staff name the company. */
const creditOf = (call: Call): Account => {
  const { storeId } = isStoreStaff(call.session) ? call.fields : callerOf(call).user
  return `fund ${Number(storeId)}`
}
const rebateOf = (call: Call): Account => `rebate ${callerOf(call).user.storeId ?? 0}`

const line = ({ time, orderNumber, type }: Change, changeMoney: number) => ({
  createTime: momentText(time),
  referenceNumber: orderNumber,
  changeMoney,
  type,
})

export const main: Area = server => {
  const person = ['userId', 'identityType']
  const paged = [...person, 'page', 'size']

  server.route('/app/store/creditMoney/balance', { fields: [...person, 'storeId?'] }, call =>
    balanceOf(call.world, creditOf(call)),
  )
  server.route('/app/store/subvention/balance', { fields: person }, call =>
    balanceOf(call.world, rebateOf(call)),
  )

  // Which way the credit goes is told by the kind of change alone.
  server.route('/app/employee/creditMoney/log', { fields: [...paged, 'storeId?'] }, call => {
    const changes = changesOf(call.world, creditOf(call))
    return pageOf(
      changes.map(change => line(change, Math.abs(change.money))),
      call.fields,
      'pages',
    )
  })
  server.route('/app/employee/subvention/log', { fields: paged }, call => {
    const changes = changesOf(call.world, rebateOf(call))
    return pageOf(
      changes.map(change => line(change, change.money)),
      call.fields,
      'pages',
    )
  })
}
