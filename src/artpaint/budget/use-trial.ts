import { computed, shallowRef } from 'vue'
import { useLoad } from '@/core/server/work'
import { today } from '@/core/texts/dates'
import type { CartLine } from '../cart'
import { designFees, feeLines as linesOf, type DesignFees } from '../goods'
import { askTrial } from '../trial'
import type { BudgetExtras } from './budget'

/** Prices the lines as they stand; `price` does so again after a change, `priced` waits for that. */
export function useTrial(budget: BudgetExtras, lines: () => CartLine[]) {
  /** What designs cost, asked for once there is one, and again on another day. */
  const fees = shallowRef<DesignFees>({})
  let knownOn = today()
  const feeLines = computed(() => linesOf(fees.value, lines()))

  const { data, loading, failure, load, settled } = useLoad(async () => {
    const day = today()
    fees.value = await designFees(lines(), budget, day === knownOn ? fees.value : {})
    knownOn = day
    return askTrial({ ...budget, lines: [...lines(), ...feeLines.value] })
  })
  /** The last one no longer holds once the next has failed. */
  const trial = computed(() => (failure.value ? undefined : data.value))

  return { trial, loading, failure, feeLines, price: load, priced: settled }
}
