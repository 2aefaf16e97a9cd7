import { artLines, type ArtLine } from '@/core/trade/art-lines'
import { dateOnly } from '@/core/texts/dates'
import { userId } from '@/core/user'
import { lineName } from './lines'
import { isBuilt, type ArtPaintOrder, type ArtWorker, type DispatchKind, type DispatchRecord } from './order'

// Who was sent to the walls of an order, and what came of it: a record for each product line and event, the newest first.

/** What is done on the walls, one after another. */
export type Stage = 'inspection' | 'construction' | 'repair'

/** The records of a stage: somebody is sent, somebody else or on another day, and reports. */
const stages: Record<Stage, { sent: DispatchKind; changed: DispatchKind; reported: DispatchKind }> = {
  inspection: { sent: 'DISTRIBUTION', changed: 'CHANGE_DISTRIBUTION', reported: 'BASIC_INSPECTION' },
  construction: {
    sent: 'DISPATCHED_WORKER',
    changed: 'CHANGE_DISPATCHED_WORKER',
    reported: 'CONSTRUCTION',
  },
  repair: { sent: 'REPAIR_WORKER', changed: 'CHANGE_REPAIR_WORKER', reported: 'REPAIR_CONSTRUCTION' },
}

/** Whether somebody is sent for this stage, or somebody else or on another day. */
export const isDispatchFor = (stage: Stage, kind: DispatchKind | undefined) =>
  kind === stages[stage].sent || kind === stages[stage].changed

type Records = Pick<ArtPaintOrder, 'fwDispatchedWorkerInfoDOList'>
const recordsOf = ({ fwDispatchedWorkerInfoDOList: records = [] }: Records) => records

/** The lines of an order or a repair. */
export const linesOf = ({
  fwConstructInfoList = [],
}: {
  fwConstructInfoList?: { companyFlag?: ArtLine }[]
}) => artLines.filter(line => fwConstructInfoList.some(({ companyFlag }) => companyFlag === line))

/** What counts of a line at a stage now: who was sent last, back to the last change. */
export function currentDispatches(order: Records, line: ArtLine, stage: Stage) {
  const ofLine = recordsOf(order).filter(
    ({ companyFlag, fwDispatchType }) => companyFlag === line && isDispatchFor(stage, fwDispatchType),
  )
  const change = ofLine.findIndex(({ fwDispatchType }) => fwDispatchType === stages[stage].changed)
  return change < 0 ? ofLine : ofLine.slice(0, change + 1)
}

/** The workers whom a record names. */
export const workerIdsOf = ({ constructorIds = '' }: Pick<DispatchRecord, 'constructorIds'>) =>
  String(constructorIds)
    .split(',')
    .map(id => id.trim())

/** Whether the user is named in a record. */
export const isAmong = (record: Pick<DispatchRecord, 'constructorIds'>) =>
  workerIdsOf(record).includes(String(userId()))

/** Whether the user was sent to a line at this stage, and not replaced since. */
export const worksOn = (order: Records, line: ArtLine, stage: Stage) =>
  currentDispatches(order, line, stage).some(isAmong)

/** Whether a line has passed its inspection, or is finished. */
export const isDone = (order: Records, line: ArtLine, stage: Stage) =>
  recordsOf(order).some(
    ({ companyFlag, fwDispatchType, deliveryResult }) =>
      companyFlag === line && fwDispatchType === stages[stage].reported && deliveryResult === 'QUALIFIED',
  )

/** Whether the inspection of a line was reported, with whatever result. */
export const isInspected = (order: Records, line: ArtLine) =>
  recordsOf(order).some(
    ({ companyFlag, fwDispatchType }) => companyFlag === line && fwDispatchType === 'BASIC_INSPECTION',
  )

/** Whether repairs of the order were dispatched. */
export const hasRepairDispatch = (order: Records) =>
  recordsOf(order).some(({ fwDispatchType }) => isDispatchFor('repair', fwDispatchType))

/** The stage that an order is in; whoever finishes it later repairs. */
export function stageOf(order: Pick<ArtPaintOrder, 'status'>): Stage {
  if (isBuilt(order)) return 'repair'
  const { status } = order
  return status === 'UNDER_CONSTRUCTION' || status === 'NOT_CONSTRUCTION' ? 'construction' : 'inspection'
}

/** The lines that a worker of the delivery centre has to do now. */
export const ownLines = (order: ArtPaintOrder) =>
  linesOf(order).filter(line => {
    const stage = stageOf(order)
    return worksOn(order, line, stage) && !(stage === 'repair' ? isRepaired : isDone)(order, line, stage)
  })

