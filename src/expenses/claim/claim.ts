import { dateOnly, today } from '@/core/texts/dates'
import { tidyRemark, withoutSpaces } from '@/core/texts/format'
import { mergeChangedFields, mergeChangedLines, type Versions } from '@/core/server/shared-record'
import { rowKeys } from '@/ui/row-keys'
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
import {
  groupByAccount,
  customerStoreKey,
  type Claim,
  type ClaimedActivity,
  type ClaimedSubject,
} from '../records'
import type { ClaimAccount, ClaimRequest } from '../requests'
import { claimLinesRequestFields, claimLinesProblem, type ClaimLine } from '../subjects'

// What the user enters to claim the money that was spent on an activity.

export interface ClaimFormLine extends ClaimLine {
  key: number
  /** Missing until they are loaded. */
  accounts?: ClaimAccount[]
}

/** Who gets the money. The name and the bank account are only needed if this isn't the submitter. */
export interface Payee {
  /**
   * "BENREN" means the submitter, "QITA" another person. The server can also send a type that this app doesn't know.
   */
  type: string
  name: string
  bank: string
  branch: string
  account: string
  remark: string
}

export interface ClaimEntry extends ExpenseEntry {
  activity?: ClaimedActivity
  type: string
  payee: Payee
  /** The newest line comes first. */
  lines: ClaimFormLine[]
}

export const emptyClaimLine = (customers: ClaimFormLine['customers'] = []): ClaimFormLine => ({
  key: nextLineKey(),
  customers,
})

/**
 * Converts the saved amounts of one account into a line of the form. Until the accounts are loaded, the line shows the
 * remaining money that was saved with it.
 */
function readClaimLine(claimed: ClaimedSubject[], auditId?: number): ClaimFormLine {
  const [first] = claimed as [ClaimedSubject]
  const { budget, account } = splitBudgetAndAccount(first)
  const customers = claimed.map(({ storeId, storeCode, storeName, reimbursementMoney = '' }) => ({
    storeId,
    storeCode,
    storeName,
    money: String(reimbursementMoney),
    isUnknown: reimbursementMoney === '',
  }))
  return {
    ...emptyClaimLine(customers),
    budget,
    account: { ...account, auditId, activityMoney: first.useableBudgetMoney ?? first.activityMoney },
  }
}

/** Returns the name of the bank. The server stores only the branch, whose name begins with the bank. */
const bankName = (branch = '') => /^.*?银行/.exec(branch)?.[0] ?? ''

/** The codes for the payee in requests, by the words in records. */
const payeeCodes: Partial<Record<string, string>> = { 本人: 'BENREN', 其他: 'QITA' }

export function claimEntry(record?: Claim): ClaimEntry {
  const lines = groupByAccount(record?.subjects ?? []).map(claimed => readClaimLine(claimed, record?.auditId))
  const payee = record?.receivableObject || '本人'
  return {
    ...commonEntryFields(record),
    activity: record?.activity,
    type: record?.type ?? '活动报销',
    payee: {
      type: payeeCodes[payee] ?? payee,
      name: record?.receivablePeople ?? '',
      bank: bankName(record?.receivableBank),
      branch: record?.receivableBank ?? '',
      account: record?.receivableAccount ?? '',
      remark: record?.remark ?? '',
    },
    lines: lines.length ? lines : [emptyClaimLine()],
  }
}

type Customers = ClaimFormLine['customers']

/** Gives each amount its own key, because a draft can contain several amounts for one store. */
const withCustomerKeys = (customers: Customers) =>
  rowKeys(customers, customerStoreKey).map((key, place) => ({ key, customer: customers[place]! }))

const amountsByCustomer = (customers: Customers) =>
  Object.fromEntries(withCustomerKeys(customers).map(({ key, customer }) => [key, customer.money]))

/** Leaves out customers without an amount. */
function mergeCustomers({ before, mine, now }: Versions<Customers>): Customers {
  const joined = mergeChangedFields({
    before: amountsByCustomer(before),
    mine: amountsByCustomer(mine),
    now: amountsByCustomer(now),
  })
  const own = withCustomerKeys(mine)
  const added = withCustomerKeys(now).filter(({ key }) => joined[key] && !own.some(one => one.key === key))
  return [...own, ...added].map(({ key, customer }) => ({ ...customer, money: joined[key] ?? '' }))
}

