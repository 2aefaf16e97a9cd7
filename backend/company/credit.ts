import { isStoreStaff } from '../cart/material-list'
import { balanceOf, balanceChanges, type BalanceAccount } from '../wallet/balances'
import { momentText, pageOf, type Area, type Call } from '../world'
import { callerOf } from './people'

// The credit and the rebates of decoration companies.

/** Returns the credit account of the user's company. Staff name a company in the request. */
const creditAccount = (call: Call): BalanceAccount => {
  const { storeId } = isStoreStaff(call.session) ? call.fields : callerOf(call).user
  return `fund ${Number(storeId)}`
}
const rebateAccount = (call: Call): BalanceAccount => `rebate ${callerOf(call).user.storeId ?? 0}`

const accountLog = (call: Call, account: BalanceAccount, sent = (money: number) => money) => {
  const lines = balanceChanges(call.world, account).map(({ time, orderNumber, type, money }) => ({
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
    balanceOf(call.world, creditAccount(call)),
  )
  server.route('/app/store/subvention/balance', { fields: person }, call =>
    balanceOf(call.world, rebateAccount(call)),
  )

  // The log of the credit has no negative amounts. The kind of change tells whether the credit grew or shrank.
  server.route('/app/employee/creditMoney/log', { fields: [...paged, 'storeId?'] }, call =>
    accountLog(call, creditAccount(call), Math.abs),
  )
  server.route('/app/employee/subvention/log', { fields: paged }, call =>
    accountLog(call, rebateAccount(call)),
  )
}
