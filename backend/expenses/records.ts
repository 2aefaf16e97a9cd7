/*
 * Keeps filings and claims together in one list, fills it with examples, and works out from it
 * which approver has to act and how much money is taken. A submitted record gets its levels from
 * approvalLevels, and decideLevel then moves the waiting mark along them and sets the record's own
 * status to match. Claims point to a filing by id, and the spending sums read the statuses of both
 * kinds. No total is stored, so a changed status counts in the next sum without further work.
 */
import type { CompanyCode } from '../../src/core/user/codes'
import { sum } from '../../src/core/money/amounts'
import type { ExpenseKind, StateCode } from '../../src/expenses/kinds'
import type { FilingType, ApprovalLevel, RebateType } from '../../src/expenses/records'
import { people } from '../company/people'
import { drawingUrl } from '../drawings'
import { newNumber } from '../numbers'
import { findById, dayText, records, serverTimeText, type World } from '../world'
import { findExpenseAccount, findExpenseRegion } from './budgets'
import { expenseFilePath } from './files'

// Filings ask for money for an activity. Claims ask the company to repay what the activity has cost. What is left of a
// budget is calculated from these records.

export interface StoredLevel extends ApprovalLevel {
  /**
   * Everyone who held the position when the levels were made. Later changes of staff don't reach a
   * stored level.
   */
  auditorIds: number[]
  /**
   * The person who actually decided, so it stays unset while the level is still waiting.
   */
  auditorId?: number
}

interface StoredRecord {
  id: number
  number: string
  name: string
  status: StateCode
  creatorId: number
  creatorName: string
  createTime: string
  company: CompanyCode
  regionId: number
  content: string
  pictures: string[]
  files: string[]
  levels: StoredLevel[]
}

export interface Filing extends StoredRecord {
  kind: 'filing'
  type: FilingType
  startTime: string
  endTime: string
  storeIds: number[]
  subjects: { secSubId: number; rebateType?: RebateType; money: number }[]
}

export interface Claim extends StoredRecord {
  kind: 'claim'
  /**
   * The id of a filing. claimedAmount gathers the claims of an activity by it.
   */
  activityId: number
  /**
   * An account can occur once for each store, as in claim 8204, which has 80111 for stores 301 and
   * 69. Sums by account therefore have to add up several entries.
   */
  subjects: { secSubId: number; storeId: number; money: number }[]
  payee?: { receivablePeople: string; receivableBank: string; receivableAccount: string; remark: string }
  isPaid?: boolean
}

export type ExpenseRecord = Filing | Claim

/**
 * The order here is the order of deciding. The first position that has a holder starts as waiting,
 * and positions without a holder get no level, so a record can have fewer levels than this list.
 */
const approvers = ['区域经理', '财务经理']

/** One level for each position. Nobody approves their own record. */
export const approvalLevels = (world: World, creatorId: number) =>
  approvers
    .map(positionName => ({
      positionName,
      holders: people(world).filter(
        ({ user }) =>
          user.userId !== creatorId &&
          user.empStructureList?.some(({ position }) => position === positionName),
      ),
    }))
    .filter(({ holders }) => holders.length)
    .map(({ positionName, holders }, place): StoredLevel => ({
      positionName,
      auditorName: holders.map(({ user }) => user.userName).join(),
      auditorPhone: holders.map(({ user }) => user.mobile).join(),
      auditorIds: holders.map(({ user }) => user.userId),
      status: place ? '未开始' : '待审核',
    }))

/** Returns the level that has to decide now. */
export const waitingLevel = ({ status, levels }: ExpenseRecord) =>
  ['AUDIT_WAIT', 'AUDITING'].includes(status)
    ? levels.find(({ status: result }) => result === '待审核')
    : undefined

/**
 * Needs a record with a waiting level, because the result of waitingLevel is used without a test.
 * With two levels, passing the first makes the second wait and the record AUDITING. Passing the
 * second finds no next level and gives AUDIT_PASSED. A refusal ends the approval at once: later
 * levels keep 未开始, and waitingLevel returns undefined from then on.
 */
export function decideLevel(
  world: World,
  record: ExpenseRecord,
  passes: boolean,
  remarks: string,
  by: number,
) {
  const level = waitingLevel(record)!
  const next = record.levels[record.levels.indexOf(level) + 1]
  const status = passes ? '通过' : '不通过'
  Object.assign(level, { status, remarks, auditTime: serverTimeText(world), auditorId: by })
  if (passes && next) next.status = '待审核'
  record.status = !passes ? 'AUDIT_NO_PASSED' : next ? 'AUDITING' : 'AUDIT_PASSED'
}

/** All filings and claims, the newest first. */
export const expenses = records((world): ExpenseRecord[] => [
  ...exampleFilings(world),
  ...exampleClaims(world),
])

/**
 * The filtered arrays are new but hold the stored record objects. A field can be changed through
 * them, while adding or removing a record has to happen on the array from `expenses`.
 */
export const allFilings = (world: World) => expenses(world).filter(one => one.kind === 'filing')
export const allClaims = (world: World) => expenses(world).filter(one => one.kind === 'claim')

