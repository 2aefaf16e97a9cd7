/*
 * Shows a customer manager the state of the personal credit limit and the log of its changes. Both
 * routes read the wallet account `limit <userId>` of the signed-in user, so no request can name
 * another user's limit. The log separates adjustments of the limit from changes caused by an
 * order, and looks up the order and its debtor for the latter.
 */
import type { CreditBalance, SellerCreditChange } from '../../src/arrears/credit/credit'
import { sum } from '../company/catalogue'
import { findOrder } from '../orders/orders'
import { findReturn } from '../orders/returns'
import { balanceOf, balanceChanges, type BalanceChange } from '../wallet/balances'
import { momentText, pageOf, type Area, type Call, type World } from '../world'
import { debtorOf, isOwnCustomer } from './accounts'

// The credit limit of a customer manager.

/** The codes for changes of the credit limit that no order has caused. */
const adjustments: Partial<Record<BalanceChange['type'], string>> = {
  固定额度调整: 'FIXEDAMOUNT_ADJUSTMENT',
  临时额度调整: 'TEMPORARY_ADJUSTMENT',
  充值: 'ADMIN_RECHARGE',
}

/** If a return caused the change, `number` is the number of the return. */
const findOrderOfChange = (world: World, number = '') =>
  findOrder(world, number.startsWith('TH') ? findReturn(world, number).orderNumber : number)

function creditChange(call: Call, { type, time, money, orderNumber }: BalanceChange): SellerCreditChange {
  const change: SellerCreditChange = { createTime: momentText(time), type, changeMoney: money }
  const changeType = adjustments[type]
  // Returns early because an adjustment has no order, and the lookup below needs one.
  if (changeType) return { ...change, kind: 'LIMIT_ADJUSTMENT', changeType }
  // A change caused by a return is traced back to its order, so `referenceNumber` is an order
  // number in both cases.
  const order = findOrderOfChange(call.world, orderNumber)
  const { customerName, phone } = debtorOf(call.world, order)
  // The sign decides the code: -300 is spending on an order, 300 is money coming back.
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
      // `as const` keeps the literal key type that the wallet functions expect, instead of
      // widening it to `string`.
      const limit = `limit ${session.userId}` as const
      // Sums every change of one type, so a later decrease lowers the figure again.
      const part = (type: BalanceChange['type']) =>
        sum(
          balanceChanges(world, limit)
            .filter(change => change.type === type)
            .map(({ money }) => money),
        )
      // The available balance covers all changes, spending on orders included, so it need not
      // equal the sum of the other two.
      return {
        limitBalance: part('固定额度调整'),
        tempBalance: part('临时额度调整'),
        availableBalance: balanceOf(world, limit),
      }
    },
  )

  server.route('/app/employee/seller/creditMoney/log', { fields: [...person, 'page', 'size'] }, call => {
    const changes = balanceChanges(call.world, `limit ${call.session.userId}`)
    return pageOf(
      changes.map(change => creditChange(call, change)),
      call.fields,
      'pages',
    )
  })
}
