import type { ArtLine } from '@/core/trade/art-lines'
import { today } from '@/core/texts/dates'
import { sameData } from '@/platform/copy'
import { shortLineName } from './lines'
import type { ArtWorker } from './order'

// A form for the work on walls, with a block for each product line: whom to send there, or what was done.

export interface WorkEntries {
  workers: ArtWorker[]
  /** Days like "2026-01-05": of the inspection, or from when to when the work goes. */
  start: string
  end: string
  /** Passed or finished; not passed; nothing chosen yet. */
  result: '1' | '0' | ''
  remark: string
  pictures: string[]
}

/** The block of a line. */
export interface LineWork extends WorkEntries {
  line: ArtLine
}

/** Whom to send, and what to report. */
export type WorkMode =
  | 'dispatchInspection'
  | 'reportInspection'
  | 'dispatchWork'
  | 'reportWork'
  | 'dispatchRepair'
  | 'reportRepair'

interface Mode {
  title: string
  workers: string
  start: string
  /** Inspections take one day. */
  end?: string
  /** Plans have days to come; what was done has its days up to today. */
  isPlan?: boolean
  /** An inspection is passed or not; work is finished, or not reported yet. */
  result?: 'passed' | 'finished'
  pictures?: boolean
  /** When a line has no workers; a star stands for its name. */
  unstaffed: string
  /** When none of them has any. */
  allUnstaffed: string
}

const sendToWork = {
  workers: '施工人员',
  start: '预计施工日期',
  end: '预计完工日期',
  isPlan: true,
  unstaffed: '请选择*施工派工人员！',
  allUnstaffed: '请添加施工派工人员！',
}
const finishWork: Mode = {
  title: '添加施工记录',
  workers: '施工人员',
  start: '施工日期',
  end: '完工日期',
  result: 'finished',
  unstaffed: '请选择施工人员！',
  allUnstaffed: '请选择施工人员！',
}

export const workModes: Record<WorkMode, Mode> = {
  dispatchInspection: {
    title: '添加基检派工记录',
    workers: '基检人员',
    start: '预计基检日期',
    isPlan: true,
    unstaffed: '请添加*基检派工人员！',
    allUnstaffed: '请添加基检派工人员！',
  },
  reportInspection: {
    title: '添加基检记录',
    workers: '基检人员',
    start: '基检日期',
    result: 'passed',
    pictures: true,
    unstaffed: '请选择基检人员！',
    allUnstaffed: '请选择基检人员！',
  },
  dispatchWork: { title: '添加施工派工记录', ...sendToWork },
  reportWork: { ...finishWork, pictures: true },
  dispatchRepair: { title: '添加修补派工记录', ...sendToWork },
  reportRepair: finishWork,
}

/** The customer's day is planned unless it has passed, as it always has when finished walls are repaired. */
export function plannedDays(wished = '') {
  return { start: wished > today() ? wished : today(), end: '' }
}

/** What is missing, and where: without a line it is the form as a whole. */
export interface Fault {
  text: string
  line?: ArtLine
  field?: 'workers' | 'end' | 'result' | 'remark'
}

/** The workers of a line, for a request; `group` is missing where nobody can be sent. */
export function crewOf({ workers }: Pick<WorkEntries, 'workers'>) {
  const { workerGroupId, workerGroupName } = workers.at(-1) ?? {}
  const joined = (field: 'id' | 'name' | 'mobile') =>
    workers
      .map(worker => worker[field])
      .filter(Boolean)
      .join()
  return {
    group: workerGroupId ? { workerGroupId, workerGroupName } : undefined,
    ids: joined('id'),
    names: joined('name'),
    phones: joined('mobile'),
  }
}

/** Whether the blocks say something else than was suggested. Work that isn't ticked any more is as unfinished as before. */
export function isEntered(mode: WorkMode, blocks: LineWork[], suggested: LineWork[]) {
  const said = (block: LineWork) => ({
    ...block,
    workers: crewOf(block).ids,
    result: workModes[mode].result === 'finished' ? block.result === '1' : block.result,
    remark: block.remark.trim(),
  })
  return !sameData(blocks.map(said), suggested.map(said))
}

function faultOf(mode: Mode, block: LineWork): Fault | undefined {
  const { line, start, end, result, remark } = block
  const name = mode.isPlan ? shortLineName(line) : ''
  if (mode.result && !result) return { line, field: 'result', text: '请选择基检状态！' }
  if (!crewOf(block).group) return { line, field: 'workers', text: mode.unstaffed.replace('*', name) }
  if (mode.end && !end) return { line, field: 'end', text: `请选择${name}${mode.end}！` }
  if (mode.end && start > end)
    return { line, field: 'end', text: `${name}${mode.end}必须大于${mode.start},请重新选择！` }
  return result === '0' && !remark.trim() ? { line, field: 'remark', text: '请填写备注信息！' } : undefined
}

/** The blocks that can be sent, and the fault that the user reads. Work that isn't finished isn't reported. */
export function checkWork(name: WorkMode, blocks: LineWork[]): { complete: LineWork[]; fault?: Fault } {
  const mode = workModes[name]
  const refuse = (text: string) => ({ complete: [], fault: { text } })
  if (!blocks.some(({ workers }) => workers.length)) return refuse(mode.allUnstaffed)
  const reported = mode.result === 'finished' ? blocks.filter(({ result }) => result === '1') : blocks
  if (!reported.length) return refuse('该订单中没有已完工的产品线，不需要提交哦！')
  const faults = reported.flatMap(block => faultOf(mode, block) ?? [])
  return {
    complete: reported.filter(({ line }) => !faults.some(fault => fault.line === line)),
    fault: name === 'dispatchInspection' ? faults[0] : faults.at(-1),
  }
}
