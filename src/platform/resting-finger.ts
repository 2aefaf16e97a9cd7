/** So far, in pixels, a finger trembles while it rests. */
const tremble = 10

const events = ['pointerdown', 'pointermove', 'pointerup', 'pointercancel', 'touchend', 'click']

/**
 * Runs `act` once the finger that has come `down` has rested for half a second, with a `pace` again and again as long as
 * it stays. One that moves, scrolls or isn't alone doesn't rest, nor does it when something has come above what it holds.
 * Lifted after that it is no tap.
 */
export function whenFingerRests(down: PointerEvent, act: () => unknown, pace?: number) {
  if (!down.isPrimary) return
  const { clientX: x, clientY: y } = down
  const held = down.currentTarget as Element
  let hasActed = false

  function rest() {
    if (!held.isConnected || document.hidden) return
    // A button may move a little beside a number that grows.
    const around = held.parentElement!
    if (!around.contains(document.elementFromPoint(x, y) ?? around)) return
    hasActed = true
    if (pace) timer = setTimeout(rest, pace)
    act()
  }
  let timer = setTimeout(rest, 500)

  function follow(event: Event) {
    const { type, clientX, clientY } = event as PointerEvent
    if (type === 'pointermove' && Math.hypot(clientX - x, clientY - y) < tremble) return
    clearTimeout(timer)
    // The tap is still to come.
    if (type === 'pointermove' || type === 'pointerup') return
    for (const name of events) removeEventListener(name, follow, true)
    if (!hasActed || !event.cancelable) return
    if (type === 'touchend' || type === 'click') event.preventDefault()
    if (type === 'click') event.stopPropagation()
  }
  for (const name of events) addEventListener(name, follow, true)
}
