import { Capacitor } from '@capacitor/core'
import { offerAppSettings } from './permissions'
import { PhoneFailure } from './phone-failure'

export interface Position {
  /** Degrees of WGS 84. */
  longitude: number
  latitude: number
  /** Metres by which it can be wrong: some thousand where the user allows only a rough position. */
  accuracy: number
  /** Milliseconds, by the phone's clock. */
  foundAt: number
}

/** What the user has to change himself. */
const reasons = new Map<unknown, PhoneFailure['reason']>([
  [1, 'refused'],
  ['OS-PLUG-GLOC-0003', 'refused'],
  ['OS-PLUG-GLOC-0007', 'switchedOff'],
  ['OS-PLUG-GLOC-0008', 'refused'],
])

/**
 * Where the phone is now. Throws a `PhoneFailure`: "refused" when the user does not allow it, "switchedOff" when no app of
 * the phone gets it.
 */
export async function currentPosition({
  isQuiet = false,
}: {
  /** Android asks the user nothing. */
  isQuiet?: boolean
} = {}): Promise<Position> {
  try {
    const { longitude, latitude, accuracy } = (await locate(isQuiet)).coords
    return { longitude, latitude, accuracy, foundAt: Date.now() }
  } catch (error) {
    if (error instanceof PhoneFailure) throw error
    throw new PhoneFailure(reasons.get((error as { code?: unknown }).code) ?? 'failed')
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
        // The web view would wait for a position in vain.
        if (reasons.get(error.code) === 'switchedOff') throw error
        return true
      },
    )
    // The web view asks the user whenever he does not allow the precise position.
    if (isQuiet && !isPrecise) throw new PhoneFailure('refused')
  }
  // On Android the plugin needs Google's services, which many phones in China lack; the web view does not.
  return new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, options),
  )
}

/**
 * Leads the user to the settings that help when his phone tells no position. True: he has gone there. Nothing: there are
 * none for this failure.
 */
export async function offerPositionSettings({ reason, message }: PhoneFailure) {
  if (reason === 'refused') return offerAppSettings('您还没有开启定位权限')
  return reason === 'switchedOff' ? offerAppSettings(message, '提示', 'Location') : undefined
}
