import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'

/**
 * Calls `goBack` for the phone's back key or the browser's back button. When it answers false nothing was left to
 * close, and the app goes to the background.
 */
export function onBackKey(goBack: () => boolean) {
  if (Capacitor.isNativePlatform()) {
    void App.addListener('backButton', () => void (goBack() || App.minimizeApp()))
    return
  }
  // One entry of the browser's history stands in front of the app's own, so that going back never leaves the page
  // while a view is open.
  const guard = () => history.pushState('in the app', '')
  if (history.state !== 'in the app') guard()
  addEventListener('popstate', () => {
    if (goBack()) guard()
    else history.back()
  })
}
