import { artLines, isDesignFee, lineOfFee } from '@/core/trade/art-lines'
import { sum } from '@/core/texts/format'
import { saidIfRefused } from '@/core/server/refusals'
import { withFreshToken } from '@/core/server/request'
import { mayHaveHappened } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import type { CartLine } from '../cart'
import { designCount, designFees, feeLines, type DesignFees } from '../goods'
import { changeGoods, changeProblem, isSavedAlike } from '../goods-change'
import type { ArtPaintOrder, OrderLine } from '../order'
import { areSame, changeSurcharges } from '../surcharges'
import { contractPictures, effectsOf, orderedEffects, type OrderDraft } from './draft'

// Saving what the user has changed, step by step. Effects and surcharges are saved all at once: they go into the order as
// others have left it by then. Whatever fails ends what was to follow, and the entries stay. What is saved is the order's
// from then on, with the ids that it got: sent again without them it would be added twice.

/** Whether the user would lose something if the order closed now, besides the work. */
export function isUnsaved({ order, effects, surcharges, contract }: OrderDraft) {
  return Boolean(
    (effects && !areAlike(effects, orderedEffects(order))) ||
    (surcharges && !areSame(surcharges, order.surchargeInfoVOList ?? [])) ||
    (contract && contract.join() !== contractPictures(order).join()),
  )
}

/** An area that was typed is the number that it was before. */
function areAlike(effects: CartLine[], ordered: CartLine[]) {
  const said = (line: CartLine) => ({ ...line, materialQty: sum([line.materialQty]) })
  return (
    effects.length === ordered.length &&
    effects.every((line, place) => isSavedAlike(said(line), said(ordered[place]!)))
  )
}

/** Ends the action when an effect can't be saved; the user reads why. */
export async function checkEffects(draft: OrderDraft) {
  const effects = effectsOf(draft)
  const problem = changeProblem(effects)
  if (!problem) return effects
  toast(problem)
  throw new Ended()
}

/** `choose` tells which of them, once the order is known as it is now; `refusal` is said when the server names no reason. */
export async function saveEffects(
  draft: OrderDraft,
  choose: (draft: OrderDraft) => CartLine[] | Promise<CartLine[]> = checkEffects,
  refusal = '商品修改失败!',
) {
  await draft.mustBeAsSeen()
  const effects = await choose(draft)
  const lines = await withDesignFees(effects, draft.order)
  draft.sent = lines
  const answer = changeGoods<OrderLine>(draft.order.fwOrderNo, lines).catch((error: unknown) => {
    if (!mayHaveHappened(error)) draft.sent = undefined
    throw error
  })
  const saved = await saidIfRefused(answer, refusal)
  if (!saved?.length) return
  draft.order = { ...draft.order, fwConstructInfoList: saved }
  draft.effects = draft.sent = undefined
}

/** Effects from the store come without the fees for designs. The order's own stay the lines that they are. */
async function withDesignFees(effects: CartLine[], order: ArtPaintOrder) {
  if (effects.some(isDesignFee)) return effects
  const ordered = orderedEffects(order)
  const known: DesignFees = {}
  for (const flag of artLines) {
    const fee = ordered.find(line => lineOfFee(line) === flag)
    const isNew = designCount(effects, [flag]) > designCount(ordered, [flag])
    if (fee || !isNew) known[flag] = fee
  }
  const fees = await withFreshToken(() => designFees(effects, { orderInfo: order }, known))
  return [...effects, ...feeLines(fees, effects)]
}

export async function saveSurcharges(draft: OrderDraft, refusal = '附加费修改失败!') {
  if (draft.surcharges) await draft.mustBeAsSeen()
  const { surcharges } = draft
  if (surcharges && !areSame(surcharges, draft.order.surchargeInfoVOList ?? [])) {
    const saved = await saidIfRefused(changeSurcharges(draft.order, surcharges), refusal)
    draft.order = { ...draft.order, surchargeInfoVOList: saved?.length ? saved : surcharges }
  }
  draft.surcharges = undefined
}
