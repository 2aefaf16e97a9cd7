import { yuan, type Amount } from '@/core/texts/format'
import type { Card } from '@/ui/document-card'
import { fact } from '@/ui/facts'
import type { Listing } from '@/ui/record-list'
import { stateBadge, type RecordKind, type StateCode } from '../kinds'
import { isPaidOut, readRecord, type Claim, type Filing, type SentBy } from '../records'
import { listRequest, type Scope } from '../requests'

// Filings and claims as lists: the user's own, those that he approves, the passed ones that he may see, and his drafts.

export type Listed = SentBy[RecordKind]

/** By the titles of the tabs; the passed ones are in one list. */
const states: Record<Scope, Record<string, StateCode[]>> = {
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

/** Only activities are closed; the passed claims are asked for as the activities are. */
const statesOf = (kind: RecordKind, scope: Scope, tab: string) =>
  states[scope][tab]!.filter(state => kind === 'filing' || scope === 'passed' || state !== 'COMPLETE')

const placeOf = ({ structureName, regionName }: Filing | Claim) => ({
  ...fact('分公司', structureName),
  beside: fact('区域', regionName),
})
const period = (days: string, { startTime, endTime }: Filing) => ({
  ...fact(`开始${days}`, startTime),
  beside: fact(`结束${days}`, endTime),
})

const blue = (text: string) => ({ text, colour: 'var(--van-blue)', isFramed: true })
/** Special applications stand out. */
const typeBadge = (type?: string) => (type ? [type === '特殊申请' ? blue(type) : type] : [])

interface Look {
  kind: RecordKind
  scope: Scope
  /** What the days of an activity are called. */
  days: '日期' | '时间'
}

function card(sent: Listed, { kind, days }: Look): Card {
  const record = readRecord(kind, sent)
  const { name, number, type, status } = record
  const common = { title: name || '--', status: stateBadge(status) }
  if (record.kind === 'filing')
    return {
      ...common,
      badges: typeBadge(type),
      facts: [fact('活动编号', number), placeOf(record), period(days, record)],
    }
  return {
    ...common,
    badges: [...typeBadge(type), ...(isPaidOut(record) ? [blue('已打款')] : [])],
    facts: [
      fact('报销编号', number),
      fact('提报日期', record.createTime),
      fact('收款对象', record.receivableObject),
      placeOf(record),
    ],
    total: { label: '报销金额', text: yuan(record.totalMoney) },
  }
}

export function expenseListing(look: Look, title?: string): Listing<Listed> {
  const { kind, scope } = look
  const tabs = Object.keys(states[scope])
  const empty = { filing: '暂无活动备案数据', claim: '暂无报销数据' }
  return {
    title,
    tabs: Object.fromEntries(tabs.map(tab => [tab, tab])),
    search: {
      placeholder: kind === 'claim' && scope === 'own' ? '请输入区域、客户、名称、编码' : '请输入名称或编号',
      goesOn: 'tabs',
    },
    request: ({ tab, keywords }) => listRequest(kind, scope, statesOf(kind, scope, tab), keywords),
    key: ({ id }) => id!,
    card: sent => card(sent, look),
    empty: scope === 'own' ? empty[kind] : '暂无审批数据',
    kind: 'budget',
    newOf: scope === 'own' && kind,
  }
}

// Drafts

const draftTabs = { filing: '活动备案', claim: '报销申请' } satisfies Record<RecordKind, string>

/** As it was entered. */
const draftAmount = (money?: Amount) => `¥${Number(money) ? money : '--'}`

function draftCard(kind: RecordKind, sent: Listed): Card {
  const record = readRecord(kind, sent)
  const title = record.name || '--'
  if (record.kind === 'filing')
    return {
      title,
      badges: typeBadge(record.type),
      facts: [placeOf(record), period('日期', record)],
    }
  return {
    title,
    facts: [placeOf(record), fact('报销类型', record.type)],
    total: { label: '报销金额', text: draftAmount(record.totalMoney) },
  }
}

/** A tab for each kind; with a single one there are no tabs. */
export function draftListing(kinds: RecordKind[]): Listing<Listed> {
  const [only] = kinds.length === 1 ? kinds : []
  return {
    title: only ? `${draftTabs[only]}草稿` : '草稿',
    tabs: Object.fromEntries(kinds.map(kind => [kind, draftTabs[kind]])),
    request: ({ tab }) => listRequest(tab as RecordKind, 'own', ['DRAFT']),
    key: ({ id }) => id!,
    card: (sent, tab) => draftCard(tab as RecordKind, sent),
    empty: '暂无数据',
    kind: 'budget',
    // What was submitted doesn't stand here.
    newOf: false,
  }
}
