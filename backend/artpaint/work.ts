/*
 * Moves an art-paint order through its work: workers are sent, their reports come in, failed
 * product lines are dropped, surcharges change, and dispatchers or the seller take over. Handlers
 * that change the order look it up first and refuse a request that doesn't fit its status or its
 * people. Work leaves an entry at the front of the order's `records`, and later steps read those
 * entries to decide whether a product line is done. Once the entries cover all product lines, a
 * report moves the order to its next status. Dispatching itself can also move the status, because
 * reports are accepted only in the status that follows it.
 */
import type { Dispatch } from '../../src/artpaint/detail/dispatching'
import type { DispatchKind, DispatchRecord, ArtSurcharge } from '../../src/artpaint/order'
import type { SavedSurcharge } from '../../src/artpaint/surcharges'
import type { ArtLine } from '../../src/core/trade/art-lines'
import { sum, yuan } from '../company/catalogue'
import { findUser } from '../company/people'
import { artWorkers, dispatchers, workersForLine } from '../company/workers'
import { checkFields, refuse, serverTimeText, type Area, type Call, type Fields, type World } from '../world'
import { artLinesIn, currentWorkerIds } from './detail'
import { changedOrderLine, type ChangedLine } from './goods'
import { beginSellerInspection, findArtOrder, mustBeEditable, nextPaymentKind } from './orders'
import type { ArtOrder } from './order'

// The work on an art-paint order: who is sent on which day, and what the workers report.

const parseRecords = <T extends object>(fields: Fields, name: string, names: string): T[] => {
  // `JSON.parse` is only cast to `T`, so the fields of each record are checked at run time. An
  // empty list is refused, which is why `sendWorkers` and `addReports` may read `all[0]!`.
  const all = JSON.parse(fields[name]!) as T[]
  for (const one of all) checkFields(name, one, names.split(' '))
  return all.length ? all : refuse('请填写派工信息！')
}

/**
 * The handlers that change an order find it through this function, so that `mustBeEditable` sees
 * the session first. `checkAuthority` only reads and calls `findArtOrder` directly.
 */
const findEditableOrder = ({ world, session }: Call, number?: string) =>
  mustBeEditable(findArtOrder(world, number), session)

/** An order or a repair, with the records of its work. */
type WithWorkRecords = Pick<ArtOrder, 'records'>

/**
 * Puts the record at the front, so `records` runs from newest to oldest. Callers that add several
 * must go through them backwards to keep the order in which they were sent.
 */
export function addWorkRecord(
  { world, session }: Call,
  to: WithWorkRecords,
  record: Omit<DispatchRecord, 'id'>,
) {
  const creatorName = findUser(world, session)?.user.name
  const createDate = serverTimeText(world).slice(0, 10)
  to.records.unshift({ id: world.nextId(), createDate, creatorName, ...record })
}

/**
 * One qualified record of the kind is enough, whatever came before or after it: a line that failed
 * and then passed counts as done. It is curried so that `every` and `filter` can take the result
 * directly.
 */
export const isWorkDone =
  ({ records }: WithWorkRecords, kind: DispatchKind) =>
  (line: ArtLine) =>
    records.some(
      ({ companyFlag, fwDispatchType, deliveryResult }) =>
        companyFlag === line && fwDispatchType === kind && deliveryResult === 'QUALIFIED',
    )

/**
 * The added time makes `Date.parse` read the day as local midnight; a bare date would be read as
 * UTC. Empty text gives `undefined`, and malformed text gives `NaN`.
 */
export const parseDay = (text = '') => (text ? Date.parse(`${text}T00:00:00`) : undefined)

// Sending workers

type SentDispatch = Required<Dispatch>

const dispatchFields =
  'companyFlag fwOrderNo fwDispatchType remark baseInspectTime constructTime finish constructorIds constructorNames ' +
  'constructorPhones workerGroupId workerGroupName'

const repairableStatuses = ['COMPLETED', 'FINISHED']
/**
 * The statuses in which each kind of dispatch is possible. A kind without an entry is refused,
 * because the lookup in `sendWorkers` then gives `undefined`.
 */
const dispatchableStatuses: Partial<Record<DispatchKind, string[]>> = {
  DISTRIBUTION: ['DISTRIBUTION'],
  CHANGE_DISTRIBUTION: ['PENDING_INSPECTION'],
  DISPATCHED_WORKER: ['NOT_CONSTRUCTION'],
  CHANGE_DISPATCHED_WORKER: ['UNDER_CONSTRUCTION'],
  REPAIR_WORKER: repairableStatuses,
  CHANGE_REPAIR_WORKER: repairableStatuses,
}

