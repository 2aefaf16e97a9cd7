/*
 * Turns filings and claims into lists of labelled facts, and finds the approvers who can be phoned
 * about a waiting record. Small builders for place, name and period are shared by the exported
 * functions, so the same labels appear for a filing and for the activity of a claim. Everything is
 * worked out from the records passed in, without requests or shared state.
 */
import { fact, facts } from '@/ui/facts'
import { isClaimPaidOut, type Claim, type ClaimedActivity, type Filing, type ApprovalLevel } from '../records'

// The facts on the detail screen of a filing or a claim.

const nameWithType = (name = '--', type?: string) => (type ? `${name}（${type}）` : name)

export const submissionFacts = ({ creatorName, createTime }: Filing | Claim) => [
  fact('提报人', creatorName),
  fact('提报日期', createTime),
]

const placeFacts = ({ structureName, regionName }: Filing | Claim) => [
  fact('分公司', structureName),
  fact('区域', regionName),
]

const activityNameFacts = ({ activityNumber, activityName, filingType }: Partial<ClaimedActivity>) => [
  fact('活动编号', activityNumber),
  fact('活动名称', nameWithType(activityName, filingType)),
]
const periodFacts = ({ startTime, endTime }: Partial<ClaimedActivity>) => [
  fact('开始日期', startTime),
  fact('结束日期', endTime),
]

/**
 * A filing calls these fields `number`, `name` and `type`, so they are renamed to fit the shared
 * builder.
 */
export const filingFacts = (filing: Filing) => [
  ...activityNameFacts({ activityNumber: filing.number, activityName: filing.name, filingType: filing.type }),
  ...placeFacts(filing),
  ...periodFacts(filing),
]

/**
 * Without an activity, the four labels still appear, with `--` as the name.
 */
export const activityFacts = (claimed: Partial<ClaimedActivity> = {}) => [
  ...activityNameFacts(claimed),
  ...periodFacts(claimed),
]

export const claimFacts = (claim: Claim) => [
  ...placeFacts(claim),
  fact('报销编号', claim.number),
  fact('报销名称', nameWithType(claim.name, claim.type)),
]

/** Leaves out the bank account if the submitter gets the money. */
export function payeeFacts(claim: Claim) {
  const { status, receivableObject, remittanceFlag } = claim
  const payee = fact('收款对象', receivableObject, '-')
  if (receivableObject === '本人') return [payee]
  // The last entry is `false` unless the claim has passed and is not paid out yet, so the list
  // goes through `facts` instead of being returned as it is.
  return facts([
    payee,
    fact('收款人', claim.receivablePeople, '-'),
    fact('收款银行', claim.receivableBank, '-'),
    fact('收款帐号', claim.receivableAccount, '-'),
    fact('备注', claim.remark, '-'),
    status === '通过' && !isClaimPaidOut(claim) && { ...fact('打款状态', remittanceFlag, '-'), marked: true },
  ])
}

interface Approver {
  name: string
  position?: string
  phone: string
}

/** Leaves out approvers without a phone number. */
export function awaitedApprovers(levels: ApprovalLevel[]): Approver[] {
  const {
    auditorName = '',
    auditorPhone = '',
    positionName,
  } = levels.find(({ status }) => status === '待审核') ?? {}
  const names = auditorName.split(',')
  // Names and phones belong together by position, so empty phones are dropped only after the
  // pairing. The names "A,B,C" with the phones "1,,3" give A with 1 and C with 3; dropping first
  // would give 3 to B.
  return auditorPhone
    .split(',')
    .map((phone, at) => ({ phone, name: names[at] || '--', position: positionName }))
    .filter(({ phone }) => phone)
}
