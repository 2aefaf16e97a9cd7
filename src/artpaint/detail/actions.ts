import type { ArtLine } from '@/core/trade/art-lines'
import { isShown } from '@/core/app/hidden'
import {
  canLeaveArtPaymentsToFinance,
  mayDispatchersChangeEffects,
  isChengduWestvale,
  isOperationsStaff,
  mayPayAsDispatcher,
} from '@/core/rules'
import { settings } from '@/core/app/settings'
import { userId } from '@/core/user'
import type { Action } from '@/ui/action-buttons'
import {
  hasRepairDispatch,
  hasInspectionReport,
  orderProductLines,
  linesToActOn,
  isUserAssigned,
} from '../dispatch'
import { isIntentOrder, userRoleIn, type ArtPaintOrder, type OrderRole } from '../order'
import { artPaintRole } from '../roles'
import type { WorkMode } from '../work-form'
import type { ArtOrderExtras } from './draft'

// What a user may do with an order depends on its status, on the user's role and on who sends the workers:
// the dispatch centre, or the customer manager alone.

const actionLooks = {
  cancelOrder: { text: '取消订单', type: 'default' },
  changeEffects: { text: '更新效果', type: 'success' },
  save: { text: '提交修改', type: 'warning' },
  changeDispatcher: { text: '效果单改派', type: 'danger' },
  changeEdition: { text: '客户经理跟单', type: 'primary' },
  dispatch: { text: '派工', type: 'info' },
  reportInspection: { text: '提交基检', type: 'danger' },
  goOnWithout: { text: '确定施工', type: 'danger' },
  payFirst: { text: '付首款', type: 'danger' },
  payTail: { text: '付尾款', type: 'danger' },
  cancelPayment: { text: '取消本次支付', type: 'warning' },
  reportWork: { text: '确定完工', type: 'danger' },
  reportRepair: { text: '修补完工', type: 'danger' },
  cancelDesign: { text: '取消设计', type: 'warning' },
  sendDesign: { text: '已寄送', type: 'danger' },
} as const

export type ActionId = keyof typeof actionLooks

export interface OrderRights {
  buttons: Action<ActionId>[]
  /** The user may choose other effects. */
  effects: boolean
  /** What the user may enter for effects of a product line: everything, only the measures, or nothing. */
  entriesOf: (line: ArtLine) => 'all' | 'measures' | undefined
  surcharges: boolean
  /** Which of the customer's preferred days the user may change. */
  dates: { inspection: boolean; construction: boolean }
  /** The form for the work, and the product lines in it. Missing if the user has nothing to enter. */
  work?: { mode: WorkMode; lines: ArtLine[] }
  /** The user sees the materials that were taken for the order. */
  requisitions: boolean
}

/** What one role may do while the order has a certain status. */
interface StatusRights {
  actions: (ActionId | false)[]
  effects?: boolean
  /** The user may enter the measures of the effects and other details, such as the colour. */
  entries?: boolean
  surcharges?: boolean
  dates?: 'both' | 'construction'
  work?: WorkMode
}

const nothing: StatusRights = { actions: [] }

interface RightsFacts extends OrderRole {
  order: ArtPaintOrder
  /** The product lines on which the user can act now. */
  lines: ArtLine[]
  /** The user may work on at least one product line. This matters only for workers of the delivery centre. */
  isQualified: boolean
  /** Finance or the boss still has to pay, and the user can cancel this payment. */
  isUnpaid: boolean
}

/**
 * Returns whether all product lines were inspected and some have failed. The work can then begin without the
 * failed ones.
 */
function canDropFailedLines(order: ArtPaintOrder) {
  const lines = orderProductLines(order)
  const failed = (order.fwDispatchedWorkerInfoDOList ?? []).some(
    ({ fwDispatchType: kind, deliveryResult }) =>
      kind === 'BASIC_INSPECTION' && deliveryResult === 'UNQUALIFIED',
  )
  return failed && lines.length > 1 && lines.every(line => hasInspectionReport(order, line))
}

function rightsBeforeInspection({
  order,
  isCentre,
  isDispatcher,
  isSeller,
  isCreator,
}: RightsFacts): StatusRights {
  if (isCentre) return nothing
  if (order.sellerDispatch)
    return isSeller
      ? { actions: ['cancelOrder', 'changeEffects', 'save'], effects: true, dates: 'both' }
      : nothing
  if (isDispatcher) {
    const effects = isCreator || mayDispatchersChangeEffects(order.storeName)
    return {
      actions: [
        isCreator && 'cancelOrder',
        effects && 'changeEffects',
        isChengduWestvale(order.storeId) && 'changeDispatcher',
        'dispatch',
      ],
      effects,
      work: 'dispatchInspection',
    }
  }
  if (!isCreator) return nothing
  return isIntentOrder(order)
    ? { actions: ['cancelOrder', 'changeEffects'], dates: 'both' }
    : {
        actions: ['cancelOrder', 'changeEffects', 'save', isShown.editionChange && 'changeEdition'],
        effects: true,
        dates: 'both',
      }
}

