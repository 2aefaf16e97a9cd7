import { artLineTraits } from '@/core/trade/art-lines'
import { workStepChangeRight } from '@/core/trade/art-paint'
import { minus, sum, times, type Amount } from '@/core/texts/format'
import { mayDispatchersChangeEffects, isWestvaleUserInChengdu } from '@/core/rules'
import type { EffectLine } from './cart'
import type { ArtPaintOrder } from './order'

// Some users may change the price of an effect, within limits.

/** Returns the price that the user has set, and the prices of added and omitted work steps. */
export const changedPriceFields = ({
  companyFlag,
  actualPrice,
  addProcedure,
  subtractProcedure,
}: EffectLine) => ({
  ...(sum([actualPrice]) && { actualPrice }),
  ...(workStepChangeRight(companyFlag) && {
    addProcedure: addProcedure || 0,
    subtractProcedure: subtractProcedure || 0,
  }),
})

/**
 * Whether the user may change the price of an effect. Users of Westvale in Chengdu always may, and dispatchers in the
 * orders of a single store. Others may if the effect has a lowest price, as 原浆 has.
 */
export const mayChangePrice = (
  { companyFlag, minRetailPrice }: EffectLine,
  { isDispatcher, orderInfo }: { isDispatcher?: boolean; orderInfo?: Pick<ArtPaintOrder, 'storeName'> },
) =>
  isWestvaleUserInChengdu() ||
  Boolean(isDispatcher && mayDispatchersChangeEffects(orderInfo?.storeName)) ||
  Boolean(artLineTraits(companyFlag).hasLeastPrices && minRetailPrice)

/** Returns the allowed price that is nearest to the typed one, and the reason if the two differ. */
export function allowedPrice(line: EffectLine, typed: string): { price: Amount; reason?: string } {
  const { vipPrice, retailPrice } = line
  const floor = lowestPrice(line)
  if (sum([retailPrice]) && (minus(typed, retailPrice) > 0 || minus(floor, retailPrice) > 0))
    return { price: retailPrice, reason: `不能高于零售价${retailPrice}` }
  if (minus(typed, floor) >= 0) return { price: typed }
  if (artLineTraits(line.companyFlag).hasLeastPrices) return { price: floor, reason: `不能低于${floor}` }
  if (sum([vipPrice])) return { price: floor, reason: `不能低于会员价${floor}` }
  return { price: floor, reason: `不能低于${floor}(零售价的9折)` }
}

function lowestPrice({ companyFlag, vipPrice, retailPrice, minRetailPrice }: EffectLine): Amount {
  if (artLineTraits(companyFlag).hasLeastPrices) return times(retailPrice, minRetailPrice).toFixed(2)
  return sum([vipPrice]) ? vipPrice : times(retailPrice, 0.9)
}
