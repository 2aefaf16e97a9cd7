import { sum } from '../company/catalogue'
import { stores } from '../company/company'
import { callerOf, people } from '../company/people'
import { sellersAt } from '../performance/sales'
import {
  checkFields,
  dayText,
  isBetween,
  momentIn,
  records,
  refuse,
  type Area,
  type Call,
  type World,
} from '../world'
import { questionFields, sellersMeant } from './scope'

// What sales staff write down for the daily meeting, and what it adds up to.

/** A row as it comes from the app; its figures are texts. */
interface Row {
  scType: string
  /** The target of the month, or a plan for the day. */
  onMonthConclude?: string
  onDayConclude?: string
  tomorrowSchedule?: string
}

/** What one of them has written on a day, by the codes of its rows. */
interface Sheet {
  empId: number
  day: string
  rows: Record<string, Row>
}

const monthTargets = 'MYXL001 MGXL032 MSXL003 MSXL033 MVXL019 MSXX012 MSLB014 MSHLB16'.split(' ')
/** The results of these are added up through the month. */
const addedUp = [...monthTargets, 'SCCJ22', 'SJSFGGJ34', 'SJSKHCJRS35', 'SJSKHCJJE36', 'HZHJRSJ29']
/** Chances that came up and were used. What is left of the year's is told. */
const chances = 'YPDJ005'
const notes = ['MSMRAP1', 'MSMRAP2', 'JRBFBZ37', 'MSHMRAP3']
const lists = ['CONCLUSION30', 'TOMORROW31']

type Figures = Record<string, [first: number | undefined, second: number]>

/** The figures of an ordinary day. */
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
    [chances]: [1 + upTo(2), onceIn(2)],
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

/** Of the manager, too; his sheet of today is still to be written. */
const manager = 105

function makeSheet(world: World, empId: number, daysAgo: number): Sheet {
  const figures = Object.entries(figuresOn(empId, daysAgo)).map(([scType, [first, second]]): Row => ({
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
  const written = Object.entries(texts).map(([scType, tomorrowSchedule]): Row => ({
    scType,
    tomorrowSchedule,
  }))
  return { empId, day: dayBefore(world, daysAgo), rows: byCode([...figures, ...written]) }
}

const byCode = (rows: Row[]) => Object.fromEntries(rows.map(row => [row.scType, row]))
const dayBefore = (world: World, days: number) =>
  dayText(new Date(world.now()).setHours(12) - days * 86_400_000)

/** Whoever has no account here has written one a day for a month, but for a day off each week. */
const sheets = records(world =>
  sellersAt(world, stores)
    .filter(({ empId }) => empId === manager || !people(world).some(({ user }) => user.userId === empId))
    .flatMap(({ empId }) =>
      Array.from({ length: 32 }, (_, daysAgo) => daysAgo)
        .filter(daysAgo => (empId + daysAgo) % 7 && (daysAgo || empId !== manager))
        .map(daysAgo => makeSheet(world, empId, daysAgo)),
    ),
)

function read(call: Call) {
  const { world, fields } = call
  const { selectTime: day = '', operationType } = fields
  const meant = sellersMeant(call).map(({ empId }) => empId)
  const ofYear = sheets(world).filter(
    one => meant.includes(one.empId) && isBetween(one.day, `${day.slice(0, 4)}-01-01`, day),
  )
  const ofMonth = ofYear.filter(one => one.day.startsWith(day.slice(0, 7)))
  const ofDay = ofYear.filter(one => one.day === day)
  // What is known of the month stands in today's sheet before anything is written.
  if (!(day === dayBefore(world, 0) ? ofMonth : ofDay).length) refuse('暂无当天的会议流程信息！', 0, [])

  type Figure = 'onMonthConclude' | 'onDayConclude'
  const total = (among: Sheet[], code: string, figure: Figure) =>
    sum(among.map(({ rows }) => rows[code]?.[figure]))
  /** Once it is set, a target stays for the month. */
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
      : scType === chances
        ? total(ofYear, scType, 'onMonthConclude') - total(ofYear, scType, 'onDayConclude')
        : undefined,
  }))
  // Those of a store are nobody's texts.
  const texts = operationType === 'MD' ? [] : [...notes, ...lists].flatMap(code => ofDay[0]?.rows[code] ?? [])
  return [...figures, ...texts]
}

const path = '/app/customer/rest/empTodaySchedule'

/** A sheet that is written again replaces the one of that day. */
function write(call: Call) {
  const { world, fields } = call
  const { user } = callerOf(call)
  if (Number(fields.empId) !== user.userId) refuse('您只能提交自己的会议流程表！')
  const time = fields.subTime === undefined ? world.now().getTime() : momentIn(fields.subTime)
  const day = time ? dayText(time) : refuse('提交时间错误！')
  if (day > dayBefore(world, 0)) refuse('不能提交以后的会议流程表！')

  const sent = JSON.parse(fields.empTodaySchedules!) as Row[]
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
  server.route(question, { fields: questionFields, takes: 'query' }, read)
  server.route(path, { fields: ['empId', 'storeId', 'subTime?', 'empTodaySchedules'] }, write)
}
