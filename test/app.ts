import { screen, within } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import type { App as VueApp } from 'vue'
import { afterAll, afterEach, vi } from 'vitest'
import { createBackend } from '../backend'
import type { World } from '../backend/world'
import { choices, questions, toasts } from '@/platform/dialogs'
import { loadRemainingScreens } from '@/platform/screens'
import { loadStore } from '@/platform/store'
import {
  askPopup,
  closeView,
  openByPath,
  allOpenViews,
  handleBackKey,
  type PathOptions,
  type OpenOptions,
} from '@/platform/views'
import { registerAllScreens } from '@/screens'
import { makeApp } from '@/start'
import { textsIn, tryRough } from './rough'
import { clearScreen, observed, unexpected } from './setup'

registerAllScreens()
await loadRemainingScreens()

const worlds: World[] = []
afterEach(async () => {
  vi.useRealTimers()
  closeTestApp()
  // What was sent last is still read.
  await new Promise(resolve => setTimeout(resolve))
  unexpected.push(...worlds.splice(0).flatMap(({ faults }) => faults))
})

// What is still on its way hears nothing more when the file has ended, and so does nothing in the next.
let isOver = false
afterAll(() => void (isOver = true))
const never = new Promise<Response>(() => {})

let mounted: VueApp | undefined

/** Requests on their way. */
const asking = new Set<Request>()

/** Waits until nothing changes any more: for whoever can't know what comes. What holds it up for too long is forgotten. */
export async function settled() {
  await vi.dynamicImportSettled()
  let changes = 0
  const observer = new MutationObserver(() => void changes++)
  observer.observe(document.body, { childList: true, subtree: true, characterData: true })
  // Some ten seconds, and more on a busy machine.
  let left = 10_000
  for (let calm = 0; calm < 3 && left; changes = 0, left--) {
    await new Promise(resolve => setTimeout(resolve))
    calm = asking.size || changes ? 0 : calm + 1
  }
  observer.disconnect()
  if (left) return
  const held = Array.from(asking, ({ url }) => new URL(url).pathname)
  asking.clear()
  throw new Error(`given up, still ${held.length ? `waiting for ${held.join()}` : 'changing'}`)
}

/** The real app in the test's document, with a fresh stand-in back-end behind `fetch`. */
export async function startTestApp() {
  closeTestApp()
  const backend = createBackend()
  worlds.push(backend.world)
  vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
    const request = new Request(new URL(url, location.origin), { ...init, signal: undefined })
    // Written out and read again, a form of the simulated browser loses its empty fields and files.
    const { body } = init ?? {}
    if (body instanceof FormData) request.formData = async () => body
    asking.add(request)
    const answer = await backend.fetch(request)
    asking.delete(request)
    return isOver ? never : answer
  })
  await loadStore()
  const root = document.body.appendChild(document.createElement('div'))
  mounted = makeApp()
  mounted.mount(root)

  return {
    backend,
    world: backend.world,
    user: userEvent.setup(),
    /** Opens a screen as its caller does, and gives queries for what it shows. */
    async open(options: PathOptions, opener?: string) {
      if (process.env.ROUGH) await lookRough(backend.world, options)
      return inView(openByPath(options, opener)!.id)
    },
    /** Asks a popup as its caller does: queries for what it shows, and its answer once it has closed. */
    async ask(options: PathOptions) {
      const answer: Promise<unknown> = askPopup(options as OpenOptions)
      return { popup: await inView(options.view.split('/').at(-1)!), answer }
    },
    /** The fields of all requests sent to a path. */
    sent: (path: string) => backend.world.log.filter(entry => entry.path === path).map(entry => entry.fields),
  }
}

/** For `npm run rough`: looks at a screen with every field of its answers rough, before the test goes on with it. */
async function lookRough(world: World, options: PathOptions) {
  const requests = world.log.length
  const extras = Object.keys(options.extrasobj ?? {}).sort()
  await tryRough([options.view, ...extras].join(' '), async prepare => {
    prepare(world)
    const before = allOpenViews()
    openByPath({ ...options, create: true })
    await settled()
    const opened = allOpenViews().filter(view => !before.includes(view))
    const texts = opened.flatMap(({ id }) => textsIn(document.querySelector(`[data-view="${id}"]`)))
    opened.forEach(closeView)
    for (const list of [questions, choices, toasts]) list.splice(0)
    // Nothing of it remains for the test.
    world.rough = []
    world.faults.splice(0)
    world.log.splice(requests)
    return { texts }
  })
}

/** Queries for one view; it must be open. One that is closing may still be in sight. */
export async function inView(id: string) {
  const element = await vi.waitFor(() => {
    const found = document.querySelector<HTMLElement>(`[data-view="${id}"]:not(.view-leave-active)`)
    if (!found) throw new Error(`No view ${id}; open: ${allOpenViews().map(view => view.id)}`)
    return found
  })
  return within(element)
}

/** The text of the alert, which the user then closes. */
export async function readAlert() {
  const { text, answer } = await vi.waitFor(() => questions[0] ?? Promise.reject(new Error('No alert')))
  answer('yes')
  return text
}

/** The foot of every list on the screen comes into sight, as after scrolling down. */
export const scrollToEnd = () => Array.from(observed.values()).forEach(report => report())

/** Scrolls down until something comes into sight. */
export const scrollUntil = <T>(find: () => T) =>
  vi.waitFor(() => {
    scrollToEnd()
    return find()
  })

export { handleBackKey as pressBack, screen }

function closeTestApp() {
  mounted?.unmount()
  mounted = undefined
  // Nobody waits any more for what was held back.
  asking.clear()
  clearScreen()
}
