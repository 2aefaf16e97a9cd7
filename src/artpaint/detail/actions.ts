import type { ArtLine } from '@/core/trade/art-lines'
import { isShown } from '@/core/app/hidden'
import {
  canLeaveToFinance,
  dispatchersChangeEffects,
  isChengduWestvale,
  isOfOperations,
  isPayingDispatcher,
} from '@/core/rules'
import { settings } from '@/core/app/settings'
import { userId } from '@/core/user'
import type { Action } from '@/ui/action-buttons'
import { hasRepairDispatch, isInspected, linesOf, linesToActOn, worksOn } from '../dispatch'
import { isIntent, roleIn, type ArtPaintOrder, type OrderRole } from '../order'
import { partInArtPaint } from '../roles'
import type { WorkMode } from '../work-form'
import type { DetailExtras } from './draft'

// What the user may do with an order: by its state, by who dispatches it, and by his part in it. Either the dispatch
// centre sends the workers of the delivery centre, or the customer manager does all by himself.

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

export interface Rights {
  buttons: Action<ActionId>[]
  /** Other effects can be chosen. */
  effects: boolean
  /** What is open of a line that is there: all entries, only its measures, or nothing. */
  entriesOf: (line: ArtLine) => 'all' | 'measures' | undefined
  surcharges: boolean
  /** The days that the customer would like. */
  dates: { inspection: boolean; construction: boolean }
  /** The form for the lines on which the user acts. */
  work?: { mode: WorkMode; lines: ArtLine[] }
  /** The materials that were taken for the order can be seen. */
  requisitions: boolean
}

/** What a state offers somebody. */
interface Offer {
  actions: (ActionId | false)[]
  effects?: boolean
  /** The measures of the lines, and what else is entered there. */
  entries?: boolean
  surcharges?: boolean
  dates?: 'both' | 'construction'
  work?: WorkMode
}

const nothing: Offer = { actions: [] }

interface Facts extends OrderRole {
  order: ArtPaintOrder
  /** The lines on which the user acts now. */
  lines: ArtLine[]
  /** The delivery centre's worker may work on some line. */
  isQualified: boolean
  /** A payment was left to others, and can be taken back. */
  isUnpaid: boolean
}

/** Whether all lines of an order were inspected, and some of them failed. */
function canGoOnWithout(order: ArtPaintOrder) {
  const lines = linesOf(order)
  const failed = (order.fwDispatchedWorkerInfoDOList ?? []).some(
    ({ fwDispatchType: kind, deliveryResult }) =>
      kind === 'BASIC_INSPECTION' && deliveryResult === 'UNQUALIFIED',
  )
  return failed && lines.length > 1 && lines.every(line => isInspected(order, line))
}

