import { preparePaymentFromBalance, type StoredPayment } from '../wallet/balances'
import { callerOf } from '../company/people'
import { addPaymentPaths } from '../payment/phone-payments'
import { refuse, type Area, type Call } from '../world'
import { findOpenProofing } from './actions'
import { customerAdvances } from './detail'
import { proofingAmountDue } from './fees'
import type { Proofing } from './request'

// Sample boards are paid in full before they are made.

const findPayableRequest = (call: Call) =>
  findOpenProofing(call, { UNPAID: ['isCreator', 'isAuditor', 'isStoresPayer'] })

function completePayment({ base, payments }: Proofing, payment: StoredPayment) {
  payments.push(payment)
  base.status = 'TO_BE_CONFIRMED'
}

/** Pays from the deposit of the user, from that of the user's store, or from an advance payment of the customer. */
function payFromBalance(call: Call) {
  const { world, fields } = call
  const { payType = '', advOrderNo, payAmount } = fields
  const request = findPayableRequest(call)
  const payer = callerOf(call)
  if (Number(payAmount) !== proofingAmountDue(request)) refuse('付款金额有变化，请刷新重试！')
  if (!['ST_PREPAY', 'SELLER_PREPAY', 'ADVORDER'].includes(payType)) refuse('不支持的支付方式！')
  if (payType === 'ADVORDER') {
    const receipt = customerAdvances(world, request, payer.user.storeId).find(
      one => one.advOrderNo === advOrderNo,
    )
    if (!receipt || receipt.actNumber || receipt.guobuAmount) refuse('该预收款不能支付打样费！')
  }
  const take = preparePaymentFromBalance(
    world,
    payer,
    request.base,
    { payType, advOrderNo },
    proofingAmountDue(request),
  )
  completePayment(request, take(request.base.proofingNo))
}

function prepareOnline(call: Call, { payType }: { payType: string }) {
  const { world, fields } = call
  const request = findPayableRequest(call)
  const amount = proofingAmountDue(request)
  if (fields.amountPayable && Number(fields.amountPayable) !== amount) refuse('付款金额有变化，请刷新重试！')
  // A second payment, or a payment for a cancelled request, has no effect here: the money goes back automatically.
  return () =>
    request.base.status === 'UNPAID' &&
    completePayment(request, { payType, amount, time: world.now().getTime() })
}

export const main: Area = server => {
  const one = ['userId', 'identityType', 'proofingNo']
  server.route(
    '/app/fwProofing/handle/payPrepay',
    { fields: [...one, 'payType', 'payAmount', 'advOrderNo?'] },
    payFromBalance,
  )
  const online = { direct: one, allinpay: [...one, 'payMethod', 'amountPayable?'] }
  addPaymentPaths(server, 'fwProofing', online, prepareOnline)
}
