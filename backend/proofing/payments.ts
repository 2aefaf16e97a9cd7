import { preparePayment, type Payment } from '../wallet/balances'
import { callerOf } from '../company/people'
import { takePayments } from '../payment/phone-payments'
import { refuse, type Area, type Call } from '../world'
import { openTo } from './actions'
import { advancesFor } from './detail'
import { dueFor } from './fees'
import type { Proofing } from './request'

// Sample boards are paid before they are made, all at once.

const payable = (call: Call) => openTo(call, { UNPAID: ['isCreator', 'isAuditor', 'isStoresPayer'] })

function settle({ base, payments }: Proofing, payment: Payment) {
  payments.push(payment)
  base.status = 'TO_BE_CONFIRMED'
}

/** Everyone pays from his own deposit, or from that of his store. */
function payFromBalance(call: Call) {
  const { world, fields } = call
  const { payType = '', advOrderNo, payAmount } = fields
  const request = payable(call)
  const payer = callerOf(call)
  if (Number(payAmount) !== dueFor(request)) refuse('付款金额有变化，请刷新重试！')
  if (!['ST_PREPAY', 'SELLER_PREPAY', 'ADVORDER'].includes(payType)) refuse('不支持的支付方式！')
  if (payType === 'ADVORDER') {
    const receipt = advancesFor(world, request, payer.user.storeId).find(one => one.advOrderNo === advOrderNo)
    if (!receipt || receipt.actNumber || receipt.guobuAmount) refuse('该预收款不能支付打样费！')
  }
  const take = preparePayment(world, payer, request.base, { payType, advOrderNo }, dueFor(request))
  settle(request, take(request.base.proofingNo))
}

function prepareOnline(call: Call, { payType }: { payType: string }) {
  const { world, fields } = call
  const request = payable(call)
  const amount = dueFor(request)
  if (fields.amountPayable && Number(fields.amountPayable) !== amount) refuse('付款金额有变化，请刷新重试！')
  // What was paid twice, or for a request that was cancelled meanwhile, goes back by itself.
  return () =>
    request.base.status === 'UNPAID' && settle(request, { payType, amount, time: world.now().getTime() })
}

export const main: Area = server => {
  const one = ['userId', 'identityType', 'proofingNo']
  server.route(
    '/app/fwProofing/handle/payPrepay',
    { fields: [...one, 'payType', 'payAmount', 'advOrderNo?'] },
    payFromBalance,
  )
  const online = { direct: one, allinpay: [...one, 'payMethod', 'amountPayable?'] }
  takePayments(server, 'fwProofing', online, prepareOnline)
}
