import { onScopeDispose, ref } from 'vue'
import { onConnected } from '@/platform/network'

/**
 * For pictures that can miss the connection: `miss` hears of each that has not come, and `tries` changes once the phone is
 * connected anew, for them to be asked for again.
 */
export function useMissedPictures() {
  const tries = ref(0)
  let stop: (() => void) | undefined
  function end() {
    stop?.()
    stop = undefined
  }
  onScopeDispose(end)

  function miss() {
    stop ??= onConnected(() => {
      end()
      tries.value++
    })
  }

  return { tries, miss }
}
