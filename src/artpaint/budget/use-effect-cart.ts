import { ref } from 'vue'
import {
  copyOf,
  forgetEffects,
  inOrder,
  onEffectsStored,
  storedEffects,
  type CartLine,
  type Decoration,
} from '../cart'
import type { StoreExtras } from './budget'
import { useLines } from './use-lines'

/** The effects that the user chooses in the store: those of an order or a request, or of his budget as he left it. */
export function useEffectCart(given: StoreExtras) {
  const isOwn = !given.goodsList
  const stored = isOwn ? storedEffects() : undefined
  const cart = useLines(stored?.lines ?? inOrder(given.goodsList ?? []))
  const decoration = ref<Decoration>(stored?.decoration ?? given.decoration ?? '家装')

  if (isOwn)
    onEffectsStored(effects => {
      cart.replace(effects.lines)
      decoration.value = effects.decoration ?? decoration.value
    })

  const copy = (card: CartLine) => cart.lines.value.push(copyOf(card, cart.lines.value))

  function empty() {
    cart.replace([])
    if (isOwn) forgetEffects()
  }

  return { ...cart, decoration, copy, empty }
}
