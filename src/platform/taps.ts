// If a user taps twice quickly, both taps are meant for what was under the finger at the first one. The app ignores the
// second tap if something else has come there since.

/** In pixels: a tap this near to the last one is in the same place. */
const samePlaceRadius = 32
/** In milliseconds: something new must be visible this long before a tap on it counts. */
const settleTime = 500
/**
 * In milliseconds: replaces `settleTime` after the waiting indicator or an alert has disappeared, because the user has
 * to read what has happened.
 */
const readingTime = 1000
/** In milliseconds: two taps this close together are a double tap, even if the screen has changed quickly. */
const doubleTapTime = 750
/** In milliseconds: how long the app watches the place of a tap for something new. */
const watchTime = 10_000

/** Elements that users tap again and again, and the header's back arrow: all taps on them count. */
const quickElements =
  '.van-stepper, .van-switch, .van-number-keyboard, .van-picker__columns, .van-nav-bar__left, [data-quick]'
const tappableElements = 'button, a, label, input, textarea, .van-cell, [role]'

/** The only button of an alert, which just shows a message. */
const alertButton = '.van-dialog__confirm:only-child'

/**
 * Returns the control that contains an element, because the control's content may change. If a control does several
 * things in turn, as the buttons of a dialog do, its `data-turn` tells them apart.
 */
function findTarget(element: Element | null) {
  const turn = element?.closest<HTMLElement>('[data-turn]')?.dataset.turn
  return { element: element?.closest(tappableElements) ?? element, turn }
}

interface Tap {
  x: number
  y: number
  time: number
}

let lastTap: Tap | undefined
/** What is at the place of the last tap. */
let currentTarget = findTarget(null)
// When `currentTarget` became visible. 0 if it was already there at the last tap, `Infinity` if it isn't drawn yet.
let visibleSince = 0
/** Whether a tap on `currentTarget` has come too early and was ignored. */
let hasIgnoredTap = false
/** When the waiting indicator or an alert last disappeared from the place of the last tap. */
let uncoveredAt = -Infinity
/** Whether `currentTarget` has appeared when the waiting indicator or an alert disappeared. */
let wasBehindCover = false
let isWatching = false

const isAlertButton = () => currentTarget.element?.matches(alertButton)

function updateTarget({ x, y }: Tap, now: number) {
  const found = findTarget(document.elementFromPoint(x, y))
  if (found.element !== currentTarget.element || found.turn !== currentTarget.turn) {
    if (isAlertButton() || currentTarget.element?.matches('.waiting')) uncoveredAt = now
    // After the waiting indicator has disappeared, the old screen can be visible for a moment before the next page
    // replaces it. So the next page counts as covered, too.
    wasBehindCover = now - uncoveredAt < settleTime
    currentTarget = found
    visibleSince = Infinity
    hasIgnoredTap = false
  }
  // The new target is still to be drawn: the user sees it when the next frame begins.
  else if (visibleSince === Infinity) visibleSince = now
}

function watchPlace(now: number) {
  isWatching = lastTap !== undefined && now - lastTap.time < watchTime
  if (!isWatching) return
  updateTarget(lastTap!, now)
  requestAnimationFrame(watchPlace)
}

function isForOldTarget({ x, y, time }: Tap) {
  if (!lastTap || visibleSince === 0 || Math.hypot(x - lastTap.x, y - lastTap.y) >= samePlaceRadius)
    return false
  if (isAlertButton()) return time - visibleSince < settleTime
  const [wait, pause] = hasIgnoredTap ? [doubleTapTime, settleTime] : [settleTime, doubleTapTime]
  return time - visibleSince < (wasBehindCover ? readingTime : wait) || time - lastTap.time < pause
}

function checkClick(event: MouseEvent) {
  const { clientX: x, clientY: y, timeStamp: time, target } = event
  // Ignores clicks that were caused by a key or a label and not by a tap.
  if (!event.isTrusted || !event.detail || !(target instanceof Element)) return
  if (target.closest(quickElements)) return void (lastTap = undefined)
  const tap = { x, y, time }
  // The target may have changed since the last frame.
  if (lastTap && isWatching) updateTarget(lastTap, time)
  if (isForOldTarget(tap)) {
    event.preventDefault()
    event.stopImmediatePropagation()
    // The first ignored tap starts the waiting time again, so that a user who keeps tapping sees the new screen first.
    // After the waiting indicator or an alert, every ignored tap starts it again: the next order in a list, for
    // example, can look like the last one.
    if (!isAlertButton() && (wasBehindCover || !hasIgnoredTap)) visibleSince = time
    hasIgnoredTap = true
  } else {
    currentTarget = findTarget(target)
    visibleSince = 0
    hasIgnoredTap = false
  }
  lastTap = tap
  if (isWatching) return
  isWatching = true
  requestAnimationFrame(watchPlace)
}

/** Keeps a field from taking the focus when a tap on it is ignored: that would open the keyboard or a search. */
function checkMouseDown(event: MouseEvent) {
  const { clientX: x, clientY: y, timeStamp: time, target } = event
  const isQuick = target instanceof Element && target.closest(quickElements)
  if (event.isTrusted && !isQuick && isForOldTarget({ x, y, time })) event.preventDefault()
}

/** Makes the next tap count: a user who has scrolled or gone back has looked at the screen since the last tap. */
export const acceptNextTap = () => void (lastTap = undefined)

/** Ignores taps on something that has just appeared: they were meant for what was there before. */
export function ignoreTapsOnNewContent() {
  addEventListener('mousedown', checkMouseDown, true)
  addEventListener('click', checkClick, true)
  addEventListener('pointercancel', acceptNextTap)
}

/** The button whose tap is being handled. Null if the button is in a dialog of the app and not on a screen. */
let tappedButton: Element | null = null

/** Remembers each button that the user taps, for `tappedButtonUnchangedCheck`. */
export const trackTappedButton = () => addEventListener('click', rememberClick, true)

function rememberClick({ target }: Event) {
  tappedButton =
    target instanceof Element && target.closest('[data-view]') ? target.closest(tappableElements) : null
  setTimeout(() => (tappedButton = null))
}

/**
 * Returns the part of a button's text that stays the same when the record changes: the text without numbers. The text
 * of a button in a fact (`dd`) may change completely, so nothing of it is returned.
 */
const steadyText = (button: Element | null) =>
  button?.closest('dd') ? '' : button?.textContent?.replace(/[\d.,¥]+/g, '')

/** Returns a function that answers whether the button that was just tapped is still there and has the same text. */
export function tappedButtonUnchangedCheck() {
  const button = tappedButton
  const words = steadyText(button)
  return () => !button || (button.isConnected && steadyText(button) === words)
}
