import { Capacitor } from '@capacitor/core'
import { PhoneFailure } from './phone-failure'

/**
 * Returns whether the app can open the phone's camera app by itself. A browser allows this only after a tap.
 * `openLiveCamera` never needs a tap.
 */
export const canOpenCameraWithoutTap = () => Capacitor.isNativePlatform()

/**
 * Returns the live video of the rear camera. The caller must stop it. Throws a `PhoneFailure` if the user or the phone
 * refuses.
 */
export async function openLiveCamera() {
  try {
    return await navigator.mediaDevices.getUserMedia({
      video: { facingMode: 'environment', width: { ideal: 1920 }, height: { ideal: 1080 } },
    })
  } catch (error) {
    throw new PhoneFailure((error as Error).name === 'NotAllowedError' ? 'refused' : 'failed')
  }
}
