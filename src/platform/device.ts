import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { Device } from '@capacitor/device'

/** The name of the phone's system; a browser counts as Android. */
export const systemName = () => (Capacitor.getPlatform() === 'ios' ? 'iOS' : 'Android')

/** The phone's own identifier. Only users who have agreed to the privacy policy may be known by it. */
export const deviceId = async () => (await Device.getId()).identifier

export async function deviceInfo() {
  const { manufacturer, model, osVersion } = await Device.getInfo()
  return { model: manufacturer ? `${manufacturer}-${model}` : model, systemVersion: osVersion }
}

/** Honor phones count as Huawei's. */
export const isHuaweiDevice = async () =>
  /huawei|honor/i.test((await Device.getInfo()).manufacturer || navigator.userAgent)

/** Runs the action whenever the app comes back to the foreground; gives the function that ends it. */
export function onResume(action: () => void) {
  const listener = App.addListener('resume', action)
  return () => void listener.then(({ remove }) => remove())
}

/** The same whenever the user leaves it. */
export function onPause(action: () => void) {
  const listener = App.addListener('pause', action)
  return () => void listener.then(({ remove }) => remove())
}
