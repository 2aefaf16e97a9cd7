import { yuan, type Amount } from '@/core/texts/format'
import type { Card } from '@/ui/document-card'
import { fact } from '@/ui/facts'
import type { Listing } from '@/ui/record-list'
import { expenseStateBadge, type ExpenseKind, type StateCode } from '../kinds'
import { isClaimPaidOut, readExpenseRecord, type Claim, type Filing, type AnswerByKind } from '../records'
import { expenseListRequest, type ExpenseScope } from '../requests'

// Lists of filings and claims: the user's own, those to approve, approved ones, and drafts.

export type ListedExpense = AnswerByKind[ExpenseKind]

/** The states of the records in each tab, by the tab's title. The list of approved records has no tabs. */
const states: Record<ExpenseScope, Record<string, StateCode[]>> = {
  own: {
    待审批: ['AUDIT_WAIT'],
    审批中: ['AUDITING'],
    通过: ['AUDIT_PASSED'],
    不通过: ['AUDIT_NO_PASSED'],
    全部: ['AUDIT_WAIT', 'AUDITING', 'AUDIT_PASSED', 'AUDIT_NO_PASSED', 'AUTO_CANCEL', 'CANCEL', 'COMPLETE'],
  },
  audits: {
    待审批: ['AUDIT_WAIT'],
    已审批: ['AUDIT_PASSED', 'AUDIT_NO_PASSED', 'COMPLETE'],
  },
  passed: { '': ['AUDIT_PASSED', 'COMPLETE'] },
}

/**
 * Returns the states to ask for. Only activities can be closed (`COMPLETE`), but the request for approved claims
 * contains this state, too.
 */
const statesOf = (kind: ExpenseKind, scope: ExpenseScope, tab: string) =>
  states[scope][tab]!.filter(state => kind === 'filing' || scope === 'passed' || state !== 'COMPLETE')

const placeFact = ({ structureName, regionName }: Filing | Claim) => ({
  ...fact('分公司', structureName),
  beside: fact('区域', regionName),
})
const periodFact = (days: string, { startTime, endTime }: Filing) => ({
  ...fact(`开始${days}`, startTime),
  beside: fact(`结束${days}`, endTime),
})

const blueBadge = (text: string) => ({ text, colour: 'var(--van-blue)', isFramed: true })
const typeBadges = (type?: string) => (type ? [type === '特殊申请' ? blueBadge(type) : type] : [])

interface ListOptions {
  kind: ExpenseKind
  scope: ExpenseScope
  /** What the list calls the days of an activity. */
  days: '日期' | '时间'
}

function recordCard(sent: ListedExpense, { kind, days }: ListOptions): Card {
  const record = readExpenseRecord(kind, sent)
  const { name, number, type, status } = record
  const common = { title: name || '--', status: expenseStateBadge(status) }
  if (record.kind === 'filing')
    return {
      ...common,
      badges: typeBadges(type),
      facts: [fact('活动编号', number), placeFact(record), periodFact(days, record)],
    }
  return {
    ...common,
    badges: [...typeBadges(type), ...(isClaimPaidOut(record) ? [blueBadge('已打款')] : [])],
    facts: [
      fact('报销编号', number),
      fact('提报日期', record.createTime),
      fact('收款对象', record.receivableObject),
      placeFact(record),
    ],
    total: { label: '报销金额', text: yuan(record.totalMoney) },
  }
}

export function expenseListing(options: ListOptions, title?: string): Listing<ListedExpense> {
  const { kind, scope } = options
  const tabs = Object.keys(states[scope])
  const empty = { filing: '暂无活动备案数据', claim: '暂无报销数据' }
  return {
    title,
    tabs: Object.fromEntries(tabs.map(tab => [tab, tab])),
    search: {
      placeholder: kind === 'claim' && scope === 'own' ? '请输入区域、客户、名称、编码' : '请输入名称或编号',
      goesOn: 'tabs',
    },
    request: ({ tab, keywords }) => expenseListRequest(kind, scope, statesOf(kind, scope, tab), keywords),
    key: ({ id }) => id!,
    card: sent => recordCard(sent, options),
    empty: scope === 'own' ? empty[kind] : '暂无审批数据',
    kind: 'budget',
    newOf: scope === 'own' && kind,
  }
}

// Drafts

const draftTabs = { filing: '活动备案', claim: '报销申请' } satisfies Record<ExpenseKind, string>

/** Returns the amount of a draft as the user has typed it. */
const draftAmount = (money?: Amount) => `¥${Number(money) ? money : '--'}`

function draftCard(kind: ExpenseKind, sent: ListedExpense): Card {
  const record = readExpenseRecord(kind, sent)
  const title = record.name || '--'
  if (record.kind === 'filing')
    return {
      title,
      badges: typeBadges(record.type),
      facts: [placeFact(record), periodFact('日期', record)],
    }
  return {
    title,
    facts: [placeFact(record), fact('报销类型', record.type)],
    total: { label: '报销金额', text: draftAmount(record.totalMoney) },
  }
}

/** The list has a tab for each kind, unless there is only one. */
export function draftListing(kinds: ExpenseKind[]): Listing<ListedExpense> {
  const [only] = kinds.length === 1 ? kinds : []
  return {
    title: only ? `${draftTabs[only]}草稿` : '草稿',
    tabs: Object.fromEntries(kinds.map(kind => [kind, draftTabs[kind]])),
    request: ({ tab }) => expenseListRequest(tab as ExpenseKind, 'own', ['DRAFT']),
    key: ({ id }) => id!,
    card: (sent, tab) => draftCard(tab as ExpenseKind, sent),
    empty: '暂无数据',
    kind: 'budget',
    // A record that the user has just submitted isn't among the drafts, so this list can't show whether the server has
    // received it.
    newOf: false,
  }
}
