import type { Amount } from '@/core/texts/format'
import { listIn, namedIn } from '@/core/server/answers'
import { sendPictures } from '@/core/server/pictures'
import { post, postForEnvelope, Refusal } from '@/core/server/request'
import { me, userId } from '@/core/user'
import { writeJson } from '@/platform/json'
import { kinds, type RecordKind, type StateCode } from './kinds'
import { customersIn, readRecord, withIds } from './records'
import type { AccountNames, BudgetNames, ClaimedActivity, Customer, Granted, ReadAs, SentBy } from './records'

// What the screens ask the back-end. An id is a text when a push message names the record.

type Id = number | string

/** Which records a list holds: the user's own, those that he approves, or the passed ones that he may see. */
export type Scope = 'own' | 'audits' | 'passed'
const scopes: Record<Scope, string> = { own: '1', audits: '2', passed: '3' }

/** What a list of records asks for; drafts can't be searched. */
export const listRequest = (kind: RecordKind, scope: Scope, status: StateCode[], keywords?: string) => ({
  path: kinds[kind].paths.list,
  fields: { ...me(), type: scopes[scope], status: status.join(), keywords },
  size: 10,
})

export interface Waiting {
  activityNumber?: number
  reimbursementNumber?: number
}

/** How many records wait for the user's approval. */
export const countWaiting = () => post<Waiting | undefined>('/reimbursement/apply/countAuditWaitNumber', me())

// One record

/** Nothing when there is no such record. */
export async function findRecord<Kind extends RecordKind>(
  kind: Kind,
  id: Id,
): Promise<ReadAs[Kind] | undefined> {
  const { paths, id: name } = kinds[kind]
  const sent = await post<SentBy[Kind] | undefined>(paths.detail, { ...me(), [name]: id })
  return sent && readRecord(kind, sent)
}

export function audit(kind: RecordKind, id: Id, passes: boolean, remarks: string) {
  const { paths, idForApprovers } = kinds[kind]
  const status: StateCode = passes ? 'AUDIT_PASSED' : 'AUDIT_NO_PASSED'
  return post(paths.audit, { ...me(), [idForApprovers]: id, remarks, status })
}

export const cancel = (kind: RecordKind, id: Id) =>
  post(kinds[kind].paths.cancel, { ...me(), [kinds[kind].id]: id, status: 'CANCEL' satisfies StateCode })

export const deleteDraft = (kind: RecordKind, id: Id) =>
  post(kinds[kind].paths.cancel, { ...me(), [kinds[kind].id]: id })

/** The back-end tells the approvers for whom the record waits. */
export function remind(kind: RecordKind, id: Id, type: 'APP' | 'SMS') {
  const { paths, idForApprovers } = kinds[kind]
  return post(paths.remind, { ...me(), [idForApprovers]: id, type })
}

/** Refused while an activity can't be closed. */
export const checkClosing = (activityId: Id) =>
  post('/activity/filing/canClose/activit', { ...me(), activityId })
export const closeActivity = (activityId: Id) =>
  post('/activity/filing/complete/activit', { ...me(), activityId })

// The form of a filing

export interface Company {
  structureCode: string
  structureName: string
}

export interface Region {
  regionId: number
  regionName: string
}

/** A budget of a region for a year. */
export interface Budget extends BudgetNames {
  useableBudgetMoney?: Amount
}

/** An account under a budget. */
export interface Account extends AccountNames {
  /** The flow by which whatever uses it is approved. */
  auditId?: number
  useableBudgetMoney?: Amount
}

/** `empId` names the user here. */
const employee = () => ({ identityType: me().identityType, empId: userId() })

export interface FilingChoices {
  employeeStructureListe?: Company[]
  regionList?: Region[]
  storeList?: Customer[]
  firstLevelSubjectList?: Budget[]
}

/** What can be chosen below the last choice. An empty list is empty: none of a former choice stays. */
export async function findFilingChoices(chosen: {
  structureCode?: string
  regionId?: number
  /** The first day; today while there is none. */
  startTime: string
}) {
  const { structureCode = '', regionId = '', startTime } = chosen
  const question = { ...employee(), structureCode, regionId, startTime }
  const found = withIds(await post<FilingChoices | undefined>('/activity/filing/jump/activity', question))
  return {
    companies: listIn(found?.employeeStructureListe ?? []),
    regions: listIn(found?.regionList ?? []),
    stores: customersIn(found?.storeList),
    budgets: namedIn(found?.firstLevelSubjectList, 'firSubId'),
  }
}

export interface AccountQuestion {
  regionId: number
  year: string
  /** The accounts that the filing has already. */
  taken: (number | undefined)[]
  /** The flow of what the filing has already. */
  auditId?: number
  /** Without one the question is whether another account can be added at all. */
  budget?: number
}

