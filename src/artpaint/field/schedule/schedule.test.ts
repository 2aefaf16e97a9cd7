/*
 * Checks the schedule of the workers: which work stands in which row and day, who may open an
 * order from it, and how it moves to other dates. `worker` and `inspection` build answers in the
 * server's form, `openWith` puts them in place and opens the page, and `tableIn` reads the result
 * as rows of text. The rules for rights are tested directly on the functions of the timetable,
 * with the signed-in account as their input.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { ArtRights } from '@/core/server/feeds'
import { toasts } from '@/platform/dialogs'
import { findView } from '@/platform/views'
import { inView, startTestApp } from '../../../../test/app'
import { setNow } from '../../../../test/clock'
import { signInAs } from '../../../../test/sign-in'
import type { DispatchKind } from '../../order'
import {
  loadSchedule,
  mayOpenScheduledOrder,
  userScheduleType,
  type ScheduledWork,
  type ScheduledWorker,
} from './timetable'

const path = '/app/employee/query/schedule'
const view = 'page/artPaint/artPaintWorkSchedule'

// Gives the real clock back, so that a date set in one test can't reach the next. `void` keeps the
// callback from returning a value.
afterEach(() => void vi.useRealTimers())

/**
 * `more` is spread last, so a test can replace any of the defaults.
 */
const inspection = (fwOrderNo: string, more?: ScheduledWork): ScheduledWork => ({
  fwOrderNo,
  companyFlag: 'MV',
  dispatchType: 'DISTRIBUTION',
  ...more,
})

/**
 * Turns a record of days into the server's list. The time is added to each day because the
 * timetable has to cut it off again.
 */
const worker = (
  constructorId: number,
  constructorName: string | undefined,
  days: Record<string, ScheduledWork[]>,
): ScheduledWorker => ({
  constructorId,
  constructorName,
  fwDispatchedWorkerListResponse: Object.entries(days).map(([day, work]) => ({
    workTime: `${day} 00:00:00`,
    fwDispatchedWorkerInfoVOList: work,
  })),
})

async function openWith(workers: ScheduledWorker[], account = 'painter') {
  const app = await startTestApp()
  await signInAs(account)
  // The answer must be in place before the page opens and asks for it.
  app.world.answer(path, { body: { code: 0, content: workers } })
  const extrasobj = { configArtInfo: {}, parentTitle: '效果单班表' }
  return { ...app, schedule: await app.open({ view, extrasobj }) }
}

/**
 * A worker's name spans all of his rows, so each row after the first has one cell fewer.
 */
const tableIn = (schedule: Awaited<ReturnType<typeof inView>>) =>
  schedule
    .getAllByRole('row')
    .map(row => Array.from((row as HTMLTableRowElement).cells, cell => cell.textContent.trim()))

test('work stands under its day, also when the workers have different days', async () => {
  // Worker 1 has no name and is dropped, but 03/01 remains because 柳画师 has work on that day. The
  // order "99" is left out because its number has fewer than four characters, and XG1004 appears
  // in no row because of its kind.
  const { schedule, user } = await openWith([
    worker(1, undefined, { '2026-03-01': [inspection('XG1000')] }),
    worker(2, '方师傅', {
      '2026-03-02': [inspection('XG1001'), inspection('XG1002', { companyFlag: 'MV,SN' })],
    }),
    worker(3, '柳画师', {
      '2026-03-01': [inspection('XG1003', { dispatchType: 'CHANGE_DISPATCHED_WORKER', companyFlag: 'SN' })],
      '2026-03-02': [inspection('99'), inspection('XG1004', { dispatchType: 'REPAIR_WORKER' })],
      '2026-03-03': [inspection('XG1005', { constructorIds: '7,121' })],
    }),
  ])
  await schedule.findByText('方师傅')
  expect(tableIn(schedule)).toEqual([
    ['', '', '03/01', '03/02', '03/03'],
    ['方师傅', '基检', '', 'Morvane艺术漆#1001全屋#1002', ''],
    ['施工', '', '', ''],
    ['柳画师', '基检', '', '', 'Morvane艺术漆#1005'],
    ['施工', '主题墙绘#1003', '', ''],
  ])

  // This order names neither the painter as a worker nor a seller. XG1005 below lists his id 121,
  // so it opens.
  await user.click(schedule.getByText('全屋#1002'))
  expect(toasts[0]?.text).toBe('这是他人的订单，您不能查看哦！')
  await user.click(schedule.getByText('Morvane艺术漆#1005'))
  expect(findView('artPaintDetail-Work')?.extras).toMatchObject({
    artLacquerNo: 'XG1005',
    parentTitle: '效果单班表',
  })
})

