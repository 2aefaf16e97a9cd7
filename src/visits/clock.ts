import { computed, ref } from 'vue'
import { formatMoment } from '@/core/texts/dates'
import { useView } from '@/platform/use-view'

/**
 * Returns the phone's date, like "2026-03-05", and its time, like "09:07". Both are updated while the screen is open.
 */
export function useClock() {
  const view = useView()
  const now = ref('')
  const read = () => void (now.value = formatMoment(undefined, 'isHM'))
  read()
  view.every(1000, read)
  view.onReturn(read)
  return { day: computed(() => now.value.slice(0, 10)), time: computed(() => now.value.slice(11)) }
}
