import { Capacitor } from '@capacitor/core'
import { PhoneFailure } from './phone-failure'

export interface Position {
  /** Degrees of WGS 84. */
  longitude: number
  latitude: number
  /** Metres. */
  accuracy: number
}

/** Denied or switched off: the user has to change that himself. */
const refusals: unknown[] = [1, 'OS-PLUG-GLOC-0003', 'OS-PLUG-GLOC-0007', 'OS-PLUG-GLOC-0008']

/** Where the phone is now. Throws a `PhoneFailure`, with the reason "refused" when the user does not allow it. */
export async function currentPosition({ maximumAge = 0 } = {}): Promise<Position> {
  try {
    const { coords } = await locate({ enableHighAccuracy: true, timeout: 20_000, maximumAge })
    return { longitude: coords.longitude, latitude: coords.latitude, accuracy: coords.accuracy }
  } catch (error) {
    throw new PhoneFailure(refusals.includes((error as { code?: unknown }).code) ? 'refused' : 'failed')
  }
}

async function locate(options: PositionOptions) {
  if (Capacitor.getPlatform() === 'ios') {
    const { Geolocation } = await import('@capacitor/geolocation')
    return Geolocation.getCurrentPosition(options)
  }
  // On Android the plugin needs Google's services, which many phones in China lack; the web view does not.
  return new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, options),
  )
}
