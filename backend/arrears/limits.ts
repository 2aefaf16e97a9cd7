import type { CreditBalance, CreditChange } from '../../src/arrears/credit/credit'
import { sum } from '../company/catalogue'
import { findOrder } from '../orders/orders'
import { findReturn } from '../orders/returns'
import { balanceOf, changesOf, type Change } from '../wallet/balances'
import { momentText, pageOf, type Area, type Call, type World } from '../world'
import { debtorOf, isOwnCustomer } from './accounts'

// The credit limit of a customer manager.

/** What has changed it, as the log calls it. Behind all else stands an order. */
const adjustments: Partial<Record<Change['type'], string>> = {
  固定额度调整: 'FIXEDAMOUNT_ADJUSTMENT',
  临时额度调整: 'TEMPORARY_ADJUSTMENT',
  充值: 'ADMIN_RECHARGE',
}

/** Returns stand in the log by numbers of their own. */
const orderOf = (world: World, number = '') =>
  findOrder(world, number.startsWith('TH') ? findReturn(world, number).orderNumber : number)

function record(call: Call, { type, time, money, orderNumber }: Change): CreditChange {
  const change: CreditChange = { createTime: momentText(time), type, changeMoney: money }
  const changeType = adjustments[type]
  if (changeType) return { ...change, kind: 'LIMIT_ADJUSTMENT', changeType }
  const order = orderOf(call.world, orderNumber)
  const { customerName, phone } = debtorOf(call.world, order)
  return {
    ...change,
    kind: 'ORD_ADJUSTMENT',
    changeType: money < 0 ? 'ORDER_CONSUMPTION' : 'ORDER_RETURN',
    referenceNumber: order.orderNumber,
    customerName,
    customerPhone: phone,
    ascriptionSeller: isOwnCustomer(call, order),
  }
}

export const main: Area = server => {
  const person = ['userId', 'identityType']

  server.route(
    '/app/employee/creditMoney/balance',
    { fields: person },
    ({ world, session }): CreditBalance => {
      const limit = `limit ${session.userId}` as const
      const part = (type: Change['type']) =>
        sum(
          changesOf(world, limit)
            .filter(change => change.type === type)
            .map(({ money }) => money),
        )
      return {
        limitBalance: part('固定额度调整'),
        tempBalance: part('临时额度调整'),
        availableBalance: balanceOf(world, limit),
      }
    },
  )

  server.route('/app/employee/seller/creditMoney/log', { fields: [...person, 'page', 'size'] }, call => {
    const changes = changesOf(call.world, `limit ${call.session.userId}`)
    return pageOf(
      changes.map(change => record(call, change)),
      call.fields,
      'pages',
    )
  })
}