/** Throws when there is none, with the server's words if it says why. */
export async function findAccounts({ regionId, year, taken, auditId, budget }: AccountQuestion) {
  const question = {
    ...employee(),
    regionId,
    firstLevelId: budget ?? '',
    secondLevelId: '',
    secondLevelIdList: taken.map(id => id ?? '').join(),
    auditId: auditId ?? '',
    type: budget === undefined ? 'add' : 'select',
    year,
  }
  const path = '/activity/filing/get/second'
  const { content, message } = await postForEnvelope<Account[] | undefined>(path, question)
  const accounts = namedIn(withIds(content), 'secSubId')
  // One that names no flow is approved by the flow that was asked for.
  if (accounts.length) return accounts.map(account => ({ ...account, auditId: account.auditId || auditId }))
  throw new Refusal({ code: 0, message: message || '无二级项目信息，请重选一级项目！' })
}

// The form of a claim

export interface ClaimBudget extends BudgetNames, Granted {
  secondLevelSubjectList?: ClaimAccount[]
}

export interface ClaimAccount extends AccountNames, Granted {
  auditId?: number
}

export interface ClaimRegion {
  id: number
  regionName: string
}

export interface Claimable {
  employeeStructureList?: Company[]
  simpleRegionInfos?: ClaimRegion[]
  bcActivityFilingInfoDOList?: ClaimedActivity[]
}

/** The answer holds what comes below the last choice. */
const findClaimable = (structureCode: string, regionId: number | '') =>
  postForEnvelope<Claimable | undefined>('/activity/filing/getActFilingInfo', {
    ...me(),
    structureCode,
    regionId,
  })

export const findClaimCompanies = async () =>
  listIn((await findClaimable('', '')).content?.employeeStructureList ?? [])

export async function findClaimRegions(structureCode: string): Promise<Region[]> {
  const regions = listIn((await findClaimable(structureCode, '')).content?.simpleRegionInfos ?? [])
  return regions.map(({ id, regionName }) => ({ regionId: id, regionName }))
}

/** Where there are none, the server may say why. */
export async function findActivities(structureCode: string, regionId: number) {
  const { content, message } = await findClaimable(structureCode, regionId)
  const activities = namedIn(content?.bcActivityFilingInfoDOList, 'id')
  return { activities, reason: activities.length ? undefined : message }
}

export interface ActivityParts {
  bcActivityCustomerDOList?: Customer[]
  firBcActivitySubjectDOList?: ClaimBudget[]
  secBcActivitySubjectDOList?: ClaimAccount[]
}

async function findParts(activityId: number, firSubId: number | '') {
  const path = '/reimbursement/apply/getActivityCustomerAndSubjectInfo'
  return withIds(await postForEnvelope<ActivityParts | undefined>(path, { ...me(), activityId, firSubId }))
}

/** For whom an activity was, and its budgets. Where there is neither, the server may say why. */
export async function findActivityParts(activityId: number) {
  const { content, message } = await findParts(activityId, '')
  return {
    customers: customersIn(content?.bcActivityCustomerDOList),
    budgets: namedIn(content?.firBcActivitySubjectDOList, 'firSubId'),
    reason: content ? undefined : message,
  }
}

export const findClaimAccounts = async (activityId: number, firSubId: number) =>
  namedIn((await findParts(activityId, firSubId)).content?.secBcActivitySubjectDOList, 'secSubId')

/** The budgets that another item of the claim may take. */
export const findAddable = async (
  activityId: number,
  auditId: number | undefined,
  subject: { firSubId?: number; secSubId?: number }[],
) =>
  listIn(
    (await post<(number | string)[] | undefined>(
      '/reimbursement/apply/isAppendBudget',
      { ...me(), activityId, auditId: auditId ?? '', subject } as object,
      { as: 'json' },
    )) ?? [],
  ).map(Number)

// Saving

interface SavedRecord extends Company, Region {
  /** The flow, and the sum, of the subjects that are sent. */
  auditId: number | undefined
  totalMoney: string
}

export interface SavedFiling extends SavedRecord {
  activityName: string
  businessType: string
  activityStartTime: string
  activityEndTime: string
  activityContent: string
  activitySubjectDOList: object[]
  storeIds: number[]
  year: string
}

export interface SavedClaim extends SavedRecord {
  reimbursementName: string
  reimbursementType: string
  activityId: number
  activityName: string
  reimbursementContent: string
  reimbursementSubjectDOList: object[]
  receivableObject: string
  /** Of somebody else who gets the money. */
  receivablePeople?: string
  receivableBank?: string
  receivableAccount?: string
  remark?: string
}

export interface SavedBy {
  filing: SavedFiling
  claim: SavedClaim
}

interface Saving {
  submits: boolean
  /** Those that were on the server already are sent along: a save replaces them all. */
  pictures: string[]
  /** The draft that is saved anew; without it the record is a new one. */
  draftId?: Id
}

/** Keeps a record as a draft, or submits it. */
export function saveRecord<Kind extends RecordKind>(
  kind: Kind,
  record: SavedBy[Kind],
  { submits, pictures, draftId }: Saving,
) {
  const { create, update } = kinds[kind].paths
  const lists = Object.entries(record).map(([name, value]: [string, unknown]) => [
    name,
    Array.isArray(value) ? writeJson(value) : value,
  ])
  const fields = {
    ...employee(),
    ...Object.fromEntries(lists),
    id: draftId,
    auditId: record.auditId ?? '',
    submitType: submits ? 'submit' : 'save',
  }
  return sendPictures(draftId === undefined ? create : update, fields, pictures)
}
