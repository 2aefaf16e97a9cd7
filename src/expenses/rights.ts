import { userHas } from '@/core/rules'
import { currentUser, ownPhone } from '@/core/user'
import type { OpenOptions } from '@/platform/views'
import type { Action } from '@/ui/action-buttons'
import type { Claim, Filing, FilingType, ApprovalLevel } from './records'
import { totalRemainingMoney } from './subjects'

// What the user may do. On the expenses home, this depends on the user's positions; with a record, on its state and on
// where the user opened it.

export interface ExpenseTile {
  title: '活动备案' | '报销' | '草稿'
  icon: string
  /** The field of `WaitingCounts` that the tile shows as its number. */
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
} satisfies Record<string, ExpenseTile>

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

interface PositionTiles extends Partial<Record<SectionId, TileId[]>> {
  /**
   * If an earlier position of the user has already filled this section of the home, the position adds no tiles at all.
   */
  first: 'audits' | 'own'
}

const tilesByPosition: Partial<Record<string, PositionTiles>> = {
  运营经理: { first: 'own', own, create },
  区域主管: { first: 'own', own, create },
  区域经理: { first: 'audits', audits, own, create },
  分公司总经理: { first: 'audits', audits },
  财务经理: { first: 'audits', audits, own: ['ownFilings'], create: ['newFiling', 'drafts'] },
  财务总监: { first: 'audits', audits },
}

const ownPositions = () => currentUser()?.empStructureList ?? []

/**
 * Returns the sections of the expenses home with their tiles. The order of the user's positions matters: an earlier one
 * can exclude the tiles of a later one.
 */
export function expenseHomeSections(positions = ownPositions()) {
  const sections: Record<SectionId, Set<TileId>> = {
    passed: new Set(positions.length ? ['passedFilings', 'passedClaims'] : []),
    audits: new Set(),
    own: new Set(),
    create: new Set(),
  }
  const ids = Object.keys(sections) as SectionId[]
  for (const { position } of positions) {
    const offer = tilesByPosition[position]
    if (!offer || sections[offer.first].size) continue
    for (const id of ids) offer[id]?.forEach(tile => sections[id].add(tile))
  }
  // The list of drafts shows only the kinds that the user may create.
  const kinds = [...sections.create].map(id => ({ title: tiles[id].title }))
  const tileOf = (id: TileId): ExpenseTile =>
    id === 'drafts'
      ? { ...tiles.drafts, opens: { view: 'page/Audit/draftList', extrasobj: { createList: kinds } } }
      : tiles[id]
  return ids
    .map(id => ({ id, title: titles[id], tiles: [...sections[id]].map(tileOf) }))
    .filter(section => section.tiles.length)
}

/** Most users may create only one type. */
export function allowedFilingTypes(positions = ownPositions()): FilingType[] {
  const holds = (name: string) => positions.some(({ position }) => position === name)
  if (!holds('财务经理')) return ['市场活动']
  return holds('运营经理') ? ['市场活动', '特殊申请'] : ['特殊申请']
}

/** Where the user opened a record. Without any field, the record is the user's own. */
export interface RecordOrigin {
  /** The user opened the record as an approver. Push messages send this as a text. */
  isAudit?: boolean | string
  /** The user opened the record from the list of approved records. */
  isLook?: boolean
  /** The tab of the approver's list from which the record was opened. */
  auditStatus?: '待审批' | '已审批'
}

export interface RecordRights {
  mayDecide: boolean
  mayRemind: boolean
  actions: Action<'cancel' | 'close'>[]
  seesRelatedClaims: boolean
}

const cancelFiling = { text: '活动作废后，将中止审批流程，是否作废活动？', title: '提示' }

/**
 * Returns whether the user's approval level has decided, and the record waits for another level. The user is recognized
 * by the phone number.
 */
function hasOwnLevelDecided(levels: ApprovalLevel[] = [], phone = ownPhone()) {
  const own = levels.filter(({ auditorPhone }) => phone && auditorPhone?.split(',').includes(phone))
  return own.some(({ auditTime }) => auditTime) && !own.some(({ status }) => status === '待审核')
}

/** Call this after each load: others may have changed the record's state. */
export function expenseRights(
  record: (Pick<Filing, 'kind' | 'status' | 'subjects'> | Pick<Claim, 'kind' | 'status'>) & {
    levels?: ApprovalLevel[]
  },
  { isAudit, isLook, auditStatus }: RecordOrigin,
  closesOthers = userHas('sellerType', 'OPERATION_MANAGER'),
): RecordRights {
  const { kind, status = '' } = record
  const isOpen = ['待审核', '审核中'].includes(status)
  if (isAudit)
    return {
      mayDecide: isOpen && !isLook && auditStatus !== '已审批' && !hasOwnLevelDecided(record.levels),
      mayRemind: false,
      actions: [],
      seesRelatedClaims: kind === 'claim',
    }

  const actions: RecordRights['actions'] = []
  if (status === '待审核' && !isLook)
    actions.push({
      id: 'cancel',
      text: '作废',
      type: 'danger',
      question: kind === 'filing' ? cancelFiling : undefined,
    })
  const hasMoneyLeft =
    record.kind === 'filing' && status === '通过' && totalRemainingMoney(record.subjects) > 0
  if (hasMoneyLeft && (!isLook || closesOthers))
    actions.push({ id: 'close', text: '关闭活动', type: 'danger' })
  return {
    mayDecide: false,
    mayRemind: isOpen,
    actions,
    seesRelatedClaims: kind === 'claim' || ['通过', '完结'].includes(status),
  }
}

/**
 * Returns the extras that tell a related claim how it was opened. If the user opened the first record as an approver,
 * or from the list of approved records, the claim can only be read.
 */
export const relatedClaimExtras = ({ isAudit, isLook }: RecordOrigin): RecordOrigin =>
  isAudit || isLook ? { isAudit: true, isLook: true } : {}
