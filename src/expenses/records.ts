import { firstId, recordsWithId, withLists, withNumbers } from '@/core/server/answers'
import type { Amount } from '@/core/texts/format'
import type { ExpenseKind } from './kinds'

// Filings and claims: as the server sends them, and as the app's screens use them.

export type FilingType = '市场活动' | '特殊申请'
/**
 * Where an expense is booked to: goods (货款), rebates (货返) or the store's deposit (门店预存款). The deposit counts as goods.
 */
export type RebateType = '货款' | '货返' | '门店预存款'

export interface ActivityCustomer {
  id?: number
  storeId?: number
  storeCode?: string
  storeName?: string
}

/** Returns the id of a customer's store. If the id is missing, returns the store's code or name. */
export const customerStoreKey = ({ storeId, storeCode, storeName }: ActivityCustomer) =>
  firstId(storeId, storeCode, storeName) ?? ''

/** Returns each store only once. */
export const uniqueCustomers = (list?: ActivityCustomer[]) =>
  recordsWithId(list, 'storeId', 'storeCode', 'storeName').filter(
    (customer, place, all) =>
      all.findIndex(one => customerStoreKey(one) === customerStoreKey(customer)) === place,
  )

/** The id and the names of a budget (一级项目). */
export interface BudgetInfo {
  firSubId: number
  firSubjectNumber?: string
  firSubjectName?: string
  costType?: string
}

/** The id and the names of an account (二级项目) under a budget. */
export interface AccountInfo {
  secSubId: number
  secSubjectNumber?: string
  secSubjectName?: string
  rebateType?: RebateType
  /** The name of the finance account (财务科目). */
  subjectAttribute1?: string
}

/** The money that an activity got from a budget or an account, and how much of it was claimed. */
export interface GrantedMoney {
  activityMoney?: Amount
  usedReimbursementMoney?: Amount
}

type BudgetAndAccount = BudgetInfo & AccountInfo

export interface FiledSubject extends BudgetAndAccount, GrantedMoney {
  /** The id of the approval flow. Missing if this line uses the flow of the filing. */
  auditId?: number
}

export interface ClaimedSubject extends BudgetAndAccount {
  storeId?: number
  storeCode?: string
  storeName?: string
  reimbursementMoney?: Amount
  activityMoney?: Amount
  useableBudgetMoney?: Amount
}

/** One level of the approval. If several people share a level, commas separate their names and phones. */
export interface ApprovalLevel {
  positionName?: string
  auditorName?: string
  auditorPhone?: string
  auditTime?: string
  /** "待审核" if the record is waiting for this level. */
  status?: string
  remarks?: string
}

export interface RelatedClaim {
  id: number
  reimbursementName?: string
  totalMoney?: Amount
  createTime?: string
  auditTime?: string
}

interface RecordAnswer {
  /** The id of the record. The server sends it only in lists. */
  id?: number
  structureCode?: string
  structureName?: string
  regionId?: number
  regionName?: string
  totalMoney?: Amount
  /** The id of the approval flow. */
  auditId?: number
  status?: string
  creatorName?: string
  createTime?: string
  /** The addresses of the pictures, separated by commas. `files` has the same form. */
  pictures?: string
  files?: string
  relevantApplyInfo?: RelatedClaim[]
}

export interface FilingAnswer extends RecordAnswer {
  activityNumber?: string
  activityName?: string
  filingType?: FilingType
  startTime?: string
  endTime?: string
  activityContent?: string
  activityCustomerDOList?: ActivityCustomer[]
  activitySubjectDOList?: FiledSubject[]
  activityAuditDetailsList?: ApprovalLevel[]
}

