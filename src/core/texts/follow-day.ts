import { onScopeDispose } from 'vue'
import { onResume } from '@/platform/device'
import { updateToday } from './dates'

/** Renews everything that depends on `today`, at midnight and when the user comes back to the app. */
export function updateTodayAtMidnight() {
  let midnight: ReturnType<typeof setTimeout>
  function look() {
    updateToday()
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
