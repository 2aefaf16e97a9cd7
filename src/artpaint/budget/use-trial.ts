import { computed, shallowRef } from 'vue'
import { useLoad } from '@/core/work'
import type { CartLine, Effect } from '../cart'
import { designCount, feeGoods, feeLine } from '../goods'
import { askTrial } from '../trial'
import type { BudgetExtras } from './budget'

/** Prices the lines as they stand; `price` does so again after a change, `priced` waits for that. */
export function useTrial(budget: BudgetExtras, lines: () => CartLine[]) {
  /** What a design costs, asked for once there is one; null where it costs nothing. */
  const fee = shallowRef<Effect | null>()
  const feeLines = computed(() => feeLine(fee.value, lines()))

  const { data, loading, failure, load } = useLoad(async () => {
    if (fee.value === undefined && designCount(lines())) fee.value = (await feeGoods(budget)) ?? null
    return askTrial({ ...budget, lines: [...lines(), ...feeLines.value] })
  })
  /** The last one no longer holds once the next has failed. */
  const trial = computed(() => (failure.value ? undefined : data.value))

  let pricing: Promise<void> | undefined
  const price = () => (pricing = load())

  return { trial, loading, failure, feeLines, price, priced: async () => pricing }
}
