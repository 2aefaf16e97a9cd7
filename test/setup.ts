import { configure } from '@testing-library/dom'
import browserConsole from 'node:console'
import { afterEach, beforeEach, expect, vi } from 'vitest'
import { isShown } from '@/core/app/hidden'
import { choices, questions, toasts, waits } from '@/platform/dialogs'
import { closeView, allOpenViews } from '@/platform/views'
import { setNow } from './clock'
import { replaceUntilEnd } from './leftovers'

/**
 * All errors during a test. A test fails if there is one at its end. If a test expects an error, it must catch it:
 * `vi.spyOn(console, 'error').mockReturnValue()`.
 */
export const unexpectedErrors: unknown[] = []
console.error = (...what) => void unexpectedErrors.push(what)
beforeEach(() => void unexpectedErrors.splice(0))
afterEach(() => expect(unexpectedErrors).toEqual([]))

/** Repeats a failed wait if code was still loading. On a busy machine, the first screens take long. */
async function retryAfterLoading<T>(wait: () => Promise<T>) {
  try {
    return await wait()
  } catch (error) {
    const start = performance.now()
    await vi.dynamicImportSettled()
    if (performance.now() - start < 100) throw error
    return wait()
  }
}
const { waitFor } = vi
replaceUntilEnd(vi, 'waitFor', (check, options = { timeout: 10_000 }) =>
  retryAfterLoading(() => waitFor(check, options)),
)
configure({
  asyncUtilTimeout: 10_000,
  asyncWrapper: retryAfterLoading,
  // Leaves out the text of the document, which makes a failure unreadable.
  getElementError: message => new Error(message?.split('\n')[0]),
})

/** The simulated browser has no layout. So tests call these functions to bring elements into sight. */
export const observed = new Map<Element, () => void>()

beforeEach(() => {
  setNow()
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

// Tests don't load the web pages in frames. The simulated browser would print an error for each.
Object.assign((window as unknown as { happyDOM: { settings: object } }).happyDOM.settings, {
  disableIframePageLoading: true,
})
const { error } = browserConsole
replaceUntilEnd(browserConsole, 'error', (...what: unknown[]) => {
  if (!String(what[0]).includes('Iframe page loading is disabled')) error(...what)
})

// In the app, a worker draws documents. In tests, they stay blank.
globalThis.Worker = class extends EventTarget {
  postMessage() {}
  terminate() {}
} as unknown as typeof Worker

// This class must exist from the start: the code that draws documents looks for it only once in each thread.
globalThis.Path2D = class {
  constructor(readonly data = '') {}
  addPath() {}
} as unknown as typeof Path2D

// Runs at once what the app delays until it is idle, so that tests see whole lists.
window.requestIdleCallback = run => {
  run({ didTimeout: false, timeRemaining: () => 50 })
  return 0
}

/** Closes all views, and forgets questions, choices and toasts. */
export function clearScreen() {
  allOpenViews().forEach(view => closeView(view))
  for (const list of [questions, choices, toasts]) list.splice(0)
  waits.clear()
  document.body.innerHTML = ''
}
afterEach(clearScreen)

// Hides the functions again that a test has switched on.
const hidden = { ...isShown }
afterEach(() => void Object.assign(isShown, hidden))