/**
 * Each chosen worker must be able to work on the product line, but only one of them has to belong
 * to the given group.
 */
export function checkWorkers({
  companyFlag,
  constructorIds,
  workerGroupId,
}: Pick<SentDispatch, 'companyFlag' | 'constructorIds' | 'workerGroupId'>) {
  // Splitting empty text gives one empty id, which matches no worker, so a choice of nobody is
  // refused by the next check.
  const chosen = constructorIds.split(',').map(id => artWorkers.find(one => String(one.id) === id))
  // `includes` compares objects by identity, so `workersForLine` has to return the same objects
  // that `artWorkers` holds.
  if (!chosen.every(one => one && workersForLine(companyFlag).includes(one)))
    refuse('作业人员不能从事该产品线！')
  if (!chosen.some(one => String(one!.workerGroupId) === String(workerGroupId))) refuse('作业班组错误！')
}

/**
 * Serves both the first dispatch and later changes. All records are checked before the first one
 * is added, so a refused request leaves the order as it was.
 */
const sendWorkers = (isChange: boolean) => (call: Call) => {
  const all = parseRecords<SentDispatch>(call.fields, 'dispatchedWorkerInfo', dispatchFields)
  // The first record names the order and the kind of dispatch; the checks below hold the other
  // records to both.
  const order = findEditableOrder(call, all[0]!.fwOrderNo)
  const { fwDispatchType } = all[0]!
  if (nextPaymentKind(order) === 'DEPOSIT_ORDER') refuse('定金还未支付，不能派工！')
  const kinds = all.map(one => one.fwDispatchType)
  if (kinds.some(kind => kind !== fwDispatchType || !dispatchableStatuses[kind]?.includes(order.status)))
    refuse('订单状态已变更，请刷新重试！')
  // A first dispatch must cover every product line of the order, while a change may name just the
  // lines that get other workers.
  if (!isChange && artLinesIn(order).some(line => !all.some(one => one.companyFlag === line)))
    refuse('请为每条产品线派工！')
  for (const one of all) {
    if (one.fwOrderNo !== order.number) refuse('订单编号错误！')
    // `DISTRIBUTION` and `CHANGE_DISTRIBUTION` send workers to inspect and need `baseInspectTime`;
    // the other kinds need `constructTime`.
    const isInspection = fwDispatchType.endsWith('DISTRIBUTION')
    if (!one.finish || !(isInspection ? one.baseInspectTime : one.constructTime)) refuse('请选择日期！')
    // Compares text, which follows the calendar for days written like 2026-05-03. An empty
    // `constructTime`, as an inspection may have, sorts before any day and passes.
    if (one.constructTime > one.finish) refuse('完工日期必须大于施工日期！')
    checkWorkers(one)
  }
  // Goes backwards because `addWorkRecord` adds at the front: lines sent as A, B are added as B, A
  // and end up as A, B.
  for (const { baseInspectTime, constructTime, finish, ...one } of all.toReversed()) {
    const times = {
      baseInspectTime: parseDay(baseInspectTime),
      constructTime: parseDay(constructTime),
      finish: parseDay(finish),
    }
    addWorkRecord(call, order, { ...one, ...times, deliveryResult: 'QUALIFIED' })
  }
  // Only a first dispatch finds the order in one of these two statuses. Changes and repairs leave
  // the status alone.
  if (order.status === 'DISTRIBUTION') order.status = 'PENDING_INSPECTION'
  if (order.status === 'NOT_CONSTRUCTION') order.status = 'UNDER_CONSTRUCTION'
}

// Reports of workers

/** Work on one product line of an order or a repair. */
export interface Work {
  companyFlag: ArtLine
  fwOrderNo: string
  remark?: string
  constructionStatus?: string
  /**
   * Both days come as text and are compared as text in `addReports`; `parseDay` turns them into
   * times only for the record.
   */
  approachTime: string
  completeTime: string
  workerGroupId: number | string
  workerGroupName: string
  constructionEmpIds: string
  constructionEmpNames: string
  constructionEmpPhones: string
}

/**
 * Translates the names in a worker's form to those of a record. `approachTime` is left out,
 * because the field that takes it depends on the kind of work.
 */
