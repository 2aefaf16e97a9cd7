import { shallowReactive, type Component } from 'vue'
import { waitUntilAppIdle } from './idle'

/**
 * A screen, as `page` or `popup` declares it. Only the type check uses `Extras`, which the opener passes, and `Answer`,
 * which the screen returns.
 */
export interface Screen<Extras = unknown, Answer = unknown> {
  load: () => Promise<{ default: Component }>
  /** Set once the code is loaded. From then on, the screen opens without a delay. */
  component?: Component
  popup: boolean
  /** Props for the component. With different props, several paths can share one component. */
  settings: Record<string, unknown>
  types?: { extras: Extras; answer: Answer }
}

export type ScreenTable = Record<string, Screen>

/**
 * Loads the component of a screen. Its type is `unknown` here, because the component itself needs the types of the
 * screens.
 */
type LoadComponent = () => Promise<unknown>

/**
 * Declares a screen that covers the view beneath: `page<Extras, Answer>(() => import('./screen.vue'))`. Without
 * `Extras` the screen takes no extras, without `Answer` it returns no answer.
 */
export const page = <Extras extends object | undefined = undefined, Answer = never>(
  load: LoadComponent,
  settings: Record<string, unknown> = {},
) => ({ load, settings, popup: false }) as Screen<Extras, Answer>

/** Declares a screen that leaves the view beneath visible, such as a dialog. */
export const popup = <Extras extends object | undefined = undefined, Answer = never>(
  load: LoadComponent,
  settings: Record<string, unknown> = {},
) => ({ load, settings, popup: true }) as Screen<Extras, Answer>

const screensByPath = shallowReactive(new Map<string, Screen>())

export function registerScreens(table: ScreenTable) {
  for (const [path, screen] of Object.entries(table)) {
    if (screensByPath.has(path)) throw new Error(`Two screens stand under ${path}`)
    screensByPath.set(path, screen)
  }
}

export const findScreen = (path: string) => screensByPath.get(path)

type LoadTables = () => Promise<{ default: ScreenTable[] }>
let remainingTables: LoadTables | undefined
let currentLoading: Promise<void> | undefined

/**
 * Registers tables of screens that the first screen of the app doesn't need. They are loaded by `loadRemainingScreens`,
 * or when one of their paths opens.
 */
export const registerScreensLater = (tables: LoadTables) => void (remainingTables = tables)
export const areAllScreensKnown = () => !remainingTables

/** Loads the tables of `registerScreensLater`. Does nothing if they are loaded. */
export const loadRemainingScreens = () =>
  (currentLoading ??= registerRemainingScreens().finally(() => {
    currentLoading = undefined
  }))

async function registerRemainingScreens() {
  const tables = await remainingTables?.()
  remainingTables = undefined
  tables?.default.forEach(registerScreens)
}

/** Returns the component of a screen, or nothing if no screen has this path. */
export async function loadScreen(path: string) {
  if (!findScreen(path)) await loadRemainingScreens()
  const screen = findScreen(path)
  return screen && (screen.component ??= (await screen.load()).default)
}

/** Loads screens that the user may open next, one after another, whenever the app has nothing else to do. */
export async function preloadScreens(paths: string[]) {
  for (const path of paths) {
    await waitUntilAppIdle()
    // If a screen can't be loaded, the app tries again when the screen opens.
    await loadScreen(path).catch(() => {})
  }
}
