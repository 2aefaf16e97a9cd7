import type { Dispatch } from '../../src/artpaint/detail/dispatching'
import type { DispatchKind, DispatchRecord, Surcharge } from '../../src/artpaint/order'
import type { SavedSurcharge } from '../../src/artpaint/surcharges'
import type { ArtLine } from '../../src/core/trade/art-lines'
import { sum, yuan } from '../company/catalogue'
import { personOf } from '../company/people'
import { artWorkers, dispatchers, workersFor } from '../company/workers'
import { checkFields, refuse, timeText, type Area, type Call, type Fields, type World } from '../world'
import { linesIn, workersOn } from './detail'
import { changedLine, type ChangedLine } from './goods'
import { beginInspection, findArtOrder, mayChange, stepOf } from './orders'
import type { ArtOrder } from './order'

// How the work on an art-paint order goes on: who is sent when, what he found and did.

const list = <T extends object>(fields: Fields, name: string, names: string): T[] => {
  const all = JSON.parse(fields[name]!) as T[]
  for (const one of all) checkFields(name, one, names.split(' '))
  return all.length ? all : refuse('请填写派工信息！')
}

const ownOrder = ({ world, session }: Call, number?: string) =>
  mayChange(findArtOrder(world, number), session)

/** What was done on an order, or on a repair. */
type Recorded = Pick<ArtOrder, 'records'>

export function addRecord({ world, session }: Call, to: Recorded, record: Omit<DispatchRecord, 'id'>) {
  const creatorName = personOf(world, session)?.user.name
  const createDate = timeText(world).slice(0, 10)
  to.records.unshift({ id: world.nextId(), createDate, creatorName, ...record })
}

export const isDone =
  ({ records }: Recorded, kind: DispatchKind) =>
  (line: ArtLine) =>
    records.some(
      ({ companyFlag, fwDispatchType, deliveryResult }) =>
        companyFlag === line && fwDispatchType === kind && deliveryResult === 'QUALIFIED',
    )

export const day = (text = '') => (text ? Date.parse(`${text}T00:00:00`) : undefined)

// Sending workers

type SentDispatch = Required<Dispatch>

const dispatchFields =
  'companyFlag fwOrderNo fwDispatchType remark baseInspectTime constructTime finish constructorIds constructorNames ' +
  'constructorPhones workerGroupId workerGroupName'

/** When each kind is possible. */
const repairable = ['COMPLETED', 'FINISHED']
const dispatchedAt: Partial<Record<DispatchKind, string[]>> = {
  DISTRIBUTION: ['DISTRIBUTION'],
  CHANGE_DISTRIBUTION: ['PENDING_INSPECTION'],
  DISPATCHED_WORKER: ['NOT_CONSTRUCTION'],
  CHANGE_DISPATCHED_WORKER: ['UNDER_CONSTRUCTION'],
  REPAIR_WORKER: repairable,
  CHANGE_REPAIR_WORKER: repairable,
}

export function checkWorkers({
  companyFlag,
  constructorIds,
  workerGroupId,
}: Pick<SentDispatch, 'companyFlag' | 'constructorIds' | 'workerGroupId'>) {
  const chosen = constructorIds.split(',').map(id => artWorkers.find(one => String(one.id) === id))
  if (!chosen.every(one => one && workersFor(companyFlag).includes(one))) refuse('作业人员不能从事该产品线！')
  if (!chosen.some(one => String(one!.workerGroupId) === String(workerGroupId))) refuse('作业班组错误！')
}

const sendWorkers = (isChange: boolean) => (call: Call) => {
  const all = list<SentDispatch>(call.fields, 'dispatchedWorkerInfo', dispatchFields)
  const order = ownOrder(call, all[0]!.fwOrderNo)
  const { fwDispatchType } = all[0]!
  if (stepOf(order) === 'DEPOSIT_ORDER') refuse('定金还未支付，不能派工！')
  const kinds = all.map(one => one.fwDispatchType)
  if (kinds.some(kind => kind !== fwDispatchType || !dispatchedAt[kind]?.includes(order.status)))
    refuse('订单状态已变更，请刷新重试！')
  if (!isChange && linesIn(order).some(line => !all.some(one => one.companyFlag === line)))
    refuse('请为每条产品线派工！')
  for (const one of all) {
    if (one.fwOrderNo !== order.number) refuse('订单编号错误！')
    const isInspection = fwDispatchType.endsWith('DISTRIBUTION')
    if (!one.finish || !(isInspection ? one.baseInspectTime : one.constructTime)) refuse('请选择日期！')
    if (one.constructTime > one.finish) refuse('完工日期必须大于施工日期！')
    checkWorkers(one)
  }
  for (const { baseInspectTime, constructTime, finish, ...one } of all.toReversed()) {
    const times = {
      baseInspectTime: day(baseInspectTime),
      constructTime: day(constructTime),
      finish: day(finish),
    }
    addRecord(call, order, { ...one, ...times, deliveryResult: 'QUALIFIED' })
  }
  if (order.status === 'DISTRIBUTION') order.status = 'PENDING_INSPECTION'
  if (order.status === 'NOT_CONSTRUCTION') order.status = 'UNDER_CONSTRUCTION'
}

