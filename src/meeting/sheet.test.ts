/*
 * Follows a meeting sheet from the server's rows to a `Sheet`, and from there either back into
 * rows or on into the text for sharing. The functions are called directly, without a page or a
 * server. They all go through `meetingRows`, which decides the order of the rows and which codes
 * are known. The tests of what is sent use `sent`, which fills in zeros first.
 */
import { expect, test } from 'vitest'
import { meetingRows } from './rows'
import {
  fillInZeros,
  fillInEmptyTexts,
  sheetFromRows,
  rowsToSend,
  sheetText,
  withEntries,
  type Sheet,
  type SheetRow,
} from './sheet'

/**
 * `rowsToSend` copies figures as they are. `fillInZeros` has to come first, or empty figures would
 * go out as undefined or blank.
 */
const sent = (sheet: Sheet) => rowsToSend(fillInZeros(sheet))

test('an untouched sheet is sent with all its figures at 0, and without lists', () => {
  const all = sent(sheetFromRows())
  // The text '0' is truthy, so this finds the rows that lack `onMonthConclude` altogether, not
  // those where it is 0.
  const withoutTarget = all.filter(row => row.onDayConclude && !row.onMonthConclude)
  expect(withoutTarget.map(({ scType }) => scType).join()).toBe(
    'SCCJ22,SJSFGGJ34,SJSKHCJRS35,SJSKHCJJE36,PWDDH26,HZHJRSJ29',
  )
  expect(all[0]).toEqual({ scType: 'MYXL001', onMonthConclude: '0', onDayConclude: '0' })
  // The 24 rows of figures have the places 0 to 23. The texts follow even when they are blank,
  // while empty lists add no row.
  expect(all.slice(24)).toEqual(
    ['MSMRAP1', 'MSMRAP2', 'JRBFBZ37', 'MSHMRAP3'].map(scType => ({ scType, tomorrowSchedule: '' })),
  )
})

test('what the user enters takes the place of what the server knows, but for the targets of the month', () => {
  const known = sheetFromRows([
    { scType: 'MYXL001', onMonthConclude: 80000, onDayConclude: '12.5', cumulative: 900 },
    { scType: 'MGXL032', onMonthConclude: 0, onDayConclude: 3 },
    { scType: 'CONCLUSION30', tomorrowSchedule: '回访' },
  ])
  // The target 80000 is set, so the entered 5 is ignored; "." is no number and becomes 0, although
  // the server knew 12.5. The other target was 0 and can still be entered: "60." loses its dot,
  // and the 3 that wasn't touched stays.
  const sheet = withEntries(known, {
    MYXL001: { first: '5', second: '.' },
    MGXL032: { first: '60.' },
    MSMRAP1: { text: '新 楼盘' },
    CONCLUSION30: { items: ['回访 老客户', ' ', '', '看工地'] },
  })
  const all = sent(sheet)
  expect(all.slice(0, 2)).toEqual([
    { scType: 'MYXL001', onMonthConclude: '80000', onDayConclude: '0' },
    { scType: 'MGXL032', onMonthConclude: '60', onDayConclude: '3' },
  ])
  expect(all[24]!.tomorrowSchedule).toBe('新 楼盘')
  // Place 28 comes after 24 figures and 4 texts. The items lose their blanks, empty ones are
  // dropped, and "&" joins the rest.
  expect(all.slice(28)).toEqual([{ scType: 'CONCLUSION30', tomorrowSchedule: '回访老客户&看工地' }])
})

test('a figure is shown as it came, and the chances that are left never fall below 0', () => {
  // Both rows have a running total of -4, but only `YPDJ005` is marked `endsAtZero`, so it shows
  // 0. `NEW99` is not among `meetingRows` and is dropped.
  const sheet = sheetFromRows([
    { scType: 'YPDJ005', onMonthConclude: '', cumulative: -4 },
    { scType: 'MSXL003', onDayConclude: '2.50', cumulative: '-4' },
    { scType: 'NEW99', onDayConclude: 7 },
  ])
  expect(sheet.YPDJ005).toEqual({ first: '0', second: '0', running: '0' })
  expect(sheet.MSXL003).toEqual({ first: '0', second: '2.50', running: '-4' })
  expect(sheet.NEW99).toBeUndefined()
})

