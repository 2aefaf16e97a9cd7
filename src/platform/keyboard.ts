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
  let tapped: EventTarget | null = null

  addEventListener('touchstart', ({ target }) => void (tapped = target), { capture: true, passive: true })
  addEventListener('touchmove', () => void (isLooking = true), { capture: true, passive: true })
  addEventListener('focusin', ({ target }) => {
    isLooking = false
    // Where the user taps a text he sees it, and an iPhone puts the caret there only later.
    const isSeen = target === tapped && target instanceof HTMLTextAreaElement
    tapped = null
    if (height < whole && !isSeen) setTimeout(showField)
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
  const line = field instanceof HTMLTextAreaElement ? markLine(field) : field
  // With its label, if there is room. Something may cover the upper end of what is left, or the lower one.
  const places = [
    [row, 'center'],
    [line, 'center'],
    [row, 'end'],
    [line, 'start'],
  ] as const
  for (const [part, block] of places) {
    if (isInSight(line, field)) break
    part.scrollIntoView({ block })
  }
  if (line !== field) line.remove()
}

/**
 * Lays an invisible element over the line in which the caret stands, and gives it: a text can be longer than what the
 * keyboard leaves of the view. Browsers don't tell the caret's place, but how high the text before it is.
 */
function markLine(field: HTMLTextAreaElement) {
  const line = field.cloneNode() as HTMLTextAreaElement
  line.value = field.value.slice(0, field.selectionEnd)
  line.style.cssText = `position: absolute; visibility: hidden; width: ${field.offsetWidth}px; height: 0; min-height: 0`
  field.after(line)
  const height = parseFloat(getComputedStyle(field).lineHeight)
  line.style.top = `${field.offsetTop - field.scrollTop + line.scrollHeight - height}px`
  line.style.height = `${height}px`
  return line
}

/** Whether nothing covers the upper and lower edge of a field, or of a line in it, and nothing cuts it off. */
function isInSight(line: Element, field: Element) {
  const { left, top, bottom } = line.getBoundingClientRect()
  return [top + 3, bottom - 3].every(y => field.contains(document.elementFromPoint(left + 12, y)))
}
