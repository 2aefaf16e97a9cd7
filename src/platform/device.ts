import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { Device } from '@capacitor/device'

/** A browser counts as Android. */
export const systemName = () => (Capacitor.getPlatform() === 'ios' ? 'iOS' : 'Android')

/** Call this only for users who have agreed to the privacy policy. */
export const deviceId = async () => (await Device.getId()).identifier

export async function deviceInfo() {
  const { manufacturer, model, osVersion } = await Device.getInfo()
  return { model: manufacturer ? `${manufacturer}-${model}` : model, systemVersion: osVersion }
}

/** Returns true for Huawei and Honor phones. */
export const isHuaweiDevice = async () =>
  /huawei|honor/i.test((await Device.getInfo()).manufacturer || navigator.userAgent)

/** Calls `action` whenever the app comes back to the foreground. Returns a function that stops this. */
export function onResume(action: () => void) {
  const listener = App.addListener('resume', action)
  return () => void listener.then(({ remove }) => remove())
}

/** Calls `action` whenever the user leaves the app. Returns a function that stops this. */
export function onPause(action: () => void) {
  const listener = App.addListener('pause', action)
  return () => void listener.then(({ remove }) => remove())
}
