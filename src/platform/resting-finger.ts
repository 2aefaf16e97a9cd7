/** In pixels: a finger that moves less than this is still resting. */
const maxMovement = 10

const events = ['pointerdown', 'pointermove', 'pointerup', 'pointercancel', 'touchend', 'click']

/**
 * Calls `act` when a finger has rested on an element for half a second. With `repeatAfter`, calls it again each time
 * this many milliseconds have passed. Stops when the finger moves or is lifted, when a second finger comes, or when
 * something covers the element. A long press doesn't count as a tap.
 */
export function onLongPress(firstTouch: PointerEvent, act: () => unknown, repeatAfter?: number) {
  if (!firstTouch.isPrimary) return
  const { clientX: x, clientY: y } = firstTouch
  const pressed = firstTouch.currentTarget as Element
  let hasActed = false

  function actIfStillPressed() {
    if (!pressed.isConnected || document.hidden) return
    // The finger may be anywhere in the element around the button: the button moves a little when the number beside it
    // grows.
    const surroundings = pressed.parentElement!
    if (!surroundings.contains(document.elementFromPoint(x, y) ?? surroundings)) return
    hasActed = true
    if (repeatAfter) timer = setTimeout(actIfStillPressed, repeatAfter)
    act()
  }
  let timer = setTimeout(actIfStillPressed, 500)

  function handleEvent(event: Event) {
    const { type, clientX, clientY } = event as PointerEvent
    if (type === 'pointermove' && Math.hypot(clientX - x, clientY - y) < maxMovement) return
    clearTimeout(timer)
    // After `pointermove` and `pointerup`, the browser still sends a `click`. After a long press, the listeners must
    // stop this click.
    if (type === 'pointermove' || type === 'pointerup') return
    for (const name of events) removeEventListener(name, handleEvent, true)
    if (!hasActed || !event.cancelable) return
    if (type === 'touchend' || type === 'click') event.preventDefault()
    if (type === 'click') event.stopPropagation()
  }
  for (const name of events) addEventListener(name, handleEvent, true)
}
