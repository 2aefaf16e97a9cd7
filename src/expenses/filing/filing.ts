import { findGap, placeGaps, type Entry, type Gap } from '../form/entry'
import type { Customer, Filing, FilingType } from '../records'
import type { Account, SavedFiling } from '../requests'
import { filedSubjects, filingProblem, type FiledLine } from '../subjects'

// What the user enters for an activity.

export interface Line extends FiledLine {
  key: number
  /** Those of its budget; nothing while they are not known. */
  accounts?: Account[]
}

export interface FilingEntry extends Entry {
  type: FilingType
  startTime: string
  endTime: string
  stores: Customer[]
  /** The newest first. */
  lines: Line[]
}

let lastKey = 0
export const emptyLine = (): Line => ({ key: ++lastKey, money: '' })

const linesOf = ({ subjects, auditId }: Filing): Line[] =>
  subjects.map(subject => ({
    ...emptyLine(),
    budget: {
      firSubId: subject.firSubId,
      firSubjectNumber: subject.firSubjectNumber,
      firSubjectName: subject.firSubjectName,
      costType: subject.costType,
    },
    account: {
      secSubId: subject.secSubId,
      secSubjectNumber: subject.secSubjectNumber,
      secSubjectName: subject.secSubjectName,
      subjectAttribute1: subject.subjectAttribute1,
      auditId: subject.auditId ?? auditId,
    },
    rebateType: subject.rebateType,
    money: String(subject.activityMoney ?? ''),
  }))

/** Of a new filing, or of a draft. `types` are those that the user may file. */
export function entryOf(types: FilingType[], record?: Filing): FilingEntry {
  const { structureCode, structureName = '', regionId, regionName = '' } = record ?? {}
  const lines = record ? linesOf(record) : []
  return {
    company: structureCode ? { structureCode, structureName } : undefined,
    region: regionId ? { regionId, regionName } : undefined,
    name: record?.name ?? '',
    type: types.find(type => type === record?.type) ?? types[0]!,
    startTime: record?.startTime ?? '',
    endTime: record?.endTime ?? '',
    stores: record?.customers ?? [],
    lines: lines.length ? lines : [emptyLine()],
    content: record?.content ?? '',
    pictures: record?.pictures ?? [],
  }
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
  const problem = filingProblem(entry.lines)
  if (problem) {
    const { text, isAlert, line } = problem
    return { text, isAlert, field: line ? moneyField(line as Line) : 'lines' }
  }
  if (!submits) return undefined
  const hasProof = entry.type === '市场活动' || entry.pictures.length || hasFiles
  return findGap([
    [entry.content, '请填写活动内容！', 'content'],
    [hasProof, '请选择至少一张图片', 'pictures'],
  ])
}

export const savedFiling = (entry: FilingEntry): SavedFiling => ({
  ...entry.company!,
  ...entry.region!,
  ...filedSubjects(entry.lines),
  activityName: entry.name,
  businessType: entry.type,
  activityStartTime: entry.startTime,
  activityEndTime: entry.endTime,
  activityContent: entry.content,
  storeIds: entry.stores.map(({ storeId }) => storeId),
  year: entry.startTime.slice(0, 4),
})
