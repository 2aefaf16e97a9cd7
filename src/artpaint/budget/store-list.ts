import { effectIdOf, type EffectLine } from '../cart'
import { withCurrentData } from '../goods'
import { artLineTraits } from '@/core/trade/art-lines'

// The list of effects in the shop, at present prices.

/** Returns the cards of all effects and of their lines in the cart. Lines whose effect isn't in the list come first. */
export function shopCards(effects: EffectLine[], cart: EffectLine[], keepsPrices: boolean): EffectLine[] {
  const listed = new Set(effects.map(({ id }) => id))
  const others = cart.filter(({ id }) => !listed.has(effectIdOf(id)))
  const cards = effects.flatMap(effect => {
    const lines = cart
      .filter(({ id }) => effectIdOf(id) === effect.id)
      .map(line => withCurrentData(line, effect, keepsPrices))
    const own = lines.find(({ id }) => id === effect.id) ?? effect
    return [...lines.filter(line => line !== own), own]
  })
  return [...others, ...cards]
}

/** A heading without a card, or a card with the heading above it. */
export interface ShopRow {
  heading?: string
  card?: EffectLine
}

const levels = ['Ilvane', '尊享', '畅享', '单效果']

/**
 * Groups the cards under headings: raw paste (原浆) by style, and paint by level. If a style of raw paste has got a new
 * number, its cards also appear under the old one.
 */
export function shopRows(cards: EffectLine[]): ShopRow[] {
  const [first] = cards
  const { isMural, hasStyles, hasLevels } = artLineTraits(first?.companyFlag)
  if (hasStyles && !isMural)
    return groupedRows(distinctValues(cards, 'styleNumber'), style =>
      cards.filter(({ styleNumber, oldStyleNumber }) => styleNumber === style || oldStyleNumber === style),
    )
  const found = distinctValues(cards, 'goodsLevelType')
  if (!found.length || !hasLevels) return cards.map(card => ({ card }))
  const known = levels.flatMap(level => found.find(name => name.includes(level)) ?? [])
  return groupedRows([...new Set([...known, ...found]), '其它'], level =>
    cards.filter(({ goodsLevelType }) => (goodsLevelType || '其它') === level),
  )
}

const distinctValues = (cards: EffectLine[], field: 'styleNumber' | 'goodsLevelType') => [
  ...new Set(cards.flatMap(card => card[field] || [])),
]

const groupedRows = (headings: string[], cardsUnder: (heading: string) => EffectLine[]) =>
  headings.flatMap((heading): ShopRow[] => {
    const cards = cardsUnder(heading)
    return cards.length ? [{ heading }, ...cards.map(card => ({ heading, card }))] : []
  })
