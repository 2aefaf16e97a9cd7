// Two quick taps are meant for what lay under the finger at the first: the second must not hit what has come there since.

/** As far from the last tap, in pixels, the next one is meant for the same place. */
const reach = 32
/** So long, in milliseconds, something lies in a place before a tap there is meant for it. */
const settling = 500
/** So long, where the waiting indicator or an alert lay before: what was done is read before the next step is meant. */
const reading = 1000
/** So soon after the last tap the next one is the rest of it, even if a quick answer has changed what lies there. */
const haste = 750
/** So long after a tap its place is watched. */
const watching = 10_000

/** What is tapped again and again, and the way back. */
const quick =
  '.van-stepper, .van-switch, .van-number-keyboard, .van-picker__columns, .van-nav-bar__left, [data-quick]'
const tappable = 'button, a, label, input, textarea, .van-cell, [role]'

/** The one button of an alert: it only says something. */
const notice = '.van-dialog__confirm:only-child'

/**
 * What a finger finds there. Parts of it may change. What serves for several things in turn, as the buttons of a dialog
 * do, tells them apart by `data-turn`.
 */
function thingOf(element: Element | null) {
  const turn = element?.closest<HTMLElement>('[data-turn]')?.dataset.turn
  return { element: element?.closest(tappable) ?? element, turn }
}

interface Tap {
  x: number
  y: number
  time: number
}

let last: Tap | undefined
/** What lies where the last tap was, and since when the user can see it: 0 for what was there at that tap. */
let lying = thingOf(null)
let since = 0
/** Whether a tap has come too early for it. */
let wasMissed = false
/** When the waiting indicator or an alert has last gone from there. */
let uncovered = -Infinity
/** Whether what lies there has come out from under one of them. */
let wasCovered = false
let isWatching = false

const isNotice = () => lying.element?.matches(notice)

function look({ x, y }: Tap, now: number) {
  const found = thingOf(document.elementFromPoint(x, y))
  if (found.element !== lying.element || found.turn !== lying.turn) {
    if (isNotice() || lying.element?.matches('.waiting')) uncovered = now
    // What lay beneath shows for a moment before the next page takes its place.
    wasCovered = now - uncovered < settling
    lying = found
    since = Infinity
    wasMissed = false
  }
  // This frame has yet to be drawn: the next one begins when the user has seen it.
  else if (since === Infinity) since = now
}

function follow(now: number) {
  isWatching = last !== undefined && now - last.time < watching
  if (!isWatching) return
  look(last!, now)
  requestAnimationFrame(follow)
}

/** Whether it was meant for what lay there before. */
function isLate({ x, y, time }: Tap) {
  if (!last || since === 0 || Math.hypot(x - last.x, y - last.y) >= reach) return false
  if (isNotice()) return time - since < settling
  const [wait, pause] = wasMissed ? [haste, settling] : [settling, haste]
  return time - since < (wasCovered ? reading : wait) || time - last.time < pause
}

function take(event: MouseEvent) {
  const { clientX: x, clientY: y, timeStamp: time, target } = event
  // Keys and labels make clicks of their own.
  if (!event.isTrusted || !event.detail || !(target instanceof Element)) return
  if (target.closest(quick)) return void (last = undefined)
  const tap = { x, y, time }
  // It may have changed since the last frame.
  if (last && isWatching) look(last, time)
  if (isLate(tap)) {
    event.preventDefault()
    event.stopImmediatePropagation()
    // Who goes on tapping has to look once. After some work the next thing can look like the last, as orders in a list do:
    // there he has to pause.
    if (!isNotice() && (wasCovered || !wasMissed)) since = time
    wasMissed = true
  } else {
    lying = thingOf(target)
    since = 0
    wasMissed = false
  }
  last = tap
  if (isWatching) return
  isWatching = true
  requestAnimationFrame(follow)
}

/** A field would take the focus before the click, and bring up the keyboard or a search. */
function keepFocus(event: MouseEvent) {
  const { clientX: x, clientY: y, timeStamp: time, target } = event
  const isQuick = target instanceof Element && target.closest(quick)
  if (event.isTrusted && !isQuick && isLate({ x, y, time })) event.preventDefault()
}

/** Whoever has scrolled or turned back since the last tap has looked. */
export const forgetTap = () => void (last = undefined)

/** Has every tap count for what the finger meant. */
export function guardTaps() {
  addEventListener('mousedown', keepFocus, true)
  addEventListener('click', take, true)
  addEventListener('pointercancel', forgetTap)
}

/** The button of the tap that is doing its work, if it stands on a screen and not in a dialog of the app. */
let tapped: Element | null = null

/** Has `rememberButton` know which button is tapped. */
export function watchButtons() {
  removeEventListener('click', noteButton, true)
  addEventListener('click', noteButton, true)
}
function noteButton({ target }: Event) {
  tapped = target instanceof Element && target.closest('[data-view]') ? target.closest(tappable) : null
  setTimeout(() => (tapped = null))
}

/** Without what changes with the record: amounts, and all that a fact says. */
const wordsOf = (button: Element | null) =>
  button?.closest('dd') ? '' : button?.textContent?.replace(/[\d.,¥]+/g, '')

/** Gives a function that tells whether the button just tapped still stands, with its words. */
export function rememberButton() {
  const button = tapped
  const words = wordsOf(button)
  return () => !button || (button.isConnected && wordsOf(button) === words)
}
