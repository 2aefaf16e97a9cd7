import { reactive } from 'vue'
import type { CartLine } from '../cart'
import { cartLinesOf, effectsIn, joinEffects } from '../order-lines'
import { roleIn, type ArtPaintOrder, type OrderOpener, type Surcharge } from '../order'
import { joinSurcharges } from '../surcharges'
import type { Trial } from '../trial'
import type { Fault, WorkEntries } from '../work-form'
import { joinItems } from '@/core/server/shared-record'
import { isDesignFee, type ArtLine } from '@/core/trade/art-lines'

// An order and what the user changes of it. The order stands as the server sent it; entries lie over it until they are
// saved.

/** What the opener of a detail hands over. */
export interface DetailExtras extends OrderOpener {
  artLacquerNo?: string
  /** Of the deposit, where the order itself doesn't know it. */
  orderNo?: string
  /** What kind of customer the opener takes the buyer for; shared links carry it. */
  identityType?: number | string
  /** Murals that are designed for the customer, from their own list. */
  infoDic?: { companyFlag?: string; handleStatus?: 'NOT_HANDLE' | 'SEND_FINISH' | 'CANCEL' }
}

export interface OrderDraft {
  readonly opener: DetailExtras
  order: ArtPaintOrder
  /** Takes over what others have done meanwhile. Ends the action when they have gone on with the order. */
  readonly mustBeAsSeen: () => Promise<unknown>
  /** The effects, as long as they differ from those of the order. */
  effects?: CartLine[]
  /** The effects that were sent last, until the order's lines come back: the order may have new ones by now. */
  sent?: CartLine[]
  /** What they come to, once the server has tried them. */
  trial?: Trial
  surcharges?: Surcharge[]
  /** Pictures of the contract, while the seller changes them: local paths, and addresses of those that are saved. */
  contract?: string[]
  /** What is entered for each line: whom to send, or what was done. */
  work: Partial<Record<ArtLine, Partial<WorkEntries>>>
  /** What the user has to fill in or to check: it comes into sight. */
  sought?: Fault | 'surcharges' | 'total'
}

/** The user's part in the order. */
export const roleOf = ({ order, opener }: OrderDraft) => roleIn(order, opener)

/** What the customer pays is none of the delivery centre's business. */
export const showsMoney = (draft: OrderDraft) => !roleOf(draft).isCentre

export const newDraft = (
  opener: DetailExtras,
  order: ArtPaintOrder,
  mustBeAsSeen: OrderDraft['mustBeAsSeen'],
): OrderDraft => reactive({ opener, order, mustBeAsSeen, work: {} })

/**
 * Takes over the order as it is now. The user's entries stay as long as its state does, but for two: pictures of the
 * contract have nothing to do with the work, and an inspection that begins leaves the effects open.
 */
export function renew(draft: OrderDraft, order: ArtPaintOrder) {
  if (draft.order.status !== order.status) {
    Object.assign(draft, { surcharges: undefined, work: {} })
    if (order.status !== 'PENDING_INSPECTION') draft.effects = undefined
  }
  const { effects, surcharges, contract, order: former } = draft
  if (effects) {
    // Effects from the store come without the fees for designs, which follow from all of them.
    const now = orderedEffects(order).filter(line => !isDesignFee(line) || effects.some(isDesignFee))
    draft.effects = joinEffects({ before: orderedEffects(former), mine: effects, now }, draft.sent)
  }
  if (surcharges)
    draft.surcharges = joinSurcharges({
      before: former.surchargeInfoVOList ?? [],
      mine: surcharges,
      now: order.surchargeInfoVOList ?? [],
    })
  if (contract)
    draft.contract = joinItems({
      before: contractPictures(former),
      mine: contract,
      now: contractPictures(order),
    })
  draft.order = order
}

/** Effects that were chosen for the order as it was then. */
export interface ChosenForOrder {
  goodsList: CartLine[]
  orderInfo: Partial<ArtPaintOrder>
}

export function takeChosen(draft: OrderDraft, { goodsList, orderInfo }: ChosenForOrder) {
  const before = effectsIn({ ...draft.order, ...orderInfo })
  const now = effectsIn(draft.order)
  draft.effects = joinEffects({ before, mine: goodsList, now }, draft.sent)
}

export const contractPictures = ({ orderPhotos = '' }: Pick<ArtPaintOrder, 'orderPhotos'>) =>
  orderPhotos.split(',').filter(Boolean)

/** The effects as they are saved. */
export const orderedEffects = (order: ArtPaintOrder) => cartLinesOf(order.fwConstructInfoList ?? [], order)

export const effectsOf = ({ effects, order }: OrderDraft) => effects ?? orderedEffects(order)

export const surchargesOf = ({ surcharges, order }: OrderDraft) =>
  surcharges ?? order.surchargeInfoVOList ?? []

/** Names the order in payments, and in links to it. */
export const depositNumber = ({ order, opener }: Pick<OrderDraft, 'order' | 'opener'>) =>
  order.fwOrderPayInfoVOList?.findLast(({ fwPayType }) => fwPayType === 'DEPOSIT_ORDER')?.orderNo ||
  order.orderNo ||
  opener.orderNo ||
  ''
