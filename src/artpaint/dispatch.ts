import { artLines, type ArtLine } from '@/core/trade/art-lines'
import { dateOnly } from '@/core/texts/dates'
import { userId } from '@/core/user'
import { productLineName } from './lines'
import {
  hasFinishedWalls,
  type ArtPaintOrder,
  type ArtWorker,
  type DispatchKind,
  type DispatchRecord,
} from './order'

// Dispatch records tell which workers were sent to the walls of an order, and what they reported. There is one record
// for each product line and event, the newest first.

export type Stage = 'inspection' | 'construction' | 'repair'

/** The kinds of records in each stage: workers are sent, the workers or their days change, the workers report. */
const stages: Record<Stage, { sent: DispatchKind; changed: DispatchKind; reported: DispatchKind }> = {
  inspection: { sent: 'DISTRIBUTION', changed: 'CHANGE_DISTRIBUTION', reported: 'BASIC_INSPECTION' },
  construction: {
    sent: 'DISPATCHED_WORKER',
    changed: 'CHANGE_DISPATCHED_WORKER',
    reported: 'CONSTRUCTION',
  },
  repair: { sent: 'REPAIR_WORKER', changed: 'CHANGE_REPAIR_WORKER', reported: 'REPAIR_CONSTRUCTION' },
}

/** Whether a record of this kind sends workers for the stage, or changes the workers or their days. */
export const isDispatchFor = (stage: Stage, kind: DispatchKind | undefined) =>
  kind === stages[stage].sent || kind === stages[stage].changed

type Records = Pick<ArtPaintOrder, 'fwDispatchedWorkerInfoDOList'>
const recordsOf = ({ fwDispatchedWorkerInfoDOList: records = [] }: Records) => records

export const orderProductLines = ({
  fwConstructInfoList = [],
}: {
  fwConstructInfoList?: { companyFlag?: ArtLine }[]
}) => artLines.filter(line => fwConstructInfoList.some(({ companyFlag }) => companyFlag === line))

/**
 * Returns the dispatches of a product line that are valid at this stage. A change replaces all dispatches before it.
 */
export function currentDispatches(order: Records, line: ArtLine, stage: Stage) {
  const ofLine = recordsOf(order).filter(
    ({ companyFlag, fwDispatchType }) => companyFlag === line && isDispatchFor(stage, fwDispatchType),
  )
  const change = ofLine.findIndex(({ fwDispatchType }) => fwDispatchType === stages[stage].changed)
  return change < 0 ? ofLine : ofLine.slice(0, change + 1)
}

export const workerIdsOf = ({ constructorIds = '' }: Pick<DispatchRecord, 'constructorIds'>) =>
  String(constructorIds)
    .split(',')
    .map(id => id.trim())

export const isUserNamedIn = (record: Pick<DispatchRecord, 'constructorIds'>) =>
  workerIdsOf(record).includes(String(userId()))

/** Whether the user is assigned to this product line at this stage. Workers who were replaced are not. */
export const isUserAssigned = (order: Records, line: ArtLine, stage: Stage) =>
  currentDispatches(order, line, stage).some(isUserNamedIn)

/** Whether the stage has ended well for this product line: the inspection is passed, or the work is finished. */
export const isStageDone = (order: Records, line: ArtLine, stage: Stage) =>
  recordsOf(order).some(
    ({ companyFlag, fwDispatchType, deliveryResult }) =>
      companyFlag === line && fwDispatchType === stages[stage].reported && deliveryResult === 'QUALIFIED',
  )

/** Whether the inspection of a product line was reported, passed or not. */
export const hasInspectionReport = (order: Records, line: ArtLine) =>
  recordsOf(order).some(
    ({ companyFlag, fwDispatchType }) => companyFlag === line && fwDispatchType === 'BASIC_INSPECTION',
  )

export const hasRepairDispatch = (order: Records) =>
  recordsOf(order).some(({ fwDispatchType }) => isDispatchFor('repair', fwDispatchType))