// What they report

/** Work on a product line, of an order or a repair. */
export interface Work {
  companyFlag: ArtLine
  fwOrderNo: string
  remark?: string
  constructionStatus?: string
  approachTime: string
  completeTime: string
  workerGroupId: number | string
  workerGroupName: string
  constructionEmpIds: string
  constructionEmpNames: string
  constructionEmpPhones: string
}

/** Who has done it until when, as its record says it. */
export const doneBy = (work: Work) => ({
  companyFlag: work.companyFlag,
  workerGroupId: work.workerGroupId,
  workerGroupName: work.workerGroupName,
  constructorIds: work.constructionEmpIds,
  constructorNames: work.constructionEmpNames,
  constructorPhones: work.constructionEmpPhones,
  finish: day(work.completeTime),
  remark: work.remark,
})

interface Report extends Work {
  ordStatus: string
  workType: 'BASE_INSPECT' | 'CONSTRUCTION' | 'REPAIR'
  basicCheckStatus?: string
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

/** What kind of record a report leaves, and when it is possible. */
const reports = {
  BASE_INSPECT: { kind: 'BASIC_INSPECTION', at: ['PENDING_INSPECTION'] },
  CONSTRUCTION: { kind: 'CONSTRUCTION', at: ['UNDER_CONSTRUCTION'] },
  REPAIR: { kind: 'REPAIR_CONSTRUCTION', at: repairable },
} as const

function report(call: Call) {
  const { world, session, fields } = call
  const all = list<Report>(fields, 'dispatchedWorkerInfo', reportFields)
  const order = ownOrder(call, all[0]!.fwOrderNo)
  for (const one of all) {
    const { kind, at } = reports[one.workType] ?? refuse('作业类型错误！')
    if (
      one.fwOrderNo !== order.number ||
      one.ordStatus !== order.status ||
      !(at as readonly string[]).includes(order.status)
    )
      refuse('订单状态已变更，请刷新重试！')
    if (!linesIn(order).includes(one.companyFlag)) refuse('订单中没有该产品线！')
    if (session.identityType === 8 && !workersOn(order, one.companyFlag).includes(session.userId))
      refuse('该产品线已改派，您不能再操作！')
    if (kind !== 'REPAIR_CONSTRUCTION' && isDone(order, kind)(one.companyFlag))
      refuse('该产品线已提交，请勿重复提交！')
    const result = one.basicCheckStatus ?? one.constructionStatus
    if (result !== '1' && !(result === '0' && kind === 'BASIC_INSPECTION' && one.remark))
      refuse('请选择状态并填写备注！')
    if (!one.approachTime || !(one.approachTime <= one.completeTime)) refuse('请选择正确的日期！')
    if (one.completeTime > timeText(world).slice(0, 10)) refuse('日期必须小于或等于当前日期！')
    checkWorkers({ ...one, constructorIds: one.constructionEmpIds })
  }
  for (const one of all) {
    if (one.goodsDetails) measure(world, order, one.companyFlag, one.goodsDetails)
    if (one.feeDetails) {
      const others = order.surcharges.filter(({ companyFlag }) => companyFlag !== one.companyFlag)
      const sent = JSON.parse(one.feeDetails) as SentFee[]
      order.surcharges = [
        ...others,
        ...sent.map(fee => surcharge(world, { ...fee, companyFlag: one.companyFlag })),
      ]
    }
  }
  for (const one of all.toReversed()) {
    const { kind } = reports[one.workType]
    const isInspection = kind === 'BASIC_INSPECTION'
    addRecord(call, order, {
      fwDispatchType: kind,
      deliveryResult: (one.basicCheckStatus ?? one.constructionStatus) === '1' ? 'QUALIFIED' : 'UNQUALIFIED',
      ...doneBy(one),
      [isInspection ? 'baseInspectTime' : 'constructTime']: day(one.approachTime),
      pictures: one.pictures,
    })
  }
  if (order.status === 'PENDING_INSPECTION' && linesIn(order).every(isDone(order, 'BASIC_INSPECTION')))
    order.status = 'PENDING_INSPECTION_COMPLETED'
  if (order.status === 'UNDER_CONSTRUCTION' && linesIn(order).every(isDone(order, 'CONSTRUCTION')))
    order.status = 'COMPLETED'
}

/** The walls as they were found, by the same sample boards. Here the price has another name. */
function measure(world: World, order: ArtOrder, line: ArtLine, goodsDetails: string) {
  const sent = JSON.parse(goodsDetails) as (ChangedLine & { retailPrice: number })[]
  for (const one of sent) checkFields('goodsDetails', one, reportedFields.split(' '))
  const measured = sent.map(one => {
    const { proofingNo, samplePlate } = order.lines.find(({ id }) => String(id) === String(one.id)) ?? {}
    return { ...changedLine(world, order, { ...one, price: one.retailPrice }), proofingNo, samplePlate }
  })
  const places = order.lines.map(({ id }) => id)
  const placeOf = ({ id }: { id: number | string }) =>
    places.includes(id) ? places.indexOf(id) : places.length
  order.lines = [...order.lines.filter(({ companyFlag }) => companyFlag !== line), ...measured].toSorted(
    (one, other) => placeOf(one) - placeOf(other),
  )
}

/** What failed the inspection is not worked on, and not paid for. */
function goOnWithout(call: Call) {
  const order = ownOrder(call, call.fields.fwOrderNo)
  const lines = linesIn(order)
  const passed = lines.filter(isDone(order, 'BASIC_INSPECTION'))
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

function surcharge(world: World, sent: SentFee): Surcharge {
  const { id, surchargeName, surchargeType, unitPrice, unit, qty, totalPrice, companyFlag } = sent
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
  const order = ownOrder(call, fields.fwOrderNo)
  if (['FINISHED', 'CANCELED'].includes(order.status)) refuse('当前订单状态不能修改附加费！')
  const sent = JSON.parse(fields.feeDetails!) as SentFee[]
  for (const fee of sent) checkFields('feeDetails', fee, feeFields.split(' '))
  order.surcharges = sent.map(fee => surcharge(world, fee))
  return order.surcharges.map(({ surchargeType, surchargeTypeValue, ...fee }): SavedSurcharge => ({
    ...fee,
    surchargeName: surchargeType,
    surchargeType: surchargeTypeValue,
  }))
}

// Who may act

/** Somebody else may have been sent meanwhile. */
function checkAuthority({ world, session, fields }: Call) {
  const order = findArtOrder(world, fields.fwOrderNo)
  const lines = JSON.parse(fields.companyFlags!) as ArtLine[]
  if (fields.status !== order.status) refuse('订单状态已变更，请刷新重试！')
  if (session.userId === order.creator.userId) return
  const isDispatcher = dispatchers(world).some(({ id }) => id === session.userId)
  if (isDispatcher && (order.dispatchers ?? [session.userId]).includes(session.userId)) return
  const lost = lines.filter(line => isDispatcher || !workersOn(order, line).includes(session.userId))
  if (lost.length) refuse(`${lost.join('、')}已改派，您不能再操作！`)
}

function handOver(call: Call) {
  const { world, fields } = call
  const ids = fields.dispatcherIds!.split(',').map(Number)
  if (!ids.every(id => dispatchers(world).some(known => known.id === id))) refuse('调度人员不存在！')
  const order = ownOrder(call, fields.fwOrderNo)
  order.dispatchers = ids
  addRecord(call, order, {
    fwDispatchType: 'DISPATCHER_CHANGE',
    deliveryResult: 'QUALIFIED',
    constructorIds: fields.dispatcherIds,
    constructorNames: fields.dispatcherNames,
    finish: world.now().getTime(),
  })
}

function leaveToSeller(call: Call) {
  const order = ownOrder(call, call.fields.fwOrderNo)
  order.sellerDispatch = true
  beginInspection(order)
  const finish = call.world.now().getTime()
  addRecord(call, order, { fwDispatchType: 'EDITION_CHANGE', deliveryResult: 'QUALIFIED', finish })
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const one = [...who, 'fwOrderNo']
  const work = { fields: [...who, 'dispatchedWorkerInfo'] }

  server.route('/app/artLacquer/addDeliveryWorkInfo', work, sendWorkers(false))
  server.route('/app/artLacquer/changeDeliveryWorkInfo', work, sendWorkers(true))
  server.route('/app/artLacquer/addArtDispatchedWorkerInfo', work, report)
  server.route('/app/artLacquer/confirmInspectionCompleted', { fields: one }, goOnWithout)
  server.route('/app/artLacquer/submitFwSurchargeInfo', { fields: [...one, 'feeDetails'] }, changeSurcharges)

  const right = ['userId', 'fwOrderNo', 'companyFlags', 'status']
  server.route('/app/artLacquer/checkWorkerOperationAuthority', { fields: right }, checkAuthority)
  server.route('/app/artLacquer/get/dispatcherList', { fields: who }, ({ world, session }) =>
    dispatchers(world).filter(({ id }) => id !== session.userId),
  )
  const dispatcher = [...one, 'orderNumber', 'dispatcherIds', 'dispatcherNames']
  server.route('/app/artLacquer/changeDispatcher', { fields: dispatcher }, handOver)
  server.route('/app/artLacquer/changeDispatchEdition', { fields: one }, leaveToSeller)
}
