import { vi } from 'vitest'
import { listenToChanges } from '@/core/server/changes'
import { findScreen, page, registerScreens } from '@/platform/screens'
import { findView, openByPath, type EventName } from '@/platform/views'

/** Registers an empty screen for each path that has no screen yet, so that a test can open it. */
export function registerEmptyScreens(...paths: string[]) {
  for (const path of paths)
    if (!findScreen(path))
      registerScreens({ [path]: page(async () => ({ default: { render: () => null } })) })
}

registerEmptyScreens('opener')

/**
 * Opens an empty screen with this id, from which a test opens a popup. `heard` lists the events that reach this screen,
 * and with `'changed'` the records that were changed.
 */
export function openEmptyScreen(id: string, ...events: (EventName | 'changed')[]) {
  const heard: [event: string, detail: unknown][] = []
  const view = openByPath({ view: 'opener', id })!
  for (const event of events)
    if (event === 'changed')
      listenToChanges(({ kind, id: number }) => heard.push([event, { kind, id: number }]))
    else view.on(event, (detail: unknown) => heard.push([event, detail]))
  return {
    heard,
    /** Waits until the popup is closed and its events have arrived. */
    async answered(popup: string) {
      await vi.waitFor(() => {
        if (findView(popup)) throw new Error(`${popup} is still open`)
      })
      await new Promise(resolve => setTimeout(resolve))
      return heard
    },
  }
}