/** Once the walls are finished, all further work is a repair. */
export function currentStage(order: Pick<ArtPaintOrder, 'status'>): Stage {
  if (hasFinishedWalls(order)) return 'repair'
  const { status } = order
  return status === 'UNDER_CONSTRUCTION' || status === 'NOT_CONSTRUCTION' ? 'construction' : 'inspection'
}

/**
 * Returns the product lines on which the user, a worker of the delivery centre, still has work at the present
 * stage.
 */
export const unfinishedLinesOfUser = (order: ArtPaintOrder) =>
  orderProductLines(order).filter(line => {
    const stage = currentStage(order)
    return (
      isUserAssigned(order, line, stage) &&
      !(stage === 'repair' ? isRepaired : isStageDone)(order, line, stage)
    )
  })

/**
 * Whether the last repair of a product line is finished. Walls can be repaired again, so a new dispatch makes
 * this false.
 */
function isRepaired(order: Records, line: ArtLine) {
  const kinds: DispatchKind[] = Object.values(stages.repair)
  const last = recordsOf(order).find(
    ({ companyFlag, fwDispatchType }) => companyFlag === line && kinds.includes(fwDispatchType),
  )
  return last?.fwDispatchType === stages.repair.reported && last.deliveryResult === 'QUALIFIED'
}

export function linesToActOn(order: ArtPaintOrder, { isCentre }: { isCentre: boolean }) {
  if (isCentre) return unfinishedLinesOfUser(order)
  const lines = orderProductLines(order)
  if (!order.sellerDispatch) return lines
  if (order.status === 'PENDING_INSPECTION')
    return lines.filter(line => !isStageDone(order, line, 'inspection'))
  return order.status === 'UNDER_CONSTRUCTION'
    ? lines.filter(line => !isStageDone(order, line, 'construction'))
    : lines
}

/**
 * Returns the user's own dispatches whose days the user may change: one for each product line that isn't
 * inspected or painted yet.
 */
export function reschedulableDispatches(order: ArtPaintOrder, { isCentre }: { isCentre: boolean }) {
  const stages = { PENDING_INSPECTION: 'inspection', UNDER_CONSTRUCTION: 'construction' } as const
  const stage = stages[order.status as keyof typeof stages]
  if (!stage || !isCentre || !order.ids?.some(id => String(id) === String(userId()))) return []
  return orderProductLines(order)
    .filter(line => !isStageDone(order, line, stage))
    .flatMap(line => currentDispatches(order, line, stage).find(isUserNamedIn) ?? [])
}

/** Returns the workers whom the order names for a product line. Forms suggest them for a report or a new dispatch. */
export function assignedWorkers(order: ArtPaintOrder, line: ArtLine, { isCentre }: { isCentre: boolean }) {
  const stage = currentStage(order)
  const isRepair = stage === 'repair'
  const isKnown = isCentre || isRepair || order.status === 'UNDER_CONSTRUCTION'
  if (!isKnown || (!isRepair && isStageDone(order, line, stage))) return []
  const sent = currentDispatches(order, line, stage)
  // If nobody was sent to repair the wall yet, suggest the workers who painted it.
  const known = isRepair && !sent.length ? currentDispatches(order, line, 'construction') : sent
  const groups = known.map(({ workerGroupId }) => String(workerGroupId))
  const ids = (order[`idsOf${line}`] ?? []).map(String)
  // If the order names no workers for its only product line, the whole group that was sent works on it.
  const isWholeGroup = !ids.length && groups.length > 0 && orderProductLines(order).length === 1
  return (order.employees ?? []).filter(
    ({ id, workerGroupId }: ArtWorker) =>
      (ids.includes(String(id)) || isWholeGroup) &&
      (!groups.length || groups.includes(String(workerGroupId))),
  )
}

/** Returns the workers who can be sent to a product line. */
export const workerCandidates = ({ employees = [] }: ArtPaintOrder, line: ArtLine) =>
  employees.filter(({ companyFlags }) => companyFlags?.includes(line))

// Texts

