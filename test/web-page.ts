import { within } from '@testing-library/dom'
import { createApp, type Component } from 'vue'
import { afterEach, vi } from 'vitest'

let close: (() => void) | undefined
afterEach(() => close?.())

/**
 * Opens a web page for people outside the app by its link, with the stand-in of `startTestApp` behind it. Returns
 * queries for the page. `leaveFor` records where the page sends the browser.
 */
export function openWebPage(page: Component, link: string) {
  close?.()
  const before = location.href
  const { pathname, search } = new URL(link, before)
  history.replaceState(null, '', pathname + search)
  const leaveFor = vi.spyOn(location, 'replace').mockReturnValue()
  // Nothing may change the history: the app behind the page would also go back, again and again.
  vi.spyOn(history, 'go').mockReturnValue()
  const root = document.body.appendChild(document.createElement('div'))
  const app = createApp(page)
  app.mount(root)
  close = () => {
    app.unmount()
    root.remove()
    history.replaceState(null, '', before)
    close = undefined
  }
  return { ...within(root), leaveFor }
}
