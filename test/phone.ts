import { Capacitor } from '@capacitor/core'
import { vi } from 'vitest'
import { setNow } from './clock'

/** Runs the app as on a phone. The test must say what the plugins answer. */
export function onPhone(platform: 'android' | 'ios' = 'android') {
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true)
  vi.spyOn(Capacitor, 'getPlatform').mockReturnValue(platform)
}

/** Returns the error with which a plugin refuses. Only errors on Android have a code. */
export const pluginError = (message: string, code?: string) => Object.assign(new Error(message), { code })

export const leaveApp = () => setHidden(true)
export const comeBack = () => setHidden(false)

/** Leaves the app, and comes back to it at this moment. */
export function comeBackAt(moment: string) {
  leaveApp()
  setNow(moment)
  comeBack()
}

function setHidden(isHidden: boolean) {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden)
  document.dispatchEvent(new Event('visibilitychange'))
}

export const noAnswer = <T>() => new Promise<T>(() => {})