interface RecordText {
  progress: string
  result: string
  /** The labels and days of the beginning and the end. An unknown beginning is `-`. Some records have no end. */
  days: [start: [label: string, day: string], end?: [label: string, day: string]]
  /** A label that marks the record of a repair, such as （修补派工）. */
  repair?: string
  workers: string
}

interface KindText {
  progress: string
  /** The results that the user reads, after a success and after a failure. */
  results: [well: string, badly?: string]
  start: [label: string, field: 'baseInspectTime' | 'constructTime' | 'finish']
  end?: string
  repair?: string
  /** Whether records of this kind always count as a success: sending workers can't fail. */
  always?: boolean
}

const sentToWork: KindText = {
  progress: '*派工',
  results: ['*已派工'],
  start: ['预计施工', 'constructTime'],
  end: '预计完工',
  always: true,
}
const worked: KindText = {
  progress: '*施工',
  results: ['*已完工'],
  start: ['施工日期', 'constructTime'],
  end: '完工日期',
}

/** The texts for each kind of record. `*` stands for the name of the product line. */
const kinds: Record<DispatchKind, KindText> = {
  DISTRIBUTION: {
    progress: '*基检派单',
    results: ['*已派单'],
    start: ['预计基检', 'baseInspectTime'],
  },
  CHANGE_DISTRIBUTION: {
    progress: '*基检信息变更',
    results: ['基检信息已变更'],
    start: ['预计基检', 'baseInspectTime'],
  },
  BASIC_INSPECTION: {
    progress: '*基检',
    results: ['*合格', '*不合格'],
    start: ['基检开始', 'baseInspectTime'],
    end: '基检完成',
  },
  DISPATCHED_WORKER: sentToWork,
  CHANGE_DISPATCHED_WORKER: { ...sentToWork, progress: '*施工信息变更', results: ['施工信息已变更'] },
  CONSTRUCTION: worked,
  REPAIR_WORKER: { ...sentToWork, repair: '（修补派工）' },
  CHANGE_REPAIR_WORKER: { ...sentToWork, repair: '（修改修补派工）' },
  REPAIR_CONSTRUCTION: { ...worked, repair: '（修补完工）' },
  EDITION_CHANGE: {
    progress: '切换到客户经理版',
    results: ['切换成功'],
    start: ['切换开始', 'finish'],
    end: '切换完成',
  },
  DISPATCHER_CHANGE: {
    progress: '效果单改派',
    results: ['改派成功', '改派失败'],
    start: ['提交日期', 'finish'],
  },
}

/** Whether the server knows a kind of dispatch that this version of the app doesn't know. */
export const isUnknownDispatch = (kind = '') => kind !== '' && !(kind in kinds)

/**
 * Returns the names of the people who did what the record tells. These are the workers, or the user who has left their
 * work to the customer manager (客户经理版).
 */
export const actorNames = ({ fwDispatchType, creatorName, constructorNames }: DispatchRecord) =>
  fwDispatchType === 'EDITION_CHANGE' ? creatorName : constructorNames

export function dispatchRecordText(record: DispatchRecord): RecordText {
  const kind: KindText | undefined = kinds[record.fwDispatchType]
  const { companyFlag, workerGroupName, deliveryResult } = record
  const workers = [workerGroupName, actorNames(record)].filter(Boolean).join('-') || '-'
  if (!kind) return { progress: '-', result: '-', days: [['-', '-']], workers }
  const named = (text = '-') => text.replace('*', productLineName(companyFlag))
  const [well, badly] = kind.results
  const isWell = kind.always || deliveryResult === 'QUALIFIED'
  const [label, field] = kind.start
  return {
    progress: named(kind.progress),
    result: named(isWell ? well : deliveryResult === 'UNQUALIFIED' ? badly : undefined),
    days: [
      [label, dateOnly(record[field]) || '-'],
      kind.end ? [kind.end, dateOnly(record.finish)] : undefined,
    ],
    repair: kind.repair,
    workers,
  }
}
