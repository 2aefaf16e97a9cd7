import { dateOnly, today } from '@/core/texts/dates'
import { tidyRemark, withoutSpaces } from '@/core/texts/format'
import { joinFields, joinLines, type Versions } from '@/core/server/shared-record'
import { rowKeys } from '@/ui/row-keys'
import { chosenIn, enteredIn, findGap, gapIn, newKey, placeGaps, savedPlace } from '../form/entry'
import type { Entry, Gap } from '../form/entry'
import { accountOf, isSameLine, type DraftRules } from '../form/others'
import { bySubjects, storeOf, type Claim, type ClaimedActivity, type ClaimedSubject } from '../records'
import type { ClaimAccount, SavedClaim } from '../requests'
import { claimedSubjects, claimProblem, type ClaimLine } from '../subjects'

// What the user enters to get back the money that an activity has cost.

export interface Line extends ClaimLine {
  key: number
  /** Those of its budget; nothing while they are not known. */
  accounts?: ClaimAccount[]
}

/** Who gets the money, if not the user himself. */
export interface Payee {
  /** "BENREN" for himself, "QITA", or what the server calls a new kind. */
  is: string
  name: string
  bank: string
  branch: string
  account: string
  remark: string
}

export interface ClaimEntry extends Entry {
  activity?: ClaimedActivity
  type: string
  payee: Payee
  /** The newest first. */
  lines: Line[]
}

export const emptyLine = (customers: Line['customers'] = []): Line => ({ key: newKey(), customers })

/** Until the accounts have come, a line knows what is left of its own. */
function lineOf(claimed: ClaimedSubject[], auditId?: number): Line {
  const [first] = claimed as [ClaimedSubject]
  const { budget, account } = chosenIn(first)
  const customers = claimed.map(({ storeId, storeCode, storeName, reimbursementMoney = '' }) => ({
    storeId,
    storeCode,
    storeName,
    money: String(reimbursementMoney),
    isUnknown: reimbursementMoney === '',
  }))
  return {
    ...emptyLine(customers),
    budget,
    account: { ...account, auditId, activityMoney: first.useableBudgetMoney ?? first.activityMoney },
  }
}

/** Only the branch is kept: it begins with the bank. */
const bankOf = (branch = '') => /^.*?银行/.exec(branch)?.[0] ?? ''

/** Requests name the payee by a code, records in words. */
const payees: Partial<Record<string, string>> = { 本人: 'BENREN', 其他: 'QITA' }

export function entryOf(record?: Claim): ClaimEntry {
  const lines = bySubjects(record?.subjects ?? []).map(claimed => lineOf(claimed, record?.auditId))
  const payee = record?.receivableObject || '本人'
  return {
    ...enteredIn(record),
    activity: record?.activity,
    type: record?.type ?? '活动报销',
    payee: {
      is: payees[payee] ?? payee,
      name: record?.receivablePeople ?? '',
      bank: bankOf(record?.receivableBank),
      branch: record?.receivableBank ?? '',
      account: record?.receivableAccount ?? '',
      remark: record?.remark ?? '',
    },
    lines: lines.length ? lines : [emptyLine()],
  }
}

type Customers = Line['customers']

/** Gives each amount a key of its own: a draft can hold several for one store. */
const keyed = (customers: Customers) =>
  rowKeys(customers, storeOf).map((key, place) => ({ key, customer: customers[place]! }))

const amountsOf = (customers: Customers) =>
  Object.fromEntries(keyed(customers).map(({ key, customer }) => [key, customer.money]))

/** Who has no amount need not stand there: what is said of each is his amount. */
function joinCustomers({ before, mine, now }: Versions<Customers>): Customers {
  const joined = joinFields({ before: amountsOf(before), mine: amountsOf(mine), now: amountsOf(now) })
  const own = keyed(mine)
  const added = keyed(now).filter(({ key }) => joined[key] && !own.some(one => one.key === key))
  return [...own, ...added].map(({ key, customer }) => ({ ...customer, money: joined[key] ?? '' }))
}

