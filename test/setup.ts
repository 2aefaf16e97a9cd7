import { configure } from '@testing-library/dom'
import browserConsole from 'node:console'
import { afterEach, beforeEach, expect, vi } from 'vitest'
import { isShown } from '@/core/app/hidden'
import { choices, questions, toasts, waits } from '@/platform/dialogs'
import { closeView, allOpenViews } from '@/platform/views'
import { setNow } from './clock'
import { replace } from './leftovers'

/**
 * Nothing may go wrong unseen: a test fails over what stands here at its very end. One that expects an error takes it:
 * `vi.spyOn(console, 'error').mockReturnValue()`.
 */
export const unexpected: unknown[] = []
console.error = (...what) => void unexpected.push(what)
beforeEach(() => void unexpected.splice(0))
afterEach(() => expect(unexpected).toEqual([]))

/** A wait does not end while code is still loading: on a busy machine the first screens take long. */
async function patiently<T>(wait: () => Promise<T>) {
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
replace(vi, 'waitFor', (check, options = { timeout: 10_000 }) => patiently(() => waitFor(check, options)))
configure({
  asyncUtilTimeout: 10_000,
  asyncWrapper: patiently,
  // The message alone: the document's text makes a failure unreadable.
  getElementError: message => new Error(message?.split('\n')[0]),
})

/** What the document shows is not laid out here: tests say when something comes into sight. */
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

// No test loads the web page that a frame shows. The simulated browser would say so each time.
Object.assign((window as unknown as { happyDOM: { settings: object } }).happyDOM.settings, {
  disableIframePageLoading: true,
})
const { error } = browserConsole
replace(browserConsole, 'error', (...what: unknown[]) => {
  if (!String(what[0]).includes('Iframe page loading is disabled')) error(...what)
})

// A worker draws documents beside the page. Here they stay blank.
globalThis.Worker = class extends EventTarget {
  postMessage() {}
  terminate() {}
} as unknown as typeof Worker

// What draws decides once for the whole thread, as it loads, whether the browser knows these.
globalThis.Path2D = class {
  constructor(readonly data = '') {}
  addPath() {}
} as unknown as typeof Path2D

// What the app puts off until it is idle comes at once: a test sees lists whole.
window.requestIdleCallback = run => {
  run({ didTimeout: false, timeRemaining: () => 50 })
  return 0
}

/** Nothing open, nothing asked, nothing shown. */
export function clearScreen() {
  allOpenViews().forEach(view => closeView(view))
  for (const list of [questions, choices, toasts]) list.splice(0)
  waits.clear()
  document.body.innerHTML = ''
}
afterEach(clearScreen)

// What a test switches on is hidden again in the next.
const hidden = { ...isShown }
afterEach(() => void Object.assign(isShown, hidden))