/** Whether the last repair of a line was reported: walls can be repaired again, once somebody is sent again. */
function isRepaired(order: Records, line: ArtLine) {
  const kinds: DispatchKind[] = Object.values(stages.repair)
  const last = recordsOf(order).find(
    ({ companyFlag, fwDispatchType }) => companyFlag === line && kinds.includes(fwDispatchType),
  )
  return last?.fwDispatchType === stages.repair.reported && last.deliveryResult === 'QUALIFIED'
}

/** The lines on which the user acts now. */
export function linesToActOn(order: ArtPaintOrder, { isCentre }: { isCentre: boolean }) {
  if (isCentre) return ownLines(order)
  const lines = linesOf(order)
  if (!order.sellerDispatch) return lines
  if (order.status === 'PENDING_INSPECTION') return lines.filter(line => !isDone(order, line, 'inspection'))
  return order.status === 'UNDER_CONSTRUCTION'
    ? lines.filter(line => !isDone(order, line, 'construction'))
    : lines
}

/** The user's own dispatches whose days he may move: one for each line that he has still to inspect or to paint. */
export function movableDispatches(order: ArtPaintOrder, { isCentre }: { isCentre: boolean }) {
  const stages = { PENDING_INSPECTION: 'inspection', UNDER_CONSTRUCTION: 'construction' } as const
  const stage = stages[order.status as keyof typeof stages]
  if (!stage || !isCentre || !order.ids?.some(id => String(id) === String(userId()))) return []
  return linesOf(order)
    .filter(line => !isDone(order, line, stage))
    .flatMap(line => currentDispatches(order, line, stage).find(isAmong) ?? [])
}

/** The workers of a line as the order has it, for whoever reports or sends them anew. */
export function workersNow(order: ArtPaintOrder, line: ArtLine, { isCentre }: { isCentre: boolean }) {
  const stage = stageOf(order)
  const isRepair = stage === 'repair'
  const isKnown = isCentre || isRepair || order.status === 'UNDER_CONSTRUCTION'
  if (!isKnown || (!isRepair && isDone(order, line, stage))) return []
  const sent = currentDispatches(order, line, stage)
  // Before anybody is sent to repair a wall, whoever has painted it is proposed.
  const known = isRepair && !sent.length ? currentDispatches(order, line, 'construction') : sent
  const groups = known.map(({ workerGroupId }) => String(workerGroupId))
  const ids = (order[`idsOf${line}`] ?? []).map(String)
  // With one line alone the whole group works on it.
  const isGroups = !ids.length && groups.length > 0 && linesOf(order).length === 1
  return (order.employees ?? []).filter(
    ({ id, workerGroupId }: ArtWorker) =>
      (ids.includes(String(id)) || isGroups) && (!groups.length || groups.includes(String(workerGroupId))),
  )
}

/** Who can be sent to a line. */
export const candidates = ({ employees = [] }: ArtPaintOrder, line: ArtLine) =>
  employees.filter(({ companyFlags }) => companyFlags?.includes(line))

// In words

interface RecordText {
  progress: string
  result: string
  /** What the days stand for, and the days; "-" where the first is missing. Not all have a second. */
  days: [start: [label: string, day: string], end?: [label: string, day: string]]
  /** Repairs are told apart from the first work. */
  repair?: string
  workers: string
}

interface KindText {
  progress: string
  /** When it went well, and when not. */
  results: [well: string, badly?: string]
  start: [label: string, field: 'baseInspectTime' | 'constructTime' | 'finish']
  end?: string
  repair?: string
  /** Nothing went wrong when somebody was sent. */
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

/** A star stands for the name of the line. */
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

/** The server knows this kind of dispatch, and this version of the app doesn't. */
export const isNewDispatch = (kind = '') => kind !== '' && !(kind in kinds)

/** Who has done what a record tells. */
export const namesIn = ({ fwDispatchType, creatorName, constructorNames }: DispatchRecord) =>
  fwDispatchType === 'EDITION_CHANGE' ? creatorName : constructorNames

/** A record as it is read. */
export function recordText(record: DispatchRecord): RecordText {
  const kind: KindText | undefined = kinds[record.fwDispatchType]
  const { companyFlag, workerGroupName, deliveryResult } = record
  const workers = [workerGroupName, namesIn(record)].filter(Boolean).join('-') || '-'
  if (!kind) return { progress: '-', result: '-', days: [['-', '-']], workers }
  const named = (text = '-') => text.replace('*', lineName(companyFlag))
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