export const workRecordFields = (work: Work) => ({
  companyFlag: work.companyFlag,
  workerGroupId: work.workerGroupId,
  workerGroupName: work.workerGroupName,
  constructorIds: work.constructionEmpIds,
  constructorNames: work.constructionEmpNames,
  constructorPhones: work.constructionEmpPhones,
  finish: parseDay(work.completeTime),
  remark: work.remark,
})

interface Report extends Work {
  ordStatus: string
  workType: 'BASE_INSPECT' | 'CONSTRUCTION' | 'REPAIR'
  basicCheckStatus?: string
  /**
   * This and `goodsDetails` are JSON text inside the JSON of the report, so each is parsed a
   * second time.
   */
  feeDetails?: string
  goodsDetails?: string
  pictures?: string
}

const reportFields =
  'companyFlag fwOrderNo remark? sellerId ordStatus workType basicCheckStatus? constructionStatus? approachTime ' +
  'completeTime operationType workerGroupId workerGroupName constructionEmpIds constructionEmpNames ' +
  'constructionEmpPhones feeDetails? goodsDetails? pictures?'
const reportedFields =
  'gid id area colorNumber skuName baseInspectAcreage styleNumber height width sku retailPrice actualPrice? ' +
  'addProcedure? subtractProcedure?'

/** The kind of record that each report adds, and the statuses of an order in which the report is possible. */
const reports = {
  BASE_INSPECT: { kind: 'BASIC_INSPECTION', at: ['PENDING_INSPECTION'] },
  CONSTRUCTION: { kind: 'CONSTRUCTION', at: ['UNDER_CONSTRUCTION'] },
  REPAIR: { kind: 'REPAIR_CONSTRUCTION', at: repairableStatuses },
} as const

/**
 * Checks all reports first, then applies measured walls and fees, then adds the records, and moves
 * the status last, because that step reads the new records.
 */
function addReports(call: Call) {
  const { world, session, fields } = call
  const all = parseRecords<Report>(fields, 'dispatchedWorkerInfo', reportFields)
  const order = findEditableOrder(call, all[0]!.fwOrderNo)
  for (const one of all) {
    const { kind, at } = reports[one.workType] ?? refuse('作业类型错误！')
    // The form sends the status it was filled in for. If the order has moved on since, the report
    // is refused even where the new status would allow it.
    if (
      one.fwOrderNo !== order.number ||
      one.ordStatus !== order.status ||
      !(at as readonly string[]).includes(order.status)
    )
      refuse('订单状态已变更，请刷新重试！')
    if (!artLinesIn(order).includes(one.companyFlag)) refuse('订单中没有该产品线！')
    // Only callers with identity type 8 must still be assigned to the line; other callers skip
    // this check.
    if (session.identityType === 8 && !currentWorkerIds(order, one.companyFlag).includes(session.userId))
      refuse('该产品线已改派，您不能再操作！')
    // Inspection and construction are accepted until a line has passed, so a failed inspection can
    // be reported again. Repairs can be reported any number of times.
    if (kind !== 'REPAIR_CONSTRUCTION' && isWorkDone(order, kind)(one.companyFlag))
      refuse('该产品线已提交，请勿重复提交！')
    const result = one.basicCheckStatus ?? one.constructionStatus
    // `1` passes for every kind of work. `0` is accepted only for an inspection with a remark, and
    // becomes `UNQUALIFIED` below.
    if (result !== '1' && !(result === '0' && kind === 'BASIC_INSPECTION' && one.remark))
      refuse('请选择状态并填写备注！')
    // Written as a negated `<=` so that a missing `completeTime` is refused too: comparing with
    // `undefined` is false either way round.
    if (!one.approachTime || !(one.approachTime <= one.completeTime)) refuse('请选择正确的日期！')
    if (one.completeTime > serverTimeText(world).slice(0, 10)) refuse('日期必须小于或等于当前日期！')
    checkWorkers({ ...one, constructorIds: one.constructionEmpIds })
  }
  for (const one of all) {
    if (one.goodsDetails) replaceMeasuredWalls(world, order, one.companyFlag, one.goodsDetails)
    if (one.feeDetails) {
      // Fees replace only those of the reported line. Without `feeDetails` the old ones stay,
      // while an empty list `[]` removes them.
      const others = order.surcharges.filter(({ companyFlag }) => companyFlag !== one.companyFlag)
      const sent = JSON.parse(one.feeDetails) as SentFee[]
      order.surcharges = [
        ...others,
        ...sent.map(fee => toSurcharge(world, { ...fee, companyFlag: one.companyFlag })),
      ]
    }
  }
  for (const one of all.toReversed()) {
    const { kind } = reports[one.workType]
    const isInspection = kind === 'BASIC_INSPECTION'
    addWorkRecord(call, order, {
      fwDispatchType: kind,
      deliveryResult: (one.basicCheckStatus ?? one.constructionStatus) === '1' ? 'QUALIFIED' : 'UNQUALIFIED',
      ...workRecordFields(one),
      [isInspection ? 'baseInspectTime' : 'constructTime']: parseDay(one.approachTime),
      pictures: one.pictures,
    })
  }
  // With two lines of which one passed and one failed, the order stays as it is until the other
  // passes or `removeFailedLines` drops it.
  if (order.status === 'PENDING_INSPECTION' && artLinesIn(order).every(isWorkDone(order, 'BASIC_INSPECTION')))
    order.status = 'PENDING_INSPECTION_COMPLETED'
  if (order.status === 'UNDER_CONSTRUCTION' && artLinesIn(order).every(isWorkDone(order, 'CONSTRUCTION')))
    order.status = 'COMPLETED'
}

