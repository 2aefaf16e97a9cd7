import { Capacitor } from '@capacitor/core'
import { PhoneFailure } from './phone-failure'

// In a browser, the services of a phone are simulated, but never in a release: otherwise people could sign in as
// somebody else or pay without money.

export const isPhoneSimulated = () => import.meta.env.MODE !== 'production' && !Capacitor.isNativePlatform()

/** Throws a `PhoneFailure` in a release. */
export async function loadSimulation() {
  if (import.meta.env.MODE === 'production') throw new PhoneFailure('unsupported')
  return import('./simulated')
}
