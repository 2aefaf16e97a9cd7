import { store } from '@/platform/store'
import { presentAddress, settings } from './settings'

/** Brings the stored server address up to date, and puts the identifiers in place that logins send. */
export function prepareServers() {
  store.set('SURL', presentAddress(settings.serverUrl))
  store.set('deviceId', settings.deviceId)
  store.set('clientId', settings.clientId)
}
