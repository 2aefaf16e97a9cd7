import './ask-beside.css'
import type { DialogProps } from 'vant'
import type { StyleValue } from 'vue'

/**
 * A question stands beside the button that led to it, which stays lit, and its answer looks like it: "确认审核吗？" is asked
 * of whoever passes and of whoever rejects, and his finger may have hit the other one.
 */
export function besideButton(button: Element): Partial<DialogProps> & { style: StyleValue } {
  const { top, right, bottom, left } = button.getBoundingClientRect()
  const { color, backgroundColor, borderColor } = getComputedStyle(button)
  const gap = 14
  // What the button belongs to mostly stands above it.
  const isBelow = innerHeight - bottom > 260
  // What dims the page is a border around the button.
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
