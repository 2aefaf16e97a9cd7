import { onScopeDispose } from 'vue'
import { onResume } from '@/platform/device'
import { lookAtCalendar } from './dates'

/** Screens that stay open follow `today`: when the app comes back, and at midnight. */
export function followDay() {
  let midnight: ReturnType<typeof setTimeout>
  function look() {
    lookAtCalendar()
    clearTimeout(midnight)
    midnight = setTimeout(look, new Date().setHours(24, 0, 0, 0) - Date.now())
  }
  look()
  const stop = onResume(look)
  onScopeDispose(() => {
    clearTimeout(midnight)
    stop()
  })
}
