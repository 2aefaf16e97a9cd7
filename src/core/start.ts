import { store } from '@/platform/store'
import { settings } from './settings'

/** Brings the stored server address up to date, and puts the identifiers in place that logins send. */
export function prepareServers() {
  const address = store.get('SURL')
  if (!address || settings.retiredRelease.includes(address)) store.set('SURL', settings.qdrServerUrlRelease)
  else if (settings.retiredTest.includes(address)) store.set('SURL', settings.qdrServerUrlBeta)
  store.set('deviceId', settings.deviceId)
  store.set('clientId', settings.clientId)
}
