import type { BoardPayment, RequestFacts, SampleRequest } from '../../src/proofing/request'
import { listedArtOrder } from '../artpaint/lists'
import { artOrders } from '../artpaint/orders'
import { payTypeNames } from '../artpaint/vouchers'
import { payerBalances } from '../wallet/balances'
import { callerOf } from '../company/people'
import { usableReceipts } from '../wallet/receipts'
import { artWorkers } from '../company/workers'
import { momentText, refuse, type Area, type Call, type World } from '../world'
import { proofingFees } from './fees'
import { findProofing } from './records'
import type { Proofing } from './request'

// The details of a request for sample boards, as the server sends them.

export const proofingFacts = (request: Proofing): RequestFacts => ({
  ...request.base,
  creatorId: request.creator.userId,
  ...proofingFees(request),
})

/** Returns the advance payments (预收款) of the customer at the store of the person who pays. */
export const customerAdvances = (world: World, { base }: Proofing, storeId?: number) =>
  usableReceipts(world, storeId, base.customerId)

/** Returns the art-paint orders for which the boards were made, or which use the boards. */
const relatedArtOrders = (world: World, { base }: Proofing) =>
  artOrders(world).filter(
    ({ number, lines }) =>
      number === base.fwOrderNo || lines.some(({ proofingNo }) => proofingNo === base.proofingNo),
  )

function detail(call: Call): SampleRequest {
  const { world, session, fields } = call
  const request = findProofing(world, fields.proofingNo)
  if (![0, 4, 5, 8].includes(session.identityType)) refuse('无权查看此打样单！')
  const person = callerOf(call)
  const { stPreDeposit, sellerPreDeposit } = payerBalances(world, person)
  return {
    baseInfo: proofingFacts(request),
    goodsInfoList: request.boards,
    paymentDetailsList: request.payments.map(({ time, payType, amount }): BoardPayment => ({
      createTime: momentText(time),
      payTypeDesc: payTypeNames[payType],
      amount,
    })),
    FwOrderList: relatedArtOrders(world, request).map(order => listedArtOrder(call, order)),
    advOrderList: customerAdvances(world, request, person.user.storeId),
    stPreDeposit,
    sellerPrepay: sellerPreDeposit,
    isZKZY: false,
    simpleEmployeeParams: artWorkers,
  }
}

export const main: Area = server =>
  server.route('/app/fwProofing/detail', { fields: ['userId', 'identityType', 'proofingNo'] }, detail)
