import { Capacitor } from '@capacitor/core'
import { offerAppSettings } from './permissions'
import { PhoneFailure } from './phone-failure'

export interface Position {
  /** In degrees (WGS 84). */
  longitude: number
  latitude: number
  /** The possible error in metres: some thousand if the user allows only a rough position. */
  accuracy: number
  /** When the position was found, in milliseconds by the phone's clock. */
  foundAt: number
}

/** Location errors that the user can solve, by their codes. The web view sends 1, the plugin sends the others. */
const failureReasons = new Map<unknown, PhoneFailure['reason']>([
  [1, 'refused'],
  ['OS-PLUG-GLOC-0003', 'refused'],
  ['OS-PLUG-GLOC-0007', 'switchedOff'],
  ['OS-PLUG-GLOC-0008', 'refused'],
])

/**
 * Returns the phone's position. Throws a `PhoneFailure`: "refused" if the user doesn't allow it, "switchedOff" if the
 * location service of the phone is off.
 */
export async function currentPosition({
  isQuiet = false,
}: {
  /** True if an Android phone must not ask the user for permission. */
  isQuiet?: boolean
} = {}): Promise<Position> {
  try {
    const { longitude, latitude, accuracy } = (await locate(isQuiet)).coords
    return { longitude, latitude, accuracy, foundAt: Date.now() }
  } catch (error) {
    if (error instanceof PhoneFailure) throw error
    throw new PhoneFailure(failureReasons.get((error as { code?: unknown }).code) ?? 'failed')
  }
}

async function locate(isQuiet: boolean) {
  const options = { enableHighAccuracy: true, timeout: 20_000 }
  if (Capacitor.isNativePlatform()) {
    const { Geolocation } = await import('@capacitor/geolocation')
    if (Capacitor.getPlatform() === 'ios') return Geolocation.getCurrentPosition(options)
    const isPrecise = await Geolocation.checkPermissions().then(
      ({ location }) => location === 'granted',
      error => {
        // The location service is off. Without this error, the web view would wait for a position in vain.
        if (failureReasons.get(error.code) === 'switchedOff') throw error
        return true
      },
    )
    // Without the precise position, the web view would ask the user again at each call.
    if (isQuiet && !isPrecise) throw new PhoneFailure('refused')
  }
  // On Android, the plugin needs Google's services, which many phones in China lack. The web view works without them.
  return new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, options),
  )
}

/**
 * Offers the phone's settings that can solve this failure, and returns whether the user has opened them. Returns
 * nothing if no settings help.
 */
export async function offerPositionSettings({ reason, message }: PhoneFailure) {
  if (reason === 'refused') return offerAppSettings('您还没有开启定位权限')
  return reason === 'switchedOff' ? offerAppSettings(message, '提示', 'Location') : undefined
}
