import { ref } from 'vue'
import { useUnsavedForm } from '@/core/entry/unsaved'
import { askYesOrNo } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import {
  copyLine,
  removeStoredEffects,
  sortByProductLine,
  storedEffects,
  storeChosenEffects,
  type EffectLine,
  type ChosenEffects,
  type Decoration,
} from '../cart'
import type { ShopExtras } from './budget'
import { useEffectLines } from './use-lines'

/**
 * Holds the effects that the user chooses in the shop. They begin with those of an order or a request, or
 * with the user's stored cart.
 */
export function useEffectCart(given: ShopExtras) {
  const view = useView()
  const isOwn = !given.goodsList
  const stored = isOwn ? storedEffects() : undefined
  const cart = useEffectLines(stored?.lines ?? sortByProductLine(given.goodsList ?? []))
  const decoration = ref<Decoration>(stored?.decoration ?? given.decoration ?? '家装')

  const { fill, saved } = useUnsavedForm(() => [cart.chosen.value, decoration.value])

  view.on('budgetLeft', left => {
    cart.replace(left.lines)
    decoration.value = left.decoration ?? decoration.value
    // The budget has already stored these effects, so the user loses nothing by leaving the shop.
    if (isOwn) saved()
  })

  const updatePrices = (lines: EffectLine[]) => fill(() => cart.replace(lines))

  const copy = (card: EffectLine) => cart.lines.value.push(copyLine(card, cart.lines.value))

  function empty() {
    cart.replace([])
    if (isOwn) removeStoredEffects()
    saved()
  }

  async function offerEmpty({ lines, decoration }: ChosenEffects) {
    const question = '已选效果的订单可能已经生成，请先到【我的订单】核对，以免重复下单！'
    const answer = await askYesOrNo(question, { yes: '清空已选效果', no: '继续使用' })
    if (answer === 'yes') empty()
    if (answer === 'no') storeChosenEffects({ lines, decoration })
  }
  if (stored?.mayBeOrdered) void offerEmpty(stored)

  return { ...cart, decoration, updatePrices, copy, empty }
}
