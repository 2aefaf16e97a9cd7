import { ref } from 'vue'
import {
  copyOf,
  effectIdOf,
  forgetEffects,
  onEffectsStored,
  storedEffects,
  type CartLine,
  type Decoration,
} from '../cart'
import { effects, type BudgetFor } from '../goods'
import type { ArtLine } from '../lines'
import { renewed } from './store-list'

/** The effects that the user chooses in the store: those of an order or a request, or of his budget as he left it. */
export function useEffectCart(budget: BudgetFor & { goodsList?: CartLine[]; depositOrderNo?: string }) {
  const isOwn = !budget.goodsList
  const stored = isOwn ? storedEffects() : undefined
  const lines = ref<CartLine[]>(stored?.lines ?? budget.goodsList ?? [])
  const decoration = ref<Decoration>(stored?.decoration ?? '家装')

  if (isOwn)
    onEffectsStored(effects => {
      lines.value = effects.lines
      decoration.value = effects.decoration ?? decoration.value
    })

  const find = (id: string) => lines.value.find(line => line.id === id)

  /** Whatever the user enters for an effect puts it in the cart. */
  function change(card: CartLine, entries: Partial<CartLine> = {}) {
    const line = find(card.id)
    if (line) Object.assign(line, entries)
    else lines.value.push({ ...card, ...entries })
  }

  const toggle = (card: CartLine) =>
    find(card.id) ? (lines.value = lines.value.filter(({ id }) => id !== card.id)) : change(card)

  const copy = (card: CartLine) => lines.value.push(copyOf(card, lines.value))

  function empty() {
    lines.value = []
    if (isOwn) forgetEffects()
  }

  /** What each effect costs this customer now: he may be another one than when it was chosen. */
  async function renewPrices() {
    const flags = [...new Set(lines.value.map(({ companyFlag }) => companyFlag))]
    const answers = await Promise.all(flags.map(flag => effectsOf(flag)))
    const known = new Map(answers.flat().map(effect => [effect.id, effect]))
    lines.value = lines.value.map(line => {
      const effect = known.get(effectIdOf(line.id))
      return effect ? renewed(line, effect, Boolean(budget.depositOrderNo)) : line
    })
  }

  const effectsOf = (companyFlag: ArtLine, goodsInfo?: string) =>
    effects({
      ...budget,
      companyFlag,
      goodsInfo,
      among: budget.orderInfo && lines.value.filter(line => line.companyFlag === companyFlag),
    })

  return { lines, decoration, isOwn, find, change, toggle, copy, empty, renewPrices, effectsOf }
}
