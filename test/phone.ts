import { Capacitor } from '@capacitor/core'
import { vi } from 'vitest'
import { setNow } from './clock'

/** The app runs on a phone of this kind; its plugins answer as a test says. */
export function onPhone(platform: 'android' | 'ios' = 'android') {
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true)
  vi.spyOn(Capacitor, 'getPlatform').mockReturnValue(platform)
}

/** A plugin's refusal. Only Android's carry a code. */
export const refusal = (message: string, code?: string) => Object.assign(new Error(message), { code })

/** The user goes to another app, or comes back from it. */
export const leaveApp = () => setHidden(true)
export const comeBack = () => setHidden(false)

/** The app lies in a pocket until this moment. */
export function comeBackAt(moment: string) {
  leaveApp()
  setNow(moment)
  comeBack()
}

function setHidden(isHidden: boolean) {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden)
  document.dispatchEvent(new Event('visibilitychange'))
}

/** What another app answers that says nothing. */
export const silence = <T>() => new Promise<T>(() => {})
