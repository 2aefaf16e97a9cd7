/*
 * Checks the lists of art-paint orders through the routes of a test backend. The counts of each
 * status must agree with the totals of the lists for the same person and type, and the overview of
 * all orders must be refused to a seller. The last test follows one order from a dispatch to the
 * worker's schedule and to his clock-in, so its requests depend on their order.
 */
import { expect, test } from 'vitest'
import { startBackend } from '../../test/ask-backend'
import { recordedWorkerFields, workersForLine } from '../company/workers'
import { artOrders } from './orders'

const seller = { userId: 100, identityType: 0 }
const operations = { userId: 111, identityType: 0 }
const dispatcher = { userId: 108, identityType: 8 }
const painter = { userId: 121, identityType: 8 }
const foreman = { userId: 102, identityType: 2 }

test.each([
  ['a seller’s own', seller, 1],
  ['a project manager’s', foreman, 1],
  ['a worker’s', painter, 1],
  ['those to dispatch', dispatcher, 2],
  ['all of some lines', operations, 3],
])('the counts of %s orders are those of the lists', async (_, person, type) => {
  const { answer } = startBackend()
  const page = { type, companyFlag: '', page: 1, size: 6 }
  const counts = await answer(person, '/app/artLacquer/getGroupByStatusQty', { type })
  // Without this, an empty answer would pass, as the loop below would have nothing to compare.
  expect(counts.length).toBeGreaterThan(1)
  // The total counts all matching orders, so it can exceed the page size of 6.
  for (const { status: orderStatus, qty } of counts)
    expect(await answer(person, '/app/artLacquer/page/condition', { ...page, orderStatus })).toMatchObject({
      total: qty,
    })
})

test('an overview is only for those who have the right to it', async () => {
  const { refusal } = startBackend()
  expect(await refusal(seller, '/app/artLacquer/getGroupByStatusQty', { type: 3 })).toBe('您没有查看权限！')
})

test('a dispatch stands in the schedule of the worker’s group, and his clock-in with the order', async () => {
  const { answer, world } = startBackend()
  const { number: fwOrderNo } = artOrders(world).find(({ status }) => status === 'NOT_CONSTRUCTION')!
  const today = new Date().toLocaleDateString('sv')
  const dispatch = {
    ...recordedWorkerFields(...workersForLine('MV').slice(0, 2).toReversed()),
    companyFlag: 'MV',
    fwOrderNo,
    fwDispatchType: 'DISPATCHED_WORKER',
    remark: '',
    baseInspectTime: '',
    constructTime: today,
    finish: today,
  }
  await answer(dispatcher, '/app/artLacquer/addDeliveryWorkInfo', {
    dispatchedWorkerInfo: [dispatch],
  })
  const workers = await answer(painter, '/app/employee/query/schedule', {
    scheduleType: 'constructor',
    startTime: today,
  })
  // The schedule starts today, the day of the dispatch, so its first day must contain the order.
  // Each worker of the group must have it, with the ids in the order in which they were sent.
  for (const { fwDispatchedWorkerListResponse: days } of workers)
    expect(days[0].fwDispatchedWorkerInfoVOList).toContainEqual(
      expect.objectContaining({ fwOrderNo, constructorIds: '1511,121' }),
    )

  const clockIn = {
    fwOrderNo,
    signinTime: `${today} 09:00:00`,
    isSigninRange: 1,
    workStatus: '每日打卡',
    signinPosition: '成都市',
    remarks: '已到',
    file0: new File(['…'], 'photo.png', { type: 'image/png' }),
  }
  await answer(painter, '/app/artLacquer/punchClock', clockIn, 'upload')
  const one = { fwOrderNo, page: 1, size: 9, workStatus: '每日打卡' }
  const { list } = await answer(seller, '/app/artLacquer/findFwPunchClockInfo', one)
  expect(list[0]).toMatchObject({ name: '方师傅', signinImgUrl: expect.stringContaining('/uploads/1') })
})