function rightsDuringInspection(facts: RightsFacts): StatusRights {
  const { order, isCentre, isDispatcher, isSeller, isCreator, isQualified, lines } = facts
  const goOn = canDropFailedLines(order) && 'goOnWithout'
  if (isCentre) {
    if (!isQualified) return nothing
    const rights = { entries: !mayDispatchersChangeEffects(order.storeName), surcharges: true }
    return lines.length
      ? { actions: ['reportInspection'], work: 'reportInspection', ...rights }
      : { actions: ['save'], ...rights }
  }
  if (order.sellerDispatch)
    return isSeller
      ? {
          actions: ['cancelOrder', 'changeEffects', goOn, 'reportInspection'],
          effects: true,
          surcharges: true,
          dates: 'construction',
          work: 'reportInspection',
        }
      : nothing
  if (isCreator)
    return {
      actions: ['cancelOrder', 'changeEffects', 'save', goOn],
      effects: true,
      dates: isDispatcher ? undefined : 'construction',
    }
  const effects = mayDispatchersChangeEffects(order.storeName)
  return isDispatcher ? { actions: [effects && 'changeEffects', 'save'], effects, surcharges: true } : nothing
}

function rightsAtFirstPayment({
  order,
  isCentre,
  isDispatcher,
  isSeller,
  isCreator,
  isQualified,
  isUnpaid,
}: RightsFacts): StatusRights {
  const takeBack = isUnpaid && 'cancelPayment'
  if (isCentre) return isQualified ? { actions: ['save'], surcharges: true } : nothing
  if (order.sellerDispatch)
    return isSeller
      ? {
          actions: ['cancelOrder', takeBack, 'save', 'payFirst'],
          surcharges: true,
          dates: 'construction',
        }
      : nothing
  const actions: StatusRights['actions'] = ['cancelOrder', takeBack, 'payFirst']
  if (isDispatcher) return isCreator || mayPayAsDispatcher() ? { actions } : nothing
  return isCreator ? { actions, dates: 'construction' } : nothing
}

function rightsBeforeWork({ order, isCentre, isDispatcher, isSeller, isCreator }: RightsFacts): StatusRights {
  const work = 'dispatchWork'
  if (isCentre) return nothing
  if (order.sellerDispatch)
    return isSeller
      ? { actions: ['cancelOrder', 'dispatch'], work, surcharges: true, dates: 'construction' }
      : nothing
  if (isDispatcher) return { actions: [isCreator && 'cancelOrder', 'dispatch'], work, surcharges: !isCreator }
  return isCreator ? { actions: ['cancelOrder'], dates: 'construction' } : nothing
}

function rightsDuringWork({
  order,
  isCentre,
  isSeller,
  isCreator,
  isQualified,
  lines,
}: RightsFacts): StatusRights {
  const report: StatusRights = lines.length
    ? { actions: ['reportWork'], work: 'reportWork' }
    : { actions: ['save'] }
  if (isCentre)
    return isQualified && worksOnAnyLine(order, 'construction')
      ? { ...report, entries: !mayDispatchersChangeEffects(order.storeName), surcharges: true }
      : nothing
  if (order.sellerDispatch)
    return isSeller
      ? { ...report, actions: ['cancelOrder', ...report.actions], entries: true, surcharges: true }
      : nothing
  return isCreator ? { actions: ['cancelOrder'] } : nothing
}

function rightsAtLastPayment(facts: RightsFacts): StatusRights {
  const { order, isCentre, isDispatcher, isSeller, isCreator, isQualified, isUnpaid } = facts
  const pay = [isUnpaid && 'cancelPayment', 'payTail'] as const
  if (isCentre) {
    if (worksOnAnyLine(order, 'repair')) return rightsForRepair(facts)
    return isQualified && worksOnAnyLine(order, 'construction')
      ? { actions: ['save'], surcharges: true }
      : nothing
  }
  if (order.sellerDispatch) return isSeller ? { actions: ['save', ...pay], surcharges: true } : nothing
  if (isDispatcher) {
    const pays = isCreator || mayPayAsDispatcher()
    return { actions: ['dispatch', ...(pays ? pay : [])], work: 'dispatchRepair' }
  }
  return isCreator ? { actions: [...pay] } : nothing
}

/** Returns what the user may do when the walls are finished: they can still be repaired. */
function rightsForRepair({ order, isCentre, isDispatcher, lines }: RightsFacts): StatusRights {
  if (isCentre) return lines.length ? { actions: ['reportRepair'], work: 'reportRepair' } : nothing
  return isDispatcher && !order.sellerDispatch ? { actions: ['dispatch'], work: 'dispatchRepair' } : nothing
}

