import { configure } from '@testing-library/dom'
import { afterEach, beforeEach, expect, vi } from 'vitest'
import { isShown } from '@/core/hidden'
import { choices, questions, toasts, turns } from '@/platform/dialogs'
import { closeView, openViews } from '@/platform/views'

// The message alone: the document's text makes a failure unreadable.
configure({ asyncUtilTimeout: 10_000, getElementError: message => new Error(message?.split('\n')[0]) })

// A busy machine takes its time, above all for the first screen of a file.
const { waitFor } = vi
vi.waitFor = (check, options = { timeout: 10_000 }) => waitFor(check, options)

/** What the document shows is not laid out here: tests say when something comes into sight. */
export const observed = new Map<Element, () => void>()

beforeEach(() => {
  localStorage.clear()
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      private own = new Set<Element>()
      constructor(private report: (entries: { isIntersecting: boolean; target: Element }[]) => void) {}
      observe(target: Element) {
        this.own.add(target)
        observed.set(target, () => this.report([{ isIntersecting: true, target }]))
      }
      unobserve(target: Element) {
        this.own.delete(target)
        observed.delete(target)
      }
      disconnect() {
        for (const target of this.own) observed.delete(target)
      }
    },
  )
})

/** Nothing open, nothing asked, nothing shown. */
export function clearScreen() {
  openViews().forEach(view => closeView(view))
  for (const list of [questions, choices, toasts]) list.splice(0)
  turns.clear()
  document.body.innerHTML = ''
}
afterEach(clearScreen)

// What a test switches on is hidden again in the next.
const hidden = { ...isShown }
afterEach(() => void Object.assign(isShown, hidden))

// Nothing may go wrong unseen. A test that expects an error takes it: `vi.spyOn(console, 'error').mockReturnValue()`.
const logged: unknown[][] = []
console.error = (...what) => void logged.push(what)
beforeEach(() => void logged.splice(0))
afterEach(() => expect(logged).toEqual([]))
