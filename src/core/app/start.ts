import { store } from '@/platform/store'
import { presentAddress, settings } from './settings'

declare module '@/platform/store' {
  interface Stored {
    deviceId: string
    clientId: string
  }
}

/** Brings the stored server address up to date, and puts the identifiers in place that logins send. */
export function prepareServers() {
  // A build for trials may have run on this phone, and left the addresses of its stand-ins.
  if (import.meta.env.MODE === 'production')
    for (const key of ['SURL', 'SURLCV'] as const)
      if (store.get(key)?.startsWith(`${location.origin}/servers/`)) store.remove(key)
  store.set('SURL', presentAddress(settings.serverUrl))
  store.set('deviceId', settings.deviceId)
  store.set('clientId', settings.clientId)
}
