import { isStoreStaff } from '../cart/material-list'
import { balanceOf, changesOf, type Account } from '../wallet/balances'
import { momentText, pageOf, type Area, type Call } from '../world'
import { callerOf } from './people'

// What decoration companies may buy on credit, and what they get back of the prices.

/** Staff name the company. */
const creditOf = (call: Call): Account => {
  const { storeId } = isStoreStaff(call.session) ? call.fields : callerOf(call).user
  return `fund ${Number(storeId)}`
}
const rebateOf = (call: Call): Account => `rebate ${callerOf(call).user.storeId ?? 0}`

const log = (call: Call, account: Account, sent = (money: number) => money) => {
  const lines = changesOf(call.world, account).map(({ time, orderNumber, type, money }) => ({
    createTime: momentText(time),
    referenceNumber: orderNumber,
    changeMoney: sent(money),
    type,
  }))
  return pageOf(lines, call.fields, 'pages')
}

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
  server.route('/app/employee/creditMoney/log', { fields: [...paged, 'storeId?'] }, call =>
    log(call, creditOf(call), Math.abs),
  )
  server.route('/app/employee/subvention/log', { fields: paged }, call => log(call, rebateOf(call)))
}
