/*
 * Runs the form rules on small blocks of work and compares what can be sent with the text the user
 * reads. Each table row changes a few entries of a block that is complete by itself, so the
 * expected fault comes from those changes. A second test checks the suggested first day.
 */
import { expect, test } from 'vitest'
import { formatMoment } from '@/core/texts/dates'
import { checkWorkForm, workDaysWithSuggestedStart, type LineWork, type WorkMode } from './work-form'

/**
 * The group id matters: without it a worker counts as missing, as in the `YJ` row.
 */
const workers = [{ id: 121, name: '方师傅', workerGroupId: 51 }]
/**
 * Start and end are the same day, which is allowed: only an end before the start is a fault.
 */
const block = (line: LineWork['line'], entries: Partial<LineWork> = {}): LineWork => ({
  line,
  workers,
  start: '2026-03-05',
  end: '2026-03-05',
  result: '1',
  remark: '',
  pictures: [],
  ...entries,
})
const staffed = block('MV')

test.each<[WorkMode, LineWork[], complete: string, text: string | undefined]>([
  // When workers are sent to an inspection, the user reads the first fault, otherwise the last.
  [
    'dispatchInspection',
    [staffed, block('SN', { workers: [] }), block('WV', { workers: [] })],
    'MV',
    '请添加主题墙绘基检派工人员！',
  ],
  [
    'dispatchWork',
    [block('MV', { end: '' }), block('SN', { workers: [] })],
    '',
    '请选择主题墙绘施工派工人员！',
  ],
  ['dispatchWork', [staffed, block('QDR', { workers: [] })], 'MV', '请选择施工派工人员！'],
  ['dispatchWork', [staffed, block('YJ', { workers: [{ id: 7 }] })], 'MV', '请选择原浆施工派工人员！'],
  [
    'dispatchRepair',
    [staffed, block('ZP', { end: '2026-03-04' })],
    'MV',
    '找平预计完工日期必须大于预计施工日期,请重新选择！',
  ],
  ['reportInspection', [staffed, block('SN', { result: '0', remark: '\n' })], 'MV', '请填写备注信息！'],
  ['reportInspection', [block('MV', { result: '0', remark: '墙面潮湿' })], 'MV', undefined],
  [
    'reportWork',
    [staffed, block('SN', { end: '2026-03-04' }), block('WV', { result: '' })],
    'MV',
    '完工日期必须大于施工日期,请重新选择！',
  ],
])('%s: what is complete, and what the user reads', (mode, blocks, complete, text) => {
  // An empty first value means that every block has a fault.
  const checked = checkWorkForm(mode, blocks)
  expect([checked.complete.map(({ line }) => line).join(), checked.fault?.text]).toEqual([complete, text])
})

test('nobody is sent to a day that has passed', () => {
  const today = formatMoment()
  // No wish, a past day and a far future day: only the last is kept.
  const starts = [undefined, '2020-01-05', '2999-01-05'].map(
    wished => workDaysWithSuggestedStart(wished).start,
  )
  expect(starts).toEqual([today, today, '2999-01-05'])
})
