import type { Amount } from '@/core/texts/format'
import { parseList, recordsWithId } from '@/core/server/answers'
import { postPicturesForEnvelope } from '@/core/server/pictures'
import { post, postForEnvelope, Refusal } from '@/core/server/request'
import { me, userId } from '@/core/user'
import { writeJson } from '@/platform/json'
import { expenseKinds, type ExpenseKind, type StateCode } from './kinds'
import { uniqueCustomers, readExpenseRecord, withNumericIds } from './records'
import type {
  AccountInfo,
  BudgetInfo,
  ClaimedActivity,
  ActivityCustomer,
  GrantedMoney,
  RecordByKind,
  AnswerByKind,
} from './records'

// Requests for filings and claims. An id is a text if it comes from a push message.

type Id = number | string

/**
 * Which records a list shows: the user's own, those that the user approves, or approved ones that the user may read.
 */
export type ExpenseScope = 'own' | 'audits' | 'passed'
const scopes: Record<ExpenseScope, string> = { own: '1', audits: '2', passed: '3' }

/** The server can't search drafts: leave out `keywords` for them. */
export const expenseListRequest = (
  kind: ExpenseKind,
  scope: ExpenseScope,
  status: StateCode[],
  keywords?: string,
) => ({
  path: expenseKinds[kind].paths.list,
  fields: { ...me(), type: scopes[scope], status: status.join(), keywords },
  size: 10,
})

export interface WaitingCounts {
  activityNumber?: number
  reimbursementNumber?: number
}

export const countWaitingApprovals = () =>
  post<WaitingCounts | undefined>('/reimbursement/apply/countAuditWaitNumber', me())

// One record

/** Returns nothing if the record doesn't exist. */
export async function findExpenseRecord<Kind extends ExpenseKind>(
  kind: Kind,
  id: Id,
): Promise<RecordByKind[Kind] | undefined> {
  const { paths, id: name } = expenseKinds[kind]
  const sent = await post<AnswerByKind[Kind] | undefined>(paths.detail, { ...me(), [name]: id })
  return sent && readExpenseRecord(kind, sent)
}

export function approveOrReject(kind: ExpenseKind, id: Id, passes: boolean, remarks: string) {
  const { paths, idForApprovers } = expenseKinds[kind]
  const status: StateCode = passes ? 'AUDIT_PASSED' : 'AUDIT_NO_PASSED'
  return post(paths.audit, { ...me(), [idForApprovers]: id, remarks, status })
}

export const cancelExpenseRecord = (kind: ExpenseKind, id: Id) =>
  post(expenseKinds[kind].paths.cancel, {
    ...me(),
    [expenseKinds[kind].id]: id,
    status: 'CANCEL' satisfies StateCode,
  })

/** Deletes a draft. The path is the same as for a cancellation, but without a status. */
export const deleteDraft = (kind: ExpenseKind, id: Id) =>
  post(expenseKinds[kind].paths.cancel, { ...me(), [expenseKinds[kind].id]: id })

/** Asks the server to remind the approvers for whom the record is waiting. */
export function remindApprovers(kind: ExpenseKind, id: Id, type: 'APP' | 'SMS') {
  const { paths, idForApprovers } = expenseKinds[kind]
  return post(paths.remind, { ...me(), [idForApprovers]: id, type })
}

/** Throws the server's refusal if the activity can't be closed. */
export const mustBeClosableActivity = (activityId: Id) =>
  post('/activity/filing/canClose/activit', { ...me(), activityId })
export const closeActivity = (activityId: Id) =>
  post('/activity/filing/complete/activit', { ...me(), activityId })

// The form of a filing

export interface CompanyBranch {
  structureCode: string
  structureName: string
}

export interface CompanyRegion {
  regionId: number
  regionName: string
}

/** A budget (一级项目) of a region for one year. */
export interface Budget extends BudgetInfo {
  useableBudgetMoney?: Amount
}

