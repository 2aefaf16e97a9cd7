import { ref, watchEffect, type Ref } from 'vue'

/** The seconds until a moment, by the phone's clock: 0 once it has passed, and none during the first second. */
export function useTimeLeft(moment: Ref<number | undefined>) {
  const left = ref<number>()
  watchEffect(onCleanup => {
    const start = Date.now()
    const end = moment.value ?? start
    const seconds = Math.floor(end / 1000) - Math.floor(start / 1000)
    left.value = seconds < 0 ? 0 : undefined
    if (!moment.value || seconds < 0) return
    // While the phone sleeps nothing ticks.
    const tick = () => {
      left.value = Math.max(0, seconds + 1 - Math.round((Date.now() - start) / 1000))
    }
    const timer = setInterval(tick, 1000)
    onCleanup(() => clearInterval(timer))
  })
  return left
}
