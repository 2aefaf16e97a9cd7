import './ask-beside.css'
import type { DialogProps } from 'vant'
import type { StyleValue } from 'vue'

/**
 * Returns dialog settings that show a question beside the tapped button. The answer gets the colour of this button, so
 * that the user notices a tap on the wrong one: the question "确认审核吗？" is the same for approving and for rejecting.
 */
export function besideButton(button: Element): Partial<DialogProps> & { style: StyleValue } {
  const { top, right, bottom, left } = button.getBoundingClientRect()
  const { color, backgroundColor, borderColor } = getComputedStyle(button)
  const gap = 14
  // Shows the question below the button if there is room: the information for the decision is mostly above the button.
  const isBelow = innerHeight - bottom > 260
  // Dims the page with a border around the button, which stays bright.
  const edges = [top, innerWidth - right, innerHeight - bottom, left].map(
    edge => `${Math.max(0, edge - 4)}px`,
  )
  return {
    className: 'beside-button',
    style: {
      top: isBelow ? `${bottom + gap}px` : 'auto',
      bottom: isBelow ? 'auto' : `${innerHeight - top + gap}px`,
      transform: 'none',
      '--van-dialog-confirm-button-text-color': color,
      '--answer-ground': backgroundColor,
      '--answer-border': borderColor,
    },
    overlayStyle: {
      background: 'none',
      border: 'solid var(--van-overlay-background)',
      borderWidth: edges.join(' '),
    },
  }
}