/**
 * Replaces the walls of a product line by those that a worker has measured. Walls that were already in the order keep
 * their sample boards.
 */
function replaceMeasuredWalls(world: World, order: ArtOrder, line: ArtLine, goodsDetails: string) {
  const sent = JSON.parse(goodsDetails) as (ChangedLine & { retailPrice: number })[]
  for (const one of sent) checkFields('goodsDetails', one, reportedFields.split(' '))
  const measured = sent.map(one => {
    // Ids are compared as text because either side may be a number or a string. A wall that is new
    // to the order gets `undefined` for both fields.
    const { proofingNo, samplePlate } = order.lines.find(({ id }) => String(id) === String(one.id)) ?? {}
    // The worker's form sends the price as `retailPrice`, not as `price`.
    return { ...changedOrderLine(world, order, { ...one, price: one.retailPrice }), proofingNo, samplePlate }
  })
  // The old order of the walls has to be noted before `order.lines` is replaced below.
  const places = order.lines.map(({ id }) => id)
  // Walls with unknown ids share the place after the last one. The sort is stable, so with old
  // walls 11, 12, 13 a new wall 20 comes after 13, and several new ones keep the order in which
  // they were sent.
  const placeOf = ({ id }: { id: number | string }) =>
    places.includes(id) ? places.indexOf(id) : places.length
  order.lines = [...order.lines.filter(({ companyFlag }) => companyFlag !== line), ...measured].toSorted(
    (one, other) => placeOf(one) - placeOf(other),
  )
}

/** Removes the product lines that failed the inspection: they are neither painted nor paid. */
function removeFailedLines(call: Call) {
  const order = findEditableOrder(call, call.fields.fwOrderNo)
  const lines = artLinesIn(order)
  const passed = lines.filter(isWorkDone(order, 'BASIC_INSPECTION'))
  // Any result counts here, so each line must have been reported, but not passed. At least one
  // must have passed, or nothing would be left to paint.
  const isInspected = lines.every(line =>
    order.records.some(one => one.companyFlag === line && one.fwDispatchType === 'BASIC_INSPECTION'),
  )
  if (order.status !== 'PENDING_INSPECTION' || !isInspected || !passed.length)
    refuse('基检还未完成，不能确定施工！')
  order.lines = order.lines.filter(({ companyFlag }) => companyFlag && passed.includes(companyFlag))
  order.status = 'PENDING_INSPECTION_COMPLETED'
}

// Surcharges

interface SentFee {
  id: number | string
  surchargeName: string
  surchargeType: string
  unitPrice: number
  unit: string
  qty: number
  totalPrice: number
  companyFlag: ArtLine
}

/**
 * The order keeps the sent `surchargeName` as `surchargeType` and the sent `surchargeType` as
 * `surchargeTypeValue`. A fee with an empty or zero id gets a new one.
 */
function toSurcharge(world: World, sent: SentFee): ArtSurcharge {
  const { id, surchargeName, surchargeType, unitPrice, unit, qty, totalPrice, companyFlag } = sent
  // The total must match price times quantity: 12.5 for each of 3 needs 37.5.
  if (sum([totalPrice]) !== yuan(Number(unitPrice) * Number(qty))) refuse(`${surchargeName}金额错误！`)
  return {
    id: id || world.nextId(),
    surchargeType: surchargeName,
    surchargeTypeValue: surchargeType,
    unitPrice,
    unit,
    qty,
    totalPrice,
    companyFlag,
  }
}

