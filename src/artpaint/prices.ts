import { traitsOf } from '@/core/trade/art-lines'
import { getProcedureAuth } from '@/core/trade/art-paint'
import { minus, sum, times, type Amount } from '@/core/texts/format'
import { dispatchersChangeEffects, isOfWestvaleInChengdu } from '@/core/rules'
import type { CartLine } from './cart'
import type { ArtPaintOrder } from './order'

// Some users change the price of an effect, within limits.

/** What they have changed, as the server takes it: the price, and the working steps added and left out. */
export const changedPrices = ({ companyFlag, actualPrice, addProcedure, subtractProcedure }: CartLine) => ({
  ...(sum([actualPrice]) && { actualPrice }),
  ...(getProcedureAuth(companyFlag) && {
    addProcedure: addProcedure || 0,
    subtractProcedure: subtractProcedure || 0,
  }),
})

/** Whether the user may change the price of a line. Dispatchers do so in the orders of one store. */
export const hasOpenPrice = (
  { companyFlag, minRetailPrice }: CartLine,
  { isDispatcher, orderInfo }: { isDispatcher?: boolean; orderInfo?: Pick<ArtPaintOrder, 'storeName'> },
) =>
  isOfWestvaleInChengdu() ||
  Boolean(isDispatcher && dispatchersChangeEffects(orderInfo?.storeName)) ||
  Boolean(traitsOf(companyFlag).hasLeastPrices && minRetailPrice)

/** The price nearest to the one typed that the line allows, and why it is another one. */
export function allowedPrice(line: CartLine, typed: string): { price: Amount; reason?: string } {
  const { vipPrice, retailPrice } = line
  const floor = leastPrice(line)
  if (sum([retailPrice]) && (minus(typed, retailPrice) > 0 || minus(floor, retailPrice) > 0))
    return { price: retailPrice, reason: `不能高于零售价${retailPrice}` }
  if (minus(typed, floor) >= 0) return { price: typed }
  if (traitsOf(line.companyFlag).hasLeastPrices) return { price: floor, reason: `不能低于${floor}` }
  if (sum([vipPrice])) return { price: floor, reason: `不能低于会员价${floor}` }
  return { price: floor, reason: `不能低于${floor}(零售价的9折)` }
}

function leastPrice({ companyFlag, vipPrice, retailPrice, minRetailPrice }: CartLine): Amount {
  if (traitsOf(companyFlag).hasLeastPrices) return times(retailPrice, minRetailPrice).toFixed(2)
  return sum([vipPrice]) ? vipPrice : times(retailPrice, 0.9)
}
