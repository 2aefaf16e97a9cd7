import { ref, watch } from 'vue'
import { alert } from '@/platform/dialogs'

/** An amount that falls back to the largest one allowed as soon as more is typed; the alert says why. */
export function useCappedAmount(max: number, reason: string, start = '') {
  const amount = ref(start)
  watch(amount, typed => {
    if (!(Number(typed) > max)) return
    amount.value = String(max)
    void alert(reason)
  })
  return amount
}
