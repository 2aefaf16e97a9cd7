import 'leaflet/dist/leaflet.css'
import { control, map as createMap, tileLayer, type LatLngTuple, type Map as LeafletMap } from 'leaflet'
import { onBeforeUnmount, onMounted, type Ref } from 'vue'
import { firstCity, homeCity } from '@/core/texts/cities'
import type { Point } from './points'
import { tileAddresses, type MapService } from './services'

export const toTuple = ({ latitude, longitude }: Point): LatLngTuple => [latitude, longitude]

/**
 * A map as large as the element it stands in, until the component ends. `draw` puts onto it what it shows, and may bring
 * that into sight; otherwise the map opens in the user's city. False: without a key of the service there is no map.
 */
export function useMap(
  box: Readonly<Ref<HTMLElement | null>>,
  service: MapService,
  draw: (map: LeafletMap) => void,
) {
  const layers = tileAddresses(service)
  let end = () => {}

  onMounted(() => {
    if (!layers || !box.value) return
    const zoom = service === 'amap' ? 15 : 13
    // Without inertia the middle stays where the user lets the map go.
    const map = createMap(box.value, { attributionControl: false, zoomControl: false, inertia: false, zoom })
    control.zoom({ position: 'bottomleft', zoomInTitle: '放大', zoomOutTitle: '缩小' }).addTo(map)
    for (const layer of layers) tileLayer(layer, { maxZoom: 18 }).addTo(map)
    draw(map)
    if (map.getZoom() === undefined) map.setView(toTuple(homeCity() ?? firstCity), zoom)

    const resized = new ResizeObserver(() => map.invalidateSize())
    resized.observe(box.value)
    end = () => {
      resized.disconnect()
      // A zoom that still runs comes to its end by itself, and needs the map until then.
      if (map.getPane('mapPane')!.matches('.leaflet-zoom-anim')) map.once('moveend', () => map.remove())
      else map.remove()
    }
  })
  onBeforeUnmount(() => end())

  return Boolean(layers)
}

/** Brings places into sight: one into the middle, several with room for their labels. */
export function showAll(map: LeafletMap, points: Point[]) {
  const [first, ...others] = points.map(toTuple)
  if (!first) return
  if (!others.length) map.setView(first, map.getZoom() ?? map.options.zoom)
  else
    map.fitBounds([first, ...others], {
      paddingTopLeft: [60, 90],
      paddingBottomRight: [60, 20],
      maxZoom: map.options.zoom,
    })
}