test('whoever does what the app doesn’t know is not free', async () => {
  // The type doesn't contain this kind, hence the cast. It stands for a value that a server might
  // add later.
  const night = { dispatchType: 'NIGHT_WORK' as DispatchKind }
  const { schedule } = await openWith([
    worker(2, '方师傅', { '2026-03-02': [inspection('XG1001', night)] }),
    worker(3, '柳画师', { '2026-03-02': [] }),
  ])
  await schedule.findByText('方师傅')
  // Only the worker with the unknown work gets the row "其他"; the other one keeps two rows.
  expect(tableIn(schedule).slice(1)).toEqual([
    ['方师傅', '基检', ''],
    ['施工', ''],
    ['其他', 'Morvane艺术漆#1001'],
    ['柳画师', '基检', ''],
    ['施工', ''],
  ])
})

// Missing rights are decided first, so even the painter reads the schedule as a seller then. With
// empty rights he is a worker, while the art centre's other account dispatches.
test.each<[account: string, rights: ArtRights | undefined, type: string, opens: string]>([
  ['painter', {}, 'constructor', 'works, free'],
  ['painter', undefined, 'seller', 'free'],
  ['artcentre', {}, 'dispatch', 'works, sold, others, free'],
  ['seller', { MV: 'MV' }, 'seller', 'sold, free'],
  ['seller', { dispatch_SN: true }, 'dispatch', 'works, sold, others, free'],
])('%s with the rights %o reads the schedule as %s and opens: %s', async (account, rights, type, opens) => {
  const { sent, world } = await startTestApp()
  await signInAs(account)
  // "1210" contains the painter's id 121 as text. Only a comparison of whole ids keeps `others`
  // closed to him while `works` opens.
  const orders: Record<string, ScheduledWork> = {
    works: { constructorIds: '1210,121' },
    sold: { sellerId: 100, constructorIds: '1210' },
    others: { sellerId: 1000, constructorIds: '1210' },
    free: { isSpecialJurisdiction: true },
  }
  const asked = userScheduleType(rights)
  world.answer(path, { body: { code: 0, content: [] } })
  await loadSchedule(asked, '2026-03-05')
  expect(sent(path)).toMatchObject([{ scheduleType: type, startTime: '2026-03-05' }])
  // `filter` keeps the order of the keys above, so the expected text must list them in that order.
  const open = Object.keys(orders).filter(order => mayOpenScheduledOrder(orders[order]!, asked))
  expect(open.join(', ')).toBe(opens)
})

test('a dispatcher of the delivery centre reads the orders of others as one, also without rights of his own', async () => {
  const others = inspection('XG1001', { constructorIds: '1210' })
  // `openWith` hands over empty rights, which for this account still means the schedule of a
  // dispatcher, so the click is let through.
  const { schedule, user, sent } = await openWith(
    [worker(2, '方师傅', { '2026-03-02': [others] })],
    'artcentre',
  )
  await user.click(await schedule.findByText('Morvane艺术漆#1001'))
  const asked = () => sent('/app/artLacquer/getAppArtLacquerOrderDetailInfo')
  // The details must be asked for as kind 2; the painter's or seller's own kind would not fit an
  // order of others.
  await vi.waitFor(() => expect(asked()).toMatchObject([{ artLacquerNo: 'XG1001', type: '2' }]))
})

test('the arrows move by five days, and nothing stays that belongs to another date', async () => {
  // Starts on the last day of a month, so that five days later is 06/05 and the month has to
  // change, too.
  setNow('2024-05-31 00:00')
  const { schedule, user, world } = await openWith([worker(2, '方师傅', { '2024-05-31': [] })])
  await schedule.findByText('05/31')

  world.answer(path, { body: { code: -1, message: '' } })
  await user.click(schedule.getByLabelText('班表后5天'))
  schedule.getByText('2024/06/05')
  await schedule.findByText('获取班表信息失败,请重试!')
  // The old days must vanish although the new ones could not be loaded; otherwise they would stand
  // under the wrong date.
  expect(schedule.queryByText('05/31')).toBeNull()

  world.answer(path, { body: { code: 0, content: [] } })
  await user.click(schedule.getByText('2024/06/05'))
  // Only the year is changed, so month and day have to stay: 2024/06/05 becomes 2023年06月05日.
  await user.click(schedule.getByText('2023'))
  await user.click(schedule.getByText('确认'))
  await schedule.findByText('2023年06月05日')
  // An empty schedule has a text of its own, different from the one for a failed request.
  await schedule.findByText('没有找到班表信息，请重试！')
})