/**
 * Searches among records of one kind, so the id of a claim isn't found when a filing is wanted.
 * The explicit type guard gives the result the type that belongs to `Kind`.
 */
export const findExpenseRecord = <Kind extends ExpenseKind>(
  world: World,
  kind: Kind,
  id: string | number | undefined,
) =>
  findById(
    expenses(world).filter((one): one is Extract<ExpenseRecord, { kind: Kind }> => one.kind === kind),
    id,
    '单据不存在！',
  )

// Spent money

const holdsMoney = ({ status }: ExpenseRecord) => ['AUDIT_WAIT', 'AUDITING', 'AUDIT_PASSED'].includes(status)

/** Returns how much was claimed from an account for an activity. */
export const claimedAmount = (world: World, activityId: number, secSubId: number) =>
  sum(
    allClaims(world)
      .filter(claim => claim.activityId === activityId && holdsMoney(claim))
      .flatMap(({ subjects }) => subjects)
      .filter(subject => subject.secSubId === secSubId)
      .map(({ money }) => money),
  )

/** Returns how much the activities of a year take from an account. A closed activity takes only what was claimed. */
export const spentAmount = (world: World, secSubId: number, year: string) =>
  sum(
    allFilings(world)
      .filter(({ startTime }) => startTime.startsWith(year))
      .flatMap(filing =>
        filing.subjects
          .filter(subject => subject.secSubId === secSubId)
          .map(({ money }) => {
            // This test has to come first, because COMPLETE isn't among the statuses that hold
            // money and would count as 0 below. Example filing 8109 planned 2000 on account 80111,
            // but its claim 8205 took 1500, so 1500 counts and 500 is free again.
            if (filing.status === 'COMPLETE') return claimedAmount(world, filing.id, secSubId)
            return holdsMoney(filing) ? money : 0
          }),
      ),
  )

// Example records

/** Returns the approval levels of an example record. Its status tells which of them have already decided. */
function exampleLevels(world: World, status: StateCode, creatorId: number) {
  const levels = status === 'DRAFT' ? [] : approvalLevels(world, creatorId)
  // The number of levels that have already passed. A status that isn't listed gives 0, so its
  // first level is marked as waiting in the loop. With AUDITING, place 0 has passed and place 1
  // waits; with 2 passed, neither of two levels waits.
  const passed = { AUDITING: 1, AUDIT_PASSED: 2, COMPLETE: 2 }[status as string] ?? 0
  levels.forEach((level, place) => {
    const [auditorId] = level.auditorIds
    if (place < passed)
      Object.assign(level, { status: '通过', auditorId, auditTime: serverTimeText(world, 40 - place) })
    else if (place === passed) level.status = '待审核'
  })
  // The loop has left this level waiting for refused and cancelled records, so the statements
  // below must run after it to replace that mark.
  const [first] = levels
  if (status === 'AUDIT_NO_PASSED')
    Object.assign(first!, {
      status: '不通过',
      auditorId: first!.auditorIds[0],
      auditTime: serverTimeText(world, 30),
      remarks: '预算说明不清楚',
    })
  if (status === 'CANCEL' || status === 'AUTO_CANCEL') first!.status = '未审核'
  return levels
}

const picture = (text: string) => drawingUrl('board', '9a8a5b', text)

function exampleFields(
  world: World,
  id: number,
  status: StateCode,
  name: string,
  regionId: number,
  creatorId: number,
) {
  // Spreads the creation times by id: 8101 gives 1 * 20 + 4 = 24 hours, 8111 gives 224. Within
  // each kind a lower id is newer, which fits the order of the seeds.
  const hoursAgo = (id % 100) * 20 + 4
  const region = findExpenseRegion(regionId)
  return {
    id,
    number: newNumber(world, id < 8200 ? 'HD' : 'BX', world.now().getTime() - hoursAgo * 3_600_000),
    name,
    status,
    creatorId,
    creatorName: people(world).find(({ user }) => user.userId === creatorId)!.user.userName!,
    createTime: serverTimeText(world, hoursAgo),
    company: region.company,
    regionId,
    content: `${name}的费用`,
    pictures: [picture('现场')],
    files: [] as string[],
    levels: exampleLevels(world, status, creatorId),
  }
}

type FiledLine = [secSubId: number, money: number]