export interface ClaimAnswer extends RecordAnswer {
  reimbursementNumber?: string
  reimbursementName?: string
  reimbursementType?: string
  reimbursementContent?: string
  /** Who gets the money: "本人" is the submitter, "其他" is another payee. Requests send a code instead. */
  receivableObject?: string
  receivablePeople?: string
  receivableBank?: string
  receivableAccount?: string
  remark?: string
  /** "已打款" after the money was paid. */
  remittanceFlag?: string
  /** The store of all lines that name no store. */
  storeName?: string
  activityFilingInfoResponse?: ClaimedActivity
  subjectDOList?: ClaimedSubject[]
  auditDetailsResponses?: ApprovalLevel[]
}

export interface ClaimedActivity {
  id: number
  activityNumber?: string
  activityName?: string
  filingType?: FilingType
  startTime?: string
  endTime?: string
}

const splitAddresses = (text = '') => text.split(',').filter(Boolean)

/** Reads the approval levels. The server may send a single phone as a number; here, phones are always texts. */
const readLevels = (levels: ApprovalLevel[] = []) =>
  levels.map(level => ({ ...level, auditorPhone: String(level.auditorPhone ?? '') }))

const readAttachments = ({ pictures, files, relevantApplyInfo = [] }: RecordAnswer) => ({
  pictures: splitAddresses(pictures),
  files: splitAddresses(files),
  relatedClaims: relevantApplyInfo,
})

const readers = {
  filing: ({
    activityNumber,
    activityName,
    filingType,
    activityContent,
    activityCustomerDOList = [],
    activitySubjectDOList = [],
    activityAuditDetailsList,
    ...record
  }: FilingAnswer) => ({
    kind: 'filing' as const,
    ...record,
    ...readAttachments(record),
    number: activityNumber,
    name: activityName,
    type: filingType,
    content: activityContent,
    levels: readLevels(activityAuditDetailsList),
    customers: activityCustomerDOList,
    subjects: activitySubjectDOList,
  }),
  claim: ({
    reimbursementNumber,
    reimbursementName,
    reimbursementType,
    reimbursementContent,
    auditDetailsResponses,
    subjectDOList = [],
    activityFilingInfoResponse,
    ...record
  }: ClaimAnswer) => ({
    kind: 'claim' as const,
    ...record,
    ...readAttachments(record),
    number: reimbursementNumber,
    name: reimbursementName,
    type: reimbursementType,
    content: reimbursementContent,
    levels: readLevels(auditDetailsResponses),
    activity: activityFilingInfoResponse,
    subjects: subjectDOList,
  }),
}

export interface AnswerByKind {
  filing: FilingAnswer
  claim: ClaimAnswer
}
export type Filing = ReturnType<typeof readers.filing>
export type Claim = ReturnType<typeof readers.claim>
export interface RecordByKind {
  filing: Filing
  claim: Claim
}

/** Converts the ids in an answer into numbers, so that they equal the ids of the choices. */
export const withNumericIds = <T>(answer: T) =>
  withNumbers(answer, ['firSubId', 'secSubId', 'auditId', 'regionId', 'storeId'])

const lists = ['auditDetailsResponses', 'relevantApplyInfo']

/** Converts a filing or a claim from the server into the form that the screens use. */
export const readExpenseRecord = <Kind extends ExpenseKind>(kind: Kind, sent: AnswerByKind[Kind]) =>
  (readers[kind] as (sent: AnswerByKind[Kind]) => RecordByKind[Kind])(withLists(withNumericIds(sent), lists))

export const isClaimPaidOut = ({ status, remittanceFlag }: Claim) =>
  status === '通过' && remittanceFlag === '已打款'

/** Groups the lines of a claim by budget and account. The groups have the order of their first lines. */
export function groupByAccount(lines: ClaimedSubject[]) {
  const groups = new Map<string, ClaimedSubject[]>()
  for (const line of lines) {
    const { firSubId, firSubjectName, secSubId, secSubjectName } = line
    const pair = [firstId(firSubId, firSubjectName), firstId(secSubId, secSubjectName)].join()
    groups.set(pair, [...(groups.get(pair) ?? []), line])
  }
  return [...groups.values()]
}
