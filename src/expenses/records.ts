import { idOf, namedIn, withLists, withNumbers } from '@/core/server/answers'
import type { Amount } from '@/core/texts/format'
import type { RecordKind } from './kinds'

// Filings and claims as the back-end sends them, and as the app's screens read both.

export type FilingType = '市场活动' | '特殊申请'
/** What an expense is booked to. Money that a store has paid in counts as goods. */
export type RebateType = '货款' | '货返' | '门店预存款'

export interface Customer {
  id?: number
  storeId?: number
  storeCode?: string
  storeName?: string
}

/** Which store a customer is: some have only a code, or a name. */
export const storeOf = ({ storeId, storeCode, storeName }: Customer) =>
  idOf(storeId, storeCode, storeName) ?? ''

/** Customers to choose from, each once. */
export const customersIn = (list?: Customer[]) =>
  namedIn(list, 'storeId', 'storeCode', 'storeName').filter(
    (customer, place, all) => all.findIndex(one => storeOf(one) === storeOf(customer)) === place,
  )

/** What names a budget of a region. */
export interface BudgetNames {
  firSubId: number
  firSubjectNumber?: string
  firSubjectName?: string
  costType?: string
}

/** What names an account under a budget. */
export interface AccountNames {
  secSubId: number
  secSubjectNumber?: string
  secSubjectName?: string
  rebateType?: RebateType
  /** The finance account in words. */
  subjectAttribute1?: string
}

/** What was granted of a budget or an account for an activity, and what has become of it. */
export interface Granted {
  activityMoney?: Amount
  /** Claimed so far. */
  usedReimbursementMoney?: Amount
}

type Subjects = BudgetNames & AccountNames

export interface FiledSubject extends Subjects, Granted {
  /** The approval flow, where it is not the filing's. */
  auditId?: number
}

export interface ClaimedSubject extends Subjects {
  storeId?: number
  storeCode?: string
  storeName?: string
  reimbursementMoney?: Amount
  activityMoney?: Amount
  useableBudgetMoney?: Amount
}

/** One level of the approval; several people can hold it, by commas. */
export interface Level {
  positionName?: string
  auditorName?: string
  auditorPhone?: string
  auditTime?: string
  /** "待审核" where the record waits now. */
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

interface SentRecord {
  /** In lists. */
  id?: number
  structureCode?: string
  structureName?: string
  regionId?: number
  regionName?: string
  totalMoney?: Amount
  /** The approval flow. */
  auditId?: number
  status?: string
  creatorName?: string
  createTime?: string
  /** Addresses by commas. */
  pictures?: string
  files?: string
  relevantApplyInfo?: RelatedClaim[]
}

export interface SentFiling extends SentRecord {
  activityNumber?: string
  activityName?: string
  filingType?: FilingType
  startTime?: string
  endTime?: string
  activityContent?: string
  activityCustomerDOList?: Customer[]
  activitySubjectDOList?: FiledSubject[]
  activityAuditDetailsList?: Level[]
}

export interface SentClaim extends SentRecord {
  reimbursementNumber?: string
  reimbursementName?: string
  reimbursementType?: string
  reimbursementContent?: string
  /** Who gets the money: "本人" or "其他"; forms send it as a code. */
  receivableObject?: string
  receivablePeople?: string
  receivableBank?: string
  receivableAccount?: string
  remark?: string
  /** "已打款" once the money is paid. */
  remittanceFlag?: string
  /** For lines that don't name their store. */
  storeName?: string
  activityFilingInfoResponse?: ClaimedActivity
  subjectDOList?: ClaimedSubject[]
  auditDetailsResponses?: Level[]
}

export interface ClaimedActivity {
  id: number
  activityNumber?: string
  activityName?: string
  filingType?: FilingType
  startTime?: string
  endTime?: string
}

const addresses = (text = '') => text.split(',').filter(Boolean)

/** Phones are joined by commas; a single one can come as a number. */
const levelsIn = (levels: Level[] = []) =>
  levels.map(level => ({ ...level, auditorPhone: String(level.auditorPhone ?? '') }))

const attached = ({ pictures, files, relevantApplyInfo = [] }: SentRecord) => ({
  pictures: addresses(pictures),
  files: addresses(files),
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
  }: SentFiling) => ({
    kind: 'filing' as const,
    ...record,
    ...attached(record),
    number: activityNumber,
    name: activityName,
    type: filingType,
    content: activityContent,
    levels: levelsIn(activityAuditDetailsList),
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
  }: SentClaim) => ({
    kind: 'claim' as const,
    ...record,
    ...attached(record),
    number: reimbursementNumber,
    name: reimbursementName,
    type: reimbursementType,
    content: reimbursementContent,
    levels: levelsIn(auditDetailsResponses),
    activity: activityFilingInfoResponse,
    subjects: subjectDOList,
  }),
}

export interface SentBy {
  filing: SentFiling
  claim: SentClaim
}
export type Filing = ReturnType<typeof readers.filing>
export type Claim = ReturnType<typeof readers.claim>
export interface ReadAs {
  filing: Filing
  claim: Claim
}

/** By these, what a record holds is found again among what can be chosen. */
export const withIds = <T>(answer: T) =>
  withNumbers(answer, ['firSubId', 'secSubId', 'auditId', 'regionId', 'storeId'])

const lists = ['auditDetailsResponses', 'relevantApplyInfo']

/** Puts a record in order, whole or from a list. */
export const readRecord = <Kind extends RecordKind>(kind: Kind, sent: SentBy[Kind]) =>
  (readers[kind] as (sent: SentBy[Kind]) => ReadAs[Kind])(withLists(withIds(sent), lists))

export const isPaidOut = ({ status, remittanceFlag }: Claim) =>
  status === '通过' && remittanceFlag === '已打款'

/** What was claimed, by pairs of subjects: each once, in the order of its first line, with its lines. */
export function bySubjects(lines: ClaimedSubject[]) {
  const groups = new Map<string, ClaimedSubject[]>()
  for (const line of lines) {
    const { firSubId, firSubjectName, secSubId, secSubjectName } = line
    const pair = [idOf(firSubId, firSubjectName), idOf(secSubId, secSubjectName)].join()
    groups.set(pair, [...(groups.get(pair) ?? []), line])
  }
  return [...groups.values()]
}
