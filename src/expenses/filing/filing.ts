import { mergeChangedFields, mergeChangedLines, type Versions } from '@/core/server/shared-record'
import {
  splitBudgetAndAccount,
  commonEntryFields,
  firstMissingEntryProblem,
  formProblemOfLine,
  nextLineKey,
  placeChecks,
  placeRequestFields,
} from '../form/entry'
import type { ExpenseEntry, FormProblem } from '../form/entry'
import { lineAccountKey, hasSameAccount, type DraftMergeRules } from '../form/others'
import { customerStoreKey, type ActivityCustomer, type Filing, type FilingType } from '../records'
import type { BudgetAccount, FilingRequest } from '../requests'
import { filingLinesRequestFields, filingLinesProblem, type FilingLine } from '../subjects'

// What the user enters to get money for an activity.

export interface FilingFormLine extends FilingLine {
  key: number
  /** Missing until they are loaded. */
  accounts?: BudgetAccount[]
  /**
   * The line was saved with an amount, but the server didn't send it. The user must type it again: a save without it
   * would delete the line.
   */
  isUnknown?: boolean
}

export interface FilingEntry extends ExpenseEntry {
  /** One of `FilingType`, or a newer type that only the server knows. */
  type: string
  startTime: string
  endTime: string
  stores: ActivityCustomer[]
  /** The newest line comes first. */
  lines: FilingFormLine[]
}

export const emptyFilingLine = (): FilingFormLine => ({ key: nextLineKey(), money: '' })

const readFilingLines = ({ subjects, auditId }: Filing): FilingFormLine[] =>
  subjects.map(subject => {
    const { budget, account } = splitBudgetAndAccount(subject)
    const money = String(subject.activityMoney ?? '')
    return {
      ...emptyFilingLine(),
      budget,
      account: { ...account, auditId: subject.auditId ?? auditId },
      rebateType: subject.rebateType,
      money,
      isUnknown: !money,
    }
  })

const knownTypes: string[] = ['市场活动', '特殊申请'] satisfies FilingType[]
/** Returns whether a type is so new that this version of the app doesn't know it. */
export const isUnknownFilingType = (type = '') => type !== '' && !knownTypes.includes(type)

/** `types` are the types that the user may create. */
export function filingEntry(types: FilingType[], record?: Filing): FilingEntry {
  const lines = record ? readFilingLines(record) : []
  const type = record?.type
  return {
    ...commonEntryFields(record),
    type: type && (types.includes(type) || isUnknownFilingType(type)) ? type : types[0]!,
    startTime: record?.startTime ?? '',
    endTime: record?.endTime ?? '',
    stores: record?.customers ?? [],
    lines: lines.length ? lines : [emptyFilingLine()],
  }
}

const editableFields = ({ rebateType, money }: FilingFormLine) => ({ rebateType, money })

const mergeFilingLine = ({ before, mine, now }: Versions<FilingFormLine>): FilingFormLine => ({
  ...mine,
  ...mergeChangedFields({
    before: editableFields(before),
    mine: editableFields(mine),
    now: editableFields(now),
  }),
})

/** How the form takes over changes that were made to the draft on another phone. */
export const filingMergeRules: DraftMergeRules<FilingEntry> = {
  linkedFields: ['company', 'region', 'startTime', 'endTime'],
  // Budgets belong to a region and a year.
  choiceKey: ({ company, region, startTime }) => [
    company?.structureCode,
    region?.regionId,
    startTime.slice(0, 4),
  ],
  mergeChoices({ before, mine, now }) {
    const lines = mergeChangedLines(
      { before: before.lines, mine: mine.lines, now: now.lines },
      hasSameAccount,
      mergeFilingLine,
    )
    const stores = { before: before.stores, mine: mine.stores, now: now.stores }
    return {
      lines: lines.length ? lines : [emptyFilingLine()],
      stores: mergeChangedLines(stores, one => other => customerStoreKey(one) === customerStoreKey(other)),
    }
  },
  entriesByKey: ({ lines, stores }) => ({
    ...Object.fromEntries(lines.map(line => [lineAccountKey(line), line.money && editableFields(line)])),
    ...Object.fromEntries(stores.map(store => [`store ${customerStoreKey(store)}`, true])),
  }),
}

/** Returns what is missing before the budgets can be loaded: the branch, the region or the first day. */
export const missingForBudgets = (entry: FilingEntry) =>
  firstMissingEntryProblem([...placeChecks(entry), [entry.startTime, '请选择活动开始日期！', 'dates']])

export const filingAmountFieldName = ({ key }: FilingFormLine) => `money${key}`

/** If `hasFiles` is true, pictures aren't required. */
export function filingEntryProblem(
  entry: FilingEntry,
  submits: boolean,
  hasFiles: boolean,
): FormProblem | undefined {
  const gap = firstMissingEntryProblem([
    ...placeChecks(entry),
    [entry.name, '请输入活动名称！', 'name'],
    [entry.startTime, '请选择活动开始日期！', 'dates'],
    [entry.endTime, '请选择活动结束日期！', 'dates'],
    [entry.stores.length, '请选择活动对象！', 'stores'],
  ])
  if (gap) return gap
  const unknown = entry.lines.find(({ money, isUnknown }) => isUnknown && !money)
  if (unknown) return { text: '请完善项目信息！', field: filingAmountFieldName(unknown) }
  const problem = filingLinesProblem(entry.lines)
  if (problem) return formProblemOfLine(problem, filingAmountFieldName)
  if (!submits) return undefined
  const hasProof = entry.type === '市场活动' || entry.pictures.length || hasFiles
  return firstMissingEntryProblem([
    [!isUnknownFilingType(entry.type), '请选择业务类型！', 'type'],
    [entry.content, '请填写活动内容！', 'content'],
    [hasProof, '请选择至少一张图片', 'pictures'],
  ])
}

export const filingRequest = (entry: FilingEntry): FilingRequest => ({
  ...placeRequestFields(entry),
  ...filingLinesRequestFields(entry.lines),
  activityName: entry.name,
  businessType: entry.type,
  activityStartTime: entry.startTime,
  activityEndTime: entry.endTime,
  activityContent: entry.content,
  storeIds: entry.stores.flatMap(({ storeId }) => storeId ?? []),
  year: entry.startTime.slice(0, 4),
})
