import { fireEvent } from '@testing-library/dom'
import { createApp, h, type Component } from 'vue'
import { expect, test, vi } from 'vitest'
import { PullRefresh } from './pull-refresh'

/** Elements on the page. A number is the height of an element's content if it scrolls; 100 pixels of it are visible. */
const places = {
  text: undefined,
  'van-popup': undefined,
  'van-index-bar__sidebar': undefined,
  'long list': 300,
  'short list': 100,
  // If an element scrolls sideways, the browser reports that it scrolls up and down, too.
  'wide table': 101,
}

const Refreshed = PullRefresh as unknown as Component

test('a finger pulls the page only where nothing else there takes it', () => {
  vi.stubGlobal('scrollTop', 0)
  const onChange = vi.fn()
  const parts = Object.keys(places).map(name => h('div', { class: name }, name))
  const page = document.body.appendChild(document.createElement('div'))
  createApp({
    render: () => h(Refreshed, { modelValue: false, onChange }, () => parts),
  }).mount(page)

  const isPulled = ([name, scrollHeight]: [string, number | undefined]) => {
    const place = page.querySelector<HTMLElement>(`[class="${name}"]`)!
    if (scrollHeight) {
      place.style.overflowY = 'auto'
      Object.defineProperties(place, { scrollHeight: { value: scrollHeight }, clientHeight: { value: 100 } })
    }
    const finger = (clientY: number) => ({ touches: [{ clientX: 9, clientY }] })
    fireEvent.touchStart(place, finger(100))
    fireEvent.touchMove(place, finger(130))
    fireEvent.touchEnd(place, { touches: [] })
    return onChange.mock.calls.splice(0).length > 0
  }
  const pulled = Object.entries(places).filter(isPulled)
  expect(pulled.map(([name]) => name)).toEqual(['text', 'short list', 'wide table'])
})
