/*
 * Moves a request for sample boards through its statuses, changing the stored request in place.
 * The handlers get the request from findOpenProofing, which checks status and role, and a refusal
 * over a field comes before the first write. An audit leads to UNPAID, or straight to
 * TO_BE_CONFIRMED if nothing is due; the payment code makes the move between those two.
 * Confirming, completing and handing over then lead through PROOFING and FINISHED to CLOSED.
 */
import type { RequestFacts } from '../../src/proofing/request'
import { newSampleBoardNumber } from '../numbers'
import { callerOf } from '../company/people'
import { workersForLine } from '../company/workers'
import { checkFields, refuse, serverTimeText, type Area, type Call } from '../world'
import { proofingAmountDue } from './fees'
import { findProofing } from './records'
import type { Proofing, ProofingBoard } from './request'
import { proofingRoles, type ProofingRole } from './roles'

// The steps of a request for sample boards, from its audit until the boards are collected.

type Status = Proofing['base']['status']

/**
 * Object.assign copies undefined too, so a fact that is passed without a value overwrites the
 * stored one.
 */
const setFacts = (base: RequestFacts, facts: Partial<RequestFacts>) => void Object.assign(base, facts)

/**
 * Returns the request for sample boards. Refuses if its status, or the user's role, doesn't allow the action. `allowed`
 * names the roles for each status.
 */
export function findOpenProofing(call: Call, allowed: Partial<Record<Status, ProofingRole[]>>) {
  const request = findProofing(call.world, call.fields.proofingNo)
  const roles = proofingRoles(callerOf(call), request)
  // A status without an entry refuses everybody. That also stops a repeated step, since the first
  // run has already moved the status on.
  const possible = allowed[request.base.status] ?? refuse('打样单状态已变更，请刷新重试！')
  return possible.some(role => roles[role]) ? request : refuse('您没有此操作的权限！')
}

/**
 * Once the boards are in PROOFING the creator can no longer cancel, and from FINISHED on nobody
 * can.
 */
function cancelRequest(call: Call) {
  const { base, payments } = findOpenProofing(call, {
    AUDIT_WAIT: ['isCreator'],
    UNPAID: ['isCreator'],
    TO_BE_CONFIRMED: ['isCreator', 'isDispatcher'],
    PROOFING: ['isDispatcher'],
  })
  base.status = 'CANCELED'
  const time = call.world.now().getTime()
  // Only payments that carry giveBack are returned to a balance here. Each payment gets a negative
  // entry all the same, so 160 paid is followed by -160 and the list adds up to zero.
  const refunds = payments.map(({ payType, amount, giveBack }) => {
    giveBack?.(amount, { type: '取消订单返还' })
    return { payType, amount: -amount, time }
  })
  payments.push(...refunds)
}

function auditRequest(call: Call) {
  const { status, processRemark, isPay, isUrgent } = call.fields
  const request = findOpenProofing(call, { AUDIT_WAIT: ['isAuditor'] })
  if (status !== 'PASS' && status !== 'FAIL') refuse('审核结果错误！')
  setFacts(request.base, { processRemark, processTime: serverTimeText(call.world) })
  // A failed audit returns before the fees are decided, so isPay and isUrgent stay as the seller
  // sent them.
  if (status === 'FAIL') return void (request.base.status = 'AUDIT_NO_PASSED')
  // The fields arrive as text, in which 'false' would count as true, hence the comparison. This
  // must precede proofingAmountDue, which reads both flags: two urgent boards with isPay off make
  // 2 * 80 = 160 and lead to UNPAID, while both flags off make 0 and skip payment.
  setFacts(request.base, { isPay: isPay === 'true', isUrgent: isUrgent === 'true' })
  request.base.status = proofingAmountDue(request) ? 'UNPAID' : 'TO_BE_CONFIRMED'
}

const boardFields =
  'id gid companyFlag sku skuName coverImageUri colorNumber styleNumber specification retailPrice urgentPrice ' +
  'settlementPrice samplePlate proofingNo constructorIds constructorNames constructorPhones'

