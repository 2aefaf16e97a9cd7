import { expect, test, vi } from 'vitest'
import { tellAllChanges } from './field-changes'

tellAllChanges()

/** What a browser tells of a field with "1" in it: the user enters it, types, and leaves it. */
function leave(typed: string[], toldByBrowser: boolean) {
  const field = document.body.appendChild(document.createElement('input'))
  field.value = '1'
  const heard = vi.fn()
  field.addEventListener('change', heard)
  const happens = (name: string) => field.dispatchEvent(new Event(name, { bubbles: true }))
  happens('focusin')
  for (const text of typed) {
    field.value = text
    happens('input')
  }
  if (toldByBrowser) happens('change')
  happens('focusout')
  return heard.mock.calls.length
}

test.each([
  ['that the browser tells of', ['3.5'], true, 1],
  ['that it keeps to itself', ['3.5'], false, 1],
  ['that is taken back', ['3', '1'], false, 0],
  ['that never was', [], false, 0],
])('a change %s is heard as often as it should be', (_, typed, toldByBrowser, times) => {
  expect(leave(typed, toldByBrowser)).toBe(times)
})
