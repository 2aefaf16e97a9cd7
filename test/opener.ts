import { vi } from 'vitest'
import { listenToChanges } from '@/core/server/changes'
import { findScreen, page, registerScreens } from '@/platform/screens'
import { findView, openByPath, type EventName } from '@/platform/views'

/** Empty screens under these paths, as far as there are none yet: what a test opens leads there. */
export function standInFor(...paths: string[]) {
  for (const path of paths)
    if (!findScreen(path))
      registerScreens({ [path]: page(async () => ({ default: { render: () => null } })) })
}

standInFor('opener')

/** An empty screen under this id from which a popup is opened; `heard` gives the events that reach it, and the changes of records that all screens are told of. */
export function openOpener(id: string, ...events: (EventName | 'changed')[]) {
  const heard: [event: string, detail: unknown][] = []
  const view = openByPath({ view: 'opener', id })!
  for (const event of events)
    if (event === 'changed') listenToChanges(({ kind, id: number }) => heard.push([event, { kind, id: number }]))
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
