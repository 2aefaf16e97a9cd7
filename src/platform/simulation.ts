import { Capacitor } from '@capacitor/core'
import { PhoneFailure } from './phone-failure'

// In a browser the services that only a phone has are simulated, and never in a release: whoever opens that in a browser
// must not become somebody else, or pay with nothing.

export const isSimulated = () => import.meta.env.MODE !== 'production' && !Capacitor.isNativePlatform()

/** The simulated services, for a browser. Throws a `PhoneFailure` in a release. */
export async function simulation() {
  if (import.meta.env.MODE === 'production') throw new PhoneFailure('unsupported')
  return import('./simulated')
}
