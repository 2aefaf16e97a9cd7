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
  store.set('SURL', presentAddress(settings.serverUrl))
  store.set('deviceId', settings.deviceId)
  store.set('clientId', settings.clientId)
}
