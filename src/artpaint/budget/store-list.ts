import { effectIdOf, type CartLine, type Effect } from '../cart'
import { effects } from '../goods'
import type { BudgetExtras } from './budget'

// How the store lists the effects of a product line, at present prices.

/** A line of the cart with what its effect costs now. Effects of an order keep the prices they were ordered at. */
function renewed(line: CartLine, effect: Effect, keepsPrices: boolean): CartLine {
  const { markPrice, retailPrice, vipPrice, goodsSpecification, goodsStatus } = effect
  return {
    ...line,
    markPrice,
    ...(!keepsPrices && { retailPrice, vipPrice }),
    goodsSpecification,
    goodsStatus,
    // An order may lack these.
    imgPicture: line.imgPicture || effect.imgPicture,
    threeDimensionPicture: line.threeDimensionPicture || effect.threeDimensionPicture,
    styleName: line.styleName || effect.styleName,
    goodsLevelType: line.goodsLevelType || effect.goodsLevelType,
  }
}

/** Lines at what they cost this customer now: he may be another one than when they were chosen. */
export async function withPrices(lines: CartLine[], budget: Omit<BudgetExtras, 'decoration'>) {
  const flags = [...new Set(lines.map(({ companyFlag }) => companyFlag))]
  const answers = await Promise.all(
    flags.map(companyFlag => effects({ ...budget, companyFlag, cart: lines })),
  )
  const known = new Map(answers.flat().map(effect => [effect.id, effect]))
  return lines.map(line => {
    const effect = known.get(effectIdOf(line.id))
    return effect ? renewed(line, effect, Boolean(budget.depositOrderNo)) : line
  })
}

/** Every effect with its lines in the cart; those of effects that are not listed come first. */
export function cardsOf(effects: CartLine[], cart: CartLine[], keepsPrices: boolean): CartLine[] {
  const listed = new Set(effects.map(({ id }) => id))
  const others = cart.filter(({ id }) => !listed.has(effectIdOf(id)))
  const cards = effects.flatMap(effect => {
    const lines = cart
      .filter(({ id }) => effectIdOf(id) === effect.id)
      .map(line => renewed(line, effect, keepsPrices))
    const own = lines.find(({ id }) => id === effect.id) ?? effect
    return [...lines.filter(line => line !== own), own]
  })
  return [...others, ...cards]
}

/** A heading, or a card under it. */
export interface Row {
  heading?: string
  card?: CartLine
}

const levels = ['Ilvane', '尊享', '畅享', '单效果']

/** The cards under their headings: raw paste by style, also by its former one, and paint by level. */
export function rowsOf(cards: CartLine[]): Row[] {
  const [first] = cards
  if (first?.companyFlag === 'YJ')
    return groups(valuesOf(cards, 'styleNumber'), style =>
      cards.filter(({ styleNumber, oldStyleNumber }) => styleNumber === style || oldStyleNumber === style),
    )
  const found = valuesOf(cards, 'goodsLevelType')
  if (!found.length || !['MV', 'QDR'].includes(first?.companyFlag ?? '')) return cards.map(card => ({ card }))
  const known = levels.flatMap(level => found.find(name => name.includes(level)) ?? [])
  return groups([...new Set([...known, ...found]), '其它'], level =>
    cards.filter(({ goodsLevelType }) => (goodsLevelType || '其它') === level),
  )
}

const valuesOf = (cards: CartLine[], field: 'styleNumber' | 'goodsLevelType') => [
  ...new Set(cards.flatMap(card => card[field] || [])),
]

const groups = (headings: string[], cardsUnder: (heading: string) => CartLine[]) =>
  headings.flatMap((heading): Row[] => {
    const cards = cardsUnder(heading)
    return cards.length ? [{ heading }, ...cards.map(card => ({ heading, card }))] : []
  })
