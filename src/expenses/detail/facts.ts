import { fact, facts } from '@/ui/facts'
import { isPaidOut, type Claim, type ClaimedActivity, type Filing, type Level } from '../records'

// What the details tell of a record in words.

/** With what kind it is. */
const named = (name = '--', type?: string) => (type ? `${name}（${type}）` : name)

export const filedBy = ({ creatorName, createTime }: Filing | Claim) => [
  fact('提报人', creatorName),
  fact('提报日期', createTime),
]

const placeOf = ({ structureName, regionName }: Filing | Claim) => [
  fact('分公司', structureName),
  fact('区域', regionName),
]

const activity = ({ activityNumber, activityName, filingType }: Partial<ClaimedActivity>) => [
  fact('活动编号', activityNumber),
  fact('活动名称', named(activityName, filingType)),
]
const period = ({ startTime, endTime }: Partial<ClaimedActivity>) => [
  fact('开始日期', startTime),
  fact('结束日期', endTime),
]

export const filingFacts = (filing: Filing) => [
  ...activity({ activityNumber: filing.number, activityName: filing.name, filingType: filing.type }),
  ...placeOf(filing),
  ...period(filing),
]

/** The activity that money is claimed for. */
export const activityFacts = (claimed: Partial<ClaimedActivity> = {}) => [
  ...activity(claimed),
  ...period(claimed),
]

export const claimFacts = (claim: Claim) => [
  ...placeOf(claim),
  fact('报销编号', claim.number),
  fact('报销名称', named(claim.name, claim.type)),
]

/** Who gets the money. Of the filer himself no more needs to be told. */
export function payeeFacts(claim: Claim) {
  const { status, receivableObject, remittanceFlag } = claim
  const payee = fact('收款对象', receivableObject, '-')
  if (receivableObject === '本人') return [payee]
  return facts([
    payee,
    fact('收款人', claim.receivablePeople, '-'),
    fact('收款银行', claim.receivableBank, '-'),
    fact('收款帐号', claim.receivableAccount, '-'),
    fact('备注', claim.remark, '-'),
    status === '通过' && !isPaidOut(claim) && { ...fact('打款状态', remittanceFlag, '-'), marked: true },
  ])
}

interface Approver {
  name: string
  position?: string
  phone: string
}

/** For whom the record waits: whoever can be called. */
export function awaitedApprovers(levels: Level[]): Approver[] {
  const {
    auditorName = '',
    auditorPhone = '',
    positionName,
  } = levels.find(({ status }) => status === '待审核') ?? {}
  const names = auditorName.split(',')
  return auditorPhone
    .split(',')
    .map((phone, at) => ({ phone, name: names[at] || '--', position: positionName }))
    .filter(({ phone }) => phone)
}
