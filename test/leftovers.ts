import userEvent from '@testing-library/user-event'
import { afterAll, vi } from 'vitest'
import { createApp } from 'vue'

// Removes what a test file leaves behind, such as timers and listeners. Most test files run one after another in the
// same thread, and only the modules of the app are new for each.

const cleanups: (() => void)[] = []
afterAll(async () => {
  vi.useRealTimers()
  await vi.dynamicImportSettled()
  for (const end of cleanups) end()
  vi.resetModules()
})

/** Replaces a global function until the test file ends. */
export function replaceUntilEnd<Owner extends object, Name extends keyof Owner>(
  owner: Owner,
  name: Name,
  action: Owner[Name],
) {
  const real = owner[name]
  owner[name] = action
  cleanups.push(() => void (owner[name] = real))
}

// These libraries add their listeners and timers only once for all test files. They must do so before the functions
// below are replaced. Otherwise the end of the first file would remove them.
userEvent.setup()
createApp({})

const withCleanup = <Start extends typeof setTimeout | typeof setInterval>(start: Start) =>
  new Proxy(start, {
    apply(_, __, given) {
      const timer = Reflect.apply(start, undefined, given)
      // Only the id is kept: the timer itself would keep all its data in memory.
      const id = Number(timer)
      cleanups.push(() => clearTimeout(id))
      return timer
    },
  })
replaceUntilEnd(globalThis, 'setTimeout', withCleanup(setTimeout))
replaceUntilEnd(globalThis, 'setInterval', withCleanup(setInterval))

for (const target of [globalThis, document])
  replaceUntilEnd(
    target,
    'addEventListener',
    new Proxy(target.addEventListener, {
      apply(listen, _, [type, listener, options]: Parameters<typeof document.addEventListener>) {
        // A weak reference doesn't keep the listener in memory after the app has removed it.
        const known = new WeakRef(listener)
        cleanups.push(() => target.removeEventListener(type, known.deref() ?? (() => {}), options))
        listen.call(target, type, listener, options)
      },
    }),
  )
