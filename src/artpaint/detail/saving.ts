import { artLines, isDesignFee, artLineOfDesignFee } from '@/core/trade/art-lines'
import { sum } from '@/core/texts/format'
import { withDefaultReason } from '@/core/server/refusals'
import { readWithFreshToken } from '@/core/server/request'
import { mayHaveHappened } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import type { EffectLine } from '../cart'
import { countCustomDesigns, loadDesignFees, designFeeLines, type DesignFees } from '../goods'
import { saveOrderEffects, effectChangeProblem, hasSameSavedFields } from '../goods-change'
import type { ArtPaintOrder, ArtOrderLine } from '../order'
import { areSurchargesEqual, saveOrderSurcharges } from '../surcharges'
import { contractPictures, draftEffects, savedEffects, type ArtOrderDraft } from './draft'

// Saves what the user has changed, step by step. If a step fails, the next steps don't run, and the user's changes
// stay.
// Each request replaces all effects of the order, or all its surcharges. So the app first loads what other users have
// changed.
// The server gives an id to each saved line. A line that is sent again without its id would be added twice.

/** Returns whether the user has changes that closing the order would lose, apart from the form for the work. */
export function hasUnsavedChanges({ order, effects, surcharges, contract }: ArtOrderDraft) {
  return Boolean(
    (effects && !areSameEffects(effects, savedEffects(order))) ||
    (surcharges && !areSurchargesEqual(surcharges, order.surchargeInfoVOList ?? [])) ||
    (contract && contract.join() !== contractPictures(order).join()),
  )
}

/** An area can be a number or the same number as a text. */
function areSameEffects(effects: EffectLine[], ordered: EffectLine[]) {
  const said = (line: EffectLine) => ({ ...line, materialQty: sum([line.materialQty]) })
  return (
    effects.length === ordered.length &&
    effects.every((line, place) => hasSameSavedFields(said(line), said(ordered[place]!)))
  )
}

/** Returns the effects. If one of them can't be saved, shows the reason and ends the action. */
export async function mustHaveValidEffects(draft: ArtOrderDraft) {
  const effects = draftEffects(draft)
  const problem = effectChangeProblem(effects)
  if (!problem) return effects
  toast(problem)
  throw new ActionEnded()
}

/**
 * Saves the effects of an order. `choose` selects them after the newest order was loaded. `refusal` is shown
 * if the server gives no reason.
 */
export async function saveEffects(
  draft: ArtOrderDraft,
  choose: (draft: ArtOrderDraft) => EffectLine[] | Promise<EffectLine[]> = mustHaveValidEffects,
  refusal = '商品修改失败!',
) {
  await draft.mustBeUnchanged()
  const effects = await choose(draft)
  const lines = await withDesignFees(effects, draft.order)
  draft.sent = lines
  const answer = saveOrderEffects<ArtOrderLine>(draft.order.fwOrderNo, lines).catch((error: unknown) => {
    if (!mayHaveHappened(error)) draft.sent = undefined
    throw error
  })
  const saved = await withDefaultReason(answer, refusal)
  if (!saved?.length) return
  draft.order = { ...draft.order, fwConstructInfoList: saved }
  draft.effects = draft.sent = undefined
}

/**
 * Returns the effects with the fees for designs, which effects from the shop lack. Fees that the order already contains
 * are sent with their ids.
 */
async function withDesignFees(effects: EffectLine[], order: ArtPaintOrder) {
  if (effects.some(isDesignFee)) return effects
  const ordered = savedEffects(order)
  const known: DesignFees = {}
  for (const flag of artLines) {
    const fee = ordered.find(line => artLineOfDesignFee(line) === flag)
    const isNew = countCustomDesigns(effects, [flag]) > countCustomDesigns(ordered, [flag])
    if (fee || !isNew) known[flag] = fee
  }
  const fees = await readWithFreshToken(() => loadDesignFees(effects, { orderInfo: order }, known))
  return [...effects, ...designFeeLines(fees, effects)]
}

export async function saveSurcharges(draft: ArtOrderDraft, refusal = '附加费修改失败!') {
  if (draft.surcharges) await draft.mustBeUnchanged()
  const { surcharges } = draft
  if (surcharges && !areSurchargesEqual(surcharges, draft.order.surchargeInfoVOList ?? [])) {
    const saved = await withDefaultReason(saveOrderSurcharges(draft.order, surcharges), refusal)
    draft.order = { ...draft.order, surchargeInfoVOList: saved?.length ? saved : surcharges }
  }
  draft.surcharges = undefined
}
