import { minus, roundTo, sentMoney, sum, type Amount } from '@/core/texts/format'
import type { RecordKind } from './kinds'
import type { Customer, Granted, RebateType } from './records'
import type { Account, Budget, ClaimAccount, ClaimBudget } from './requests'

// The lines of a form: each names a budget, an account under it, and an amount. What is left of a budget, the total and
// the approval flow follow from them.

export interface FiledLine {
  budget?: Budget
  account?: Account
  /** The user may book it to something else than the account says. */
  rebateType?: RebateType
  /** As typed. */
  money: string
}

export interface ClaimLine {
  budget?: ClaimBudget
  account?: ClaimAccount
  /** Each with what is claimed for him, as typed. `isUnknown`: it was saved, but the server didn't tell how much. */
  customers: (Customer & { money: string; isUnknown?: boolean })[]
}

/** What stands in the way of saving. */
export interface Problem<Line = unknown> {
  text: string
  /** The user has to close it, and not only to see it pass. */
  isAlert?: boolean
  /** Whose amount he has to correct. */
  line?: Line
}

interface AnyLine {
  account?: { secSubId: number; secSubjectName?: string; auditId?: number }
}

/** The approval flow of a record with these lines. */
export const flowOf = (lines: AnyLine[]) => lines.find(({ account }) => account?.auditId)?.account?.auditId

const hasMoney = ({ money }: { money: string }) => Number(money) > 0

/** Why an account can't stand beside those of the other lines. Nothing: it can. */
export function refusalOf(kind: RecordKind, account: NonNullable<AnyLine['account']>, others: AnyLine[]) {
  if (others.some(line => line.account?.secSubId === account.secSubId)) {
    const lines = kind === 'filing' ? '活动项目' : '报销项目'
    return `"${account.secSubjectName ?? ''}"已添加到${lines}中，不能添加相同的二级项目！`
  }
  // A filing may still change its other lines; it is held back when it is saved.
  const flow = flowOf(others)
  if (kind === 'filing' || !flow || flow === account.auditId) return undefined
  const name = others.find(line => line.account?.secSubjectName)?.account?.secSubjectName
  return `与已选的项目${name ? `“${name}”` : ''}审核流程不一致，请重新选则项目！`
}

// Filings

export const filedTotal = (lines: FiledLine[]) => sum(lines.map(({ money }) => money))

/** All lines of one budget spend it together. */
const spentWith = ({ budget }: FiledLine, lines: FiledLine[]) =>
  filedTotal(lines.filter(line => line.budget?.firSubId === budget?.firSubId))

const nameOf = ({ account }: FiledLine) => `“${account?.secSubjectName || '二级项目'}”`

/** What the user reads when the amount he has typed into one of the lines goes beyond its budget. */
export function filedTooMuch(line: FiledLine, lines: FiledLine[]) {
  const budget = line.budget?.useableBudgetMoney || 0
  if (spentWith(line, lines) <= Number(budget)) return undefined
  return `${nameOf(line)}申请金额不能大于可用预算${budget}元，请重新输入申请金额！`
}

/** Lines that are not complete are left out without a word. */
const isComplete = (line: FiledLine) => Boolean(line.budget && line.account) && hasMoney(line)

export function filingProblem<Line extends FiledLine>(lines: Line[]): Problem<Line> | undefined {
  const complete = lines.filter(isComplete)
  if (!complete.length) return { text: '请完善项目信息！' }
  const flow = flowOf(complete)
  for (const line of complete) {
    if (line.account?.auditId !== flow) return { text: '活动项目审核流程不一致，请核对并重写编辑！' }
    const spent = spentWith(line, complete)
    // The server knows a budget that the app does not.
    const budget = line.budget?.useableBudgetMoney
    if (budget !== undefined && budget !== '' && spent > Number(budget)) {
      const text = `${nameOf(line)}申请金额${spent}元，大于预算金额${budget}元，请重新填写申请金额！`
      return { text, isAlert: true, line }
    }
    if (!line.rebateType) return { text: '请选择活动项目中的指定账户！', isAlert: true }
  }
  return undefined
}

/** The part of a save that comes from the lines. */
export function filedSubjects(lines: FiledLine[]) {
  const complete = lines.filter(isComplete)
  return {
    activitySubjectDOList: complete.map(({ budget, account, rebateType, money }) => ({
      firSubId: budget?.firSubId,
      firSubjectNumber: budget?.firSubjectNumber,
      firSubjectName: budget?.firSubjectName,
      costType: budget?.costType,
      secSubId: account?.secSubId,
      secSubjectNumber: account?.secSubjectNumber,
      secSubjectName: account?.secSubjectName,
      rebateType,
      activityMoney: money,
    })),
    totalMoney: sentMoney(filedTotal(complete)),
    auditId: flowOf(complete),
  }
}

// Claims

/** What can still be claimed of a budget or an account of an activity. */
export const leftOf = ({ activityMoney, usedReimbursementMoney }: Granted) =>
  minus(roundTo(activityMoney), roundTo(usedReimbursementMoney))

export const leftOfAll = (budgets: Granted[]) => sum(budgets.map(leftOf))

export const claimedOn = ({ customers }: Pick<ClaimLine, 'customers'>): number =>
  sum(customers.map(({ money }): Amount => money))

export const claimedTotal = (lines: ClaimLine[]) => sum(lines.map(claimedOn))

/** What the user reads when a line claims more than is left. */
export function claimedTooMuch(line: ClaimLine) {
  const left = line.account ? leftOf(line.account) : 0
  return claimedOn(line) > left ? `报销金额不能大于可报预算${left}元` : undefined
}

const isNamed = ({ budget, account }: ClaimLine) => Boolean(budget && account)
/** Customers without an amount are left out. */
const claimedLines = <Line extends ClaimLine>(lines: Line[]) =>
  lines.filter(line => isNamed(line) && line.customers.some(hasMoney))

/** A draft may still hold too much. */
export function claimProblem<Line extends ClaimLine>(
  lines: Line[],
  submits: boolean,
): Problem<Line> | undefined {
  if (!lines.some(({ customers }) => customers.some(({ money }) => money)))
    return { text: '请输入报销金额！' }
  const claimed = claimedLines(lines)
  if (!claimed.length) return { text: '请完善项目信息！' }
  const line = submits ? claimed.find(claimedTooMuch) : undefined
  return line && { text: claimedTooMuch(line)!, isAlert: true, line }
}

/** The part of a save that comes from the lines. */
export function claimedSubjects(lines: ClaimLine[]) {
  const claimed = claimedLines(lines)
  const entries = claimed.flatMap(({ budget, account, customers }) =>
    customers.filter(hasMoney).map(({ storeId, storeCode, storeName, money }) => ({
      firSubId: budget?.firSubId,
      secSubId: account?.secSubId,
      firSubjectName: budget?.firSubjectName,
      costType: budget?.costType,
      secSubjectName: account?.secSubjectName,
      rebateType: account?.rebateType,
      storeId,
      storeCode,
      storeName,
      reimbursementMoney: money,
    })),
  )
  return {
    reimbursementSubjectDOList: entries,
    totalMoney: sentMoney(sum(entries.map(({ reimbursementMoney }) => reimbursementMoney))),
    auditId: flowOf(claimed),
  }
}
