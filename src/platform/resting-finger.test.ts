import { fireEvent } from '@testing-library/dom'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { onLongPress } from './resting-finger'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Holds a button down for two seconds. Returns how often `onLongPress` has called its action, and whether the press
 * counts as a tap. `happens` runs while the button is held down.
 */
function countWhile(happens: (button: HTMLElement) => unknown) {
  const button = document.body.appendChild(document.createElement('button'))
  const count = vi.fn()
  button.addEventListener('pointerdown', event => onLongPress(event, count, 200))
  fireEvent.pointerDown(button, { isPrimary: true })
  vi.advanceTimersByTime(300)
  happens(button)
  vi.advanceTimersByTime(1700)
  return { counted: count.mock.calls.length, isTap: fireEvent.touchEnd(button) }
}

test.each<[what: string, counts: number, happens: (button: HTMLElement) => unknown]>([
  ['it trembles', 8, button => fireEvent.pointerMove(button, { clientX: 4, clientY: 7 })],
  ['it moves', 0, button => fireEvent.pointerMove(button, { clientY: 12 })],
  ['the list scrolls', 0, button => fireEvent.pointerCancel(button)],
  ['another one comes', 0, button => fireEvent.pointerDown(button, { isPrimary: false })],
  ['it is lifted', 0, button => fireEvent.pointerUp(button)],
  ['the row goes', 0, button => button.remove()],
  ['the user leaves the app', 0, () => vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)],
])('a finger on a button: %s', (_, counts, happens) => {
  expect(countWhile(happens)).toEqual({ counted: counts, isTap: counts === 0 })
})
