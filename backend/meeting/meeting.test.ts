/*
 * Tests the daily meeting's sheets through requests to a backend with a clock that the tests set.
 * `startMeeting` supplies the helpers for reading, being refused and moving the clock, and
 * `writeSheet` sends a complete sheet for the seller. The tests cover how sheets add up over days,
 * how totals of groups follow from those of their sellers, and who is refused.
 */
import { expect, test } from 'vitest'
import { startBackend } from '../../test/ask-backend'
import { setNow } from '../../test/clock'
import { sum } from '../company/catalogue'
import { momentText, type Session } from '../world'

const seller = { userId: 100, identityType: 0 }
const head = { userId: 104, identityType: 4 }
const region = { userId: 123, identityType: 0 }
const operations = { userId: 111, identityType: 0 }

const hour = 3_600_000

function startMeeting() {
  // The test needs a day in the middle of a month: targets and totals begin anew on the first.
  setNow('2026-03-18 09:00')
  // The clock must be set first, because the example sheets are dated back from the backend's
  // current day.
  const backend = startBackend()
  const { answer } = backend
  // `fields` comes last, so a test can replace any default, such as the day or the employee.
  const question = (person: Session, operationType: string, fields: object) => ({
    storeId: 301,
    empId: person.userId,
    sellerType: '',
    selectTime: '2026-03-18',
    operationType,
    ...fields,
  })
  const path = '/app/customer/rest/findEmpTodaySchedule'
  return {
    ...backend,
    // Counts from the current time of the test's clock, so two calls with 1 move it two days
    // ahead.
    pass: (days: number) => setNow(Date.now() + days * 24 * hour),
    // Turns the list of rows into an object by `scType`, so that a test can pick out a row by its
    // code.
    read: async (person: Session, operationType: string, fields = {}) => {
      const rows = await answer(person, path, question(person, operationType, fields), 'query')
      return Object.fromEntries(rows.map((row: { scType: string }) => [row.scType, row]))
    },
    refusalToRead: (person: Session, operationType: string, fields = {}) =>
      backend.refusal(person, path, question(person, operationType, fields), 'query'),
    system: (person: Session, operationType: string, fields = {}) =>
      answer(
        person,
        '/app/employee/rest/findEmpTodaySchedule',
        question(person, operationType, fields),
        'query',
      ),
  }
}

type Meeting = ReturnType<typeof startMeeting>

/** Sends a sheet in which all figures except the sales are 0. */
async function writeSheet(
  { world, answer, read }: Meeting,
  target: number,
  reached: number,
  summary?: string,
) {
  // The head's store figures supply the row codes, since the seller's own request is refused
  // before the first sheet. They contain no texts, so those are added below. A null target marks a
  // row that takes no first figure, and the backend checks that such a row doesn't send one.
  const rows = Object.values(await read(head, 'MD')).map(({ scType, onMonthConclude }) => ({
    scType,
    onMonthConclude: onMonthConclude === null ? undefined : scType === 'MYXL001' ? String(target) : '0',
    onDayConclude: scType === 'MYXL001' ? String(reached) : '0',
  }))
  const texts = {
    MSMRAP1: '',
    MSMRAP2: '',
    JRBFBZ37: '',
    MSHMRAP3: '',
    ...(summary && { CONCLUSION30: summary }),
  }
  // The route lists neither `userId` nor `identityType`, so both are set to undefined here.
  await answer(seller, '/app/customer/rest/empTodaySchedule', {
    userId: undefined,
    identityType: undefined,
    empId: 100,
    storeId: 301,
    subTime: momentText(world.now().getTime()),
    empTodaySchedules: [
      ...rows,
      ...Object.entries(texts).map(([scType, tomorrowSchedule]) => ({ scType, tomorrowSchedule })),
    ],
  })
}