function confirmRequest(call: Call) {
  const { goodsInfo, constructTime = '', confirmedRemark } = call.fields
  const { base, boards } = findOpenProofing(call, { TO_BE_CONFIRMED: ['isDispatcher'] })
  const sent = JSON.parse(goodsInfo!) as ProofingBoard[]
  if (!/^\d{4}-\d\d-\d\d$/.test(constructTime)) refuse('请选择预计完成日期！')
  // All boards are checked before one is changed, so a refusal at the second board leaves the
  // first as it was. Boards are matched by id, not by position.
  const makers = boards.map(board => {
    const found = sent.find(({ id }) => id === board.id) ?? refuse('打样商品有变化，请刷新重试！')
    checkFields(
      'goodsInfo',
      found,
      boardFields.split(' ').map(name => `${name}?`),
    )
    const { constructorIds, constructorNames, constructorPhones } = found
    // Ids are separated by commas, and each must belong to a worker for the line of the stored
    // board, not of the one sent. Without constructorIds the list is empty and passes.
    const ids = constructorIds?.split(',') ?? []
    if (!ids.every(id => workersForLine(board.companyFlag).some(worker => String(worker.id) === id)))
      refuse(`该人员不能制作【${board.skuName}】的样板！`)
    return { constructorIds, constructorNames, constructorPhones }
  })
  // The makers were mapped from the same array, so the indexes agree.
  for (const [index, board] of boards.entries()) Object.assign(board, makers[index])
  const confirmedTime = serverTimeText(call.world)
  setFacts(base, { status: 'PROOFING', constructTime, confirmedRemark, confirmedTime })
}

function completeRequest(call: Call) {
  const { base, boards } = findOpenProofing(call, { PROOFING: ['isDispatcher'] })
  // Each board gets its own number. A filled samplePlate is what marks a board as made when an
  // art-paint order refers to it.
  for (const board of boards) board.samplePlate = newSampleBoardNumber(call.world)
  setFacts(base, { status: 'FINISHED', finishTime: serverTimeText(call.world) })
}

const collections = ['线下领取', '自费快递'] as const

/**
 * Saves who collects the boards, or where they are sent. The courier is needed only when the boards are handed over.
 */
const saveCollection = (isHandedOver: boolean) => (call: Call) => {
  // The creator can save again and again, because the status stays FINISHED until the dispatcher
  // hands the boards over.
  const { base } = findOpenProofing(call, { FINISHED: [isHandedOver ? 'isDispatcher' : 'isCreator'] })
  const { deliveryAddress, deliveryNumber, addressee, addresseePhone = '' } = call.fields
  const deliveryType = collections.find(one => one === call.fields.deliveryType) ?? refuse('请选择领取方式！')
  if (!addressee) refuse('请输入领取人姓名')
  if (addresseePhone.length < 10) refuse('请输入有效的领取人电话')
  const isSent = deliveryType === '自费快递'
  if (isSent && !deliveryAddress) refuse('请输入收货地址')
  if (isSent && isHandedOver && !deliveryNumber) refuse('请输入快递信息')
  // At the handover the dispatcher's entries replace those that the creator saved.
  setFacts(base, { deliveryType, deliveryAddress, deliveryNumber, addressee, addresseePhone })
  if (isHandedOver) base.status = 'CLOSED'
}

export const main: Area = server => {
  const one = ['userId', 'identityType', 'proofingNo']
  const collection = ['deliveryType', 'deliveryAddress', 'deliveryNumber', 'addressee', 'addresseePhone']
  const route = (path: string, fields: string[], handle: (call: Call) => void) =>
    server.route(path, { fields: [...one, ...fields] }, handle)
  route('/app/fwProofing/cancel', [], cancelRequest)
  route('/app/fwProofing/audit', ['status', 'processRemark', 'isPay', 'isUrgent'], auditRequest)
  route('/app/fwProofing/confirmed', ['goodsInfo', 'confirmedRemark', 'constructTime'], confirmRequest)
  route('/app/fwProofing/completed', [], completeRequest)
  route('/app/fwProofing/saveAddressee', collection, saveCollection(false))
  route('/app/fwProofing/finished', collection, saveCollection(true))
}