/** Each figure shows its place: 101, 201 and 301 belong to the first row. */
const record: SheetRow[] = [
  ...meetingRows
    .filter(({ kind }) => kind === 'figures')
    .map(({ code }, index) => ({
      scType: code,
      onMonthConclude: 101 + index,
      onDayConclude: `${201 + index}`,
      cumulative: 301 + index,
    })),
  { scType: 'MSMRAP2', tomorrowSchedule: '样板不够' },
  { scType: 'CONCLUSION30', tomorrowSchedule: '回访&&看 工地' },
]

test('a shared sheet is told item by item', () => {
  const text = sheetText(fillInEmptyTexts(sheetFromRows(record)))
  // Item 13 adds up the rows 19 to 24. Today's are 119+120+121+122 = 482 followed up and
  // 219+220+221+222 = 882 closed. Tomorrow's plan takes both figures of the last two rows:
  // 123+124+223+224 = 694.
  expect(text).toBe(`1.业绩达成（销量）
    累计达成：301元，
    月目标：101元，
    当日达成：201元；

2.中高端产品
    累计达成：302桶，
    月目标：102桶，
    当日达成：202桶；

3.设计师客户开发
    累计达成：303个，
    本月首次成交目标：103个，
    当日成交：203个，
    首次成交客户累计成交金额：304元，
    今日首次成交客户成交金额：204元；

4.设计师客户本月复购
    累计达成：305个，
    月目标：105个，
    当日成交：205个，
    本月成交金额：306元，
    今日成交金额：206元；

5.设计师客户成交合计（首次+复购）
    累计达成：307个，
    当日达成：207个，
    累计达成：308元，
    当日达成：208元；

6.准VIP工长（含技师）
    累计达成：309个，
    月成交目标：109个，
    当日成交：209个；

7.日常电话
    今日计划：110个，
    今日达成：210个，
    补之前未打电话：211个，
    生意机会（日常维护的工长/技师）：截止当前，本年还剩余机会312个，
    今日新增：112个，
    今日成交：212个；

8.设计师信息收集
    累计：313个，
    本月目标：113个，
    今日收集：213个，
    明日信息收集安排：--

9.设计师签约前拜访：
    累计：314个，
    本月目标：114个，
    今日拜访：214个；

10.设计师签约后拜访：
    累计：315个，
    本月目标：115个，
    今日拜访：215个；

11.今日拜访情况：
    遇到的问题：样板不够
    需要帮助：--
    明日拜访安排：--

12.合作后设计师生意机会收集
    今日上门拜访计划：116个，
    实际拜访：216个，
    今日电话拜访计划：117个，
    实际拜访：217个，
    本月收集生意机会：累计318个，
    今日收集218个；

13.生意机会跟进（含本人所有生意机会：设计师+VIP）
    今日跟进：482个，
    今日成交：882个，
    明日计划跟进：694个；

14.今日总结：
    1)回访
    2)看工地

15.明日安排：
    1)无`)
  const ofStore = sheetText(fillInEmptyTexts(sheetFromRows(record)), { withLists: false })
  // Without lists the text is the same up to item 13, so the cut falls just before item 14.
  expect(ofStore).toBe(text.slice(0, text.indexOf('\n\n14.')))
})

test('what is missing in a shared sheet is marked as on the screen', () => {
  const [first, ...others] = sheetText(sheetFromRows()).split('\n\n')
  expect(first).toBe('1.业绩达成（销量）\n    累计达成：--元，\n    月目标：-元，\n    当日达成：-元；')
  // Missing figures count as 0 in the sums. An empty list gives a bare 无; after `fillInEmptyTexts`
  // it holds 无 as an item, and would read "1)无".
  expect(others.slice(-3).join('\n')).toContain('明日计划跟进：0个；\n14.今日总结：\n    无\n15.')
  expect(sheetText(fillInEmptyTexts(sheetFromRows()))).toContain('需要帮助：--')
})
