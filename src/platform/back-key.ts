import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'

/**
 * Calls `goBack` for the phone's back key, an iPhone's swipe from the left edge or the browser's back button. When it
 * answers false nothing was left to close, and the app goes to the background.
 */
export function onBackKey(goBack: () => boolean) {
  if (Capacitor.getPlatform() === 'ios') return onSwipe(goBack)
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

function onSwipe(goBack: () => boolean) {
  let start: Touch | undefined
  addEventListener('touchstart', ({ touches: [finger, another] }) => {
    start = finger && !another && finger.clientX < 24 ? finger : undefined
  })
  addEventListener('touchend', ({ changedTouches: [end] }) => {
    if (!start || !end) return
    const right = end.clientX - start.clientX
    if (right > 60 && right > 2 * Math.abs(end.clientY - start.clientY)) goBack()
    start = undefined
  })
}
