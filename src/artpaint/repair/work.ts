import type { ArtLine } from '@/core/trade/art-lines'
import { today } from '@/core/texts/dates'
import { tidyRemark } from '@/core/texts/format'
import { postForEnvelope } from '@/core/server/request'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { workerIdsOf } from '../dispatch'
import { shortLineName } from '../lines'
import { crewOf, plannedDays, workModes, type Fault, type LineWork, type WorkEntries } from '../work-form'
import { dispatchNow, type RepairRights } from './rights'
import type { Repair } from './repair'

// Who repairs the walls, and that it is done: a block of the form for each product line.

type Work = NonNullable<RepairRights['work']>

/** What the repair suggests for each line, and over it what the user has entered. */
export const blocksOf = (
  repair: Repair,
  { mode, lines }: Work,
  entries: Partial<Record<ArtLine, Partial<WorkEntries>>>,
) =>
  lines.map((line): LineWork => {
    const days =
      mode === 'reportRepair' ? { start: today(), end: today() } : plannedDays(repair.order?.constructTime)
    const workers = workersNow(repair, line)
    return { line, workers, ...days, result: '', remark: '', pictures: [], ...entries[line] }
  })

function workersNow(repair: Repair, line: ArtLine) {
  const dispatch = dispatchNow(repair, line)
  const ids = dispatch ? workerIdsOf(dispatch) : []
  return (repair.order?.employees ?? []).filter(({ id }) => ids.includes(String(id)))
}

function faultOf(mode: Work['mode'], block: LineWork): Fault | undefined {
  const { line, start, end, result } = block
  const name = shortLineName(line)
  const days = workModes[mode]
  if (!crewOf(block).group) return { line, field: 'workers', text: `请选择${name}施工人员！` }
  if (!end) return { line, field: 'end', text: `请选择${name}${days.end}！` }
  if (start > end) return { line, field: 'end', text: `${name}${days.end}必须大于${days.start},请重新选择！` }
  return mode === 'reportRepair' && result !== '1'
    ? { line, field: 'result', text: `请选择${name}施工状态！` }
    : undefined
}

/** Beside a complete line this one can wait, and is not sent or is reported as unfinished. */
const canWait = (mode: Work['mode'], { field }: Fault, { workers }: LineWork) =>
  field === 'workers' ? !workers.length : mode === 'dispatchRepair' || field !== 'end'

/** The lines that go out, and what the user has to mend first. */
export function checkRepairWork(mode: Work['mode'], blocks: LineWork[]): { sent: LineWork[]; fault?: Fault } {
  if (!blocks.some(({ workers }) => workers.length)) return { sent: [], fault: { text: '请选择施工人员！' } }
  const judged = blocks.map(block => ({ block, fault: faultOf(mode, block) }))
  const faults = judged.flatMap(({ block, fault }) =>
    fault ? { fault, waits: canWait(mode, fault, block) } : [],
  )
  const isAnyComplete = faults.length < blocks.length
  const first = faults.findLast(({ waits }) => !waits) ?? (isAnyComplete ? undefined : faults.at(-1))
  const isSent = (fault?: Fault) => !fault || (mode === 'reportRepair' && fault.field !== 'workers')
  return { sent: judged.filter(({ fault }) => isSent(fault)).map(({ block }) => block), fault: first?.fault }
}

/** Answers the server's words. */
export async function sendWork(repair: Repair, mode: Work['mode'], blocks: LineWork[]) {
  const { repairOrderNo } = repair.fwRepairInfoDO
  const repairWorkerInfo = writeJson(blocks.map(block => workOf(repair, mode, block)))
  const fields = { ...me(), repairOrderNo, repairWorkerInfo }
  const { message } = await postForEnvelope('/app/artLacquer/addArtRepairWorkerInfo', fields)
  return message
}

function workOf(repair: Repair, mode: Work['mode'], block: LineWork) {
  const { repairOrderNo, status, sellerId } = repair.fwRepairInfoDO
  const { line, start, end, result, remark } = block
  const { group, ids, names, phones } = crewOf(block)
  const common = { companyFlag: line, fwOrderNo: repairOrderNo, remark: tidyRemark(remark) }
  const crew = {
    ...group,
    constructionEmpIds: ids,
    constructionEmpNames: names,
    constructionEmpPhones: phones,
    approachTime: start,
    completeTime: end,
  }
  if (mode === 'dispatchRepair')
    return { ...common, workType: status === 'SUBMIT' ? 'REPAIR_WORKER' : 'CHANGE_REPAIR_WORKER', ...crew }
  const goods = (repair.repairConstructInfoDOList ?? []).filter(
    ({ companyFlag, status: counts }) => companyFlag === line && counts,
  )
  return {
    ...common,
    workType: 'REPAIR_CONSTRUCTION',
    sellerId,
    ordStatus: status,
    operationType: 'update',
    ...crew,
    constructionStatus: result,
    feeDetails: '[]',
    goodsDetails: writeJson(
      goods.map(({ companyFlag: _line, createTime: _time, ...goodsLine }) => goodsLine),
    ),
  }
}
