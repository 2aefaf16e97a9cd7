import type { ArtLine } from '@/core/trade/art-lines'
import { today } from '@/core/texts/dates'
import { isSameData } from '@/platform/copy'
import { shortProductLineName } from './lines'
import type { ArtWorker } from './order'

// A form for the work on walls, with a block for each product line. The user sends workers with it, or
// reports what they did.

export interface WorkEntries {
  workers: ArtWorker[]
  /** The first day, such as `2026-01-05`. An inspection has only this day. */
  start: string
  end: string
  /** `1` means passed or finished, `0` not passed. Empty until the user chooses. */
  result: '1' | '0' | ''
  remark: string
  pictures: string[]
}

export interface LineWork extends WorkEntries {
  line: ArtLine
}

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
  /** The label of the last day. Missing for inspections, which take one day. */
  end?: string
  /** Whether the days are still to come. A report has days up to today. */
  isPlan?: boolean
  /** What the user reports: whether an inspection is passed, or whether the work is finished. */
  result?: 'passed' | 'finished'
  pictures?: boolean
  /** The text for a product line without workers. `*` stands for the line's name. */
  unstaffed: string
  /** The text for a form without any workers. */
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

/**
 * Suggests the day that the customer would like, or today if that day has passed. For the repair of finished walls it
 * has always passed.
 */
export function workDaysWithSuggestedStart(wishedDay = '') {
  return { start: wishedDay > today() ? wishedDay : today(), end: '' }
}

/** What is missing in the form, and where. Without a line, the fault concerns the whole form. */
export interface Fault {
  text: string
  line?: ArtLine
  field?: 'workers' | 'end' | 'result' | 'remark'
}

/**
 * Returns the ids, names and phones of a block's workers for a request, and the group of the last one. Workers without
 * a group can't be sent.
 */
export function workerFields({ workers }: Pick<WorkEntries, 'workers'>) {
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

/** Work that was ticked and unticked again counts as unchanged. */
export function hasChangedEntries(mode: WorkMode, blocks: LineWork[], suggested: LineWork[]) {
  const said = (block: LineWork) => ({
    ...block,
    workers: workerFields(block).ids,
    result: workModes[mode].result === 'finished' ? block.result === '1' : block.result,
    remark: block.remark.trim(),
  })
  return !isSameData(blocks.map(said), suggested.map(said))
}

function blockFault(mode: Mode, block: LineWork): Fault | undefined {
  const { line, start, end, result, remark } = block
  const name = mode.isPlan ? shortProductLineName(line) : ''
  if (mode.result && !result) return { line, field: 'result', text: '请选择基检状态！' }
  if (!workerFields(block).group) return { line, field: 'workers', text: mode.unstaffed.replace('*', name) }
  if (mode.end && !end) return { line, field: 'end', text: `请选择${name}${mode.end}！` }
  if (mode.end && start > end)
    return { line, field: 'end', text: `${name}${mode.end}必须大于${mode.start},请重新选择！` }
  return result === '0' && !remark.trim() ? { line, field: 'remark', text: '请填写备注信息！' } : undefined
}

/** Returns the blocks that can be sent, and the fault that the user reads. Unfinished work isn't reported. */
export function checkWorkForm(name: WorkMode, blocks: LineWork[]): { complete: LineWork[]; fault?: Fault } {
  const mode = workModes[name]
  const refuse = (text: string) => ({ complete: [], fault: { text } })
  if (!blocks.some(({ workers }) => workers.length)) return refuse(mode.allUnstaffed)
  const reported = mode.result === 'finished' ? blocks.filter(({ result }) => result === '1') : blocks
  if (!reported.length) return refuse('该订单中没有已完工的产品线，不需要提交哦！')
  const faults = reported.flatMap(block => blockFault(mode, block) ?? [])
  return {
    complete: reported.filter(({ line }) => !faults.some(fault => fault.line === line)),
    fault: name === 'dispatchInspection' ? faults[0] : faults.at(-1),
  }
}