const joinLine = ({ before, mine, now }: Versions<Line>): Line => ({
  ...mine,
  customers: joinCustomers({ before: before.customers, mine: mine.customers, now: now.customers }),
})

/** What others have made of the same draft meanwhile. */
export const claimRules: DraftRules<ClaimEntry> = {
  place: ['company', 'region', 'activity'],
  placeOf: ({ company, region, activity }) => [company?.structureCode, region?.regionId, activity?.id],
  joinChosen({ before, mine, now }) {
    const lines = { before: before.lines, mine: mine.lines, now: now.lines }
    const joined = joinLines(lines, isSameLine, joinLine)
    return { lines: joined.length ? joined : [emptyLine()] }
  },
  enteredIn: ({ lines }) =>
    Object.fromEntries(
      lines.flatMap(line =>
        Object.entries(amountsOf(line.customers)).map(([store, money]) => [
          `${accountOf(line)} ${store}`,
          money,
        ]),
      ),
    ),
  // Nobody's money goes to the account of somebody else.
  joinParts: ({ before, mine, now }) => ({
    payee: joinFields({ before: before.payee, mine: mine.payee, now: now.payee }, [
      ['is', 'name', 'bank', 'branch', 'account'],
    ]),
  }),
}

export const moneyField = ({ key }: Line, place: number) => `money${key}-${place}`

const payeeGaps = ({ is, name, bank, branch, account }: Payee): Parameters<typeof findGap>[0] =>
  is !== 'QITA'
    ? []
    : [
        [withoutSpaces(name), '请输入收款人姓名！', 'payee'],
        [withoutSpaces(bank), '请输入收款银行名称！', 'bank'],
        [withoutSpaces(branch), '请输入开户行名称！', 'branch'],
        [withoutSpaces(account), '请输入收款帐号！', 'account'],
      ]

/** What is missing before the claim can be saved, or submitted. */
export function claimGap(entry: ClaimEntry, submits: boolean): Gap | undefined {
  const { activity, lines } = entry
  const gap = findGap([
    ...placeGaps(entry),
    [activity, '请选择活动！', 'activity'],
    [entry.name, '请输入报销名称！', 'name'],
    ...payeeGaps(entry.payee),
  ])
  if (gap) return gap
  for (const line of lines) {
    const place = line.customers.findIndex(({ money, isUnknown }) => isUnknown && !money)
    if (place >= 0) return { text: '请输入报销金额！', field: moneyField(line, place) }
  }
  const problem = claimProblem(lines, submits)
  if (problem) return gapIn(problem, line => moneyField(line, line.customers.length - 1))
  if (!submits) return undefined
  const missing = findGap([
    [Object.values(payees).includes(entry.payee.is), '请选择收款对象！', 'payeeIs'],
    [entry.content, '请填写报销内容！', 'content'],
    [entry.pictures.length, '请选择至少一张图片', 'pictures'],
  ])
  const start = dateOnly(activity?.startTime)
  if (missing || start <= today()) return missing
  const text = `"${activity?.activityName ?? ''}"，开始日期${start}大于当前日期，暂不能报销此活动，请更换报销活动！`
  return { text, isAlert: true, field: 'activity' }
}

/** Money can't be sent to a branch whose bank nobody knows. */
const wholeBranch = ({ bank, branch }: Payee) =>
  branch.includes('银行') || branch.startsWith(bank) ? branch : bank + branch

const savedPayee = (payee: Payee) => ({
  receivableObject: payee.is,
  ...(payee.is !== 'BENREN' && {
    receivablePeople: withoutSpaces(payee.name),
    receivableBank: withoutSpaces(wholeBranch(payee)),
    receivableAccount: withoutSpaces(payee.account),
    remark: tidyRemark(payee.remark),
  }),
})

export const savedClaim = (entry: ClaimEntry): SavedClaim => ({
  ...savedPlace(entry),
  ...claimedSubjects(entry.lines),
  ...savedPayee(entry.payee),
  reimbursementName: entry.name,
  reimbursementType: entry.type,
  activityId: entry.activity!.id,
  activityName: entry.activity?.activityName ?? '',
  reimbursementContent: entry.content,
})
