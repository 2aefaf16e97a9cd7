import { userHas } from '@/core/rules'
import { currentUser, ownPhone } from '@/core/user'
import type { OpenOptions } from '@/platform/views'
import type { Action } from '@/ui/action-buttons'
import type { Claim, Filing, FilingType, Level } from './records'
import { leftOfAll } from './subjects'

// What the user may do: on the home by his positions, with a record by how he came to it and by its state.

export interface Tile {
  title: '活动备案' | '报销' | '草稿'
  icon: string
  /** What waits behind it, by its name in the answer that counts. */
  counts?: 'activityNumber' | 'reimbursementNumber'
  opens: OpenOptions
}

type TileId = keyof typeof tiles

const tiles = {
  passedFilings: {
    title: '活动备案',
    icon: 'description-o',
    opens: { view: 'page/Audit/lookAuditList', extrasobj: { title: '查看已通过的活动' } },
  },
  passedClaims: {
    title: '报销',
    icon: 'balance-list-o',
    opens: { view: 'page/Audit/lookAuditList', extrasobj: { title: '查看已通过的报销' } },
  },
  filingsToAudit: {
    title: '活动备案',
    icon: 'passed',
    counts: 'activityNumber',
    opens: { view: 'page/Audit/myAuditList', extrasobj: { title: '我审批的活动备案' } },
  },
  claimsToAudit: {
    title: '报销',
    icon: 'certificate',
    counts: 'reimbursementNumber',
    opens: { view: 'page/Audit/myAuditList', extrasobj: { title: '我审批的报销' } },
  },
  ownFilings: {
    title: '活动备案',
    icon: 'orders-o',
    opens: { view: 'page/Audit/activityList', extrasobj: { title: '我发起的活动备案' } },
  },
  ownClaims: {
    title: '报销',
    icon: 'bill-o',
    opens: { view: 'page/Audit/reimbursementList', extrasobj: { title: '我发起的报销' } },
  },
  newFiling: {
    title: '活动备案',
    icon: 'add-o',
    opens: { view: 'page/Audit/createActivity' },
  },
  newClaim: {
    title: '报销',
    icon: 'gold-coin-o',
    opens: { view: 'page/Audit/createReimbursement' },
  },
  drafts: {
    title: '草稿',
    icon: 'edit',
    opens: { view: 'page/Audit/draftList' },
  },
} satisfies Record<string, Tile>

type SectionId = 'passed' | 'audits' | 'own' | 'create'

const titles: Record<SectionId, string> = {
  passed: '查看',
  audits: '我审批的',
  own: '我发起的',
  create: '创建',
}

const audits: TileId[] = ['filingsToAudit', 'claimsToAudit']
const own: TileId[] = ['ownFilings', 'ownClaims']
const create: TileId[] = ['newFiling', 'newClaim', 'drafts']

interface Offer extends Partial<Record<SectionId, TileId[]>> {
  /** A position adds nothing once an earlier one has filled this section. */
  first: 'audits' | 'own'
}

const offers: Partial<Record<string, Offer>> = {
  运营经理: { first: 'own', own, create },
  区域主管: { first: 'own', own, create },
  区域经理: { first: 'audits', audits, own, create },
  分公司总经理: { first: 'audits', audits },
  财务经理: { first: 'audits', audits, own: ['ownFilings'], create: ['newFiling', 'drafts'] },
  财务总监: { first: 'audits', audits },
}

const ownPositions = () => currentUser()?.empStructureList ?? []

/** The home's sections; their order and that of the positions count. */
export function sectionsOf(positions = ownPositions()) {
  const sections: Record<SectionId, Set<TileId>> = {
    passed: new Set(positions.length ? ['passedFilings', 'passedClaims'] : []),
    audits: new Set(),
    own: new Set(),
    create: new Set(),
  }
  const ids = Object.keys(sections) as SectionId[]
  for (const { position } of positions) {
    const offer = offers[position]
    if (!offer || sections[offer.first].size) continue
    for (const id of ids) offer[id]?.forEach(tile => sections[id].add(tile))
  }
  // The drafts are of the kinds that he may create.
  const kinds = [...sections.create].map(id => ({ title: tiles[id].title }))
  const tileOf = (id: TileId): Tile =>
    id === 'drafts'
      ? { ...tiles.drafts, opens: { view: 'page/Audit/draftList', extrasobj: { createList: kinds } } }
      : tiles[id]
  return ids
    .map(id => ({ id, title: titles[id], tiles: [...sections[id]].map(tileOf) }))
    .filter(section => section.tiles.length)
}

/** The kinds of filings that somebody may choose from; most have no choice. */
export function filingTypesOf(positions = ownPositions()): FilingType[] {
  const holds = (name: string) => positions.some(({ position }) => position === name)
  if (!holds('财务经理')) return ['市场活动']
  return holds('运营经理') ? ['市场活动', '特殊申请'] : ['特殊申请']
}

/** How the user came to a record: with nothing set it is his own. */
export interface Opener {
  /** As an approver; push messages send a text. */
  isAudit?: boolean | string
  /** From the passed records. */
  isLook?: boolean
  /** The tab of the approver's list. */
  auditStatus?: '待审批' | '已审批'
}

export interface RecordRights {
  /** He passes it, or rejects it. */
  audits: boolean
  /** He can remind those for whom it waits. */
  reminds: boolean
  actions: Action<'cancel' | 'close'>[]
  /** He sees the claims that belong to it. */
  relatedClaims: boolean
}

const cancelFiling = { text: '活动作废后，将中止审批流程，是否作废活动？', title: '提示' }

/** The user's level has decided, and the record waits for another one. Levels are known by their phones. */
function hasDecided(levels: Level[] = [], phone = ownPhone()) {
  const own = levels.filter(({ auditorPhone }) => phone && auditorPhone?.split(',').includes(phone))
  return own.some(({ auditTime }) => auditTime) && !own.some(({ status }) => status === '待审核')
}

/** Ask anew after each load: others may have gone on with it. */
export function rightsOf(
  record: (Pick<Filing, 'kind' | 'status' | 'subjects'> | Pick<Claim, 'kind' | 'status'>) & {
    levels?: Level[]
  },
  { isAudit, isLook, auditStatus }: Opener,
  closesOthers = userHas('sellerType', 'OPERATION_MANAGER'),
): RecordRights {
  const { kind, status = '' } = record
  const isOpen = ['待审核', '审核中'].includes(status)
  if (isAudit)
    return {
      audits: isOpen && !isLook && auditStatus !== '已审批' && !hasDecided(record.levels),
      reminds: false,
      actions: [],
      relatedClaims: kind === 'claim',
    }

  const actions: RecordRights['actions'] = []
  if (status === '待审核' && !isLook)
    actions.push({
      id: 'cancel',
      text: '作废',
      type: 'danger',
      question: kind === 'filing' ? cancelFiling : undefined,
    })
  const hasMoneyLeft = record.kind === 'filing' && status === '通过' && leftOfAll(record.subjects) > 0
  if (hasMoneyLeft && (!isLook || closesOthers))
    actions.push({ id: 'close', text: '关闭活动', type: 'danger' })
  return {
    audits: false,
    reminds: isOpen,
    actions,
    relatedClaims: kind === 'claim' || ['通过', '完结'].includes(status),
  }
}

/** Whoever doesn't see a record as his own sees the claims beside it as passed ones: he can't cancel them. */
export const openerOfRelated = ({ isAudit, isLook }: Opener): Opener =>
  isAudit || isLook ? { isAudit: true, isLook: true } : {}