export interface BudgetAccount extends AccountInfo {
  /** The id of the approval flow for everything that uses this account. */
  auditId?: number
  useableBudgetMoney?: Amount
}

/** Returns the fields that name the user. These requests call the user's id `empId`. */
const employeeFields = () => ({ identityType: me().identityType, empId: userId() })

export interface FilingChoices {
  employeeStructureListe?: CompanyBranch[]
  regionList?: CompanyRegion[]
  storeList?: ActivityCustomer[]
  firstLevelSubjectList?: Budget[]
}

/**
 * Loads what the user can choose next for a filing: the branch, the region, or the stores and budgets. An empty list
 * means that there is nothing to choose.
 */
export async function findFilingChoices(chosen: {
  structureCode?: string
  regionId?: number
  /** The first day of the activity, or today if the user has chosen no day. */
  startTime: string
}) {
  const { structureCode = '', regionId = '', startTime } = chosen
  const question = { ...employeeFields(), structureCode, regionId, startTime }
  const found = withNumericIds(
    await post<FilingChoices | undefined>('/activity/filing/jump/activity', question),
  )
  return {
    companies: parseList(found?.employeeStructureListe ?? []),
    regions: parseList(found?.regionList ?? []),
    stores: uniqueCustomers(found?.storeList),
    budgets: recordsWithId(found?.firstLevelSubjectList, 'firSubId'),
  }
}

export interface AccountQuestion {
  regionId: number
  year: string
  /** The ids of the accounts that the filing already contains. */
  taken: (number | undefined)[]
  /** The id of the approval flow that the filing's other lines use. */
  auditId?: number
  /** The id of the chosen budget. Without it, the server checks whether any other account can be added. */
  budget?: number
}

/** Loads the accounts that can be added to a filing. If there are none, throws a refusal with the server's reason. */
export async function findFilingAccounts({ regionId, year, taken, auditId, budget }: AccountQuestion) {
  const question = {
    ...employeeFields(),
    regionId,
    firstLevelId: budget ?? '',
    secondLevelId: '',
    secondLevelIdList: taken.map(id => id ?? '').join(),
    auditId: auditId ?? '',
    type: budget === undefined ? 'add' : 'select',
    year,
  }
  const path = '/activity/filing/get/second'
  const { content, message } = await postForEnvelope<BudgetAccount[] | undefined>(path, question)
  const accounts = recordsWithId(withNumericIds(content), 'secSubId')
  // An account without its own approval flow uses the flow of the filing's other lines.
  if (accounts.length) return accounts.map(account => ({ ...account, auditId: account.auditId || auditId }))
  throw new Refusal({ code: 0, message: message || '无二级项目信息，请重选一级项目！' })
}

// The form of a claim

export interface ClaimBudget extends BudgetInfo, GrantedMoney {
  secondLevelSubjectList?: ClaimAccount[]
}

export interface ClaimAccount extends AccountInfo, GrantedMoney {
  auditId?: number
}

export interface ClaimRegion {
  id: number
  regionName: string
}

export interface ClaimChoices {
  employeeStructureList?: CompanyBranch[]
  simpleRegionInfos?: ClaimRegion[]
  bcActivityFilingInfoDOList?: ClaimedActivity[]
}

/** Loads the next choices for a claim: the branches, the regions of a branch, or the activities of a region. */
const findClaimChoices = (structureCode: string, regionId: number | '') =>
  postForEnvelope<ClaimChoices | undefined>('/activity/filing/getActFilingInfo', {
    ...me(),
    structureCode,
    regionId,
  })

export const findClaimCompanies = async () =>
  parseList((await findClaimChoices('', '')).content?.employeeStructureList ?? [])

export async function findClaimRegions(structureCode: string): Promise<CompanyRegion[]> {
  const regions = parseList((await findClaimChoices(structureCode, '')).content?.simpleRegionInfos ?? [])
  return regions.map(({ id, regionName }) => ({ regionId: id, regionName }))
}

