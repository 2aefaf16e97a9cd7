import { Capacitor } from '@capacitor/core'
import { Keyboard } from '@capacitor/keyboard'

/**
 * Keeps the focused field visible while the keyboard is open. An iPhone only makes the page smaller, so the keyboard or
 * a bar at the page's end can cover the field. Android scrolls by itself.
 */
export function keepFieldAboveKeyboard() {
  if (Capacitor.getPlatform() === 'android') return
  // Shows the bar above an iPhone's keyboard. With it, the user closes the number pad or goes to the next field.
  if (Capacitor.getPlatform() === 'ios') void Keyboard.setAccessoryBarVisible({ isVisible: true })

  let [height, fullHeight] = [innerHeight, innerHeight]
  /**
   * Whether the user has scrolled since the last field got the focus. Then the app doesn't scroll back to this field.
   */
  let hasScrolled = false
  let tapped: EventTarget | null = null

  addEventListener('touchstart', ({ target }) => void (tapped = target), { capture: true, passive: true })
  addEventListener('touchmove', () => void (hasScrolled = true), { capture: true, passive: true })
  addEventListener('focusin', ({ target }) => {
    hasScrolled = false
    // Doesn't scroll to a text area that the user has just tapped: the tapped line is visible, but an iPhone moves the
    // cursor there only later.
    const isVisible = target === tapped && target instanceof HTMLTextAreaElement
    tapped = null
    if (height < fullHeight && !isVisible) setTimeout(scrollToField)
  })
  addEventListener('resize', () => {
    const isSmaller = innerHeight < height
    height = innerHeight
    fullHeight = Math.max(fullHeight, height)
    if (isSmaller && !hasScrolled) setTimeout(scrollToField)
  })
}

function scrollToField() {
  const field = document.activeElement
  if (!field?.matches('input:not([readonly]), textarea:not([readonly])')) return
  const row = field.closest('.van-cell') ?? field
  const cursorLine = field instanceof HTMLTextAreaElement ? markCursorLine(field) : field
  // Scrolls to one position after the other until the cursor's line is visible. The first position shows the field with
  // its label. A bar can cover the top or the bottom of the page.
  const places = [
    [row, 'center'],
    [cursorLine, 'center'],
    [row, 'end'],
    [cursorLine, 'start'],
  ] as const
  for (const [part, block] of places) {
    if (isLineVisible(cursorLine, field)) break
    part.scrollIntoView({ block })
  }
  if (cursorLine !== field) cursorLine.remove()
}

/**
 * Puts an invisible element over the line with the cursor, and returns this element. The app scrolls to this line,
 * because a long text doesn't fit above the keyboard. Browsers don't tell where the cursor is, so this measures the
 * text before the cursor.
 */
function markCursorLine(field: HTMLTextAreaElement) {
  const line = field.cloneNode() as HTMLTextAreaElement
  line.value = field.value.slice(0, field.selectionEnd)
  line.style.cssText = `position: absolute; visibility: hidden; width: ${field.offsetWidth}px; height: 0; min-height: 0`
  field.after(line)
  const height = parseFloat(getComputedStyle(field).lineHeight)
  line.style.top = `${field.offsetTop - field.scrollTop + line.scrollHeight - height}px`
  line.style.height = `${height}px`
  return line
}

/** Returns whether the user sees the top and the bottom of a line of text. `line` may also be the whole field. */
function isLineVisible(line: Element, field: Element) {
  const { left, top, bottom } = line.getBoundingClientRect()
  return [top + 3, bottom - 3].every(y => field.contains(document.elementFromPoint(left + 12, y)))
}
