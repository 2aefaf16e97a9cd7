import { Capacitor } from '@capacitor/core'
import { PhoneFailure } from './phone-failure'

/** Whether the phone's camera app can be opened without a tap. A browser needs one, but not for a live picture. */
export const opensCameraByItself = () => Capacitor.isNativePlatform()

/** The live picture of the rear camera; who opens it stops it. Throws a `PhoneFailure`. */
export async function openLiveCamera() {
  try {
    return await navigator.mediaDevices.getUserMedia({
      video: { facingMode: 'environment', width: { ideal: 1920 }, height: { ideal: 1080 } },
    })
  } catch (error) {
    throw new PhoneFailure((error as Error).name === 'NotAllowedError' ? 'refused' : 'failed')
  }
}
