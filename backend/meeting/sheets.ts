import { sum } from '../company/catalogue'
import { stores } from '../company/company'
import { callerOf, people } from '../company/people'
import { sellersAt } from '../performance/sales'
import {
  checkFields,
  dayText,
  isBetween,
  parseMoment,
  records,
  refuse,
  type Area,
  type Call,
  type World,
} from '../world'
import { figureRequestFields, requestedSellers } from './scope'

// The sheets that sales staff write for the daily meeting, and the totals of their figures.

/** A row of a sheet, as the app sends it. Its figures are texts. */
interface SheetRow {
  scType: string
  /** For some rows the target of the month, for others the plan for the day. */
  onMonthConclude?: string
  onDayConclude?: string
  tomorrowSchedule?: string
}

/** The sheet of one employee for one day, with the rows by their codes. */
interface Sheet {
  empId: number
  day: string
  rows: Record<string, SheetRow>
}

const monthTargets = 'MYXL001 MGXL032 MSXL003 MSXL033 MVXL019 MSXX012 MSLB014 MSHLB16'.split(' ')
/** The codes of the rows whose results are added up through the month. */
const addedUp = [...monthTargets, 'SCCJ22', 'SJSFGGJ34', 'SJSKHCJRS35', 'SJSKHCJJE36', 'HZHJRSJ29']
/**
 * In this row, sellers count new business chances (生意机会) and those that led to a sale. Its total is what is left of
 * this year's chances.
 */
const chancesCode = 'YPDJ005'
const notes = ['MSMRAP1', 'MSMRAP2', 'JRBFBZ37', 'MSHMRAP3']
const lists = ['CONCLUSION30', 'TOMORROW31']

type Figures = Record<string, [first: number | undefined, second: number]>

/** Makes up the figures of an ordinary day. */
function figuresOn(empId: number, daysAgo: number): Figures {
  const upTo = (most: number) => (empId * 7 + daysAgo * 11 + most) % (most + 1)
  const onceIn = (days: number) => Number((empId + daysAgo) % days === 0)
  const [deals, repeats] = [onceIn(6), onceIn(4)]
  return {
    MYXL001: [80_000 + (empId % 5) * 5000, 1600 + upTo(37) * 85.5],
    MGXL032: [60, upTo(4)],
    MSXL003: [6, deals],
    SCCJ22: [undefined, deals * 2860],
    MSXL033: [8, repeats],
    SJSFGGJ34: [undefined, repeats * 1980],
    SJSKHCJRS35: [undefined, deals + repeats],
    SJSKHCJJE36: [undefined, deals * 2860 + repeats * 1980],
    MVXL019: [10, onceIn(3)],
    MPDH004: [60, 52 + upTo(8)],
    PWDDH26: [undefined, upTo(5)],
    [chancesCode]: [1 + upTo(2), onceIn(2)],
    MSXX012: [40, upTo(3)],
    MSLB014: [30, upTo(2)],
    MSHLB16: [20, onceIn(2)],
    HZHSM27: [2, 1 + onceIn(3)],
    HZHDH28: [5, 3 + upTo(2)],
    HZHJRSJ29: [undefined, onceIn(2)],
    SSSM006: [2, onceIn(5)],
    SSDH007: [6, onceIn(7)],
    SVGD008: [2, onceIn(4)],
    SVDH009: [5, onceIn(6)],
    TSSSD10: [2, 6],
    TSVGD11: [2, 5],
  }
}

const figureRows = figuresOn(0, 0)

/** This manager also has example sheets, but none for today. */
const managerWithSheets = 105

function makeSheet(world: World, empId: number, daysAgo: number): Sheet {
  const figures = Object.entries(figuresOn(empId, daysAgo)).map(([scType, [first, second]]): SheetRow => ({
    scType,
    onMonthConclude: first === undefined ? undefined : String(first),
    onDayConclude: String(second),
  }))
  const texts = {
    MSMRAP1: '收集高新区新开盘小区的设计师名单',
    MSMRAP2: daysAgo % 3 ? '' : '设计师对中高端产品的施工工艺不了解',
    JRBFBZ37: daysAgo % 3 ? '' : '请技术部安排一次样板间讲解',
    MSHMRAP3: '上午拜访青禾装饰，下午到工地回访',
    CONCLUSION30: '完成老客户电话回访&陪设计师看了两个工地',
    TOMORROW31: '跟进本周报价&整理样板&拜访新设计师',
  }
  const written = Object.entries(texts).map(([scType, tomorrowSchedule]): SheetRow => ({
    scType,
    tomorrowSchedule,
  }))
  return { empId, day: dayBefore(world, daysAgo), rows: byCode([...figures, ...written]) }
}

