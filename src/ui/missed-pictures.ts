import { onScopeDispose, ref } from 'vue'
import { onConnected } from '@/platform/network'

/**
 * Tells when to load failed pictures again. Call `miss` for each picture that fails. Once the phone is connected again,
 * `tries` changes: then request the pictures again.
 */
export function usePictureRetries() {
  const tries = ref(0)
  let stop: (() => void) | undefined
  function stopWaiting() {
    stop?.()
    stop = undefined
  }
  onScopeDispose(stopWaiting)

  function miss() {
    stop ??= onConnected(() => {
      stopWaiting()
      tries.value++
    })
  }

  return { tries, miss }
}