const feeFields =
  'id surchargeName surchargeType unitPrice unit qty fsqty companyFlag totalPrice calculationQty'

function changeSurcharges(call: Call) {
  const { world, fields } = call
  const order = findEditableOrder(call, fields.fwOrderNo)
  if (['FINISHED', 'CANCELED'].includes(order.status)) refuse('当前订单状态不能修改附加费！')
  const sent = JSON.parse(fields.feeDetails!) as SentFee[]
  for (const fee of sent) checkFields('feeDetails', fee, feeFields.split(' '))
  // Replaces the surcharges of all product lines at once. The list is assigned only after every
  // fee has been converted, so a wrong total leaves the old list in place.
  order.surcharges = sent.map(fee => toSurcharge(world, fee))
  // Swaps the two names back, so that the answer uses the same ones as the form.
  return order.surcharges.map(({ surchargeType, surchargeTypeValue, ...fee }): SavedSurcharge => ({
    ...fee,
    surchargeName: surchargeType,
    surchargeType: surchargeTypeValue,
  }))
}

// Who is in charge

/** Refuses the request if another worker or dispatcher is in charge by now. */
function checkAuthority({ world, session, fields }: Call) {
  const order = findArtOrder(world, fields.fwOrderNo)
  const lines = JSON.parse(fields.companyFlags!) as ArtLine[]
  if (fields.status !== order.status) refuse('订单状态已变更，请刷新重试！')
  if (session.userId === order.creator.userId) return
  const isDispatcher = dispatchers(world).some(({ id }) => id === session.userId)
  // While an order has no list of dispatchers, the caller stands in for it, so any dispatcher
  // passes.
  if (isDispatcher && (order.dispatchers ?? [session.userId]).includes(session.userId)) return
  // A dispatcher who isn't on the order's list loses every line asked about. A worker loses only
  // the lines now assigned to others, and the message names just those.
  const lost = lines.filter(line => isDispatcher || !currentWorkerIds(order, line).includes(session.userId))
  if (lost.length) refuse(`${lost.join('、')}已改派，您不能再操作！`)
}

function handOver(call: Call) {
  const { world, fields } = call
  const ids = fields.dispatcherIds!.split(',').map(Number)
  if (!ids.every(id => dispatchers(world).some(known => known.id === id))) refuse('调度人员不存在！')
  const order = findEditableOrder(call, fields.fwOrderNo)
  // The new ids replace the former dispatchers completely, and `checkAuthority` goes by this list
  // from then on.
  order.dispatchers = ids
  addWorkRecord(call, order, {
    fwDispatchType: 'DISPATCHER_CHANGE',
    deliveryResult: 'QUALIFIED',
    constructorIds: fields.dispatcherIds,
    constructorNames: fields.dispatcherNames,
    finish: world.now().getTime(),
  })
}

function leaveToSeller(call: Call) {
  const order = findEditableOrder(call, call.fields.fwOrderNo)
  order.sellerDispatch = true
  beginSellerInspection(order)
  const finish = call.world.now().getTime()
  addWorkRecord(call, order, { fwDispatchType: 'EDITION_CHANGE', deliveryResult: 'QUALIFIED', finish })
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const one = [...who, 'fwOrderNo']
  const work = { fields: [...who, 'dispatchedWorkerInfo'] }

  server.route('/app/artLacquer/addDeliveryWorkInfo', work, sendWorkers(false))
  server.route('/app/artLacquer/changeDeliveryWorkInfo', work, sendWorkers(true))
  server.route('/app/artLacquer/addArtDispatchedWorkerInfo', work, addReports)
  server.route('/app/artLacquer/confirmInspectionCompleted', { fields: one }, removeFailedLines)
  server.route('/app/artLacquer/submitFwSurchargeInfo', { fields: [...one, 'feeDetails'] }, changeSurcharges)

  const right = ['userId', 'fwOrderNo', 'companyFlags', 'status']
  server.route('/app/artLacquer/checkWorkerOperationAuthority', { fields: right }, checkAuthority)
  // The caller is left out, so the list offers only other people to hand over to.
  server.route('/app/artLacquer/get/dispatcherList', { fields: who }, ({ world, session }) =>
    dispatchers(world).filter(({ id }) => id !== session.userId),
  )
  const dispatcher = [...one, 'orderNumber', 'dispatcherIds', 'dispatcherNames']
  server.route('/app/artLacquer/changeDispatcher', { fields: dispatcher }, handOver)
  server.route('/app/artLacquer/changeDispatchEdition', { fields: one }, leaveToSeller)
}
