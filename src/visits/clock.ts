import { computed, ref } from 'vue'
import { textOfMoment } from '@/core/texts/dates'
import { useView } from '@/platform/use-view'

/** The phone's day, "2026-03-05", and time, "09:07", also of a screen that stays open over midnight. */
export function useClock() {
  const view = useView()
  const now = ref('')
  const read = () => void (now.value = textOfMoment(undefined, 'isHM'))
  read()
  view.every(1000, read)
  view.onReturn(read)
  return { day: computed(() => now.value.slice(0, 10)), time: computed(() => now.value.slice(11)) }
}
