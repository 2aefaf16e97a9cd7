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
  const { start, end } = swipeToRight(goBack, 24)
  addEventListener('touchstart', start)
  addEventListener('touchend', end)
}

/** Listeners for a touch: a swipe to the right that begins within so many pixels from the left edge runs `act`. */
export function swipeToRight(act: (event: TouchEvent) => unknown, within = Infinity) {
  let from: Touch | undefined
  return {
    start({ touches: [finger, another] }: TouchEvent) {
      from = finger && !another && finger.clientX < within ? finger : undefined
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