test('a sheet replaces the one of its day, adds to the month, and stands in the figures of the store', async () => {
  const meeting = startMeeting()
  const { read, refusalToRead, pass } = meeting
  expect(await refusalToRead(seller, 'DG')).toContain('暂无')
  // Colleagues in the store have example sheets, so the test compares with the figures from before
  // and not with fixed numbers.
  const before = (await read(head, 'MD')).MYXL001

  await writeSheet(meeting, 50_000, 1000.5)
  // The second sheet of the day must replace the first: the month's total becomes 1200.5, not
  // 2201.
  await writeSheet(meeting, 50_000, 1200.5, '回访&报价')
  expect(await read(seller, 'DG')).toMatchObject({
    MYXL001: { onMonthConclude: 50_000, onDayConclude: 1200.5, cumulative: 1200.5 },
    CONCLUSION30: { tomorrowSchedule: '回访&报价' },
  })
  expect((await read(head, 'MD')).MYXL001).toMatchObject({
    onMonthConclude: before.onMonthConclude + 50_000,
    onDayConclude: sum([before.onDayConclude, 1200.5]),
    cumulative: sum([before.cumulative, 1200.5]),
  })

  // On the next day, the seller hasn't written a sheet yet: the server sends the totals of the month.
  pass(1)
  const next = { selectTime: '2026-03-19' }
  const { MYXL001, CONCLUSION30 } = await read(seller, 'DG', next)
  // The target comes from yesterday's sheet and the total from the whole month, while the day
  // itself has no sheet and adds up to 0.
  expect(MYXL001).toMatchObject({ onMonthConclude: 50_000, onDayConclude: 0, cumulative: 1200.5 })
  // Texts are taken from the day's own sheet, never from an earlier one.
  expect(CONCLUSION30).toBeUndefined()
  // Once this day is over, the server has no sheet for it.
  pass(1)
  // It is now 20 March, and the question is still about the 19th. The totals of the month stand in
  // for a missing sheet on the current day only.
  expect(await refusalToRead(seller, 'DG', next)).toContain('暂无')
})

test('figures of stores, companies and types are those of the sellers who are listed there', async () => {
  const { answer, read, system } = startMeeting()
  const { employeeList, structureCodeList, storeTypeList } = await answer(
    region,
    '/app/employee/rest/findEmployeeList',
    { userId: undefined, sellerId: 123 },
  )
  expect(structureCodeList.length).toBeGreaterThan(2)
  expect(Object.keys(storeTypeList[0])).toEqual(['ZY'])
  // Each entry holds the request's filter field, the matching property in the employee list, and
  // the value for both. The first pair of names differs from the last because the filter is
  // `storeIds`, but an employee has one `storeId`.
  for (const [field, name, value] of [
    ['structureNumber', 'structureNumber', 'QDR001|ASC001'],
    ['storeType', 'storeType', 'JM'],
    ['storeIds', 'storeId', 301],
  ] as const) {
    const there = employeeList.filter((one: Record<string, unknown>) => one[name] === value)
    const own = await Promise.all(
      there.map(({ empId }: { empId: number }) =>
        // The server refuses to show the figures of a seller who has written no sheet this month.
        read(region, 'DG', { empId }).catch(() => ({})),
      ),
    )
    const { MYXL001 } = await read(region, 'MD', { [field]: value })
    // Without this check, the comparison below would also pass if both sides were 0.
    expect(MYXL001.cumulative).toBeGreaterThan(0)
    // A seller without sheets yields an empty object here and adds nothing to the sum.
    expect(sum(own.map(one => one.MYXL001?.cumulative))).toBe(MYXL001.cumulative)
  }
  const all = await system(region, 'MD')
  const ofStore = await system(region, 'MD', { storeIds: '301' })
  // The head gives no filter and still gets the figures of store 301, so their view ends at that
  // store.
  expect(ofStore).toEqual(await system(head, 'MD'))
  expect(all.yearsRegisterNumber).toBeGreaterThan(ofStore.yearsRegisterNumber)
})

// The last column is the `empId` in the request. Operations fail even with their own number,
// because `ME` also looks for the caller among the visible sellers.
test.each([
  ['a seller and his store', seller, 'MD', 100],
  ['a seller and his colleague', seller, 'DG', 1201],
  ['a head and another store', head, 'DG', 1301],
  ['operations and themselves', operations, 'ME', 111],
])('%s: refused', async (_, person, operationType, empId) => {
  const { refusalToRead } = startMeeting()
  // The refusals for stores and for single sellers are worded differently, but both contain this
  // text.
  expect(await refusalToRead(person, operationType, { empId })).toContain('没有查看')
})
