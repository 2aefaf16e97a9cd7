import { computed, shallowRef } from 'vue'
import { useLoad } from '@/core/server/work'
import { today } from '@/core/texts/dates'
import type { EffectLine } from '../cart'
import { designFeeLines, loadDesignFees, type DesignFees } from '../goods'
import { loadTrial } from '../trial'
import type { BudgetExtras } from './budget'

/** Asks the server to price the effects. `price` asks again after a change, and `priced` waits for the answer. */
export function useTrial(budget: BudgetExtras, lines: () => EffectLine[]) {
  /** The fees for custom designs. A fee is loaded when the first effect needs it, and again on another day. */
  const fees = shallowRef<DesignFees>({})
  let knownOn = today()
  const feeLines = computed(() => designFeeLines(fees.value, lines()))

  const { data, loading, failure, load, settled } = useLoad(async () => {
    const day = today()
    fees.value = await loadDesignFees(lines(), budget, day === knownOn ? fees.value : {})
    knownOn = day
    return loadTrial({ ...budget, lines: [...lines(), ...feeLines.value] })
  })
  /** The server's last price calculation. Undefined if the newest request has failed. */
  const trial = computed(() => (failure.value ? undefined : data.value))

  return { trial, loading, failure, feeLines, price: load, priced: settled }
}
