import { Capacitor } from '@capacitor/core'
import { PhoneFailure } from './phone-failure'

/**
 * Returns whether the phone's camera app can be opened without a tap. A browser needs a tap for this, but not for a
 * live picture.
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
