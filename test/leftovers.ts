import userEvent from '@testing-library/user-event'
import { afterAll, vi } from 'vitest'
import { createApp } from 'vue'

// Most test files run one after another in the same thread. Each has fresh modules of the app; what else it leaves
// behind, such as timers and listeners, ends with it.

const ends: (() => void)[] = []
afterAll(async () => {
  vi.useRealTimers()
  await vi.dynamicImportSettled()
  for (const end of ends) end()
  vi.resetModules()
})

/** Puts something in place of a global function, until the file ends. */
export function replace<Owner extends object, Name extends keyof Owner>(
  owner: Owner,
  name: Name,
  action: Owner[Name],
) {
  const real = owner[name]
  owner[name] = action
  ends.push(() => void (owner[name] = real))
}

// These prepare themselves once, for all files.
userEvent.setup()
createApp({})

const ending = <Start extends typeof setTimeout | typeof setInterval>(start: Start) =>
  new Proxy(start, {
    apply(_, __, given) {
      const timer = Reflect.apply(start, undefined, given)
      // The timer itself would keep all that it knows.
      const id = Number(timer)
      ends.push(() => clearTimeout(id))
      return timer
    },
  })
replace(globalThis, 'setTimeout', ending(setTimeout))
replace(globalThis, 'setInterval', ending(setInterval))

for (const target of [globalThis, document])
  replace(
    target,
    'addEventListener',
    new Proxy(target.addEventListener, {
      apply(listen, _, [type, listener, options]: Parameters<typeof document.addEventListener>) {
        // Whoever stops listening earlier can be forgotten.
        const known = new WeakRef(listener)
        ends.push(() => target.removeEventListener(type, known.deref() ?? (() => {}), options))
        listen.call(target, type, listener, options)
      },
    }),
  )
