import { computed, shallowRef } from 'vue'
import { useLoad } from '@/core/work'
import type { CartLine, Effect } from '../cart'
import { designCount, feeGoods, feeLine } from '../goods'
import { askTrial } from '../trial'
import type { BudgetExtras } from './budget'

/** Prices the lines as they stand; `load` does so again after a change. */
export function useTrial(budget: BudgetExtras, lines: () => CartLine[]) {
  /** What a design costs, asked for once there is one; null where it costs nothing. */
  const fee = shallowRef<Effect | null>()
  const feeLines = computed(() => feeLine(fee.value, lines()))

  const trial = useLoad(
    async () => {
      if (fee.value === undefined && designCount(lines())) fee.value = (await feeGoods(budget)) ?? null
      return askTrial({ ...budget, lines: [...lines(), ...feeLines.value] })
    },
    { fallback: '获取预算效果单失败，请重试!' },
  )
  return { ...trial, feeLines }
}
