/*
 * Mounts the map in a small app whose places are a ref, so that a test can replace them as a
 * screen would, then looks for their names in the page.
 */
import userEvent from '@testing-library/user-event'
import { screen } from '@testing-library/dom'
import { createApp, h, ref } from 'vue'
import { expect, onTestFinished, test, vi } from 'vitest'
import MapView from './MapView.vue'
import type { NamedPoint } from './points'

const store = { longitude: 104.06, latitude: 30.57, name: '高新旗舰店' }
const site = { longitude: 104.1, latitude: 30.6, name: '天府花园' }
const stop = { longitude: 104.2, latitude: 30.5, name: '东大街商铺' }

test('a map shows the places it is given now, and tells which one was tapped', async () => {
  const places = ref<NamedPoint[]>([store, site])
  const tapped = vi.fn<(place: NamedPoint) => void>()
  const app = createApp({ render: () => h(MapView, { places: places.value, onTap: tapped }) })
  app.mount(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => app.unmount())

  await screen.findByText(store.name)
  // The new place comes first and the old ones change their order, so a tap matched by an outdated
  // index would report the wrong place.
  places.value = [stop, site, store]
  await userEvent.click(await screen.findByText(stop.name))
  expect(tapped).toHaveBeenCalledWith(stop)
  places.value = [site]
  // Vue updates the page a moment after the list changes, so the first check has to wait.
  await vi.waitFor(() => expect(screen.queryByText(stop.name)).toBeNull())
  expect(screen.queryByText(store.name)).toBeNull()
  expect(screen.getByText(site.name)).toBeTruthy()
})
