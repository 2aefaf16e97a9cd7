import { reactive } from 'vue'
import type { EffectLine } from '../cart'
import { effectLinesOf, orderEffectsWithoutFees, mergeEffectChanges } from '../order-lines'
import { userRoleIn, type ArtPaintOrder, type OrderOpener, type ArtSurcharge } from '../order'
import { mergeSurchargeChanges } from '../surcharges'
import type { Trial } from '../trial'
import type { Fault, WorkEntries } from '../work-form'
import { mergeChangedItems } from '@/core/server/shared-record'
import { isDesignFee, type ArtLine } from '@/core/trade/art-lines'

// An art-paint order and what the user has changed in it. `order` is what the server has sent; changes have
// fields of their own until they are saved.

/** What the opener passes to the screen of an art-paint order. */
export interface ArtOrderExtras extends OrderOpener {
  artLacquerNo?: string
  /** The number of the deposit, in case the order itself doesn't contain it. */
  orderNo?: string
  /** The kind of customer, as the opener knows it. Shared links contain it. */
  identityType?: number | string
  /** The murals to design for the customer, if the list of designs has opened the order. */
  infoDic?: { companyFlag?: string; handleStatus?: 'NOT_HANDLE' | 'SEND_FINISH' | 'CANCEL' }
}

export interface ArtOrderDraft {
  readonly opener: ArtOrderExtras
  order: ArtPaintOrder
  /** Loads what other users have changed. Ends the action if the order has reached another status. */
  readonly mustBeUnchanged: () => Promise<unknown>
  /** The effects with the user's changes. Missing if the user has changed none. */
  effects?: EffectLine[]
  /**
   * The effects that were sent last. Missing after the server has returned the saved lines. If its answer is lost, the
   * order may already contain these effects.
   */
  sent?: EffectLine[]
  /** The price of the effects. Missing until the server has calculated it. */
  trial?: Trial
  /** The surcharges with the user's changes. Missing if the user has changed none. */
  surcharges?: ArtSurcharge[]
  /** The pictures of the contract while the seller changes them: local paths, and addresses of saved pictures. */
  contract?: string[]
  /** What the user has entered for each product line: whom to send, or what was done. */
  work: Partial<Record<ArtLine, Partial<WorkEntries>>>
  /** What the user must fill in or check. The screen scrolls to it. */
  sought?: Fault | 'surcharges' | 'total'
}

export const userRole = ({ order, opener }: ArtOrderDraft) => userRoleIn(order, opener)

/** Workers of the delivery centre may not see what the customer pays. */
export const maySeeMoney = (draft: ArtOrderDraft) => !userRole(draft).isCentre

export const newArtOrderDraft = (
  opener: ArtOrderExtras,
  order: ArtPaintOrder,
  mustBeUnchanged: ArtOrderDraft['mustBeUnchanged'],
): ArtOrderDraft => reactive({ opener, order, mustBeUnchanged, work: {} })

/**
 * Puts the newest order into the draft. The user's changes stay as long as the order has the same status.
 * In another status, only the pictures of the contract stay, and the effects if the inspection has just
 * begun.
 */
export function renewDraft(draft: ArtOrderDraft, order: ArtPaintOrder) {
  if (draft.order.status !== order.status) {
    Object.assign(draft, { surcharges: undefined, work: {} })
    if (order.status !== 'PENDING_INSPECTION') draft.effects = undefined
  }
  const { effects, surcharges, contract, order: former } = draft
  if (effects) {
    // Leave out the order's design fees if the user's effects have none. Effects from the shop lack these fees until
    // they are saved.
    const now = savedEffects(order).filter(line => !isDesignFee(line) || effects.some(isDesignFee))
    draft.effects = mergeEffectChanges({ before: savedEffects(former), mine: effects, now }, draft.sent)
  }
  if (surcharges)
    draft.surcharges = mergeSurchargeChanges({
      before: former.surchargeInfoVOList ?? [],
      mine: surcharges,
      now: order.surchargeInfoVOList ?? [],
    })
  if (contract)
    draft.contract = mergeChangedItems({
      before: contractPictures(former),
      mine: contract,
      now: contractPictures(order),
    })
  draft.order = order
}

/** The effects that the user has chosen, and the order as it was at that time. */
export interface ChosenForOrder {
  goodsList: EffectLine[]
  orderInfo: Partial<ArtPaintOrder>
}

export function addChosenEffects(draft: ArtOrderDraft, { goodsList, orderInfo }: ChosenForOrder) {
  const before = orderEffectsWithoutFees({ ...draft.order, ...orderInfo })
  const now = orderEffectsWithoutFees(draft.order)
  draft.effects = mergeEffectChanges({ before, mine: goodsList, now }, draft.sent)
}

export const contractPictures = ({ orderPhotos = '' }: Pick<ArtPaintOrder, 'orderPhotos'>) =>
  orderPhotos.split(',').filter(Boolean)

export const savedEffects = (order: ArtPaintOrder) => effectLinesOf(order.fwConstructInfoList ?? [], order)

export const draftEffects = ({ effects, order }: ArtOrderDraft) => effects ?? savedEffects(order)

export const draftSurcharges = ({ surcharges, order }: ArtOrderDraft) =>
  surcharges ?? order.surchargeInfoVOList ?? []

/** This number names the order in payments and in links. */
export const depositOrderNumber = ({ order, opener }: Pick<ArtOrderDraft, 'order' | 'opener'>) =>
  order.fwOrderPayInfoVOList?.findLast(({ fwPayType }) => fwPayType === 'DEPOSIT_ORDER')?.orderNo ||
  order.orderNo ||
  opener.orderNo ||
  ''
