import { userRoleIn, type ArtOrderStatus } from '@/artpaint/order'
import { knownArtRights } from '@/core/server/feeds'
import { isOperationsStaff, userHas } from '@/core/rules'
import { settings } from '@/core/app/settings'
import { userId } from '@/core/user'
import type { Action } from '@/ui/action-buttons'
import type { RecordState } from '@/ui/status-text'
import type { RequestFacts } from './request'

// What the user may do with a request for sample boards. This depends on the status of the request and the role of the
// user.

const actionLooks = {
  cancel: { text: '取消打样', type: 'default' },
  reject: { text: '驳回', type: 'default' },
  pass: { text: '通过', type: 'primary' },
  pay: { text: '付款', type: 'primary' },
  confirm: { text: '确认打样', type: 'primary' },
  complete: { text: '打样完成', type: 'primary' },
  saveCollection: { text: '提交取样信息', type: 'primary' },
  confirmCollection: { text: '确认领取', type: 'primary' },
  again: { text: '再来一单', type: 'primary' },
  makeOrder: { text: '生成效果单', type: 'primary' },
  updateOrder: { text: '更新效果单', type: 'primary' },
} as const

export type RequestAction = keyof typeof actionLooks

export interface RequestRole {
  isCreator: boolean
  isAuditor: boolean
  /**
   * True for the auditor whose id is in the app's settings (`proofingAuditorUserId`). All other auditors belong to the
   * operations department. For other people's requests, they can't pay from deposits.
   */
  isChiefAuditor: boolean
  /** Assigns the boards to the workers who make them. */
  isDispatcher: boolean
  /** Leads a franchise store, and may pay for the requests of its sellers. */
  isStorePayer: boolean
}

export interface RequestRights {
  buttons: Action<RequestAction>[]
  /** True if the user may change whether the request is urgent and whether the boards cost anything. */
  audits: boolean
  /** True if the user may see the fees. */
  fees: boolean
  /** The ways to pay that the user may choose. `withoutDeposits` excludes the deposits of the store and the seller. */
  ways?: 'all' | 'withoutDeposits'
  /** The label of the field for a remark. Missing if the user can't write one. */
  remark?: '审核备注' | '确认打样备注'
  /** Whether the user enters who makes each board and when the boards should be ready, or only reads who makes them. */
  makers?: 'enter' | 'read'
  /**
   * Whether the user enters how the boards are collected, or only reads it. `enterCourier` requires the courier, too.
   */
  collection?: 'enter' | 'enterCourier' | 'read'
}

export function roleInRequest({ creatorId }: Pick<RequestFacts, 'creatorId'>): RequestRole {
  const { isCreator, isDispatcher } = userRoleIn({ creatorId }, { configArtInfo: knownArtRights() })
  const isChiefAuditor = userId() === settings.proofingAuditorUserId
  return {
    isCreator,
    isDispatcher,
    isChiefAuditor,
    isAuditor: isChiefAuditor || isOperationsStaff(),
    isStorePayer: userHas('storeType', 'JM') && userHas('sellerType', 'SUPERVISOR', 'MANAGER'),
  }
}

/** The statuses in which the effects of an order can be changed: the work on the walls hasn't begun. */
const changeableStatuses: ArtOrderStatus[] = [
  'TO_BE_CONFIRMED',
  'DISTRIBUTION',
  'PENDING_INSPECTION',
  'PENDING_INSPECTION_COMPLETED',
]
export const canChangeEffects = (status: ArtOrderStatus) => changeableStatuses.includes(status)

/** What the user may do in one status of the request. `actions` are the buttons. */
interface StatusRights extends Partial<Omit<RequestRights, 'buttons'>> {
  actions?: (RequestAction | false)[]
}

/** `orderStatus` is the status of the linked order, once this order is loaded. */
export function sampleRequestRights(
  request: Pick<RequestFacts, 'status' | 'fwOrderNo' | 'deliveryType'>,
  role: RequestRole,
  orderStatus?: ArtOrderStatus,
): RequestRights {
  const { actions = [], ...parts } = rightsInStatus(request, role, orderStatus)
  const buttons = actions.flatMap(id => (id ? { id, ...actionLooks[id] } : []))
  return { audits: false, fees: true, ...parts, buttons }
}

/** Returns whether the request is over, waits for this user (`act`), or waits for somebody else (`busy`). */
export function sampleRequestProgress(request: RequestFacts): RecordState {
  if (['CLOSED', 'CANCELED', 'AUDIT_NO_PASSED'].includes(request.status)) return 'over'
  const { buttons } = sampleRequestRights(request, roleInRequest(request))
  return buttons.some(({ type }) => type === 'primary') ? 'act' : 'busy'
}

function rightsInStatus(
  { status, fwOrderNo, deliveryType }: Parameters<typeof sampleRequestRights>[0],
  { isCreator, isAuditor, isChiefAuditor, isDispatcher, isStorePayer }: RequestRole,
  orderStatus?: ArtOrderStatus,
): StatusRights {
  const collected = deliveryType ? 'read' : undefined

  switch (status) {
    case 'AUDIT_WAIT':
      if (isAuditor)
        return { actions: [isCreator && 'cancel', 'reject', 'pass'], audits: true, remark: '审核备注' }
      return isCreator ? { actions: ['cancel'] } : { fees: !isDispatcher }
    case 'UNPAID':
      if (isCreator) return { actions: ['cancel', 'pay'], ways: 'all' }
      if (isAuditor) return { actions: ['pay'], ways: isChiefAuditor ? 'all' : 'withoutDeposits' }
      if (isDispatcher) return { fees: false }
      return isStorePayer ? { actions: ['pay'], ways: 'all' } : {}
    case 'TO_BE_CONFIRMED':
      if (isDispatcher) return { actions: ['cancel', 'confirm'], makers: 'enter', remark: '确认打样备注' }
      return isCreator ? { actions: ['cancel'] } : {}
    case 'PROOFING':
      return isDispatcher ? { actions: ['cancel', 'complete'], makers: 'read' } : {}
    case 'FINISHED':
      if (isDispatcher) return { actions: ['confirmCollection'], collection: 'enterCourier' }
      if (isCreator) return { actions: ['saveCollection'], collection: (isAuditor && collected) || 'enter' }
      return isAuditor ? { collection: collected } : {}
    case 'CLOSED': {
      const isOpen = !orderStatus || canChangeEffects(orderStatus)
      if (!isCreator) return { collection: collected }
      return {
        actions: fwOrderNo ? [isOpen && 'updateOrder'] : ['again', 'makeOrder'],
        collection: collected,
      }
    }
    case 'CANCELED':
    case 'AUDIT_NO_PASSED':
      return isCreator ? { actions: ['again'] } : {}
    default:
      return {}
  }
}
