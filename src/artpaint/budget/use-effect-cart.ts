import { ref } from 'vue'
import { useUnsavedForm } from '@/core/entry/unsaved'
import { confirm } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import {
  copyOf,
  forgetEffects,
  inOrder,
  storedEffects,
  storeEffects,
  type CartLine,
  type ChosenEffects,
  type Decoration,
} from '../cart'
import type { StoreExtras } from './budget'
import { useLines } from './use-lines'

/** The effects that the user chooses in the store: those of an order or a request, or of his budget as he left it. */
export function useEffectCart(given: StoreExtras) {
  const view = useView()
  const isOwn = !given.goodsList
  const stored = isOwn ? storedEffects() : undefined
  const cart = useLines(stored?.lines ?? inOrder(given.goodsList ?? []))
  const decoration = ref<Decoration>(stored?.decoration ?? given.decoration ?? '家装')

  const { fill, saved } = useUnsavedForm(() => [cart.chosen.value, decoration.value])

  view.on('budgetLeft', left => {
    cart.replace(left.lines)
    decoration.value = left.decoration ?? decoration.value
    // The budget has stored them.
    if (isOwn) saved()
  })

  const takePrices = (lines: CartLine[]) => fill(() => cart.replace(lines))

  const copy = (card: CartLine) => cart.lines.value.push(copyOf(card, cart.lines.value))

  function empty() {
    cart.replace([])
    if (isOwn) forgetEffects()
    saved()
  }

  async function offerEmpty({ lines, decoration }: ChosenEffects) {
    const question = '已选效果的订单可能已经生成，请先到【我的订单】核对，以免重复下单！'
    const answer = await confirm(question, { yes: '清空已选效果', no: '继续使用' })
    if (answer === 'yes') empty()
    if (answer === 'no') storeEffects({ lines, decoration })
  }
  if (stored?.mayBeOrdered) void offerEmpty(stored)

  return { ...cart, decoration, takePrices, copy, empty }
}
