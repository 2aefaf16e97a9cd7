/*
 * Builds, checks and sends the form that dispatches workers to a repair or reports their work.
 * `repairWorkBlocks` lays the user's entries over suggested values, `checkRepairWork` picks the
 * blocks that can go and the one fault to show, and `sendRepairDispatchOrReport` posts the blocks
 * it is given without checking them again. The mode runs through all three steps: it decides the
 * suggested days, which faults hold up the form, and which fields are sent.
 */
import type { ArtLine } from '@/core/trade/art-lines'
import { today } from '@/core/texts/dates'
import { tidyRemark } from '@/core/texts/format'
import { postForEnvelope } from '@/core/server/request'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { workerIdsOf } from '../dispatch'
import { shortProductLineName } from '../lines'
import {
  workerFields,
  workDaysWithSuggestedStart,
  workModes,
  type Fault,
  type LineWork,
  type WorkEntries,
} from '../work-form'
import { currentRepairDispatch, type RepairRights } from './rights'
import type { Repair } from './repair'

// The form that sends workers to repair walls, or reports their work. It has a block for each product line.

type Work = NonNullable<RepairRights['work']>

/** Returns the form's blocks with suggested values. What the user has entered replaces them. */
export const repairWorkBlocks = (
  repair: Repair,
  { mode, lines }: Work,
  entries: Partial<Record<ArtLine, Partial<WorkEntries>>>,
) =>
  lines.map((line): LineWork => {
    // A report suggests today for both days. A dispatch starts from the order's construction time,
    // which is unknown if the order could not be loaded.
    const days =
      mode === 'reportRepair'
        ? { start: today(), end: today() }
        : workDaysWithSuggestedStart(repair.order?.constructTime)
    const workers = assignedRepairWorkers(repair, line)
    // The entries come last, so even a key that is present with the value undefined wipes its
    // suggestion.
    return { line, workers, ...days, result: '', remark: '', pictures: [], ...entries[line] }
  })

/**
 * Looks up the workers of the line's latest dispatch among the order's employees. The list is
 * empty if the line is already repaired or the order is missing.
 */
function assignedRepairWorkers(repair: Repair, line: ArtLine) {
  const dispatch = currentRepairDispatch(repair, line)
  const ids = dispatch ? workerIdsOf(dispatch) : []
  return (repair.order?.employees ?? []).filter(({ id }) => ids.includes(String(id)))
}

/**
 * Returns just the first fault of a block, so the order of the checks matters: a block with
 * neither workers nor an end day counts as lacking workers, and `canStayIncomplete` judges it by
 * that.
 */
function repairFault(mode: Work['mode'], block: LineWork): Fault | undefined {
  const { line, start, end, result } = block
  const name = shortProductLineName(line)
  const days = workModes[mode]
  if (!workerFields(block).group) return { line, field: 'workers', text: `请选择${name}施工人员！` }
  if (!end) return { line, field: 'end', text: `请选择${name}${days.end}！` }
  // Equal days pass, so work can start and end on the same day.
  if (start > end) return { line, field: 'end', text: `${name}${days.end}必须大于${days.start},请重新选择！` }
  return mode === 'reportRepair' && result !== '1'
    ? { line, field: 'result', text: `请选择${name}施工状态！` }
    : undefined
}

/**
 * Whether the form can be sent in spite of this fault, if another product line is complete. The faulty line is then
 * left out, or reported as unfinished.
 */
const canStayIncomplete = (mode: Work['mode'], { field }: Fault, { workers }: LineWork) =>
  field === 'workers' ? !workers.length : mode === 'dispatchRepair' || field !== 'end'

/** Returns the product lines that can be sent, and the fault that the user has to correct first. */
export function checkRepairWork(mode: Work['mode'], blocks: LineWork[]): { sent: LineWork[]; fault?: Fault } {
  // Without this check, a form with no workers at all would name its last product line alone, and
  // an empty list would give no fault.
  if (!blocks.some(({ workers }) => workers.length)) return { sent: [], fault: { text: '请选择施工人员！' } }
  const judged = blocks.map(block => ({ block, fault: repairFault(mode, block) }))
  const faults = judged.flatMap(({ block, fault }) =>
    fault ? { fault, waits: canStayIncomplete(mode, fault, block) } : [],
  )
  const isAnyComplete = faults.length < blocks.length
  // Of several faults that can't wait, the last in the form is taken. Example: with one complete
  // block and one without workers, there is 1 fault for 2 blocks, so no fault is returned and the
  // complete block is sent.
  const first = faults.findLast(({ waits }) => !waits) ?? (isAnyComplete ? undefined : faults.at(-1))
  // This doesn't ask whether the fault can wait, so `sent` may hold blocks while `fault` is set.
  // Callers have to look at `fault` first.
  const isSent = (fault?: Fault) => !fault || (mode === 'reportRepair' && fault.field !== 'workers')
  return { sent: judged.filter(({ fault }) => isSent(fault)).map(({ block }) => block), fault: first?.fault }
}

/** Sends the workers or their reports, and returns the server's message. */
export async function sendRepairDispatchOrReport(repair: Repair, mode: Work['mode'], blocks: LineWork[]) {
  const { repairOrderNo } = repair.fwRepairInfoDO
  const repairWorkerInfo = writeJson(blocks.map(block => repairWorkFields(repair, mode, block)))
  const fields = { ...me(), repairOrderNo, repairWorkerInfo }
  const { message } = await postForEnvelope('/app/artLacquer/addArtRepairWorkerInfo', fields)
  return message
}

function repairWorkFields(repair: Repair, mode: Work['mode'], block: LineWork) {
  const { repairOrderNo, status, sellerId } = repair.fwRepairInfoDO
  const { line, start, end, result, remark } = block
  const { group, ids, names, phones } = workerFields(block)
  // `fwOrderNo` carries the number of the repair here, not that of the order.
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
  // `goodsDetails` is already JSON text when the caller writes the blocks as JSON, so it arrives
  // as a string inside a string.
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
