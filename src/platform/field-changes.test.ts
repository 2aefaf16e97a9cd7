import { expect, test, vi } from 'vitest'
import { sendMissingChangeEvents } from './field-changes'

sendMissingChangeEvents()

/**
 * Enters a field that contains "1", types the texts and leaves the field. Returns the number of `change` events. With
 * `toldByBrowser`, one of them comes from the browser.
 */
function changeEventsOf(typed: string[], toldByBrowser: boolean) {
  const field = document.body.appendChild(document.createElement('input'))
  field.value = '1'
  const heard = vi.fn()
  field.addEventListener('change', heard)
  const sendToField = (name: string) => field.dispatchEvent(new Event(name, { bubbles: true }))
  sendToField('focusin')
  for (const text of typed) {
    field.value = text
    sendToField('input')
  }
  if (toldByBrowser) sendToField('change')
  sendToField('focusout')
  return heard.mock.calls.length
}

test.each([
  ['that the browser tells of', ['3.5'], true, 1],
  ['that it keeps to itself', ['3.5'], false, 1],
  ['that is taken back', ['3', '1'], false, 0],
  ['that never was', [], false, 0],
])('a change %s is heard as often as it should be', (_, typed, toldByBrowser, times) => {
  expect(changeEventsOf(typed, toldByBrowser)).toBe(times)
})
