import { shallowReactive, type Component } from 'vue'
import { whenIdle } from './idle'

/** A screen, and for the type check what it takes from its callers and what it answers them. */
export interface Screen<Extras = unknown, Answer = unknown> {
  load: () => Promise<{ default: Component }>
  /** There once the code is loaded: from then on the screen is drawn as soon as it opens. */
  component?: Component
  /** A popup leaves the view beneath visible. */
  popup: boolean
  /** Fixed settings, handed to the component as props: so several paths share one component. */
  settings: Record<string, unknown>
  types?: { extras: Extras; answer: Answer }
}

export type Screens = Record<string, Screen>

/** `unknown`: what the screen is made of must not count for the types that it is built with. */
type Load = () => Promise<unknown>

/**
 * A screen that covers what lies beneath: `page<Extras, Answer>(() => import('./screen.vue'))`. What declares nothing
 * takes nothing, and answers nobody.
 */
export const page = <Extras extends object | undefined = undefined, Answer = never>(
  load: Load,
  settings: Record<string, unknown> = {},
) => ({ load, settings, popup: false }) as Screen<Extras, Answer>

export const popup = <Extras extends object | undefined = undefined, Answer = never>(
  load: Load,
  settings: Record<string, unknown> = {},
) => ({ load, settings, popup: true }) as Screen<Extras, Answer>

const screens = shallowReactive(new Map<string, Screen>())

export function registerScreens(table: Screens) {
  for (const [path, screen] of Object.entries(table)) {
    if (screens.has(path)) throw new Error(`Two screens stand under ${path}`)
    screens.set(path, screen)
  }
}

export const findScreen = (path: string) => screens.get(path)

type Tables = () => Promise<{ default: Screens[] }>
let lateTables: Tables | undefined
let arriving: Promise<void> | undefined

/** For the tables that the first screen can do without. A path that opens before they are there brings them. */
export const registerLater = (tables: Tables) => void (lateTables = tables)
export const areAllKnown = () => !lateTables

/** Brings them. */
export const allKnown = () =>
  (arriving ??= registerLate().finally(() => {
    arriving = undefined
  }))

async function registerLate() {
  const tables = await lateTables?.()
  lateTables = undefined
  tables?.default.forEach(registerScreens)
}

/** The component under a path, with its code; nothing where no screen stands. */
export async function loadScreen(path: string) {
  if (!findScreen(path)) await allKnown()
  const screen = findScreen(path)
  return screen && (screen.component ??= (await screen.load()).default)
}

/** Loads screens that the user may open next, one after another, each when the app has nothing else to do. */
export async function loadAhead(paths: string[]) {
  for (const path of paths) {
    await whenIdle()
    // What fails is loaded once more when it opens.
    await loadScreen(path).catch(() => {})
  }
}
