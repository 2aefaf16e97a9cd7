import { Capacitor } from '@capacitor/core'
import { Keyboard } from '@capacitor/keyboard'

/**
 * Keeps the field with the focus in sight while the keyboard is open. On an iPhone the view only becomes smaller: what was
 * tapped stays where it is, beneath the keyboard or beneath a bar at the view's end. Android scrolls by itself.
 */
export function followKeyboard() {
  if (Capacitor.getPlatform() === 'android') return
  // With this bar an iPhone's number pad is closed, and the next field is reached.
  if (Capacitor.getPlatform() === 'ios') void Keyboard.setAccessoryBarVisible({ isVisible: true })

  let [height, whole] = [innerHeight, innerHeight]
  /** Who has scrolled since he tapped the field looks for something else. */
  let isLooking = false

  addEventListener('touchmove', () => void (isLooking = true), { capture: true, passive: true })
  addEventListener('focusin', () => {
    isLooking = false
    if (height < whole) setTimeout(showField)
  })
  addEventListener('resize', () => {
    const isSmaller = innerHeight < height
    height = innerHeight
    whole = Math.max(whole, height)
    if (isSmaller && !isLooking) setTimeout(showField)
  })
}

function showField() {
  const field = document.activeElement
  if (!field?.matches('input:not([readonly]), textarea:not([readonly])')) return
  const row = field.closest('.van-cell') ?? field
  // With its label, if there is room. Something may cover the upper end of what is left, or the lower one.
  const places = [
    [row, 'center'],
    [field, 'center'],
    [row, 'end'],
    [field, 'start'],
  ] as const
  for (const [part, block] of places) {
    if (isInSight(field)) return
    part.scrollIntoView({ block })
  }
}

/** Whether nothing covers the field's upper and lower edge, and nothing cuts it off. */
function isInSight(field: Element) {
  const { left, top, bottom } = field.getBoundingClientRect()
  return [top + 3, bottom - 3].every(y => field.contains(document.elementFromPoint(left + 12, y)))
}