const byCode = (rows: SheetRow[]) => Object.fromEntries(rows.map(row => [row.scType, row]))
const dayBefore = (world: World, days: number) =>
  dayText(new Date(world.now()).setHours(12) - days * 86_400_000)

/**
 * The example sheets: one a day for a month, with a day off each week. Only sellers without an account and the manager
 * have them.
 */
const sheets = records(world =>
  sellersAt(world, stores)
    .filter(
      ({ empId }) => empId === managerWithSheets || !people(world).some(({ user }) => user.userId === empId),
    )
    .flatMap(({ empId }) =>
      Array.from({ length: 32 }, (_, daysAgo) => daysAgo)
        .filter(daysAgo => (empId + daysAgo) % 7 && (daysAgo || empId !== managerWithSheets))
        .map(daysAgo => makeSheet(world, empId, daysAgo)),
    ),
)

function readFigures(call: Call) {
  const { world, fields } = call
  const { selectTime: day = '', operationType } = fields
  const meant = requestedSellers(call).map(({ empId }) => empId)
  const ofYear = sheets(world).filter(
    one => meant.includes(one.empId) && isBetween(one.day, `${day.slice(0, 4)}-01-01`, day),
  )
  const ofMonth = ofYear.filter(one => one.day.startsWith(day.slice(0, 7)))
  const ofDay = ofYear.filter(one => one.day === day)
  // Before today's sheet is written, the server sends the totals of the month. It refuses other days without a sheet.
  if (!(day === dayBefore(world, 0) ? ofMonth : ofDay).length) refuse('暂无当天的会议流程信息！', 0, [])

  type Figure = 'onMonthConclude' | 'onDayConclude'
  const total = (among: Sheet[], code: string, figure: Figure) =>
    sum(among.map(({ rows }) => rows[code]?.[figure]))
  /** Once a seller has set the target, it stays the same for the whole month. */
  const targetOf = (empId: number, code: string) =>
    ofMonth.find(one => one.empId === empId && Number(one.rows[code]?.onMonthConclude))?.rows[code]!
      .onMonthConclude

  const figures = Object.entries(figureRows).map(([scType, [first]]) => ({
    scType,
    onMonthConclude: monthTargets.includes(scType)
      ? sum(meant.map(empId => targetOf(empId, scType)))
      : first === undefined
        ? undefined
        : total(ofDay, scType, 'onMonthConclude'),
    onDayConclude: total(ofDay, scType, 'onDayConclude'),
    cumulative: addedUp.includes(scType)
      ? total(ofMonth, scType, 'onDayConclude')
      : scType === chancesCode
        ? total(ofYear, scType, 'onMonthConclude') - total(ofYear, scType, 'onDayConclude')
        : undefined,
  }))
  // The sheet of a seller also has texts. The figures of whole stores have none.
  const texts = operationType === 'MD' ? [] : [...notes, ...lists].flatMap(code => ofDay[0]?.rows[code] ?? [])
  return [...figures, ...texts]
}

const path = '/app/customer/rest/empTodaySchedule'

/** Replaces an earlier sheet of the same day. */
function writeSheet(call: Call) {
  const { world, fields } = call
  const { user } = callerOf(call)
  if (Number(fields.empId) !== user.userId) refuse('您只能提交自己的会议流程表！')
  const time = fields.subTime === undefined ? world.now().getTime() : parseMoment(fields.subTime)
  const day = time ? dayText(time) : refuse('提交时间错误！')
  if (day > dayBefore(world, 0)) refuse('不能提交以后的会议流程表！')

  const sent = JSON.parse(fields.empTodaySchedules!) as SheetRow[]
  const rows = byCode(sent)
  checkFields(path, rows, [...Object.keys(figureRows), ...notes, ...lists.map(code => `${code}?`)])
  for (const { scType, ...row } of sent) {
    const [first] = figureRows[scType] ?? []
    const names = first === undefined ? ['onDayConclude'] : ['onMonthConclude', 'onDayConclude']
    checkFields(`${path} ${scType}`, row, scType in figureRows ? names : ['tomorrowSchedule'])
    if (scType in figureRows && Object.values(row).some(text => !text || Number.isNaN(Number(text))))
      refuse('请输入正确的数字！')
  }

  const all = sheets(world)
  const earlier = all.findIndex(one => one.empId === user.userId && one.day === day)
  if (earlier >= 0) all.splice(earlier, 1)
  all.push({ empId: user.userId, day, rows })
}

export const main: Area = server => {
  const question = '/app/customer/rest/findEmpTodaySchedule'
  server.route(question, { fields: figureRequestFields, takes: 'query' }, readFigures)
  server.route(path, { fields: ['empId', 'storeId', 'subTime?', 'empTodaySchedules'] }, writeSheet)
}
