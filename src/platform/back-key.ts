import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'

/**
 * Calls `goBack` for the phone's back key, an iPhone's swipe from the left edge or the browser's back button.
 * If `goBack` returns false, nothing was left to close: an Android phone then shows its home screen, and a
 * browser leaves the page.
 */
export function onBackKey(goBack: () => boolean) {
  if (Capacitor.getPlatform() === 'ios') return listenToSwipes(goBack)
  if (Capacitor.isNativePlatform()) {
    void App.addListener('backButton', () => void (goBack() || App.minimizeApp()))
    return
  }
  // Adds an entry to the browser's history, so that the back button doesn't leave the page while a view is open.
  const guard = () => history.pushState('in the app', '')
  if (history.state !== 'in the app') guard()
  addEventListener('popstate', () => {
    if (goBack()) guard()
    else history.back()
  })
}

function listenToSwipes(goBack: () => boolean) {
  const { start, end } = rightSwipeListeners(goBack, 24)
  addEventListener('touchstart', start)
  addEventListener('touchend', end)
}

/**
 * Returns touch listeners that call `act` after a swipe to the right. The swipe must begin less than
 * `maxStart` pixels from the left edge.
 */
export function rightSwipeListeners(act: (event: TouchEvent) => unknown, maxStart = Infinity) {
  let from: Touch | undefined
  return {
    start({ touches: [finger, another] }: TouchEvent) {
      from = finger && !another && finger.clientX < maxStart ? finger : undefined
    },
    end(event: TouchEvent) {
      const [to] = event.changedTouches
      if (!from || !to) return
      const right = to.clientX - from.clientX
      if (right > 60 && right > 2 * Math.abs(to.clientY - from.clientY)) act(event)
      from = undefined
    },
  }
}