function exampleFilings(world: World): Filing[] {
  const day = (days: number) => dayText(world.now().getTime() + days * 86_400_000)
  // `from` counts days from today, and the activity ends five days later: -5 means that it ends
  // today. Since spentAmount goes by the year of the start, an example near the turn of the year
  // can count for the year before or after.
  const seeds: [
    id: number,
    status: StateCode,
    name: string,
    from: number,
    storeIds: number[],
    subjects: FiledLine[],
    more?: Partial<Filing>,
  ][] = [
    [8101, 'AUDIT_WAIT', '社区团购节', 6, [301, 297], [[80111, 1500]]],
    // A filing without any attachment.
    [8102, 'AUDIT_WAIT', '老客户答谢', 9, [510], [[80121, 800]], { pictures: [] }],
    [8103, 'AUDITING', '小区路演', 4, [299, 300], [[80211, 2000]], { regionId: 802 }],
    [8104, 'AUDIT_PASSED', '新品品鉴会', -5, [301, 297], [[80111, 3000]]],
    [
      8105,
      'AUDIT_PASSED',
      '城南联合促销',
      -8,
      [301, 297, 510, 13869, 69],
      [
        [80111, 2500],
        [80112, 1200],
        [80121, 600],
      ],
    ],
    [8106, 'AUDIT_NO_PASSED', '楼盘广告', -3, [510], [[80112, 1500]]],
    [8107, 'AUTO_CANCEL', '夜市推广', -20, [69], [[80111, 500]]],
    [8108, 'CANCEL', '样板间开放日', -12, [301], [[80132, 900]]],
    [8109, 'COMPLETE', '开年团购', -30, [301, 297], [[80111, 2000]]],
    [
      8110,
      'DRAFT',
      '设计师下午茶',
      12,
      [301, 297],
      [[80111, 1000]],
      {
        pictures: [picture('场地'), picture('物料')],
        files: ['plan.doc', 'budget.xls', 'contract.pdf', 'venue.pdf', 'notes.txt'].map(name =>
          expenseFilePath(8110, name),
        ),
      },
    ],
    // The region manager's own filing, which only finance approves.
    [
      8111,
      'AUDIT_WAIT',
      '区域经销商大会',
      15,
      [299, 300, 14020],
      [[80211, 4000]],
      { regionId: 802, creatorId: 123 },
    ],
  ]
  // The region and creator are also read from `more` before it is spread, because the company, the
  // creator's name and the levels depend on them. Spreading alone would change the ids but leave
  // those fields as for region 801 and user 100.
  return seeds.map(([id, status, name, from, storeIds, subjects, more = {}]) => ({
    ...exampleFields(world, id, status, name, more.regionId ?? 801, more.creatorId ?? 100),
    kind: 'filing',
    type: '市场活动',
    startTime: day(from),
    endTime: day(from + 5),
    storeIds,
    subjects: subjects.map(([secSubId, money]) => ({
      secSubId,
      money,
      rebateType: findExpenseAccount(secSubId).rebateType,
    })),
    ...more,
  }))
}

function exampleClaims(world: World): Claim[] {
  // The claims below that name a payee share this one object, so replace the payee of a claim
  // instead of changing its fields.
  const payee = {
    receivablePeople: '黄广告',
    receivableBank: '工商银行成都高新支行',
    receivableAccount: '6222000011112222',
    remark: '户外广告制作费',
  }
  type Line = [secSubId: number, storeId: number, money: number]
  // The activity ids must be those of the example filings. For filing 8105, account 80111 has 600
  // + 300 = 900 claimed through 8204; the 400 in draft 8209 don't count.
  const seeds: [
    id: number,
    status: StateCode,
    name: string,
    activityId: number,
    subjects: Line[],
    more?: Partial<Claim>,
  ][] = [
    // The invoices of these two claims have the same file name.
    [
      8201,
      'AUDIT_WAIT',
      '品鉴会场地费',
      8104,
      [[80111, 301, 700]],
      { files: [expenseFilePath(8201, 'invoice.pdf')] },
    ],
    [
      8202,
      'AUDIT_WAIT',
      '联合促销礼品',
      8105,
      [
        [80121, 301, 100],
        [80121, 510, 150],
      ],
      { files: [expenseFilePath(8202, 'invoice.pdf')] },
    ],
    [8203, 'AUDITING', '联合促销广告', 8105, [[80112, 297, 400]], { payee }],
    [
      8204,
      'AUDIT_PASSED',
      '联合促销物料',
      8105,
      [
        [80111, 301, 600],
        [80112, 301, 200],
        [80111, 69, 300],
      ],
      { payee },
    ],
    [8205, 'AUDIT_PASSED', '开年团购物料', 8109, [[80111, 301, 1500]], { isPaid: true }],
    [8206, 'AUDIT_NO_PASSED', '品鉴会餐费', 8104, [[80111, 297, 300]]],
    [8207, 'AUTO_CANCEL', '品鉴会用车', 8104, [[80111, 297, 100]]],
    [8208, 'CANCEL', '品鉴会伴手礼', 8104, [[80111, 301, 250]]],
    [
      8209,
      'DRAFT',
      '促销人员补贴',
      8105,
      [
        [80111, 301, 200],
        [80111, 510, 200],
      ],
      { payee, pictures: [picture('签到'), picture('收据')] },
    ],
  ]
  // `more` can be undefined here, and spreading that adds nothing.
  return seeds.map(([id, status, name, activityId, subjects, more]) => ({
    ...exampleFields(world, id, status, name, 801, 100),
    kind: 'claim',
    activityId,
    subjects: subjects.map(([secSubId, storeId, money]) => ({ secSubId, storeId, money })),
    ...more,
  }))
}
