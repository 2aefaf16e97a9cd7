import { effectIdOf, type CartLine } from '../cart'
import { renewed } from '../goods'
import { traitsOf } from '@/core/trade/art-lines'

// How the store lists the effects of a product line, at present prices.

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
  const { isMural, hasStyles, hasLevels } = traitsOf(first?.companyFlag)
  if (hasStyles && !isMural)
    return groups(valuesOf(cards, 'styleNumber'), style =>
      cards.filter(({ styleNumber, oldStyleNumber }) => styleNumber === style || oldStyleNumber === style),
    )
  const found = valuesOf(cards, 'goodsLevelType')
  if (!found.length || !hasLevels) return cards.map(card => ({ card }))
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
