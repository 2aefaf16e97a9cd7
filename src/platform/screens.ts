import type { Component } from 'vue'

export interface Screen {
  load: () => Promise<{ default: Component }>
  /** A popup leaves the view beneath visible. */
  popup: boolean
  /** Fixed settings, handed to the component as props: so several paths share one component. */
  settings: Record<string, unknown>
}

export type Screens = Record<string, Screen>

type Load = () => Promise<{ default: unknown }>

export const page = (load: Load, settings: Record<string, unknown> = {}) =>
  ({ load, settings, popup: false }) as Screen

export const popup = (load: Load, settings: Record<string, unknown> = {}) =>
  ({ load, settings, popup: true }) as Screen

const screens = new Map<string, Screen>()

export function registerScreens(table: Screens) {
  for (const [path, screen] of Object.entries(table)) {
    if (screens.has(path)) throw new Error(`Two screens stand under ${path}`)
    screens.set(path, screen)
  }
}

export const findScreen = (path: string) => screens.get(path)
