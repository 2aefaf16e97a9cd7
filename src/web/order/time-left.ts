import { ref, watchEffect, type Ref } from 'vue'

/**
 * Returns the seconds until a moment, by the phone's clock. The value is 0 after the moment, and missing during the
 * first second.
 */
export function useSecondsLeft(moment: Ref<number | undefined>) {
  const left = ref<number>()
  watchEffect(onCleanup => {
    const start = Date.now()
    const end = moment.value ?? start
    const seconds = Math.floor(end / 1000) - Math.floor(start / 1000)
    left.value = seconds < 0 ? 0 : undefined
    if (!moment.value || seconds < 0) return
    // Calculates the seconds from the clock each time, because timers stop while the phone sleeps.
    const tick = () => {
      left.value = Math.max(0, seconds + 1 - Math.round((Date.now() - start) / 1000))
    }
    const timer = setInterval(tick, 1000)
    onCleanup(() => clearInterval(timer))
  })
  return left
}
