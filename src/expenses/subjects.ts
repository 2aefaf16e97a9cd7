import { minus, roundTo, amountWithoutCommas, sum, type Amount } from '@/core/texts/format'
import type { ExpenseKind } from './kinds'
import type { ActivityCustomer, GrantedMoney, RebateType } from './records'
import type { BudgetAccount, Budget, ClaimAccount, ClaimBudget } from './requests'

// The lines of a filing or a claim. Each line has a budget, an account under this budget, and an amount. The total, the
// remaining money and the approval flow are calculated from the lines.

export interface FilingLine {
  budget?: Budget
  account?: BudgetAccount
  /** Chosen by the user. This can differ from the type of the account. */
  rebateType?: RebateType
  /** The amount as the user has typed it. */
  money: string
}

export interface ClaimLine {
  budget?: ClaimBudget
  account?: ClaimAccount
  /**
   * The customers of the line, each with the amount that the user has typed. `isUnknown` means that the amount was
   * saved, but the server didn't send it.
   */
  customers: (ActivityCustomer & { money: string; isUnknown?: boolean })[]
}

export interface LineProblem<Line = unknown> {
  text: string
  /** Shows the text in a dialog that the user must close. By default, the text is a toast. */
  isAlert?: boolean
  /** The line whose amount the user must correct. */
  line?: Line
}

interface AnyLine {
  account?: { secSubId: number; secSubjectName?: string; auditId?: number }
}

/** Returns the id of the approval flow that a record with these lines goes through. */
export const approvalFlowId = (lines: AnyLine[]) =>
  lines.find(({ account }) => account?.auditId)?.account?.auditId

const hasMoney = ({ money }: { money: string }) => Number(money) > 0

/** Returns nothing if the account can be added to the other lines. */
export function accountAdditionProblem(
  kind: ExpenseKind,
  account: NonNullable<AnyLine['account']>,
  others: AnyLine[],
) {
  if (others.some(line => line.account?.secSubId === account.secSubId)) {
    const lines = kind === 'filing' ? '活动项目' : '报销项目'
    return `"${account.secSubjectName ?? ''}"已添加到${lines}中，不能添加相同的二级项目！`
  }
  // The lines of a filing may have different approval flows until the user saves: then `filingLinesProblem` compares
  // them.
  const flow = approvalFlowId(others)
  if (kind === 'filing' || !flow || flow === account.auditId) return undefined
  const name = others.find(line => line.account?.secSubjectName)?.account?.secSubjectName
  return `与已选的项目${name ? `“${name}”` : ''}审核流程不一致，请重新选则项目！`
}

// Filings

export const filingTotal = (lines: FilingLine[]) => sum(lines.map(({ money }) => money))

const spentOnSameBudget = ({ budget }: FilingLine, lines: FilingLine[]) =>
  filingTotal(lines.filter(line => line.budget?.firSubId === budget?.firSubId))

const quotedAccountName = ({ account }: FilingLine) => `“${account?.secSubjectName || '二级项目'}”`

/** Returns a message if the amount that the user has typed exceeds the line's budget. */
export function filingAmountProblem(line: FilingLine, lines: FilingLine[]) {
  const budget = line.budget?.useableBudgetMoney || 0
  if (spentOnSameBudget(line, lines) <= Number(budget)) return undefined
  return `${quotedAccountName(line)}申请金额不能大于可用预算${budget}元，请重新输入申请金额！`
}

/**
 * Returns whether a line has a budget, an account and an amount. The app doesn't save other lines, and doesn't tell the
 * user so.
 */
const isComplete = (line: FilingLine) => Boolean(line.budget && line.account) && hasMoney(line)

export function filingLinesProblem<Line extends FilingLine>(lines: Line[]): LineProblem<Line> | undefined {
  const complete = lines.filter(isComplete)
  if (!complete.length) return { text: '请完善项目信息！' }
  const flow = approvalFlowId(complete)
  for (const line of complete) {
    if (line.account?.auditId !== flow) return { text: '活动项目审核流程不一致，请核对并重写编辑！' }
    const spent = spentOnSameBudget(line, complete)
    // If the app doesn't know the budget's amount, only the server checks it.
    const budget = line.budget?.useableBudgetMoney
    if (budget !== undefined && budget !== '' && spent > Number(budget)) {
      const text = `${quotedAccountName(line)}申请金额${spent}元，大于预算金额${budget}元，请重新填写申请金额！`
      return { text, isAlert: true, line }
    }
    if (!line.rebateType) return { text: '请选择活动项目中的指定账户！', isAlert: true }
  }
  return undefined
}

export function filingLinesRequestFields(lines: FilingLine[]) {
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
    totalMoney: amountWithoutCommas(filingTotal(complete)),
    auditId: approvalFlowId(complete),
  }
}

// Claims

export const remainingMoney = ({ activityMoney, usedReimbursementMoney }: GrantedMoney) =>
  minus(roundTo(activityMoney), roundTo(usedReimbursementMoney))

export const totalRemainingMoney = (budgets: GrantedMoney[]) => sum(budgets.map(remainingMoney))

export const claimLineTotal = ({ customers }: Pick<ClaimLine, 'customers'>): number =>
  sum(customers.map(({ money }): Amount => money))

export const claimTotal = (lines: ClaimLine[]) => sum(lines.map(claimLineTotal))

/** Returns a message if a line claims more money than its account has left. */
export function claimAmountProblem(line: ClaimLine) {
  const left = line.account ? remainingMoney(line.account) : 0
  return claimLineTotal(line) > left ? `报销金额不能大于可报预算${left}元` : undefined
}

const hasAccount = ({ budget, account }: ClaimLine) => Boolean(budget && account)
/** Returns the lines that have an account and at least one amount. */
const linesWithAmounts = <Line extends ClaimLine>(lines: Line[]) =>
  lines.filter(line => hasAccount(line) && line.customers.some(hasMoney))

/** Amounts that are too high are allowed in a draft. */
export function claimLinesProblem<Line extends ClaimLine>(
  lines: Line[],
  submits: boolean,
): LineProblem<Line> | undefined {
  if (!lines.some(({ customers }) => customers.some(({ money }) => money)))
    return { text: '请输入报销金额！' }
  const claimed = linesWithAmounts(lines)
  if (!claimed.length) return { text: '请完善项目信息！' }
  const line = submits ? claimed.find(claimAmountProblem) : undefined
  return line && { text: claimAmountProblem(line)!, isAlert: true, line }
}

/** Leaves out customers without an amount. */
export function claimLinesRequestFields(lines: ClaimLine[]) {
  const claimed = linesWithAmounts(lines)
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
    totalMoney: amountWithoutCommas(sum(entries.map(({ reimbursementMoney }) => reimbursementMoney))),
    auditId: approvalFlowId(claimed),
  }
}