function beforeInspection({ order, isCentre, isDispatcher, isSeller, isCreator }: Facts): Offer {
  if (isCentre) return nothing
  if (order.sellerDispatch)
    return isSeller
      ? { actions: ['cancelOrder', 'changeEffects', 'save'], effects: true, dates: 'both' }
      : nothing
  if (isDispatcher) {
    const effects = isCreator || dispatchersChangeEffects(order.storeName)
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
  return isIntent(order)
    ? { actions: ['cancelOrder', 'changeEffects'], dates: 'both' }
    : {
        actions: ['cancelOrder', 'changeEffects', 'save', isShown.editionChange && 'changeEdition'],
        effects: true,
        dates: 'both',
      }
}

function inspection(facts: Facts): Offer {
  const { order, isCentre, isDispatcher, isSeller, isCreator, isQualified, lines } = facts
  const goOn = canGoOnWithout(order) && 'goOnWithout'
  if (isCentre) {
    if (!isQualified) return nothing
    const rights = { entries: !dispatchersChangeEffects(order.storeName), surcharges: true }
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
  const effects = dispatchersChangeEffects(order.storeName)
  return isDispatcher ? { actions: [effects && 'changeEffects', 'save'], effects, surcharges: true } : nothing
}

function firstPayment({
  order,
  isCentre,
  isDispatcher,
  isSeller,
  isCreator,
  isQualified,
  isUnpaid,
}: Facts): Offer {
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
  const actions: Offer['actions'] = ['cancelOrder', takeBack, 'payFirst']
  if (isDispatcher) return isCreator || isPayingDispatcher() ? { actions } : nothing
  return isCreator ? { actions, dates: 'construction' } : nothing
}

function beforeWork({ order, isCentre, isDispatcher, isSeller, isCreator }: Facts): Offer {
  const work = 'dispatchWork'
  if (isCentre) return nothing
  if (order.sellerDispatch)
    return isSeller
      ? { actions: ['cancelOrder', 'dispatch'], work, surcharges: true, dates: 'construction' }
      : nothing
  if (isDispatcher) return { actions: [isCreator && 'cancelOrder', 'dispatch'], work, surcharges: !isCreator }
  return isCreator ? { actions: ['cancelOrder'], dates: 'construction' } : nothing
}

function work({ order, isCentre, isSeller, isCreator, isQualified, lines }: Facts): Offer {
  const report: Offer = lines.length ? { actions: ['reportWork'], work: 'reportWork' } : { actions: ['save'] }
  if (isCentre)
    return isQualified && worksOnAny(order, 'construction')
      ? { ...report, entries: !dispatchersChangeEffects(order.storeName), surcharges: true }
      : nothing
  if (order.sellerDispatch)
    return isSeller
      ? { ...report, actions: ['cancelOrder', ...report.actions], entries: true, surcharges: true }
      : nothing
  return isCreator ? { actions: ['cancelOrder'] } : nothing
}

function tailPayment(facts: Facts): Offer {
  const { order, isCentre, isDispatcher, isSeller, isCreator, isQualified, isUnpaid } = facts
  const pay = [isUnpaid && 'cancelPayment', 'payTail'] as const
  if (isCentre) {
    if (worksOnAny(order, 'repair')) return repair(facts)
    return isQualified && worksOnAny(order, 'construction')
      ? { actions: ['save'], surcharges: true }
      : nothing
  }
  if (order.sellerDispatch) return isSeller ? { actions: ['save', ...pay], surcharges: true } : nothing
  if (isDispatcher) {
    const pays = isCreator || isPayingDispatcher()
    return { actions: ['dispatch', ...(pays ? pay : [])], work: 'dispatchRepair' }
  }
  return isCreator ? { actions: [...pay] } : nothing
}

/** The order is closed; its walls can still be repaired. */
function repair({ order, isCentre, isDispatcher, lines }: Facts): Offer {
  if (isCentre) return lines.length ? { actions: ['reportRepair'], work: 'reportRepair' } : nothing
  return isDispatcher && !order.sellerDispatch ? { actions: ['dispatch'], work: 'dispatchRepair' } : nothing
}

const worksOnAny = (order: ArtPaintOrder, stage: 'construction' | 'repair') =>
  linesOf(order).some(line => worksOn(order, line, stage))

const offers: Record<ArtPaintOrder['status'], (facts: Facts) => Offer> = {
  TO_BE_CONFIRMED: beforeInspection,
  DISTRIBUTION: beforeInspection,
  PENDING_INSPECTION: inspection,
  PENDING_INSPECTION_COMPLETED: firstPayment,
  NOT_CONSTRUCTION: beforeWork,
  UNDER_CONSTRUCTION: work,
  COMPLETED: tailPayment,
  FINISHED: repair,
  CANCELED: () => nothing,
}

/** Who only looks at an order, whatever its state offers his role. */
function partIn(order: ArtPaintOrder, opener: DetailExtras, role: OrderRole, isDesign: boolean) {
  const { isCentre, isDispatcher, isSeller, isCreator } = role
  const isPayer = Boolean(opener.configArtInfo?.unpaidinfo) && isCreator
  const isReader = (partInArtPaint() === 'looks' || isDesign) && !isPayer
  const isCentresLook = isCentre && (order.sellerDispatch || opener.parentTitle === '效果订单')
  const hasPart = order.sellerDispatch ? isSeller && isCreator : isCentre || isDispatcher || isCreator
  return {
    /** He takes the steps that lead on. */
    operates: hasPart && !isReader && !isCentresLook,
    /** He changes the effects. */
    changes: !isReader && !(isCentre && order.sellerDispatch),
  }
}

/** `from` is the view that opened the order: the list of designs shows it for reading, and has buttons of its own. */
export function rightsIn(order: ArtPaintOrder, opener: DetailExtras, from = ''): Rights {
  const role = roleIn(order, opener)
  const { isCentre, isDispatcher, isCreator } = role
  const isQualifiedFor = (line: ArtLine) =>
    dispatchersChangeEffects(order.storeName) || Boolean(order[`whetherConstructOf${line}`])
  const facts: Facts = {
    ...role,
    order,
    lines: linesToActOn(order, role),
    isQualified: linesOf(order).some(isQualifiedFor),
    isUnpaid: canLeaveToFinance() && order.unpaidInfo?.status === 'UNPAID',
  }
  const offer = offers[order.status]?.(facts) ?? nothing

  const isDesign = from === 'artPaintOrderList'
  const { operates, changes } = partIn(order, opener, role, isDesign)
  const effects = Boolean(offer.effects) && changes
  const entries = Boolean(offer.entries) && changes
  const isWorking = order.status === 'UNDER_CONSTRUCTION'
  const steps = operates ? offer.actions.filter(action => action !== false) : []
  const isOpenDesign = isDesign && opener.infoDic?.handleStatus === 'NOT_HANDLE'
  const actions: ActionId[] = isOpenDesign ? ['cancelDesign', 'sendDesign'] : steps

  return {
    buttons: isOfOperations() ? [] : actions.map(id => actionOf(id, order, offer.work)),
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

function actionOf(id: ActionId, order: ArtPaintOrder, mode?: WorkMode): Action<ActionId> {
  const look = actionLooks[id]
  if (id === 'goOnWithout' && order.sellerDispatch) return { id, ...look, type: 'info' }
  if (id !== 'dispatch') return { id, ...look }
  const again = hasRepairDispatch(order) ? '修改' : ''
  const what = mode === 'dispatchInspection' ? '基检' : mode === 'dispatchWork' ? '施工' : `${again}修补`
  return { id, ...look, text: what + look.text }
}
