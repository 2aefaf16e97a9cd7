import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { systemName } from './device'
import { toast } from './dialogs'
import { store } from './store'

/** Starts the app anew, once all that was stored is on the device. */
export async function restartApp() {
  await store.written()
  location.reload()
}

/** Only Android lets an app end itself. False: the app is still running. */
export async function quitApp() {
  if (Capacitor.getPlatform() !== 'android') return false
  await App.exitApp()
  return true
}

/**
 * For the back key on a screen that nothing leads back from: the second press within a second ends the app. On an
 * iPhone, where no app ends itself, the swipe does nothing there.
 */
export function quitOnSecondPress() {
  let last = -Infinity
  return () => {
    if (systemName() === 'iOS') return
    const now = Date.now()
    if (now - last < 1000) void quitApp()
    else toast('再按一次退出应用')
    last = now
  }
}

/** Opens a web page in the system's browser. False: it could not be opened. */
export async function openOutside(address: string) {
  if (!/^https?:\/\//i.test(address)) return false
  if (!Capacitor.isNativePlatform()) {
    const page = window.open(address, '_blank')
    if (page) page.opener = null
    return Boolean(page)
  }
  const { AppLauncher } = await import('@capacitor/app-launcher')
  return (await AppLauncher.openUrl({ url: address })).completed
}