const mergeClaimLine = ({ before, mine, now }: Versions<ClaimFormLine>): ClaimFormLine => ({
  ...mine,
  customers: mergeCustomers({ before: before.customers, mine: mine.customers, now: now.customers }),
})

/** How the form takes over changes that were made to the draft on another phone. */
export const claimMergeRules: DraftMergeRules<ClaimEntry> = {
  linkedFields: ['company', 'region', 'activity'],
  choiceKey: ({ company, region, activity }) => [company?.structureCode, region?.regionId, activity?.id],
  mergeChoices({ before, mine, now }) {
    const lines = { before: before.lines, mine: mine.lines, now: now.lines }
    const joined = mergeChangedLines(lines, hasSameAccount, mergeClaimLine)
    return { lines: joined.length ? joined : [emptyClaimLine()] }
  },
  entriesByKey: ({ lines }) =>
    Object.fromEntries(
      lines.flatMap(line =>
        Object.entries(amountsByCustomer(line.customers)).map(([store, money]) => [
          `${lineAccountKey(line)} ${store}`,
          money,
        ]),
      ),
    ),
  // The name and the bank account are merged as one, so that no money goes to the wrong person.
  mergeGroups: ({ before, mine, now }) => ({
    payee: mergeChangedFields({ before: before.payee, mine: mine.payee, now: now.payee }, [
      ['type', 'name', 'bank', 'branch', 'account'],
    ]),
  }),
}

export const claimAmountFieldName = ({ key }: ClaimFormLine, place: number) => `money${key}-${place}`

const requiredPayeeEntries = ({
  type,
  name,
  bank,
  branch,
  account,
}: Payee): Parameters<typeof firstMissingEntryProblem>[0] =>
  type !== 'QITA'
    ? []
    : [
        [withoutSpaces(name), '请输入收款人姓名！', 'payee'],
        [withoutSpaces(bank), '请输入收款银行名称！', 'bank'],
        [withoutSpaces(branch), '请输入开户行名称！', 'branch'],
        [withoutSpaces(account), '请输入收款帐号！', 'account'],
      ]

export function claimEntryProblem(entry: ClaimEntry, submits: boolean): FormProblem | undefined {
  const { activity, lines } = entry
  const gap = firstMissingEntryProblem([
    ...placeChecks(entry),
    [activity, '请选择活动！', 'activity'],
    [entry.name, '请输入报销名称！', 'name'],
    ...requiredPayeeEntries(entry.payee),
  ])
  if (gap) return gap
  for (const line of lines) {
    const place = line.customers.findIndex(({ money, isUnknown }) => isUnknown && !money)
    if (place >= 0) return { text: '请输入报销金额！', field: claimAmountFieldName(line, place) }
  }
  const problem = claimLinesProblem(lines, submits)
  if (problem)
    return formProblemOfLine(problem, line => claimAmountFieldName(line, line.customers.length - 1))
  if (!submits) return undefined
  const missing = firstMissingEntryProblem([
    [Object.values(payeeCodes).includes(entry.payee.type), '请选择收款对象！', 'payeeIs'],
    [entry.content, '请填写报销内容！', 'content'],
    [entry.pictures.length, '请选择至少一张图片', 'pictures'],
  ])
  const start = dateOnly(activity?.startTime)
  if (missing || start <= today()) return missing
  const text = `"${activity?.activityName ?? ''}"，开始日期${start}大于当前日期，暂不能报销此活动，请更换报销活动！`
  return { text, isAlert: true, field: 'activity' }
}

/** Returns the bank's branch with the name of the bank. Without this name, the money can't be sent. */
const branchWithBank = ({ bank, branch }: Payee) =>
  branch.includes('银行') || branch.startsWith(bank) ? branch : bank + branch

const payeeRequestFields = (payee: Payee) => ({
  receivableObject: payee.type,
  ...(payee.type !== 'BENREN' && {
    receivablePeople: withoutSpaces(payee.name),
    receivableBank: withoutSpaces(branchWithBank(payee)),
    receivableAccount: withoutSpaces(payee.account),
    remark: tidyRemark(payee.remark),
  }),
})

export const claimRequest = (entry: ClaimEntry): ClaimRequest => ({
  ...placeRequestFields(entry),
  ...claimLinesRequestFields(entry.lines),
  ...payeeRequestFields(entry.payee),
  reimbursementName: entry.name,
  reimbursementType: entry.type,
  activityId: entry.activity!.id,
  activityName: entry.activity?.activityName ?? '',
  reimbursementContent: entry.content,
})
