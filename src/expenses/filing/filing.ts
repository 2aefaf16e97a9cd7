import { joinFields, joinLines, type Versions } from '@/core/server/shared-record'
import { chosenIn, enteredIn, findGap, gapIn, newKey, placeGaps, savedPlace } from '../form/entry'
import type { Entry, Gap } from '../form/entry'
import { accountOf, isSameLine, type DraftRules } from '../form/others'
import { storeOf, type Customer, type Filing, type FilingType } from '../records'
import type { Account, SavedFiling } from '../requests'
import { filedSubjects, filingProblem, type FiledLine } from '../subjects'

// What the user enters for an activity.

export interface Line extends FiledLine {
  key: number
  /** Those of its budget; nothing while they are not known. */
  accounts?: Account[]
  /** Its amount was saved, but the server didn't tell it: without one the others would become the whole filing. */
  isUnknown?: boolean
}

export interface FilingEntry extends Entry {
  /** One of `FilingType`, or a new one of the server's. */
  type: string
  startTime: string
  endTime: string
  stores: Customer[]
  /** The newest first. */
  lines: Line[]
}

export const emptyLine = (): Line => ({ key: newKey(), money: '' })

const linesOf = ({ subjects, auditId }: Filing): Line[] =>
  subjects.map(subject => {
    const { budget, account } = chosenIn(subject)
    const money = String(subject.activityMoney ?? '')
    return {
      ...emptyLine(),
      budget,
      account: { ...account, auditId: subject.auditId ?? auditId },
      rebateType: subject.rebateType,
      money,
      isUnknown: !money,
    }
  })

const knownTypes: string[] = ['市场活动', '特殊申请'] satisfies FilingType[]
/** The server knows it, and this version of the app doesn't. */
export const isNewType = (type = '') => type !== '' && !knownTypes.includes(type)

/** Of a new filing, or of a draft. `types` are those that the user may file. */
export function entryOf(types: FilingType[], record?: Filing): FilingEntry {
  const lines = record ? linesOf(record) : []
  const type = record?.type
  return {
    ...enteredIn(record),
    type: type && (types.includes(type) || isNewType(type)) ? type : types[0]!,
    startTime: record?.startTime ?? '',
    endTime: record?.endTime ?? '',
    stores: record?.customers ?? [],
    lines: lines.length ? lines : [emptyLine()],
  }
}

const said = ({ rebateType, money }: Line) => ({ rebateType, money })

const joinLine = ({ before, mine, now }: Versions<Line>): Line => ({
  ...mine,
  ...joinFields({ before: said(before), mine: said(mine), now: said(now) }),
})

/** What others have made of the same draft meanwhile. */
export const filingRules: DraftRules<FilingEntry> = {
  place: ['company', 'region', 'startTime', 'endTime'],
  // Budgets are those of a region and a year.
  placeOf: ({ company, region, startTime }) => [
    company?.structureCode,
    region?.regionId,
    startTime.slice(0, 4),
  ],
  joinChosen({ before, mine, now }) {
    const lines = joinLines({ before: before.lines, mine: mine.lines, now: now.lines }, isSameLine, joinLine)
    const stores = { before: before.stores, mine: mine.stores, now: now.stores }
    return {
      lines: lines.length ? lines : [emptyLine()],
      stores: joinLines(stores, one => other => storeOf(one) === storeOf(other)),
    }
  },
  enteredIn: ({ lines, stores }) => ({
    ...Object.fromEntries(lines.map(line => [accountOf(line), line.money && said(line)])),
    ...Object.fromEntries(stores.map(store => [`store ${storeOf(store)}`, true])),
  }),
}

/** By the start, budgets are looked up: without a day there are none. */
export const budgetGap = (entry: FilingEntry) =>
  findGap([...placeGaps(entry), [entry.startTime, '请选择活动开始日期！', 'dates']])

export const moneyField = ({ key }: Line) => `money${key}`

/** What is missing before the filing can be saved, or submitted. `hasFiles`: they stand in for pictures. */
export function filingGap(entry: FilingEntry, submits: boolean, hasFiles: boolean): Gap | undefined {
  const gap = findGap([
    ...placeGaps(entry),
    [entry.name, '请输入活动名称！', 'name'],
    [entry.startTime, '请选择活动开始日期！', 'dates'],
    [entry.endTime, '请选择活动结束日期！', 'dates'],
    [entry.stores.length, '请选择活动对象！', 'stores'],
  ])
  if (gap) return gap
  const unknown = entry.lines.find(({ money, isUnknown }) => isUnknown && !money)
  if (unknown) return { text: '请完善项目信息！', field: moneyField(unknown) }
  const problem = filingProblem(entry.lines)
  if (problem) return gapIn(problem, moneyField)
  if (!submits) return undefined
  const hasProof = entry.type === '市场活动' || entry.pictures.length || hasFiles
  return findGap([
    [!isNewType(entry.type), '请选择业务类型！', 'type'],
    [entry.content, '请填写活动内容！', 'content'],
    [hasProof, '请选择至少一张图片', 'pictures'],
  ])
}

export const savedFiling = (entry: FilingEntry): SavedFiling => ({
  ...savedPlace(entry),
  ...filedSubjects(entry.lines),
  activityName: entry.name,
  businessType: entry.type,
  activityStartTime: entry.startTime,
  activityEndTime: entry.endTime,
  activityContent: entry.content,
  storeIds: entry.stores.flatMap(({ storeId }) => storeId ?? []),
  year: entry.startTime.slice(0, 4),
})