const worksOnAnyLine = (order: ArtPaintOrder, stage: 'construction' | 'repair') =>
  orderProductLines(order).some(line => isUserAssigned(order, line, stage))

const rightsByStatus: Record<ArtPaintOrder['status'], (facts: RightsFacts) => StatusRights> = {
  TO_BE_CONFIRMED: rightsBeforeInspection,
  DISTRIBUTION: rightsBeforeInspection,
  PENDING_INSPECTION: rightsDuringInspection,
  PENDING_INSPECTION_COMPLETED: rightsAtFirstPayment,
  NOT_CONSTRUCTION: rightsBeforeWork,
  UNDER_CONSTRUCTION: rightsDuringWork,
  COMPLETED: rightsAtLastPayment,
  FINISHED: rightsForRepair,
  CANCELED: () => nothing,
}

/**
 * Returns whether the user may do the next steps of an order and change its effects. The order's status can limit these
 * rights further.
 */
function rightsInAnyStatus(order: ArtPaintOrder, opener: ArtOrderExtras, role: OrderRole, isDesign: boolean) {
  const { isCentre, isDispatcher, isSeller, isCreator } = role
  const isPayer = Boolean(opener.configArtInfo?.unpaidinfo) && isCreator
  const isReader = (artPaintRole() === 'looks' || isDesign) && !isPayer
  const isReadOnlyForCentre = isCentre && (order.sellerDispatch || opener.parentTitle === '效果订单')
  const hasPart = order.sellerDispatch ? isSeller && isCreator : isCentre || isDispatcher || isCreator
  return {
    /** The user may do the next steps of the order. */
    operates: hasPart && !isReader && !isReadOnlyForCentre,
    /** The user may change the effects. */
    changes: !isReader && !(isCentre && order.sellerDispatch),
  }
}

/**
 * Returns what the user may do with an order. `from` is the view that opened the order. If it is the list of designs,
 * the user can only read the order, and mark its designs as sent or cancelled.
 */
export function orderRights(order: ArtPaintOrder, opener: ArtOrderExtras, from = ''): OrderRights {
  const role = userRoleIn(order, opener)
  const { isCentre, isDispatcher, isCreator } = role
  const isQualifiedFor = (line: ArtLine) =>
    mayDispatchersChangeEffects(order.storeName) || Boolean(order[`whetherConstructOf${line}`])
  const facts: RightsFacts = {
    ...role,
    order,
    lines: linesToActOn(order, role),
    isQualified: orderProductLines(order).some(isQualifiedFor),
    isUnpaid: canLeaveArtPaymentsToFinance() && order.unpaidInfo?.status === 'UNPAID',
  }
  const offer = rightsByStatus[order.status]?.(facts) ?? nothing

  const isDesign = from === 'artPaintOrderList'
  const { operates, changes } = rightsInAnyStatus(order, opener, role, isDesign)
  const effects = Boolean(offer.effects) && changes
  const entries = Boolean(offer.entries) && changes
  const isWorking = order.status === 'UNDER_CONSTRUCTION'
  const steps = operates ? offer.actions.filter(action => action !== false) : []
  const isOpenDesign = isDesign && opener.infoDic?.handleStatus === 'NOT_HANDLE'
  const actions: ActionId[] = isOpenDesign ? ['cancelDesign', 'sendDesign'] : steps

  return {
    buttons: isOperationsStaff() ? [] : actions.map(id => actionButton(id, order, offer.work)),
    effects,
    entriesOf(line) {
      if (!effects && !entries) return undefined
      if (isWorking && !isCentre) return order.sellerDispatch && entries ? 'measures' : undefined
      return !isCentre || isQualifiedFor(line) ? 'all' : undefined
    },
    surcharges: Boolean(offer.surcharges) && operates,
    dates: {
      inspection: operates && offer.dates === 'both',
      construction: operates && Boolean(offer.dates),
    },
    work: operates && offer.work && facts.lines.length ? { mode: offer.work, lines: facts.lines } : undefined,
    requisitions:
      isCentre ||
      isCreator ||
      (isDispatcher && !order.sellerDispatch) ||
      userId() === settings.requisitionViewerUserId,
  }
}

function actionButton(id: ActionId, order: ArtPaintOrder, mode?: WorkMode): Action<ActionId> {
  const look = actionLooks[id]
  if (id === 'goOnWithout' && order.sellerDispatch) return { id, ...look, type: 'info' }
  if (id !== 'dispatch') return { id, ...look }
  const again = hasRepairDispatch(order) ? '修改' : ''
  const what = mode === 'dispatchInspection' ? '基检' : mode === 'dispatchWork' ? '施工' : `${again}修补`
  return { id, ...look, text: what + look.text }
}