/**
 * Loads the activities that the user can claim money for. If there are none, `reason` may contain the server's
 * explanation.
 */
export async function findClaimableActivities(structureCode: string, regionId: number) {
  const { content, message } = await findClaimChoices(structureCode, regionId)
  const activities = recordsWithId(content?.bcActivityFilingInfoDOList, 'id')
  return { activities, reason: activities.length ? undefined : message }
}

export interface ClaimableParts {
  bcActivityCustomerDOList?: ActivityCustomer[]
  firBcActivitySubjectDOList?: ClaimBudget[]
  secBcActivitySubjectDOList?: ClaimAccount[]
}

async function findClaimableParts(activityId: number, firSubId: number | '') {
  const path = '/reimbursement/apply/getActivityCustomerAndSubjectInfo'
  return withNumericIds(
    await postForEnvelope<ClaimableParts | undefined>(path, { ...me(), activityId, firSubId }),
  )
}

/**
 * Loads the customers and the budgets of an activity. If there are neither, `reason` may contain the server's
 * explanation.
 */
export async function findCustomersAndBudgets(activityId: number) {
  const { content, message } = await findClaimableParts(activityId, '')
  return {
    customers: uniqueCustomers(content?.bcActivityCustomerDOList),
    budgets: recordsWithId(content?.firBcActivitySubjectDOList, 'firSubId'),
    reason: content ? undefined : message,
  }
}

export const findClaimAccounts = async (activityId: number, firSubId: number) =>
  recordsWithId(
    (await findClaimableParts(activityId, firSubId)).content?.secBcActivitySubjectDOList,
    'secSubId',
  )

export const findAddableBudgetIds = async (
  activityId: number,
  auditId: number | undefined,
  subject: { firSubId?: number; secSubId?: number }[],
) =>
  parseList(
    (await post<(number | string)[] | undefined>(
      '/reimbursement/apply/isAppendBudget',
      { ...me(), activityId, auditId: auditId ?? '', subject } as object,
      { as: 'json' },
    )) ?? [],
  ).map(Number)

// Saving

interface RecordRequest extends CompanyBranch, CompanyRegion {
  /** The approval flow and the total of the lines in this request. */
  auditId: number | undefined
  totalMoney: string
}

export interface FilingRequest extends RecordRequest {
  activityName: string
  businessType: string
  activityStartTime: string
  activityEndTime: string
  activityContent: string
  activitySubjectDOList: object[]
  storeIds: number[]
  year: string
}

export interface ClaimRequest extends RecordRequest {
  reimbursementName: string
  reimbursementType: string
  activityId: number
  activityName: string
  reimbursementContent: string
  reimbursementSubjectDOList: object[]
  receivableObject: string
  /** The name of the payee. Like the bank account and the remark, it is sent only if the submitter isn't the payee. */
  receivablePeople?: string
  receivableBank?: string
  receivableAccount?: string
  remark?: string
}

export interface RequestByKind {
  filing: FilingRequest
  claim: ClaimRequest
}

interface SaveOptions {
  submits: boolean
  /** All pictures of the record, also those already on the server: each save replaces them all. */
  pictures: string[]
  /** The id of the draft to overwrite. Without it, the server creates a new record. */
  draftId?: Id
}

/** Saves a filing or a claim as a draft, or submits it. */
export function saveExpenseRecord<Kind extends ExpenseKind>(
  kind: Kind,
  record: RequestByKind[Kind],
  { submits, pictures, draftId }: SaveOptions,
) {
  const { create, update } = expenseKinds[kind].paths
  const lists = Object.entries(record).map(([name, value]: [string, unknown]) => [
    name,
    Array.isArray(value) ? writeJson(value) : value,
  ])
  const fields = {
    ...employeeFields(),
    ...Object.fromEntries(lists),
    id: draftId,
    auditId: record.auditId ?? '',
    submitType: submits ? 'submit' : 'save',
  }
  return postPicturesForEnvelope(draftId === undefined ? create : update, fields, pictures)
}
