import type { BoardPayment, RequestFacts, SampleRequest } from '../../src/proofing/request'
import { listedOrder } from '../artpaint/lists'
import { artOrders } from '../artpaint/orders'
import { payTexts } from '../artpaint/vouchers'
import { fundsOf } from '../wallet/balances'
import { callerOf } from '../company/people'
import { receiptsOf } from '../wallet/receipts'
import { artWorkers } from '../company/workers'
import { momentText, refuse, type Area, type Call, type World } from '../world'
import { feesOf } from './fees'
import { findProofing } from './records'
import type { Proofing } from './request'

// A request for sample boards as its detail sends it.

export const baseInfo = (request: Proofing): RequestFacts => ({
  ...request.base,
  creatorId: request.creator.userId,
  ...feesOf(request),
})

/** What the customer has paid in, at the store of whoever pays. */
export const advancesFor = (world: World, { base }: Proofing, storeId?: number) =>
  receiptsOf(world, storeId, base.customerId)

/** The art-paint orders for which the boards were made, or that were made from them. */
const ordersOf = (world: World, { base }: Proofing) =>
  artOrders(world).filter(
    ({ number, lines }) =>
      number === base.fwOrderNo || lines.some(({ proofingNo }) => proofingNo === base.proofingNo),
  )

function detail(call: Call): SampleRequest {
  const { world, session, fields } = call
  const request = findProofing(world, fields.proofingNo)
  if (![0, 4, 5, 8].includes(session.identityType)) refuse('无权查看此打样单！')
  const person = callerOf(call)
  const { stPreDeposit, sellerPreDeposit } = fundsOf(world, person)
  return {
    baseInfo: baseInfo(request),
    goodsInfoList: request.boards,
    paymentDetailsList: request.payments.map(({ time, payType, amount }): BoardPayment => ({
      createTime: momentText(time),
      payTypeDesc: payTexts[payType],
      amount,
    })),
    FwOrderList: ordersOf(world, request).map(order => listedOrder(call, order)),
    advOrderList: advancesFor(world, request, person.user.storeId),
    stPreDeposit,
    sellerPrepay: sellerPreDeposit,
    isZKZY: false,
    simpleEmployeeParams: artWorkers,
  }
}

export const main: Area = server =>
  server.route('/app/fwProofing/detail', { fields: ['userId', 'identityType', 'proofingNo'] }, detail)
