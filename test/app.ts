import { screen, within } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import type { App as VueApp } from 'vue'
import { afterAll, afterEach, vi } from 'vitest'
import { createBackend } from '../backend'
import type { World } from '../backend/world'
import { choices, questions, toasts } from '@/platform/dialogs'
import { loadRemainingScreens } from '@/platform/screens'
import { loadStoredValues } from '@/platform/store'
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
import { clearScreen, observed, unexpectedErrors } from './setup'

registerAllScreens()
await loadRemainingScreens()

const worlds: World[] = []
afterEach(async () => {
  vi.useRealTimers()
  closeTestApp()
  // The stand-in still reads the last requests.
  await new Promise(resolve => setTimeout(resolve))
  unexpectedErrors.push(...worlds.splice(0).flatMap(({ faults }) => faults))
})

// After a test file has ended, its last requests get no answer. Otherwise they would disturb the next file.
let isOver = false
afterAll(() => void (isOver = true))
const never = new Promise<Response>(() => {})

let mounted: VueApp | undefined

const pendingRequests = new Set<Request>()

/**
 * Waits until all requests are answered and the document stops changing. Gives up if this takes too long, and forgets
 * the open requests.
 */
export async function waitUntilSettled() {
  await vi.dynamicImportSettled()
  let changes = 0
  const observer = new MutationObserver(() => void changes++)
  observer.observe(document.body, { childList: true, subtree: true, characterData: true })
  // About ten seconds, and more on a busy machine.
  let left = 10_000
  for (let calm = 0; calm < 3 && left; changes = 0, left--) {
    await new Promise(resolve => setTimeout(resolve))
    calm = pendingRequests.size || changes ? 0 : calm + 1
  }
  observer.disconnect()
  if (left) return
  const held = Array.from(pendingRequests, ({ url }) => new URL(url).pathname)
  pendingRequests.clear()
  throw new Error(`given up, still ${held.length ? `waiting for ${held.join()}` : 'changing'}`)
}

/** Starts the real app in the test's document, with a new stand-in behind `fetch`. */
export async function startTestApp() {
  closeTestApp()
  const backend = createBackend()
  worlds.push(backend.world)
  vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
    const request = new Request(new URL(url, location.origin), { ...init, signal: undefined })
    // The simulated browser loses empty fields and files when it writes out a form. So the stand-in gets the form
    // itself.
    const { body } = init ?? {}
    if (body instanceof FormData) request.formData = async () => body
    pendingRequests.add(request)
    const answer = await backend.fetch(request)
    pendingRequests.delete(request)
    return isOver ? never : answer
  })
  await loadStoredValues()
  const root = document.body.appendChild(document.createElement('div'))
  mounted = makeApp()
  mounted.mount(root)

  return {
    backend,
    world: backend.world,
    user: userEvent.setup(),
    /** Opens a screen as its opener does. Returns queries for what the screen shows. */
    async open(options: PathOptions, opener?: string) {
      if (process.env.ROUGH) await tryScreenRough(backend.world, options)
      return inView(openByPath(options, opener)!.id)
    },
    /**
     * Opens a popup as its opener does. Returns queries for the popup, and its answer, which comes when the popup
     * closes.
     */
    async ask(options: PathOptions) {
      const answer: Promise<unknown> = askPopup(options as OpenOptions)
      return { popup: await inView(options.view.split('/').at(-1)!), answer }
    },
    /** Returns the fields of all requests that were sent to a path. */
    sent: (path: string) => backend.world.log.filter(entry => entry.path === path).map(entry => entry.fields),
  }
}

/**
 * For `npm run rough`: opens a screen once for each changed field of the server's answers, before the test continues.
 */
async function tryScreenRough(world: World, options: PathOptions) {
  const requests = world.log.length
  const extras = Object.keys(options.extrasobj ?? {}).sort()
  await tryRough([options.view, ...extras].join(' '), async prepare => {
    prepare(world)
    const before = allOpenViews()
    openByPath({ ...options, create: true })
    await waitUntilSettled()
    const opened = allOpenViews().filter(view => !before.includes(view))
    const texts = opened.flatMap(({ id }) => textsIn(document.querySelector(`[data-view="${id}"]`)))
    opened.forEach(closeView)
    for (const list of [questions, choices, toasts]) list.splice(0)
    // Removes what this extra look at the screen has left behind, so that the test doesn't notice it.
    world.rough = []
    world.faults.splice(0)
    world.log.splice(requests)
    return { texts }
  })
}

/** Waits until a view is open, and returns queries for it. A view that is just closing doesn't count. */
export async function inView(id: string) {
  const element = await vi.waitFor(() => {
    const found = document.querySelector<HTMLElement>(`[data-view="${id}"]:not(.view-leave-active)`)
    if (!found) throw new Error(`No view ${id}; open: ${allOpenViews().map(view => view.id)}`)
    return found
  })
  return within(element)
}

/** Returns the text of the alert, and closes it. */
export async function readAlert() {
  const { text, answer } = await vi.waitFor(() => questions[0] ?? Promise.reject(new Error('No alert')))
  answer('yes')
  return text
}

/** Brings the end of every list on the screen into sight, as after scrolling down. */
export const scrollToEnd = () => Array.from(observed.values()).forEach(report => report())

export const scrollUntil = <T>(find: () => T) =>
  vi.waitFor(() => {
    scrollToEnd()
    return find()
  })

export { handleBackKey as pressBack, screen }

function closeTestApp() {
  mounted?.unmount()
  mounted = undefined
  // Forgets the requests whose answers a test held back.
  pendingRequests.clear()
  clearScreen()
}
