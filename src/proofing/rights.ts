import { roleIn, type ArtOrderStatus } from '@/artpaint/order'
import { knownArtRights } from '@/core/server/feeds'
import { isOfOperations, userHas } from '@/core/rules'
import { settings } from '@/core/app/settings'
import { userId } from '@/core/user'
import type { Action } from '@/ui/action-buttons'
import type { State } from '@/ui/status-text'
import type { RequestFacts } from './request'

// What the user may do with a request for sample boards, by its state and by his part in it.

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
  /** Passes requests, or rejects them. */
  isAuditor: boolean
  /** The one user who does so without being of the operations department; he also pays from deposits. */
  isChiefAuditor: boolean
  /** Sends the requests to those who make the boards. */
  isDispatcher: boolean
  /** Leads a franchise store, and pays for its sellers. */
  isStorePayer: boolean
}

export interface RequestRights {
  buttons: Action<RequestAction>[]
  /** Whether it is urgent, and whether the boards cost anything, can be changed. */
  audits: boolean
  /** What the boards cost is shown. */
  fees: boolean
  /** The ways to pay that are open to him: all, or none from a deposit of the store or the seller. */
  ways?: 'all' | 'withoutDeposits'
  /** What the field for his remark is called. */
  remark?: '审核备注' | '确认打样备注'
  /** Who makes each board, and when they shall be ready. */
  makers?: 'enter' | 'read'
  /** How the boards are collected. */
  collection?: 'enter' | 'enterCourier' | 'read'
}

export function roleInRequest({ creatorId }: Pick<RequestFacts, 'creatorId'>): RequestRole {
  const { isCreator, isDispatcher } = roleIn({ creatorId }, { configArtInfo: knownArtRights() })
  const isChiefAuditor = userId() === settings.proofingAuditorUserId
  return {
    isCreator,
    isDispatcher,
    isChiefAuditor,
    isAuditor: isChiefAuditor || isOfOperations(),
    isStorePayer: userHas('storeType', 'JM') && userHas('sellerType', 'SUPERVISOR', 'MANAGER'),
  }
}

/** Until its walls are begun, the effects of an order can be changed. */
const openOrders: ArtOrderStatus[] = [
  'TO_BE_CONFIRMED',
  'DISTRIBUTION',
  'PENDING_INSPECTION',
  'PENDING_INSPECTION_COMPLETED',
]
export const takesBoards = (status: ArtOrderStatus) => openOrders.includes(status)

/** What a state offers somebody. */
interface Offer extends Partial<Omit<RequestRights, 'buttons'>> {
  actions?: (RequestAction | false)[]
}

/** `orderStatus`: that of the order which the request belongs to, once it is known. */
export function rightsOf(
  request: Pick<RequestFacts, 'status' | 'fwOrderNo' | 'deliveryType'>,
  role: RequestRole,
  orderStatus?: ArtOrderStatus,
): RequestRights {
  const { actions = [], ...parts } = offerOf(request, role, orderStatus)
  const buttons = actions.flatMap(id => (id ? { id, ...actionLooks[id] } : []))
  return { audits: false, fees: true, ...parts, buttons }
}

/** How far a request is. It waits for whoever can take it further. */
export function stateOf(request: RequestFacts): State {
  if (['CLOSED', 'CANCELED', 'AUDIT_NO_PASSED'].includes(request.status)) return 'over'
  const { buttons } = rightsOf(request, roleInRequest(request))
  return buttons.some(({ type }) => type === 'primary') ? 'act' : 'busy'
}

function offerOf(
  { status, fwOrderNo, deliveryType }: Parameters<typeof rightsOf>[0],
  { isCreator, isAuditor, isChiefAuditor, isDispatcher, isStorePayer }: RequestRole,
  orderStatus?: ArtOrderStatus,
): Offer {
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
      const isOpen = !orderStatus || takesBoards(orderStatus)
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
