/*
 * Takes an advance payment that a seller collects from a customer. One handler serves the routes
 * of all three payment processors: it checks the activity and the amount, then hands `openPayment`
 * a callback that books the receipt.
 */
import { activities } from './activities'
import { receipts } from './balances'
import { openPayment } from './pay-codes'
import { callerOf } from './people'
import { refuse, timeText, type Area, type Call } from './world'

// Money that sellers collect from customers: it becomes an advance receipt.

function collect(call: Call) {
  const { world, fields } = call
  const { storeId = 0 } = callerOf(call).user
  const { customerId, customerName = '', customerPhone, actNumber } = fields
  const amount = Number(fields.payAmount)
  // Without `actNumber` the payment belongs to no activity and both checks pass. A number that
  // matches no activity leaves `partakeObject` undefined, which differs from the customer type
  // sent, so it is refused too.
  const activity = activities(world).find(one => one.actNumber === actNumber)
  if (actNumber && activity?.partakeObject !== fields.customerType) refuse('该付款人不能参加此活动！')
  if (activity && amount < activity.minAmount) refuse(`付款金额不能小于${activity.minAmount}元！`)
  return openPayment(call, amount, `${customerName}付预收款`, () => {
    // One id serves both the receipt and its number: id 57 in 2026 gives `YS202657`.
    const id = world.nextId()
    receipts(world).unshift({
      id,
      storeId,
      advOrderNo: `YS${world.now().getFullYear()}${id}`,
      payAmount: amount,
      actNumber,
      actTitle: activity?.title,
      customerId,
      customerName,
      customerPhone,
      payUpTime: timeText(world),
    })
  })
}

export const main: Area = server => {
  const seller = ['structureCode', 'structureName', 'storeId', 'storeName']
  const manager = ['salesConsultId', 'salesConsultName', 'salesConsultPhone']
  const customer = ['customerId', 'customerName', 'customerPhone', 'customerType']
  const company = ['customerStoreId?', 'customerStoreName?']
  const money = ['remark', 'payAmount', 'payMethod', 'actNumber?', 'actTitle?']
  const fields = ['userId', 'identityType', ...seller, ...manager, ...customer, ...company, ...money]
  for (const processor of ['tonglianPay', 'wechatpay', 'alipay'])
    server.route(`/app/${processor}/advancePayment/pay`, { fields }, collect)
}
