import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { systemName } from './device'
import { toast } from './dialogs'
import { store } from './store'

/** Restarts the app once all changes of the store are saved on the phone. */
export async function restartApp() {
  await store.written()
  location.reload()
}

/** Returns false if this isn't an Android phone: only Android lets an app close itself. */
export async function quitApp() {
  if (Capacitor.getPlatform() !== 'android') return false
  await App.exitApp()
  return true
}

/**
 * Returns a back key handler for screens from which nothing leads back: pressing the key twice within a second closes
 * the app. On an iPhone the handler does nothing, because no app can close itself there.
 */
export function backKeyQuitHandler() {
  let lastPress = -Infinity
  return () => {
    if (systemName() === 'iOS') return
    const now = Date.now()
    if (now - lastPress < 1000) void quitApp()
    else toast('再按一次退出应用')
    lastPress = now
  }
}

/** Returns false if this fails. */
export async function openInBrowser(address: string) {
  if (!/^https?:\/\//i.test(address)) return false
  if (!Capacitor.isNativePlatform()) {
    const page = window.open(address, '_blank')
    if (page) page.opener = null
    return Boolean(page)
  }
  const { AppLauncher } = await import('@capacitor/app-launcher')
  return (await AppLauncher.openUrl({ url: address })).completed
}
