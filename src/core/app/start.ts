import { store } from '@/platform/store'
import { replaceRetiredServerUrl, settings } from './settings'

declare module '@/platform/store' {
  interface Stored {
    deviceId: string
    clientId: string
  }
}

/** Replaces old server addresses in the phone's store, and stores the ids that logins send. */
export function migrateStoredSettings() {
  // A build for trials may have stored the addresses of its stand-ins on this phone.
  if (import.meta.env.MODE === 'production')
    for (const key of ['SURL', 'SURLCV'] as const)
      if (store.get(key)?.startsWith(`${location.origin}/servers/`)) store.remove(key)
  store.set('SURL', replaceRetiredServerUrl(settings.serverUrl))
  store.set('deviceId', settings.deviceId)
  store.set('clientId', settings.clientId)
}
