import { ref, watch } from 'vue'
import { alert } from '@/platform/dialogs'

/**
 * Returns an amount that can't exceed `max`. If the user types more, the amount becomes `max`, and a message shows
 * `reason`.
 */
export function useCappedAmount(max: number, reason: string, start = '') {
  const amount = ref(start)
  watch(amount, typed => {
    if (!(Number(typed) > max)) return
    amount.value = String(max)
    void alert(reason)
  })
  return amount
}
